/*
 * Brings a client into a match without the hall's screens, and runs it up to a given point of that
 * match. An offline match is built here as match data and handed to MatchMsgCenter, while ranked
 * and career matches are requested from the platform through Links. Both ways end in
 * RunUntilMade(), which waits for the client's current match. The later waits go through
 * RunUntilMatch(), which looks that match up again at each check.
 */
#include "tests/rig/Matches.h"

#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/net/Links.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/HeadlessPresenter.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchDigest.h"
#include "matchcore/players/Player.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Rooms.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

// Returns the id of the first game mode of this type and this league. If there is none, returns the first of this type.
uint32_t FirstGameModeOf(msg::MatchType type, msg::LeagueType league) {
    // Zero stands for "none found yet", and is also the result if no mode has this type. Say modes
    // 5 and 7 have the type, and only 7 has the league: the result is 7. For a league that neither
    // has, it is 5. The enums of the table and of the messages are different types, so their
    // numbers are compared.
    uint32_t first = 0;
    for (const auto& [id, mode] : ConfigManager::GetConfig<GameModeConfig>()->modes) {
        if (static_cast<int32_t>(mode.matchType) != static_cast<int32_t>(type)) continue;
        if (static_cast<int32_t>(mode.leagueType) == static_cast<int32_t>(league)) return id;
        if (first == 0) first = id;
    }
    return first;
}

// The tables must be read before this, because a special mode is looked up in them. A normal match
// gets mode 0 and a team of rivals, while a special mode gets one role and no rivals here.
msg::MatchDetailData MatchDataOf(const OfflineMatch& setup) {
    const bool isNormal = setup.type == msg::MatchType::MT_NORMAL;
    // With the setup's seed at 1, the match gets exactly the seed of the option: 1 + 7 - 1 = 7. A
    // setup with seed 3 would get 9.
    msg::MatchDetailData data{.match_type = setup.type,
                              .league_type = setup.league,
                              .random_seed = setup.seed + playtestSettings().seed - 1,
                              .game_mode_id = isNormal ? 0 : FirstGameModeOf(setup.type, setup.league),
                              .match_time = setup.seconds,
                              .scene_id = 1,
                              .update_interval = 50};
    for (const uint32_t id : setup.roles) {
        data.role_players.push_back(OfflineMatchData::CreateMyRole(id).value());
        if (!isNormal) break;
    }
    if (isNormal) {
        msg::NpcPlayerData& team = data.npc_players.emplace_back();
        team.npc_id = 1;
        for (const uint32_t id : setup.rivals) team.npc_roles.push_back({.npc_role_id = id});
    }
    // Comes last, so that it sees the complete data and can override any of it.
    if (setup.change) setup.change(data);
    return data;
}

// The condition is a plain function pointer, so the lambdas passed here can't capture anything.
// While there is no current match, the condition counts as not met.
void RunUntilMatch(TestClient& client, bool (*condition)(const GameMatch&), double seconds, std::string_view what,
                   const CallSite& caller) {
    const auto holds = [condition] {
        const GameMatch* const match = Client::Current()->mCurMatch();
        return match && condition(*match);
    };
    client.RunUntil(holds, seconds, what, caller);
}

// Accepts any current match. An earlier one must be gone before this is called, or else it is
// returned at once. The client owns the match.
GameMatch& RunUntilMade(TestClient& client) {
    client.RunUntil([] { return Client::Current()->mCurMatch(); }, 10, "a match");
    return *Client::Current()->mCurMatch();
}

}  // namespace

// The roles must not be empty, because the first becomes the master. The steps build on one
// another: the client starts, the tables are read, the account gets its data, and only then does
// the hall load.
void SkipToHall(TestClient& client, const std::vector<uint32_t>& roles) {
    // Restarts without the version check, because the scene of that check marks the client as a build for an app store.
    // Such a build would log in automatically, with a guest account.
    if (std::exchange(client.setup.firstScene, GlobalConst::SCENE_STARTUP) != GlobalConst::SCENE_STARTUP)
        client.Restart();
    // After a restart there may be no Client for a while, so this is checked before the scene's
    // state.
    const auto isStarted = [] {
        return Client::Current() && ClientStatus::Instance().CurrentSceneState == LoadSceneState::NotLoading;
    };
    client.RunUntil(isStarted, 30, "the client's start");
    ConfigManager& tables = ConfigManager::Instance();
    using enum EnumConfigGroup;
    // All groups are queued first, and then a single wait covers them.
    for (const EnumConfigGroup group : {Common, Hall, Match, Tavik}) tables.QueueParseGroupAsync(group);
    client.RunUntil([&] { return !tables.IsParsing(); }, 30, "the tables");

    MainPlayer& account = MainPlayer::Instance();
    account.set_AccountID("101");
    account.set_Name("Tester");
    for (const uint32_t id : roles) account.AddInviteRoleInList({.id = id, .level = 1, .acc_id = "101"});
    account.set_MasterID(roles.front());

    UIManager::Current()->CreateUIRoot(false);
    UIManager::Current()->DestroyBasePanelObjects();
    SceneManager::Instance().ChangeScene(GlobalConst::SCENE_HALL);
    client.RunUntilScene(GlobalConst::SCENE_HALL);
    // AnnounceOfflineMatch() reads this state to decide whether it still has to come here. Set at
    // the end, it means that everything above is done.
    NetworkManager::Current()->CurrentGameState = NetworkGameState::InGame;
}

// Adds the simulated time before the base class's own loading. With the default of 0, there is no
// extra wait.
Routine TestPresenter::Load() {
    if (loadingSeconds > 0) co_await WaitRealSeconds(loadingSeconds);
    co_await HeadlessPresenter::Load();
}

