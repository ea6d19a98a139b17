#include "client/session/match/MatchMsgCenter.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/net/Pack.h"
#include "client/session/Client.h"
#include "client/session/GameManager.h"
#include "client/session/IMatchPresenter.h"
#include "client/session/NetLoading.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/TellScreens.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/DesyncLog.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/ResultScreen.h"
#include "client/session/match/TurnController.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Converter.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using msg::ErrorID;
using msg::MsgID;

constexpr double kSecondsBeforeJoining = 3;
constexpr uint32_t kLongestCountdown = 300;  // seconds; a server may send any number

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

// Returns whether the announced match is already running.
bool IsRejoining(const msg::NotifyGameStart* notice) {
    return notice && notice->rejoin == 1;
}

bool IsKnownRole(uint32_t id) {
    return ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas.Find(id) ||
           ConfigManager::GetConfig<NPCDataConfig>()->GetConfigData(id);
}

// Returns whether this account takes part, and this client's tables have all roles. Otherwise the engine would run a
// match without this player, or with players who have neither attributes nor models.
bool HasPlayableLineUp(const msg::MatchDetailData& data) {
    if (data.match_type == msg::MatchType::MT_SPECALTRIN) return true;  // the drill's table row has the players
    for (const msg::PlayerData& person : data.role_players) {
        if (!std::ranges::all_of(person.roles, IsKnownRole, &msg::RoleInfoCore::id)) return false;
    }
    for (const msg::NpcPlayerData& computer : data.npc_players) {
        if (!std::ranges::all_of(computer.npc_roles, IsKnownRole, &msg::NpcRoleInfo::npc_role_id)) return false;
    }
    const auto* const us = FindBy(data.role_players, &msg::PlayerData::acc_id, MainPlayer::Instance().AccountID());
    return us && !us->roles.empty();
}

// Messages whose bodies are passed to the hall's scripts unchanged.
constexpr std::pair<MsgID, const char*> kForScripts[] = {
    {MsgID::DestroyRoomID, "RoomByTypeCtrl.DestroyRoomHander"},
    {MsgID::NotifyMatchInfoID, "GameProcessUtil.HandleMatchInfo"},
    {MsgID::NotifySelectFightRoleID, "GameProcessUtil.SelectFightRoleHandle"},
    {MsgID::MatchOverID, "GameProcessUtil.OnMatchOver"},
    {MsgID::NotifyEntryPrePareID, "GameProcessUtil.HandleNotifyEntryPrepareResp"},
};

bool IsForScripts(const PackPtr& pack) {
    return std::ranges::any_of(kForScripts, [&](const auto& known) { return known.first == pack->MessageID; });
}

// Returns how many seconds the players have left to choose their roles. A server may send only one of the two numbers.
// Without both, the choice may take long.
uint32_t TimeToChoose(const msg::NotifyMatchInfo& match) {
    return match.remain_time != 0 ? match.remain_time : match.time != 0 ? match.time : kLongestCountdown;
}

// Returns whether the messages after this one in the queue are out of date.
bool EndsTheQueue(MsgID id) {
    return id == MsgID::DestroyRoomID || id == MsgID::MatchOverID;
}

}  // namespace

MatchMsgCenter::MatchMsgCenter() = default;

MatchMsgCenter::~MatchMsgCenter() {
    m_join.Stop();
}

void MatchMsgCenter::set_match(GameMatch* match) {
    if (m_match) m_earlierMatches.push_back(Describe(*m_match));
    m_match = match;
    m_result.reset();
    m_reports = 0;
    m_answer.reset();
    set_phase(match ? MatchPhase::loading : MatchPhase::none);
}

void MatchMsgCenter::set_notifyGameStart(msg::NotifyGameStart notice) {
    m_notifyGameStart = std::make_unique<msg::NotifyGameStart>(std::move(notice));
}

void MatchMsgCenter::OnLogout() {
    m_processQueue.clear();
    m_unanswered.clear();
    StopJoining();
    set_phase(MatchPhase::none);
}

// ---- time-outs and wait screens

