/*
 * Registers the packet, connection and profiler types with ClassInfo, under the names by which
 * scripts use them. Most members are bound directly; small lambdas adapt the calls that must build
 * or check a packet first. Registering touches no connection, because each lambda gets its own
 * when it is called.
 */
#include "client/net/DescribeNet.h"

#include <utility>

#include "base/ClassInfo.h"
#include "client/net/NetworkConn.h"
#include "client/net/NetworkProfiler.h"
#include "schema/ids/MsgID.h"

namespace hc {

namespace {

// Makes a packet for a script, which passes a body that is already serialised.
PackPtr PackOf(NetworkConn& conn, uint32_t type, std::string body, msg::MsgID id) {
    // The last argument comes from the connection itself, so a script doesn't pass it.
    return conn.MakePack(type, id, std::move(body), conn.m_type());
}

}  // namespace

void DescribeNet() {
    ClassInfo::Describe<Pack>("Pack").HC_MEMBERS(Pack, MessageID, Length, Src);
    ClassInfo::Describe<ResendPack>("ResendPack").HC_MEMBERS(ResendPack, msgID, msgType, buffer, index);
    ClassInfo::DescribeEnum<NetworkConnType>("NetworkConnType");
    // SendPack gives false for a null pack, without reaching the connection. Connect also works
    // with two arguments; convId is then 0.
    ClassInfo::Describe<NetworkConn>("NetworkConn")
        .HC_GETTERS(NetworkConn, name, m_type, m_isUDP, ip, port, networkEventState)
        .Function<&NetworkConn::Connect>("Connect", {"ip", "port", "convId=0"})
        .HC_FUNCTIONS(NetworkConn, Close, Update, SendMsgFromLua, SendHeartbeat, CanSend, IsConnecting, FlushResent,
                      SetEventState, NotifyAllListener, ResendPack, TryGetUnhandledMsg)
        .Function("SerializeToPack", [](NetworkConn& conn, uint32_t type, std::string body,
                                        msg::MsgID id) { return PackOf(conn, type, std::move(body), id); })
        .Function("SendPack", [](NetworkConn& conn, const PackPtr& pack) { return pack && conn.SendPack(pack); })
        .Function("SendPackWithOutEncrypt", [](NetworkConn& conn, uint32_t type, std::string body, msg::MsgID id) {
            // Does in one call what SerializeToPack and SendPack do in two.
            return conn.SendPack(PackOf(conn, type, std::move(body), id));
        });
    ClassInfo::Describe<NetworkProfiler>("NetworkProfiler")
        .HC_MEMBERS(NetworkProfiler, platSendpackFailCount)
        .HC_GETTERS(NetworkProfiler, m_platTimeout, m_gameTimeout, m_platAvgLatency, m_gameAvgLatency)
        .HC_FUNCTIONS(NetworkProfiler, Start, Stop, Update, LowerTimeout);
}

}  // namespace hc
