#include "client/session/Client.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/GameManager.h"
#include "client/session/HeadlessPresenter.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/ISyncReports.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/session/match/TraceArchive.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "schema/msg/MatchEntry.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

class SyncReports : public ISyncReports {
    void SendTurnCheckSum(uint32_t turnID, uint16_t digest) override {
        GameMsgSender::SendTurnCheckSum(turnID, digest);
    }
    void SendTurnCheckData(const msg::CheckFrame& frame) override { GameMsgSender::SendTurnCheckData(frame); }
    void SaveTrace(const msg::MatchTraceData& trace, std::string_view roomID) override {
        SaveTraceDataToFile(trace, roomID, MainPlayer::Instance().AccountID(), GlobalConst::PersistentDataPath());
    }
};

int32_t MillisecondsSince(Clock::Duration then) {
    return static_cast<int32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::Now() - then).count());
}

// Starts an offline match that the client has created. `notice` is the announcement that the platform would otherwise
// send.
void StartOffline(msg::NotifyGameStart notice) {
    MatchMsgCenter& center = MatchMsgCenter::Instance();
    center.set_notifyGameStart(std::move(notice));
    center.ConnectGameServer();
}

}  // namespace

Client::Client()
    : m_uiManager(std::make_unique<UIManager>())
    , m_offline(std::make_unique<OfflineMatchData>(static_cast<int32_t>(Clock::Ticks())))
    , m_syncReports(std::make_unique<SyncReports>())
    , m_presenter(std::make_unique<HeadlessPresenter>()) {}

Client::~Client() {
    EndMatch();
    for (int frame = 0; frame < 2; ++frame) FreeEndedMatches();
    m_presenter.reset();
    m_uiManager->Destroy();
}

void Client::set_presenter(std::unique_ptr<IMatchPresenter> presenter) {
    if (m_match) throw Error("A match is being shown.");
    m_presenter = std::move(presenter);
}

Client::State Client::curClientState() const {
    return ClientStatus::Instance().curClientState;
}

void Client::set_curClientState(State state) {
    ClientStatus::Instance().set_curClientState(state);
}

// ---- frames

void Client::Update() {
    const StageTime& time = World::Instance().time();
    const float realSeconds = time.realSeconds();
    FreeEndedMatches();
    // Runs even during a pause, because its time-outs are in real time.
    MatchMsgCenter::Instance().Update(realSeconds);

    AudioManager::Instance().Update();
    // Called twice in a frame, here with real time and below with scaled time. So the delay of a sound runs down at
    // double speed, and also during a pause. The table of sounds allows for that: a delay of 0.4 means 0.2 seconds.
    MatchSoundPlayer::Instance().Update(realSeconds);
    ApplyTimeScale();
    // `delta` is 0 if time stood still when the frame began. Views can't move in such a frame, so they would lag behind
    // any turns that are played now.
    if (isTimeStopped() || time.delta == 0) return;
    m_uiManager->OnUpdate(time.seconds());
    if (m_match && m_match->running) PlayMatch(realSeconds, time.seconds());
    MatchSoundPlayer::Instance().Update(time.seconds());
    GameManager::Instance().Update();
}

void Client::PlayMatch(float realSeconds, float seconds) {
    PlayTurns(realSeconds);
    if (m_match) m_presenter->Update(seconds);
    ApplyTimeScale();
}

// Plays the turns that are due. TurnController::Update() expects frames that are shorter than a turn, so a longer frame
// is split into parts. Otherwise, some turns would always wait, and the views would run faster than the match. While
// the match catches up, the frame isn't split, because one call can then play sixty turns.
void Client::PlayTurns(float realSeconds) {
    TurnController& turns = TurnController::Instance();
    if (turns.playMode() == TurnPlayMode::FastReplay) return turns.Update(realSeconds);
    const float turnLength = static_cast<float>(m_match->config().turnLength()) / 1000;
    // Stops as soon as a turn has paused the match.
    for (float left = realSeconds; left > 0 && !isTimeStopped(); left -= turnLength)
        turns.Update(std::min(left, turnLength));
}

void Client::ApplyTimeScale() const {
    World::Instance().timeScale = isTimeStopped() ? 0 : timeScale * TurnController::Instance().speed() * m_slowMotion;
}

void Client::LateUpdate() {
    if (m_match) m_presenter->LateUpdate(World::Instance().time().seconds());
}

void Client::OnLevelWasLoaded(int level) {
    m_uiManager->AfterSceneLoad(level);
    if (!SceneManager::HasCourt(Scenes::Instance().active())) return;
    AudioManager::Instance().Init();
    ResourceLoadManager::Instance().UnloadDependAB();
    onMatchSceneLoaded(level);
}