void MatchMsgCenter::Update(float seconds) {
    ReadQueue();
    NetworkManager* const network = NetworkManager::Current();
    network && network->line().isNoticeShown() ? m_box.Hide() : m_box.Keep();
    TellOfWait();
    UpdateInputBlock();
    // While the match needs the platform, but the connection to the platform is lost, no time-out runs here.
    // PlatformLine has its own time-out.
    const bool isWaiting = (isPlatformHere() || !needsPlatform()) && (phase() != MatchPhase::playing || isRelayed());
    if (!isWaiting || !m_progress.AdvanceTimeout(seconds, !m_processQueue.empty())) return;
    Debug::LogWarningFormat("Time-out {1} in the match phase {0}", phase(), m_progress.timeouts());
    if (!m_progress.isHopeless()) return AskAgain();
    if (!m_progress.hasPlayed()) return GiveUp(m_progress.failureTextKey());
    // If a match is running, the client tries to reconnect until the player leaves.
    using CommonFunction::GetConstString;
    if (!m_box.isOpen()) Tell(GetConstString(m_progress.failureTextKey()), WayToHall(), GetConstString("PAUSE_LEAVE"));
    ConnectGameServer();
}

void MatchMsgCenter::AskAgain() {
    switch (phase()) {
        case MatchPhase::entering:
            return ConnectGameServer();
        case MatchPhase::beginning:
            // A server may count these requests, and begin the match before everybody has loaded it.
            if (m_loadingAccounts.empty()) GameMsgSender::SendGameBegin();
            return;
        case MatchPhase::reporting:
            return SendExitGameReq(result());
        default:
            if (m_progress.timeouts() > 1) return NetworkManager::Current()->ReconnectToPS();
            m_isEntryConfirmed ? AskForTurns() : ConnectGameServer();
    }
}

void MatchMsgCenter::set_phase(MatchPhase phase) {
    if (m_progress.set_phase(phase)) m_box.Close();
    if (phase == MatchPhase::none) {
        m_notifyGameStart.reset();
        m_earlyBegin.reset();
        m_loadingAccounts.clear();
    }
    MainPlayer::Instance().inPvpJoining =
        phase >= MatchPhase::entering && phase <= MatchPhase::catchingUp && IsRejoining(m_notifyGameStart.get());
}

// Returns whether the turns come from a game server. In other matches they come from this process, which may be paused.
bool MatchMsgCenter::isRelayed() const {
    return m_match && m_match->isPVP() && TurnController::Instance().playMode() != TurnPlayMode::Replay;
}

bool MatchMsgCenter::isPlatformHere() {
    const NetworkManager* const network = NetworkManager::Current();
    return network && network->connPlat && PlatNetwork::Instance().plat_entered;
}

bool MatchMsgCenter::needsPlatform() const {
    return !m_match || m_match->isPVP() || isMatchOver();
}

bool MatchMsgCenter::needsGameServer() const {
    return phase() < MatchPhase::dismissed && !isMatchOver();
}

// Shows the wait screen while the game server doesn't respond, or while the client catches up and neither the match nor
// a loading screen is visible. Hides it while a message box is open. While the connection to the platform is lost,
// PlatformLine uses the wait screen, and hides it when the platform is back. A match that has missed turns shows it
// again in the same frame, so that the player doesn't see the match stand still.
void MatchMsgCenter::TellOfWait() {
    const bool isWaiting = phase() >= MatchPhase::returning && phase() <= MatchPhase::playing;
    const bool isSilent = isWaiting && m_progress.timeouts() > 0;
    const bool isUnseen =
        ClientStatus::Instance().isCatchingUp && !Client::Current()->presenter().isLoadingScreenOpen();
    m_isRecovering = m_isRecovering && phase() >= MatchPhase::returning && phase() <= MatchPhase::catchingUp;
    const bool isHeld =
        isRelayed() && m_match->running && !serverResponsed() && (isSilent || isUnseen || m_isRecovering);
    const bool isShown = isHeld && isPlatformHere() && !m_box.isOpen();
    NetLoading* const waitScreen = NetLoading::Current();
    const bool wasShown = std::exchange(m_isWaitScreenShown, isShown);
    const char* const words = isSilent ? "MATCH_SERVER_ASKED" : "MATCH_CATCHES_UP";
    if (waitScreen && isShown) waitScreen->Show(CommonFunction::GetConstString(words), isUnseen);
    if (waitScreen && wasShown && !isShown) waitScreen->Hide();
}

