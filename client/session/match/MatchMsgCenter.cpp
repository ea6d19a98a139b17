#include "client/session/match/MatchMsgCenter.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/net/Links.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/GameManager.h"
#include "client/session/IMatchPresenter.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/SyncComplaints.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "client/ui/Guarded.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Converter.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using msg::ErrorID;
using msg::MsgID;

constexpr double kSecondsBeforeJoining = 3;
constexpr double kSecondsForAnnouncement = 5;

bool IsSceneLoading() {
    return ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading;
}

bool IsMatchLoading() {
    return ClientStatus::Instance().curClientState == ClientState::gameLoading;
}

bool IsInHall() {
    return Scenes::Instance().active() == GlobalConst::SCENE_HALL;
}

bool IsInGame() {
    const NetworkManager* const network = NetworkManager::Current();
    return network && network->CurrentGameState == NetworkGameState::InGame;
}

bool IsKnownRole(uint32_t id) {
    return ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas.Find(id) ||
           ConfigManager::GetConfig<NPCDataConfig>()->GetConfigData(id);
}

// The engine would run a match without us, or with players who have neither attributes nor looks.
bool HasPlayableLineUp(const msg::MatchDetailData& data) {
    if (data.match_type == msg::MatchType::MT_SPECALTRIN) return true;  // its row has the players
    for (const msg::PlayerData& person : data.role_players) {
        if (!std::ranges::all_of(person.roles, IsKnownRole, &msg::RoleInfoCore::id)) return false;
    }
    for (const msg::NpcPlayerData& computer : data.npc_players) {
        if (!std::ranges::all_of(computer.npc_roles, IsKnownRole, &msg::NpcRoleInfo::npc_role_id)) return false;
    }
    const auto* const us = FindBy(data.role_players, &msg::PlayerData::acc_id, MainPlayer::Instance().AccountID());
    return us && !us->roles.empty();
}

// What the hall's scripts take as it came; empty for the two that the session reads itself.
std::string_view ScriptFor(MsgID id) {
    switch (id) {
        case MsgID::DestroyRoomID:
            return "RoomByTypeCtrl.DestroyRoomHander";
        case MsgID::NotifyMatchInfoID:
            return "GameProcessUtil.HandleMatchInfo";
        case MsgID::NotifySelectFightRoleID:
            return "GameProcessUtil.SelectFightRoleHandle";
        case MsgID::MatchOverID:
            return "GameProcessUtil.OnMatchOver";
        case MsgID::NotifyEntryPrePareID:
            return "GameProcessUtil.HandleNotifyEntryPrepareResp";
        default:
            return {};
    }
}

// Whatever stands behind such a message is out of date.
bool EndsTheQueue(MsgID id) {
    return id == MsgID::DestroyRoomID || id == MsgID::MatchOverID || id == MsgID::ExitGameRespID ||
           id == MsgID::NotifyGameStartID;
}

}  // namespace

MatchMsgCenter::MatchMsgCenter() = default;

MatchMsgCenter::~MatchMsgCenter() {
    for (RoutineHandle* task : {&m_drain, &m_join, &m_waitGameStart, &m_waitExitGame, &m_offLineNotice}) task->Stop();
}

void MatchMsgCenter::set_match(GameMatch* match) {
    m_match = match;
    m_result.reset();
    m_exitGameResp.reset();
    m_exitGameRespPack.reset();
    m_matchResultSent = m_serverResponsed = false;
    m_scoreDelta = 0;
    if (match) return;
    m_notifyGameStart.reset();
    m_sessionID.clear();
    m_waitGameStart.Stop();
    m_waitExitGame.Stop();
}

void MatchMsgCenter::set_notifyGameStart(msg::NotifyGameStart notice) {
    m_sessionID = notice.session_id;
    m_notifyGameStart = std::make_unique<msg::NotifyGameStart>(std::move(notice));
}

void MatchMsgCenter::OnLogout() {
    m_processQueue.clear();
    if (!m_join.done() && !m_match && IsMatchLoading()) Client::Current()->set_curClientState(ClientState::none);
    for (RoutineHandle* task : {&m_join, &m_waitGameStart, &m_waitExitGame, &m_offLineNotice}) task->Stop();
    m_notifyGameStart.reset();
}

// ---- the queue

void MatchMsgCenter::AddProcessPack(const PackPtr& pack) {
    Debug::LogFormat("=====AddProcessPack->the pack messageID:{0},current ProcessQueue Count:{1}", pack->MessageID,
                     m_processQueue.size());
    m_processQueue.push_back(pack);
    if (m_drain.done()) m_drain = Scheduler::Instance().StartRoutine(DrainQueue());
}