// ---- starting an offline match

void Client::CreateLocalGame(msg::MatchType matchType, msg::LeagueType leagueType,
                             const std::vector<uint32_t>& mySelectRoles) {
    auto data = m_offline->CreateLocalMatchData(matchType, leagueType, mySelectRoles);
    if (!data) return;
    StartOffline({.match_data = std::move(data)});
    CallScript("GameProcessUtil.OnNotifyGameStart");
}

void Client::CreatePractiseGame(msg::MatchType matchType, msg::LeagueType leagueType, uint32_t practiseID,
                                uint32_t proficiency) {
    auto data = m_offline->CreatePractiseMatchData(matchType, leagueType, practiseID, proficiency);
    if (data) StartOffline({.match_data = std::move(data->first), .diff_data = std::move(data->second)});
}

// ---- the match

bool Client::CreateNewMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData) {
    Debug::LogFormat("CreateNewMatch,matchType:{0},leagueType:{1}", matchData.match_type, matchData.league_type);
    if (m_match) return false;

    const State before = curClientState();
    if (CatchAndLog([&] { return MakeMatch(matchData, diffData); })) return true;
    EndMatch();
    ClientStatus::Instance().curClientState = before;
    return false;
}

bool Client::MakeMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData) {
    // The platform sends only the id of a drill. The rest of its match data is created here.
    std::optional<OfflineMatchData::PractiseMatchData> drill;
    if (matchData.match_type == msg::MatchType::MT_SPECALTRIN && diffData && diffData->practise) {
        drill = m_offline->CreatePractiseMatchData(matchData.match_type, matchData.league_type,
                                                   diffData->practise->practise_id, 0);
        if (!drill) return false;
        drill->first.room_id = matchData.room_id;
    }
    m_match = GameMatchFactory::Instance().CreateMatch(core::conv::Converter::ToCore(drill ? drill->first : matchData));
    if (!m_match) return false;

    m_matchStartTime = Clock::Now();
    TurnController::Instance().set_match(*m_match, *m_syncReports);
    MatchMsgCenter::Instance().set_match(m_match.get());
    return m_presenter->Begin(*m_match);
}

void Client::OnMatchLoaded() {
    set_curClientState(State::gaming);
    GameSystemSateManager::Instance().set_GameState(GameSystemSate::GAME_STATE_GAME);
    MatchMsgCenter::Instance().OnMatchLoaded();
}

void Client::Reset() {
    Debug::Log("Client.Reset");
    ClientStatus::Instance().curClientState = State::none;
    if (NetworkManager* const network = NetworkManager::Current()) {
        // Closes the connection to the match's server. Otherwise, the server would keep the player in the match. When
        // it finally closes the connection, the client would take that for a lost connection.
        m_match ? network->CloseGameServerConn() : network->StopVirtualServer();
    }
    EndMatch();
    m_uiManager->RemoveAll();
    ApplyTimeScale();
    OnRestComplete();
    OnRestComplete.Clear();
}

void Client::EndMatch() {
    m_presenter->End();
    if (m_match) {
        m_match->running = false;
        m_endedMatches.push_back(std::move(m_match));
        MatchMsgCenter::Instance().set_match(nullptr);
        mPauseTimestampList.clear();
        mPauseTimeIntervalList.clear();
        m_lastPauseTime.reset();
    }
    m_pause = false;  // or the hall would stand still, and its loading screen would never close
    m_slowMotion = 1;
    MatchReplayer::Instance().OnMatchEnded();
    TurnController::Instance().Reset();
}

void Client::FreeEndedMatches() {
    for (const auto& match : std::exchange(m_oldMatches, std::exchange(m_endedMatches, {}))) {
        CatchAndLog([&] { match->OnDestroy(); });
    }
}

// ---- time

void Client::set_pause(bool pause) {
    if (m_match && pause != m_pause) NotePause(pause);
    m_pause = pause;
    VirtualGameServer* const server = VirtualGameServer::Instance();
    if (!server) return;
    if (pause) {
        server->Pause();
        ReleaseControls();
    } else {
        server->Resume();
    }
}

void Client::NotePause(bool pause) {
    if (pause) {
        mPauseTimestampList.push_back(MillisecondsSince(m_matchStartTime));
        m_lastPauseTime = Clock::Now();
    } else if (m_lastPauseTime) {
        mPauseTimeIntervalList.push_back(MillisecondsSince(*m_lastPauseTime));
    }
}

void Client::ReleaseControls() const {
    if (!m_match) return;
    for (const Player* player : *m_match->playerMgr) {
        if (player->m_inputDispatcher) player->m_inputDispatcher->AddInput({InputDirection::None, Command::None});
    }
}

}  // namespace hc
