/*
 * Looks up a packet's message id in m_dict and runs the Event stored there. Entries are created on
 * registration and not erased here, so an id stays known after its last callback is gone.
 */
#include "client/net/MsgHandler.h"

#include <algorithm>
#include <array>
#include <exception>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"

namespace hc {
namespace {

// Messages that aren't logged, because they arrive so often that they would flood the log.
constexpr std::array noLogMsg = {
    msg::MsgID::HeartbeatID,          msg::MsgID::TimeTracerID,
    msg::MsgID::ClientInputID,        msg::MsgID::PlayFrameID,
    msg::MsgID::CheckFrameID,         msg::MsgID::CheckFrameSyncID,
    msg::MsgID::BroadcastFrameSyncID, msg::MsgID::PVPLoadProgressBroadcastID,
};

}  // namespace

bool MsgHandler::IsFrequent(msg::MsgID id) {
    return std::ranges::count(noLogMsg, id) > 0;
}

void MsgHandler::UnregisterHandler(msg::MsgID id, Subscription& handle) {
    if (m_dict.contains(id)) {
        handle.Remove();
    } else {
        Debug::LogErrorFormat("Unable to find handler : {0}", id);
    }
}

bool MsgHandler::HandleMsg(const PackPtr& pack) {
    // Comes before the lookup, so a kept packet is neither logged nor timed until it is passed in
    // again.
    if (keep && keep(pack)) return true;
    const msg::MsgID id = pack->MessageID;
    const auto at = m_dict.find(id);
    if (at == m_dict.end()) return false;
    if (at->second.empty()) {
        Debug::LogErrorFormat("Error -- find message handler = null with MessageID: {0}", id);
        return false;
    }
    if (!IsFrequent(id)) {
        Debug::LogFormat("{0}: {1}, {2} bytes", m_strId, id, pack->Length);
    }
    // Set before the callbacks run, so that they can read the arrival time of their own packet.
    ClientStatus::Instance().messageArrival = pack->arrivedAt;
    try {
        at->second(pack);
        return true;
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        return false;
    }
}

}  // namespace hc