Routine MatchMsgCenter::DrainQueue() {
    while (!IsInGame()) co_await NextFrame();
    co_await EndOfFrame();
    while (IsSceneLoading() || IsMatchLoading()) co_await NextFrame();
    while (!m_processQueue.empty()) {
        const PackPtr pack = std::move(m_processQueue.front());
        m_processQueue.pop_front();
        Guarded([&] { ProcessPack(pack); });
        if (EndsTheQueue(pack->MessageID)) m_processQueue.clear();
        Debug::LogFormat("====Left Process Pack Count:{0}====", m_processQueue.size());
    }
}

void MatchMsgCenter::ProcessPack(const PackPtr& pack) {
    if (pack->MessageID == MsgID::NotifyGameStartID) return GameStartHandler(pack->Deserialize<msg::NotifyGameStart>());
    if (pack->MessageID == MsgID::ExitGameRespID) return ExitGameRespHandler(pack);
    CallScript(ScriptFor(pack->MessageID), pack->BodyBuffer.GetByteBuffer());
}

// ---- from the announcement to the game server

void MatchMsgCenter::GameStartHandler(msg::NotifyGameStart notice) {
    Debug::Log("1927  GameStartHandler");
    m_join.Stop();
    if (!notice.match_data || !HasPlayableLineUp(*notice.match_data)) {
        Debug::LogError("A match was announced without this account, or with roles that are unknown here.");
        return GiveUp();
    }
    const bool isPvP = notice.match_data->isPvP == 1;
    const bool isRejoin = notice.rejoin == 1;
    const auto endpoint = notice.end_point_list.empty() ? msg::GatewayEndpoint() : notice.end_point_list.front();
    set_notifyGameStart(notice);
    NetworkManager::Current()->m_gameConnType = endpoint.protocol;

    GameManager& game = GameManager::Instance();
    // A length of 0 makes no match, and must not spoil those that the client builds later.
    if (const uint32_t turnLength = notice.match_data->update_interval; !isPvP && turnLength != 0) {
        game.TURN_LENGTH = static_cast<float>(turnLength) / 1000;
    }
    if (!isPvP && isRejoin && !m_match) {
        // Its turns were nowhere but in the client that is gone.
        Links::Instance().SendToPlatform(MsgID::ExitGameReqID,
                                         msg::ExitGameReq{.exit_type = msg::ExitMatchType::EMT_END});
        return;
    }
    if (isMatchOver()) return SendMatchResult();
    // An offline match has lost nothing with the line; a new server would count its turns from the first again.
    if (m_match && !m_match->isPVP() && isRejoin) return;

    MainPlayer::Instance().inPvpJoining = isRejoin;
    Debug::LogFormat("ConnectGameServer ip:{0} port:{1}", endpoint.ip, endpoint.port);
    game.set_gameServerId(notice.relay_id);
    game.setSecretKey(notice.secret_key);
    ConnectGameServer(isPvP, endpoint.ip, endpoint.port, uint64_t{notice.relay_id} << 32);
}

void MatchMsgCenter::ConnectGameServer(bool isPvP, const std::string& ip, uint32_t port, uint64_t convId) {
    if (!isPvP) return NetworkManager::Current()->ConnectToVGS();
    if (ip.empty()) Debug::LogError("try to connect PVP game,but Ip-Address is emptry,check it Please");
    NetworkManager::Current()->ConnectToGS(ip, port, convId);
}

void MatchMsgCenter::OnGameServerConn(NetworkConnType type) {
    if (type != NetworkConnType::eGameServer && type != NetworkConnType::eVirtualServer) return;
    Debug::LogFormat("OnGameServerConn {0}", GameManager::Instance().gameServerId());
    GameMsgSender::SendEnterGameSrv(m_sessionID);
}

void MatchMsgCenter::OnGameServerConnFailed(NetworkConnType type) {
    if (type == NetworkConnType::eGameServer) GiveUp();
}

// There is no way into this match, or none on in it.
void MatchMsgCenter::GiveUp() {
    NetworkManager::Current()->CloseGameServerConn();
    if (MatchReplayer::Instance().Replaying()) MatchReplayer::Instance().OnReplayEnd();
    MainPlayer::Instance().inPvpJoining = false;
    ShowOffLine("", [this] { BackToHallByMatch(m_match); });
}

// ---- entering

void MatchMsgCenter::OnEnterGameSrv(const PackPtr& pack) {
    const auto result = static_cast<ErrorID>(pack->Deserialize<msg::EnterGameSrvResp>().result);
    Debug::LogFormat("enter game srv resp {0}", result);
    if (result != ErrorID::LOGIN_GAME_OVER && result != ErrorID::LOGIN_SERVER_CLOSED) return EnterMatch();
    Debug::Log("reconnect while in match failed");
    GiveUp();
}

