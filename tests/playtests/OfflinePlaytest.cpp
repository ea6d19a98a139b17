// Matches on the in-process server.
#include <gtest/gtest.h>

#include <set>

#include "client/common/GlobalConst.h"
#include "client/halltables/PractiseConfig.h"
#include "client/session/Client.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/objects/World.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Plays a match until it is over, and records its state at that moment. A later state couldn't be compared: the client
// still plays a few turns, and their number depends on the length of the frames.
struct Ending {
    // Waits for the current match to begin, then lets the client run until the match is over.
    // `play` is optional: the live match gets its input through it, while a replay passes nothing
    // and must reach the same end from its recording.
    explicit Ending(TestClient& client, const std::function<void(int frame)>& play = {}) {
        const GameMatch& match = RunUntilBegun(client);
        int frame = 0;
        // The condition has a side effect: each time RunUntil() checks it, `play` gets the next
        // number, from 0 up, before the end of the match is tested. The values below are read as
        // soon as RunUntil() returns, with no further frame in between.
        const auto isOver = [&] {
            if (play) play(frame++);
            return MatchMsgCenter::Instance().isMatchOver();
        };
        client.RunUntil(isOver, 900, "the match's end");
        turn = match.curTurnID;
        digest = DigestOf(match);
        goals = match.m_homeScore() + match.m_awayScore();
    }

    int32_t turn = 0;
    uint64_t digest = 0;
    int32_t goals = 0;
};

// Depends on the frame number alone, with no randomness. Input is sent on every 20th call, and the
// direction moves on by 7 of 24: frames 0, 20, 40, 60 and 80 give 0, 7, 14, 21 and 4. As 7 and 24
// have no common factor, all 24 directions occur before one repeats. Every fifth input, at frames
// 0, 100, 200 and so on, is also a shot.
void RunAbout(int frame) {
    if (frame % 20 != 0) return;
    GameMsgSender::SendInput(InputDirection{frame / 20 * 7 % 24}, frame % 100 == 0 ? Command::Shoot : Command::None);
}

TEST(offline, APracticeMatchIsPlayedToItsEndAndReplayedTwice) {
    TestClient client;
    SkipToHall(client);
    UseHeadlessPresenter();
    Client::Current()->CreateLocalGame(msg::MatchType::MT_NORMAL, msg::LeagueType::LT_PRACTISE, {1001, 1005, 1009});
    client.RunUntil([] { return Client::Current()->mCurMatch(); }, 1);
    // The three chosen roles, and three rivals that the client adds.
    EXPECT_EQ(Client::Current()->mCurMatch()->playerMgr->GetPlayerCount(), 6);
    MatchReplayer& replayer = MatchReplayer::Instance();
    replayer.Initialize(*Client::Current()->mCurMatch(), true);

    const Ending live(client, RunAbout);
    client.Note(Format("{0} turns, {1} points, digest {2}", live.turn, live.goals, live.digest));
    // Without a score, equal digests would say nothing about whether shots and points are replayed
    // correctly.
    EXPECT_GT(live.goals, 0);
    EXPECT_FALSE(MatchMsgCenter::Instance().matchResultSent());
    replayer.Save();
    replayer.Close();
    replayer.Load();

    // The second round shows that a replay neither uses up the loaded data nor leaves something
    // behind that changes the next one.
    for (int time = 1; time <= 2; ++time) {
        Client::Current()->Reset();
        replayer.Replay();
        // No input function is passed here, so every input has to come from the replayer.
        const Ending again(client);
        EXPECT_EQ(again.turn, live.turn) << time;
        EXPECT_EQ(again.digest, live.digest) << time;
    }
}

TEST(offline, AllTurnsReachTheMatchFromTheFirstOn) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.isSeen = false});
    client.Run(10);
    // The match plays 20 turns per second, so ten seconds make 200. The other tests here count on
    // the same pace.
    EXPECT_NEAR(match.curTurnID, 200, 2);
    EXPECT_EQ(TurnController::Instance().turns().front().frame_num, 1u);
    EXPECT_EQ(World::Instance().timeScale, 1);
}