// Blocks input after the player has requested a match, until it loads or a message explains why it doesn't, so that he
// can't request another one. If the match waits for him to reach the hall, input isn't blocked.
void MatchMsgCenter::UpdateInputBlock() {
    UIWait* const wait = UIWait::Current();
    using enum MatchPhase;
    const bool isComing = phase() == granted || phase() == entering || (phase() == joining && IsMatchLoading());
    const bool isHeld = !m_match && isComing;
    const bool wasHeld = std::exchange(m_isInputBlocked, isHeld);
    if (wait && isHeld) wait->ShowWait(true, -1, -1);
    if (wait && wasHeld && !isHeld) wait->StopWait();
}

// ---- the message queue

void MatchMsgCenter::AddProcessPack(const PackPtr& pack) {
    Debug::LogFormat("=====AddProcessPack->the pack messageID:{0},current ProcessQueue Count:{1}", pack->MessageID,
                     m_processQueue.size());
    m_processQueue.push_back(pack);
}

void MatchMsgCenter::ReadQueue() {
    if (PlatNetwork::Instance().isAccountPending()) return;  // messages about matches wait until the account is filled
    while (!m_processQueue.empty() && IsInGame() && !IsSceneLoading() && !IsMatchLoading()) {
        const PackPtr pack = std::move(m_processQueue.front());
        m_processQueue.pop_front();
        CatchAndLog([&] { ProcessPack(pack); });
        if (EndsTheQueue(pack->MessageID)) m_processQueue.clear();
        Debug::LogFormat("====Left Process Pack Count:{0}====", m_processQueue.size());
    }
}

void MatchMsgCenter::ProcessPack(const PackPtr& pack) {
    ClientStatus::Instance().messageArrival = pack->arrivedAt;
    const MsgID id = pack->MessageID;
    if (id == MsgID::NotifyGameStartID) return GameStartHandler(pack->Deserialize<msg::NotifyGameStart>());
    if (id == MsgID::ExitGameRespID) return ExitGameRespHandler(pack);
    for (const auto& [known, script] : kForScripts) {
        if (known == id) TellScreens::Script(script, pack->BodyBuffer.GetByteBuffer());
    }
    using enum MatchPhase;
    if (id == MsgID::NotifyMatchInfoID)
        AwaitAnnouncement(preparing, TimeToChoose(pack->Deserialize<msg::NotifyMatchInfo>()));
    if (id == MsgID::NotifyEntryPrePareID)
        AwaitAnnouncement(preparing, pack->Deserialize<msg::NotifyEntryPrePare>().prepare_time);
    // Players may choose one after the other, each with the whole countdown.
    if (id == MsgID::NotifySelectFightRoleID && phase() == preparing &&
        pack->Deserialize<msg::NotifySelectFightRole>().result == 0)
        m_progress.Postpone(m_countdown);
    // The match was called off before its announcement.
    if (isAnnouncementDue() && EndsTheQueue(id)) set_phase(none);
}

// ---- until the announcement

// Handles the answer to a request for a match. Career sections and drills have no room where players meet: if the
// platform accepts the request, it announces the match next.
void MatchMsgCenter::HandleCreateRoomResp(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::CreateRoomResp>();
    const bool isMatch =
        resp.league_type == msg::LeagueType::LT_CAREER || resp.league_type == msg::LeagueType::LT_PRACTISE;
    if (resp.result == 0 && isMatch) AwaitAnnouncement(MatchPhase::granted, 0);
}

bool MatchMsgCenter::isAnnouncementDue() const {
    return phase() == MatchPhase::granted || phase() == MatchPhase::preparing;
}

// Waits for the announcement of a match that the platform has promised. `countdown` is the platform's own countdown in
// seconds, and extends the time-out.
void MatchMsgCenter::AwaitAnnouncement(MatchPhase phase, uint32_t countdown) {
    if (m_progress.phase() > phase) return;
    set_phase(phase);
    m_countdown = static_cast<float>(std::min(countdown, kLongestCountdown));
    m_progress.Postpone(m_countdown);
}