void MatchMsgCenter::EnterMatch() {
    if (m_match && m_match->running) {
        return GameMsgSender::SendFrameReq(TurnController::Instance().turnManager()->curServerTurnID() + 1);
    }
    if (m_match) {
        if (!IsMatchLoading()) GameMsgSender::SendGameBegin();
        return;
    }
    if (!m_notifyGameStart || !m_notifyGameStart->match_data || !m_join.done()) return;

    const msg::NotifyGameStart notice = *m_notifyGameStart;
    if (!MainPlayer::Instance().inPvpJoining) {
        Debug::Log("1927 -  not rejoin game return");
        if (IsInHall() || notice.match_data->match_type == msg::MatchType::MT_NEWPLAYER) {
            CreateMatch(notice);
            return;
        }
    }
    m_join = Scheduler::Instance().StartRoutine(JoinGame(notice));
}

// For a match that has begun without us, or that was announced outside the hall.
Routine MatchMsgCenter::JoinGame(msg::NotifyGameStart notice) {
    while (IsSceneLoading() || !IsInHall()) co_await NextFrame();
    Client& client = *Client::Current();
    client.set_curClientState(ClientState::gameLoading);
    if (UIWait* const wait = UIWait::Current()) wait->ShowWait(true, 0, 2 * kSecondsBeforeJoining);
    co_await WaitSeconds(kSecondsBeforeJoining);
    if (UIWait* const wait = UIWait::Current()) wait->StopWait();
    try {
        if (!CreateMatch(notice)) {
            client.set_curClientState(ClientState::none);
        } else if (m_match->isPVP()) {  // the in-process server has no turns to catch up with, and would never say so
            MatchReplayer::Instance().Initialize(*m_match, false);
            MatchReplayer::Instance().OnReplayBegin();
        }
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        client.set_curClientState(ClientState::none);
        NetworkManager::Current()->ReturnToLogin();
    }
}

bool MatchMsgCenter::CreateMatch(const msg::NotifyGameStart& notice) {
    const bool isMade =
        Client::Current()->CreateNewMatch(*notice.match_data, notice.diff_data ? &*notice.diff_data : nullptr);
    if (!isMade) GiveUp();
    return isMade;
}

// ---- beginning

void MatchMsgCenter::HandleGameBeginResp(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::GameBeginResp>();
    if (Client::Current()->curClientState() != ClientState::gaming || !m_match || m_match->running) return;
    BeginMatch(resp);
    if (!m_match) return;
    if (m_match->isPVP()) SyncComplaints::TellOfRefusedBegin(static_cast<ErrorID>(resp.result), *m_match);
    GameMsgSender::SendFrameReq(1);
}

void MatchMsgCenter::BeginMatch(const msg::GameBeginResp& resp) {
    if (!m_match) return;
    try {
        m_match->Begin(core::conv::Converter::ToCore(resp));
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("The match can't begin: {0}", exception.what());
        GiveUp();
    }
}

// ---- while it runs

void MatchMsgCenter::HandleBroadcast(const PackPtr& pack) {
    const auto broadcast = pack->Deserialize<msg::InstructionBroadcast>();
    if (m_match) return Client::Current()->presenter().OnBroadcast(broadcast.id, broadcast.char_id);
    Debug::LogWarningFormat("HandleBroadcast, match view is null. CurScene:{0}", Scenes::Instance().active());
}

void MatchMsgCenter::HandleOutSync(const PackPtr& pack) {
    if (!m_match || !m_match->isSyncCheck) return;
    SyncComplaints::LogOutSync(pack->Deserialize<msg::NotifyOutSync>().frameNum, *m_match);
}

// The platform is back. If it still knows our match, it announces it anew.
void MatchMsgCenter::OnEnterPlat() {
    if (!m_match || m_serverResponsed) return;
    const core::LeagueType league = m_match->leagueType();
    const bool isOurOwn = league == core::LeagueType::LT_CAREER || league == core::LeagueType::LT_PRACTISE;
    if (isOurOwn && !m_match->isPVP()) return;
    Debug::LogFormat("Wait NotifyGameStart, LeagueType:{0}", league);
    if (!m_waitGameStart.done()) Debug::Log("An earlier wait for NotifyGameStart ends.");
    m_waitGameStart.Stop();
    m_notifyGameStart.reset();
    m_waitGameStart = Scheduler::Instance().StartRoutine(WaitGameStart());
}

Routine MatchMsgCenter::WaitGameStart() {
    co_await WaitRealSeconds(kSecondsForAnnouncement);
    // It may have come, and stand in the queue while the match loads.
    while (!m_drain.done()) co_await NextFrame();
    Debug::LogFormat("Wait NotifyGameStart timeout, match exist:{0} matchDetailData:{1} TimeScale:{2}",
                     m_match != nullptr, m_notifyGameStart != nullptr, World::Instance().timeScale);
    if (m_notifyGameStart || m_serverResponsed) co_return;
    ShowOffLine("", [] { NetworkManager::Current()->ReturnToLogin(); });
}

}  // namespace hc