// Each call installs a new presenter with default settings, and the client owns it. A reference
// from an earlier call, and settings such as holdsResult made through it, don't carry over.
TestPresenter& UseHeadlessPresenter() {
    Client::Current()->set_presenter(std::make_unique<TestPresenter>());
    return static_cast<TestPresenter&>(Client::Current()->presenter());
}

// The Lua function keeps a reference to the client, so the scripts must not call it after the
// client is gone. The script replaces the whole table GameProcessUtil, which afterwards has just
// this one function.
void ShortenWayToHall(TestClient& client) {
    ScriptTable("_G").Set("GoToHall", [&client] {
        client.Note("back to the hall");
        Client::Current()->Reset();
        UIManager::Current()->JumpToUI(GlobalConst::SCENE_HALL);
    });
    LuaScriptMgr::Instance()->DoString(R"(
        function jumpToUI() GoToHall() end
        GameProcessUtil = {ReturnFromMatchOrUISelectRole = jumpToUI})");
}

void SearchRankedMatch(TestClient& client) {
    using enum msg::MsgID;
    constexpr auto kType = msg::MatchType::MT_NORMAL;
    constexpr auto kLeague = msg::LeagueType::LT_QUALIFYING;
    Links& links = Links::Instance();
    const std::string& me = MainPlayer::Instance().AccountID();
    // Subscribes before the first request is sent, so that the announcement can't be missed. The
    // subscription refers to mayChoose, and ends before it because it is declared later.
    bool mayChoose = false;
    const Subscription news = links.onReceived.Add([&](msg::MsgID id) { mayChoose |= id == NotifyMatchInfoID; });
    links.SendToPlatform(CreateRoomReqID,
                         msg::CreateRoomReq{.acc_id = me, .match_type = kType, .league_type = kLeague});
    links.SendToPlatform(StartMatchReqID,
                         msg::StartMatchReq{.acc_id = me, .match_type = kType, .league_type = kLeague});
    client.RunUntil([&] { return mayChoose; }, 10, "the choice of roles");
    // The role can be chosen only once the match info has arrived, hence the wait above.
    links.SendToPlatform(SelectFightRoleID,
                         msg::SelectFightRole{.acc_id = me, .flag = 1, .role_id = MainPlayer::Instance().CaptainID()});
}

GameMatch& AskForRankedMatch(TestClient& client) {
    SearchRankedMatch(client);
    return RunUntilMade(client);
}

// The chapter follows from the section's number: section 101 belongs to chapter 101 / 100 = 1, and
// section 203 to chapter 2.
GameMatch& AskForCareerMatch(TestClient& client, uint32_t section) {
    Links::Instance().SendToPlatform(
        msg::MsgID::CreateRoomReqID,
        msg::CreateRoomReq{.acc_id = MainPlayer::Instance().AccountID(),
                           .match_type = msg::MatchType::MT_NORMAL,
                           .league_type = msg::LeagueType::LT_CAREER,
                           .career = msg::CareerMatchReq{.chapter_id = section / 100, .section_id = section}});
    return RunUntilMade(client);
}

GameMatch* CurrentMatch() {
    return Client::Current() ? Client::Current()->mCurMatch() : nullptr;
}

GameMatch& AnnounceOfflineMatch(TestClient& client, const OfflineMatch& setup) {
    const NetworkManager* const network = NetworkManager::Current();
    // If the client is in the game already, SkipToHall() is left out, and the account keeps the
    // roles it has. The roles in the setup still go into the match data.
    if (!network || network->CurrentGameState != NetworkGameState::InGame) SkipToHall(client, setup.roles);
    // The presenter has to be replaced before the match is made. This also replaces one that a
    // playtest installed earlier, so get the new one from the client if its settings matter.
    if (!setup.isSeen) UseHeadlessPresenter();
    // The match data must be in place before the connection starts, since the call below takes no
    // data itself.
    MatchMsgCenter::Instance().set_notifyGameStart({.match_data = MatchDataOf(setup)});
    MatchMsgCenter::Instance().ConnectGameServer();
    return RunUntilMade(client);
}

GameMatch& StartOfflineMatch(TestClient& client, const OfflineMatch& setup) {
    AnnounceOfflineMatch(client, setup);
    return RunUntilBegun(client);
}

GameMatch& RunUntilBegun(TestClient& client, double seconds, CallSite caller) {
    RunUntilMatch(
        client, [](const GameMatch& match) { return match.running; }, seconds, "the match's begin", caller);
    return *Client::Current()->mCurMatch();
}

void RunUntilPlaying(TestClient& client, double seconds, CallSite caller) {
    const auto isPlaying = [](const GameMatch& match) { return match.curState() == MatchStateType::ePlaying; };
    RunUntilMatch(client, isPlaying, seconds, "play", caller);
}

// The end is read from MatchMsgCenter, not from the match, but the match must still be the
// client's current one for the wait to succeed.
void RunUntilOver(TestClient& client, double seconds, CallSite caller) {
    RunUntilMatch(
        client, [](const GameMatch&) { return MatchMsgCenter::Instance().isMatchOver(); }, seconds, "the match's end",
        caller);
}

// Does nothing if the account has no role in the match, if the ball isn't in play, or if the
// computer steers already. That makes a call in every frame harmless.
void LetComputerSteer(GameMatch& match) {
    Player* const me = match.GetMainRole(MainPlayer::Instance().AccountID());
    if (me && match.curState() == MatchStateType::ePlaying && !me->m_bIsAI()) me->set_operMode(PlayerOperMode::AI);
}

// Starts from a fresh digest each time, so the value depends on this state alone and not on
// earlier calls.
uint64_t DigestOf(const GameMatch& match) {
    MatchDigest digest;
    digest.Fold(match);
    return digest.value();
}

}  // namespace hc