// ---- from the announcement to the game server

void MatchMsgCenter::GameStartHandler(msg::NotifyGameStart notice) {
    Debug::Log("1927  GameStartHandler");
    // Messages that have arrived together with the announcement are about what has led to this match. For example, a
    // platform may close the room.
    std::erase_if(m_processQueue, IsForScripts);
    StopJoining();
    if (isAnnouncementDue()) set_phase(MatchPhase::none);  // the announcement has arrived
    if (!notice.match_data) notice.match_data.emplace();
    const msg::MatchDetailData& data = *notice.match_data;
    const std::pair id(data.room_id, data.random_seed);
    // After each loss of the connection, the platform announces again every match that the player has left.
    const bool isOther = m_match && IsRejoining(&notice) && Describe(*m_match).id != id;
    if (isOther && FindBy(m_earlierMatches, &PlayedMatch::id, id)) return;
    if (m_match && !data.room_id.empty() && data.room_id != m_match->config().room_id()) {
        // The platform announces a different match, so the match that is still running here can't continue.
        BackToHallByMatch(m_match);
    }

    const bool isPvP = data.isPvP == 1;
    const bool isRejoin = IsRejoining(&notice);
    // Later offline matches use this turn length, too. So an invalid length of 0 isn't stored.
    if (!isPvP && data.update_interval != 0) {
        GameManager::Instance().TURN_LENGTH = static_cast<float>(data.update_interval) / 1000;
    }
    set_notifyGameStart(std::move(notice));
    if (!isPvP && isRejoin && !m_match) {
        // The platform announces an offline match again, but this client no longer has it, for example after a restart.
        // The turns of an offline match are stored nowhere else. So the match can't continue, and its end is reported.
        ReportMissingMatch(msg::ExitMatchType::EMT_END);
        return set_phase(MatchPhase::none);
    }
    const bool isKnown = m_match && isRejoin;  // then the announcement may leave out the players
    if (!isKnown && !HasPlayableLineUp(*m_notifyGameStart->match_data)) {
        Debug::LogError("A match was announced without this account, or with roles that are unknown here.");
        return GiveUp();
    }
    if (phase() >= MatchPhase::failed) return;
    if (isMatchOver()) return SendMatchResult();
    // An offline match loses no turns when the connection to the platform is lost. So it keeps its in-process server. A
    // new server would number the turns from 1 again.
    m_match && !isPvP ? EnterMatch() : ConnectGameServer();
}

void MatchMsgCenter::ConnectGameServer() {
    set_phase(MatchPhase::entering);
    const msg::NotifyGameStart& notice = *m_notifyGameStart;
    const auto endpoint = notice.end_point_list.empty() ? msg::GatewayEndpoint() : notice.end_point_list.front();
    Debug::LogFormat("ConnectGameServer ip:{0} port:{1}", endpoint.ip, endpoint.port);
    GameManager::Instance().set_gameServerId(notice.relay_id);
    GameManager::Instance().setSecretKey(notice.secret_key);

    NetworkManager& network = *NetworkManager::Current();
    network.m_gameConnType = endpoint.protocol;
    if (notice.match_data->isPvP != 1) return network.ConnectToVGS();
    if (endpoint.ip.empty()) Debug::LogError("try to connect PVP game,but Ip-Address is emptry,check it Please");
    network.ConnectToGS(endpoint.ip, endpoint.port, uint64_t{notice.relay_id} << 32);
}

void MatchMsgCenter::OnGameServerConn(NetworkConnType type) {
    if (type != NetworkConnType::eGameServer && type != NetworkConnType::eVirtualServer) return;
    Debug::LogFormat("OnGameServerConn {0}", GameManager::Instance().gameServerId());
    GameMsgSender::SendEnterGameSrv(m_notifyGameStart ? m_notifyGameStart->session_id : "");
}

// ---- entering

