#include "client/session/match/GameMsgHandler.h"

#include <utility>

#include "base/Debug.h"
#include "client/net/Links.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "schema/Converter.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

// Queues turns for the match, and returns whether any of them was new. Drops them if there is no match. Also drops turns
// that don't follow the last one: a message was lost, and the missing turns must be requested.
bool Queue(const msg::PlayFrame& turns) {
    TurnManager* const queue = TurnController::Instance().turnManager();
    if (!queue || turns.frames.empty()) return false;
    const int32_t last = queue->curServerTurnID();
    const uint32_t first = turns.frames.front().frame_num;
    if (first > static_cast<uint32_t>(last) + 1) {
        MatchMsgCenter& center = MatchMsgCenter::Instance();
        // In other phases, some servers send new turns before those that the client has missed. That is no fault. Only
        // the first gap is logged, because a server may leave one before every turn.
        if (center.phase() == MatchPhase::playing && !std::exchange(queue->hasLoggedGap, true)) {
            Debug::LogWarningFormat("Turn {0} has arrived, but turn {1} must be next. The client requests it.", first,
                                    last + 1);
        }
        center.OnTurnsMissing();
        return false;
    }
    queue->NewTurn(core::conv::Converter::ToCore(turns).frames);
    if (queue->curServerTurnID() == last) return false;
    MatchMsgCenter::Instance().OnTurns();
    return true;
}

// The server's latest turn follows the last one, so none is missing. The client may still wait for requested turns,
// because some servers refuse the request if there are none.
void HandleNewTurn(const PackPtr& pack) {
    MatchMsgCenter& center = MatchMsgCenter::Instance();
    if (Queue(pack->Deserialize<msg::PlayFrame>()) && center.phase() == MatchPhase::catchingUp) center.OnCaughtUp();
}

void HandleNextPlayFrameResp(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::NextPlayFrameResp>();
    const auto result = static_cast<msg::ErrorID>(resp.result);
    Debug::LogFormat("HandleNextPlayFrameResp, result: {0}", result);
    if (!TurnController::Instance().match()) return;

    const bool hasTurns = resp.frames && !resp.frames->frames.empty();
    if (hasTurns) {
        const auto& frames = resp.frames->frames;
        Debug::LogFormat("HandleNextPlayFrameResp, {0} - {1}, Count:{2}", frames.front().frame_num,
                         frames.back().frame_num, frames.size());
        Queue(*resp.frames);
    } else {
        Debug::LogWarning("No frame in msg PlayFrame.");
    }
    MatchMsgCenter& center = MatchMsgCenter::Instance();
    if (result == msg::ErrorID::SUCCESS) center.OnCaughtUp();
    // The server has more turns, so the client requests them. If this response was empty, the client waits for the
    // time-out first. Otherwise, empty responses could follow each other without a pause.
    if (result == msg::ErrorID::GAME_NEXT_CONTINUE && hasTurns) center.OnMoreTurns();
}

void HandleFrameSyncBroadcast(const PackPtr& pack) {
    const auto sync = pack->Deserialize<msg::BroadcastFrameSync>();
    if (SyncCheck* const check = TurnController::Instance().syncCheck()) check->HandleFrameSync(sync);
}

void HandleGameHandShake(const PackPtr& pack) {
    NetworkManager::Current()->OnHandshake(NetworkConnType::eGameServer, pack);
}

void LogoutRespHandle(const PackPtr& pack) {
    using enum msg::LogoutType;
    const auto resp = pack->Deserialize<msg::LogoutResp>();
    const auto type = static_cast<msg::LogoutType>(resp.type);
    Debug::LogFormat("LogoutRespHandle(Game), result:{0} type:{1}", static_cast<msg::ErrorID>(resp.result), type);

    const bool isLineLost = type == LOGOUT_SERVER_OFFLINE || type == LOGOUT_HEARTBEAT || type == LOGOUT_SOCKET_ERROR;
    if (isLineLost || type == LOGOUT_GAME_READY_TIMEOUT) {
        if (NetworkConn* const conn = NetworkManager::Current()->m_gameConn()) {
            conn->SetEventState(NetworkEvent::disconnected, EnumText(type));
        }
        return;
    }
    MatchMsgCenter::Instance().WaitExitGame();
}

}  // namespace

GameMsgHandler::GameMsgHandler() {
    using enum msg::MsgID;
    const std::pair<msg::MsgID, MsgHandler::Handle> table[] = {
        {EnterGameSrvRespID, [](const PackPtr& pack) { MatchMsgCenter::Instance().OnEnterGameSrv(pack); }},
        {GameBeginRespID, [](const PackPtr& pack) { MatchMsgCenter::Instance().HandleGameBeginResp(pack); }},
        {InstructionBroadcastID, [](const PackPtr& pack) { MatchMsgCenter::Instance().HandleBroadcast(pack); }},
        {PlayFrameID, HandleNewTurn},
        {NextPlayFrameRespID, HandleNextPlayFrameResp},
        {BroadcastFrameSyncID, HandleFrameSyncBroadcast},
        {GatewayHandshakeRespID, HandleGameHandShake},
        {LogoutRespID, LogoutRespHandle},
    };
    for (const auto& [id, handle] : table) {
        m_subscriptions.push_back(Links::Instance().gameHandler.RegisterHandler(id, handle));
    }
}

}  // namespace hc
