#include "client/net/DescribeNet.h"

#include "base/ClassInfo.h"
#include "client/net/NetworkConn.h"
#include "client/net/NetworkProfiler.h"
#include "schema/ids/MsgID.h"

namespace hc {

void DescribeNet() {
    ClassInfo::DescribeEnum<NetworkConnType>("NetworkConnType");
    ClassInfo::Describe<NetworkConn>("NetworkConn")
        .HC_GETTERS(NetworkConn, name, m_type, m_isUDP, ip, port, networkEventState)
        .Function<&NetworkConn::Connect>("Connect", {"ip", "port", "convId=0"})
        .HC_FUNCTIONS(NetworkConn, Close, Update, SendMsgFromLua, SendHeartbeat, CanSend, IsConnecting, FlushResent,
                      SetEventState, NotifyAllListener);
    ClassInfo::Describe<NetworkProfiler>("NetworkProfiler")
        .HC_MEMBERS(NetworkProfiler, platSendpackFailCount)
        .HC_GETTERS(NetworkProfiler, m_platTimeout, m_gameTimeout, m_platAvgLatency, m_gameAvgLatency)
        .HC_FUNCTIONS(NetworkProfiler, Start, Stop, Update, OnApplicationPause, LowerTimeout);
}

}  // namespace hc