void MatchMsgCenter::OnEnterGameSrv(const PackPtr& pack) {
    const auto result = static_cast<ErrorID>(pack->Deserialize<msg::EnterGameSrvResp>().result);
    Debug::LogFormat("enter game srv resp {0}", result);
    if (phase() != MatchPhase::entering) return;
    if (result == ErrorID::LOGIN_GAME_OVER || result == ErrorID::LOGIN_SERVER_CLOSED) {
        Debug::Log("reconnect while in match failed");
        return GiveUp("STR_PVP_DISCONNECT");
    }
    // Servers may use codes that we don't know. Only the arrival of turns shows whether such a code meant success.
    m_isEntryConfirmed = result == ErrorID::SUCCESS;
    ++m_enterCount;
    EnterMatch();
}

// Continues from where the match is now: creates it, waits for it to load, asks to begin it, or requests the missing
// turns.
void MatchMsgCenter::EnterMatch() {
    if (m_match && m_match->running) return AskForTurns();
    if (m_match) return IsMatchLoading() ? set_phase(MatchPhase::loading) : AskToBegin();
    if (!m_notifyGameStart || !m_notifyGameStart->match_data) return;

    const msg::NotifyGameStart notice = *m_notifyGameStart;
    if (!IsRejoining(&notice)) {
        Debug::Log("1927 -  not rejoin game return");
        if (IsInHall() || notice.match_data->match_type == msg::MatchType::MT_NEWPLAYER) {
            CreateMatch(notice);
            return;
        }
    }
    set_phase(MatchPhase::joining);
    m_join = Scheduler::Instance().StartRoutine(JoinGame(notice));
}

// Waits until the player is in the hall, then creates the match. Used if the match has begun without us, or was
// announced outside the hall.
Routine MatchMsgCenter::JoinGame(msg::NotifyGameStart notice) {
    while (IsSceneLoading() || !IsInHall()) co_await NextFrame();
    Client& client = *Client::Current();
    client.set_curClientState(ClientState::gameLoading);
    co_await WaitRealSeconds(kSecondsBeforeJoining);
    if (!CreateMatch(notice)) {
        client.set_curClientState(ClientState::none);
    } else if (m_match->isPVP()) {  // an offline match has no turns to catch up with
        MatchReplayer::Instance().Initialize(*m_match, false);
        MatchReplayer::Instance().OnReplayBegin();
    }
}

void MatchMsgCenter::StopJoining() {
    if (m_join.done()) return;
    m_join.Stop();
    if (!m_match && IsMatchLoading()) Client::Current()->set_curClientState(ClientState::none);
}

bool MatchMsgCenter::CreateMatch(const msg::NotifyGameStart& notice) {
    const bool isMade =
        Client::Current()->CreateNewMatch(*notice.match_data, notice.diff_data ? &*notice.diff_data : nullptr);
    if (!isMade) GiveUp();
    return isMade;
}

// ---- beginning

// Asks the server to begin the match. If the connection was lost while the match loaded, this happens later, when the
// game server has let us in again.
void MatchMsgCenter::OnMatchLoaded() {
    if (phase() == MatchPhase::loading) AskToBegin();
}

void MatchMsgCenter::AskToBegin() {
    set_phase(MatchPhase::beginning);
    m_loadedAt = Clock::Seconds();
    if (TurnController::Instance().playMode() == TurnPlayMode::Replay) return BeginMatch({});
    GameMsgSender::SendGameBegin();
    if (const auto resp = std::exchange(m_earlyBegin, nullptr)) HandleBegin(*resp);
}

// While another player loads the match, the server can't begin it yet, so the client waits longer. But his client may
// hang, and report the same progress for ever.
void MatchMsgCenter::HandleLoadProgress(const PackPtr& pack) {
    constexpr uint32_t kLoaded = 100;
    constexpr double kMostPatience = 180;
    const auto report = pack->Deserialize<msg::PVPLoadProgressBroadcast>();
    if (phase() == MatchPhase::none || report.acc_id == MainPlayer::Instance().AccountID()) return;
    if (report.progress < kLoaded) {
        m_loadingAccounts.insert(report.acc_id);
    } else {
        m_loadingAccounts.erase(report.acc_id);
    }
    if (phase() == MatchPhase::beginning && Clock::Seconds() - m_loadedAt < kMostPatience) m_progress.ResetTimeout();
}