TEST(offline, PausedMatchStaysPausedInBackground) {
    TestClient client;
    const GameMatch& match = AnnounceOfflineMatch(client, {.isSeen = false});
    Client& game = *Client::Current();
    client.Run(2.5);
    // Pausing twice must count as one pause; mPauseTimes() is checked for that below.
    for (int i = 0; i < 2; ++i) game.set_pause(true);
    const int32_t turn = match.curTurnID;
    client.GoToBackground(5);
    client.Run(3);
    EXPECT_EQ(World::Instance().timeScale, 0);
    // One turn may already have been under way when the pause began, hence the 1.
    EXPECT_LE(TurnController::Instance().turnManager()->curServerTurnID(), turn + 1);

    game.set_pause(false);
    client.Run(1);
    // One second of play is 20 turns, plus the one that may have been under way.
    EXPECT_NEAR(match.curTurnID, turn + 21, 2);
    ASSERT_EQ(game.mPauseTimes(), 1);
    EXPECT_NEAR(game.mPauseTimestampList[0], 2500, 1);
    // In milliseconds: 5 seconds in the background and 3 in front, all within the one pause. It
    // began after 2.5 seconds, hence the 2500 above.
    EXPECT_NEAR(game.mPauseTimeIntervalList.at(0), 8000, 1);

    game.timeScale = 0.5f;
    game.set_slowMotion(0.5f);
    client.Run(0.5);
    // The two factors multiply: 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(World::Instance().timeScale, 0.25, 0.03);
}

// If time stands still when a frame begins, the frame has a duration of 0, even if a tap then resumes time. No turn may
// be played in such a frame.
TEST(offline, NoTurnIsPlayedInAFrameWithoutLength) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.isSeen = false});
    client.Run(2);
    const int32_t turn = match.curTurnID;
    for (int frame = 0; frame < 10; ++frame) {
        // Set again before every frame, because the client may change the scale itself during a
        // frame.
        World::Instance().timeScale = 0;
        client.Frame();
    }
    EXPECT_EQ(match.curTurnID, turn);
    client.Run(1);
    // The test never restores timeScale, so the client has to. One second is worth about 20 turns;
    // more than that shows that the turns held back meanwhile are caught up.
    EXPECT_GT(match.curTurnID, turn + 20);
}

TEST(offline, MatchPausesWhileProgramIsFrozen) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.isSeen = false});
    client.Run(2);
    const int32_t turn = match.curTurnID;
    client.clock().Advance(60.0);
    client.Run(3);
    // The three seconds after the freeze account for 60 turns, so only about 20, one second's
    // worth, may come from the frozen minute. If it counted in full, there would be some 1260.
    EXPECT_NEAR(match.curTurnID, turn + 80, 5);
}

TEST(offline, AResetEndsALoadingMatchAtOnceAndSparesTheNextOne) {
    TestClient client;
    SkipToHall(client);
    const Client& game = *Client::Current();
    // Resets the client at several moments while the real screens load.
    for (const double seconds : {0.0, 0.1, 0.3, 0.7, 1.0, 1.5, 2.0, 3.0}) {
        SCOPED_TRACE(seconds);
        AnnounceOfflineMatch(client);
        client.Run(seconds);
        Client::Current()->Reset();
        // No frame runs between the reset and these checks, so the match and its server must be
        // gone when Reset() returns.
        EXPECT_FALSE(game.mCurMatch());
        EXPECT_FALSE(VirtualGameServer::Instance());
        // Gives loading steps that were still pending time to finish. They mustn't bring the
        // loading screen back.
        client.Run(3);
        EXPECT_FALSE(client.IsShown("UIChallengeLoading_1(Clone)"));
        UIManager::Current()->JumpToUI(GlobalConst::SCENE_HALL);
        client.Run(3);
    }
    StartOfflineMatch(client);
    client.Run(1);
    EXPECT_TRUE(game.mCurMatch());
}

TEST(offline, AMatchAskedForOutsideTheHallWaitsForItAndPlaysAtItsUsualPace) {
    TestClient client;
    SkipToHall(client);
    const TestPresenter& view = UseHeadlessPresenter();
    SceneManager::Instance().ChangeScene("Welcome");
    client.RunUntilScene("Welcome");
    Client::Current()->CreateLocalGame(msg::MatchType::MT_NORMAL, msg::LeagueType::LT_PRACTISE, {1001});
    client.Run(5);
    EXPECT_FALSE(Client::Current()->mCurMatch());
    SceneManager::Instance().ChangeScene("Hall");
    RunUntilPlaying(client);
    EXPECT_FALSE(view.isHidden);
    // The seconds spent waiting for the hall mustn't be treated as a delay that the match has to
    // catch up.
    EXPECT_EQ(TurnController::Instance().playMode(), TurnPlayMode::Normal);
}

TEST(offline, ComputerPlayersFromTableAreNamedByPositionInRoom) {
    TestClient client;
    SkipToHall(client);
    const GameMatch& match = StartOfflineMatch(
        client, {.league = msg::LeagueType::LT_ROOM, .roles = {1001}, .rivals = {10001, 1002}, .isSeen = false});
    std::string names;
    for (const Player* player : *match.m_awayTeam) names += player->m_name + ';';
    // A semicolon follows each name, so the second rival, 1002, has an empty one. Only 10001 is
    // named by position.
    EXPECT_EQ(names, "PG (CPU);;");
}

