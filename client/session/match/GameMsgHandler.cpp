#include "client/session/match/GameMsgHandler.h"

#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/net/Links.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "schema/Converter.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

// Without a match they are dropped.
void Queue(const msg::PlayFrame& turns) {
    TurnManager* const queue = TurnController::Instance().turnManager();
    if (queue) queue->NewTurn(core::conv::Converter::ToCore(turns).frames);
}

void HandleNewTurn(const PackPtr& pack) {
    Queue(pack->Deserialize<msg::PlayFrame>());
}

void HandleNextPlayFrameResp(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::NextPlayFrameResp>();
    const auto result = static_cast<msg::ErrorID>(resp.result);
    Debug::LogFormat("HandleNextPlayFrameResp, result: {0}", result);
    if (!TurnController::Instance().match()) return;

    bool& isJoining = MainPlayer::Instance().inPvpJoining;
    if (resp.frames && isJoining) {
        const auto& frames = resp.frames->frames;
        if (frames.empty()) return Debug::LogError("No frame in msg PlayFrame.");
        Debug::LogFormat("HandleNextPlayFrameResp, {0} - {1}, Count:{2}", frames.front().frame_num,
                         frames.back().frame_num, frames.size());
    }
    if (resp.frames) Queue(*resp.frames);

    MatchReplayer& replayer = MatchReplayer::Instance();
    if (result == msg::ErrorID::GAME_NEXT_CONTINUE) replayer.OnMoreToCome();
    if (result != msg::ErrorID::SUCCESS) return;
    isJoining = false;  // also when one answer was enough, and no catching up began
    if (replayer.Replaying()) replayer.OnReplayEnd();
}

void HandleFrameSyncBroadcast(const PackPtr& pack) {
    const auto sync = pack->Deserialize<msg::BroadcastFrameSync>();
    if (SyncCheck* const check = TurnController::Instance().syncCheck()) check->HandleFrameSync(sync);
}

void HandleHandShake(const PackPtr& pack) {
    NetworkManager::Current()->OnHandshake(NetworkConnType::eGameServer, pack);
}

void LogoutRespHandle(const PackPtr& pack) {
    using enum msg::LogoutType;
    const auto resp = pack->Deserialize<msg::LogoutResp>();
    const auto type = static_cast<msg::LogoutType>(resp.type);
    Debug::LogFormat("LogoutRespHandle(Game), result:{0} type:{1}", static_cast<msg::ErrorID>(resp.result), type);

    NetworkManager& network = *NetworkManager::Current();
    if (type == LOGOUT_SERVER_OFFLINE || type == LOGOUT_GAME_READY_TIMEOUT) {
        if (NetworkConn* const conn = network.m_gameConn()) {
            conn->SetEventState(NetworkEvent::disconnected, EnumText(type));
        }
        return;
    }
    if (type == LOGOUT_GAME_OVER) MatchMsgCenter::Instance().WaitExitGame();
    network.CloseGameServerConn();
    MatchReplayer& replayer = MatchReplayer::Instance();
    if (!replayer.Replaying()) return;
    if (type == LOGOUT_GAME_OVER) {
        replayer.OnReplayOver();
    } else {
        replayer.OnReplayEnd();
    }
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
        {GatewayHandshakeRespID, HandleHandShake},
        {LogoutRespID, LogoutRespHandle},
    };
    for (const auto& [id, handle] : table) {
        m_subscriptions.push_back(Links::Instance().gameHandler.RegisterHandler(id, handle));
    }
}

}  // namespace hc