void MatchMsgCenter::HandleGameBeginResp(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::GameBeginResp>();
    if (m_match && m_match->running) return;
    if (m_match && Client::Current()->curClientState() == ClientState::gaming) return HandleBegin(resp);
    // The server has begun the match without this client, which is still entering or loading it.
    if (phase() >= MatchPhase::entering && phase() <= MatchPhase::loading) {
        m_earlyBegin = std::make_unique<msg::GameBeginResp>(resp);
    }
}

void MatchMsgCenter::HandleBegin(const msg::GameBeginResp& resp) {
    BeginMatch(resp);
    if (!m_match || !isRelayed() || phase() >= MatchPhase::failed) return;
    if (std::string why = DesyncLog::RefusalText(static_cast<ErrorID>(resp.result), *m_match); !why.empty()) {
        End(MatchPhase::failed);
        Tell(std::move(why), WayToHall());
    } else if (phase() == MatchPhase::playing) {
        AskForTurns();
    }
}

void MatchMsgCenter::BeginMatch(const msg::GameBeginResp& resp) {
    if (!m_match) return;
    try {
        m_match->Begin(core::conv::Converter::ToCore(resp));
        if (phase() == MatchPhase::beginning) set_phase(MatchPhase::playing);
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("The match can't begin: {0}", exception.what());
        GiveUp();
    }
}

// ---- while the match runs

void MatchMsgCenter::AskForTurns() {
    set_phase(isRelayed() ? MatchPhase::catchingUp : MatchPhase::playing);
    MatchReplayer::RequestFrameInfo();
}

void MatchMsgCenter::OnTurns() {
    if (phase() != MatchPhase::catchingUp && phase() != MatchPhase::playing) return;
    m_progress.ResetTimeout();
    if (m_box.isOpen()) m_box.Close();
}

void MatchMsgCenter::OnMoreTurns() {
    if (phase() != MatchPhase::catchingUp && phase() != MatchPhase::playing) return;
    set_phase(MatchPhase::catchingUp);
    MatchReplayer::Instance().OnMoreToCome();
}

void MatchMsgCenter::OnCaughtUp() {
    if (phase() == MatchPhase::catchingUp) set_phase(MatchPhase::playing);
    if (TurnController::Instance().playMode() == TurnPlayMode::FastReplay) MatchReplayer::Instance().OnReplayEnd();
}

// Requests the turns of a message that was lost. Without them, the match would wait forever.
void MatchMsgCenter::OnTurnsMissing() {
    if (phase() == MatchPhase::playing) AskForTurns();
}

void MatchMsgCenter::HandleBroadcast(const PackPtr& pack) {
    const auto broadcast = pack->Deserialize<msg::InstructionBroadcast>();
    if (m_match) return Client::Current()->presenter().OnBroadcast(broadcast.id, broadcast.char_id);
    Debug::LogWarningFormat("HandleBroadcast, match view is null. CurScene:{0}", Scenes::Instance().active());
}

void MatchMsgCenter::HandleOutSync(const PackPtr& pack) {
    if (!m_match || !m_match->isSyncCheck) return;
    DesyncLog::LogDesync(pack->Deserialize<msg::NotifyOutSync>().frameNum, *m_match);
}

// Called when the connection to the platform was restored. If the platform still knows the match, it announces the
// match again, and the client waits for that. Career and practice matches are never announced again. If such a match is
// over, the client sends its result now.
void MatchMsgCenter::OnEnterPlat() {
    if (!m_match || phase() >= MatchPhase::failed) return;
    const core::LeagueType league = m_match->leagueType();
    const bool isAnnouncedOnlyOnce = league == core::LeagueType::LT_CAREER || league == core::LeagueType::LT_PRACTISE;
    if (m_match->isPVP() ? isRelayed() : !isAnnouncedOnlyOnce) {
        Debug::LogFormat("Wait NotifyGameStart, LeagueType:{0}", league);
        set_phase(MatchPhase::returning);
        m_isRecovering = true;
    } else if (isMatchOver()) {
        SendMatchResult();
    }
}

}  // namespace hc