TEST(offline, PracticeMatchAvoidsDuplicateRoles) {
    TestClient client;
    SkipToHall(client);
    const std::vector<uint32_t> mine = {1001, 1005, 1009};
    // Counts the different roles on both sides. Three of his own and three rivals make 6 only if
    // no role occurs twice.
    const auto countPeople = [&mine] {
        const auto data = Client::Current()->offline().CreateLocalMatchData(msg::MatchType::MT_NORMAL,
                                                                            msg::LeagueType::LT_PRACTISE, mine);
        std::set<uint32_t> people(mine.begin(), mine.end());
        for (const msg::NpcRoleInfo& rival : data->npc_players.at(0).npc_roles) people.insert(rival.npc_role_id);
        return people.size();
    };
    for (int match = 0; match < 100; ++match) EXPECT_EQ(countPeople(), 6u);

    // If the roster is too short, the same role plays twice.
    for (auto& [id, role] : ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas) role.display = id <= 1002;
    // Of the roles still on display, 1001 is already his own, so 1002 is the only new one: 3 + 1 =
    // 4.
    EXPECT_EQ(countPeople(), 4u);
}

TEST(offline, DrillIsBuiltFromItsTableRow) {
    TestClient client;
    SkipToHall(client, {1005});
    // A reference into the loaded table, so each change to the row below affects the next call of
    // lineUp().
    PractiseData& row = ConfigManager::GetConfig<PractiseConfig>()->configs.GetOrAdd(7);
    row.scene = "3";
    // Writes the line-up as position=role, with an asterisk for players of the away team.
    const auto lineUp = [] {
        const auto data = Client::Current()->offline().CreatePractiseMatchData(msg::MatchType::MT_SPECALTRIN,
                                                                               msg::LeagueType::LT_PRACTISE, 7, 0);
        std::string text = Format("scene {0}:", data->first.scene_id);
        for (const msg::PlayerData& player : data->first.role_players) {
            text += Format(" {0}={1}{2}", player.pos, player.roles.at(0).id, player.is_home_field ? "" : "*");
        }
        return text;
    };
    row.self_id = {1001, 1002};
    row.npc_id = {0, 7, 9};
    // The 0 in npc_id stands for no player and takes no position, so 7 and 9 follow directly after
    // the two home players.
    EXPECT_EQ(lineUp(), "scene 3: 0=1001 1=1002 2=7* 3=9*");
    row.self_id = row.npc_id = {0};
    row.is_activity = 1;
    // With no role in the row and is_activity set, the player's own role 1005 takes the field,
    // without rivals.
    EXPECT_EQ(lineUp(), "scene 3: 0=1005");

    // Both errors must be announced before the calls that log them. Row 8 isn't in the table, and
    // the player owns 1005 but not 1001. Neither request may leave a server behind.
    client.log().ExpectError("PractiseID:8");
    client.log().ExpectError("MainPlayer身上不存在这个球员");
    Client::Current()->CreatePractiseGame(msg::MatchType::MT_SPECALTRIN, msg::LeagueType::LT_PRACTISE, 8, 0);
    Client::Current()->CreateLocalGame(msg::MatchType::MT_NORMAL, msg::LeagueType::LT_PRACTISE, {1001});
    EXPECT_FALSE(VirtualGameServer::Instance());
}

TEST(offline, RoomIdCantMoveReplayFileToOtherFolder) {
    TestClient client;
    MatchReplayer& replayer = MatchReplayer::Instance();
    replayer.SaveMatchReplayData({.match_data = msg::MatchDetailData{.room_id = "../7"}});
    const std::filesystem::directory_iterator file(client.home() / "ReplayData");
    // The slash has become an underscore, so the name stays a single path component inside
    // ReplayData. Only the first 16 characters are compared, up to the closing bracket.
    EXPECT_EQ(file->path().filename().string().substr(0, 16), "ReplayData(.._7)");
    EXPECT_THROW(replayer.Load(), MissingError);
}

TEST(offline, HiddenMatchViewReappearsOnlyAfterShowEnds) {
    TestClient client;
    SkipToHall(client);
    const TestPresenter& view = UseHeadlessPresenter();
    MatchReplayer& replayer = MatchReplayer::Instance();
    GameMatch& match = AnnounceOfflineMatch(client);
    // The replay begins before the match reaches its opening, so the two overlap, and the replay
    // ends first.
    replayer.OnReplayBegin();
    client.RunUntil([&] { return match.curState() == MatchStateType::eOpening; }, 5, "the opening");
    replayer.OnReplayEnd();
    client.Frame();
    // The end of the replay alone mustn't reveal the view, because the opening is still running.
    EXPECT_TRUE(view.isHidden);
    RunUntilPlaying(client);
    EXPECT_FALSE(view.isHidden);
}

}  // namespace
}  // namespace hc
