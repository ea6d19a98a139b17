// Plays on servers that send only what the protocol requires of them. The stand-ins send more, so each test replaces
// their answers. It covers matches and their results.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "stage/objects/SceneObject.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using enum msg::ExitMatchType;
using msg::LeagueType;
using msg::MatchType;
using standin::Line;

class plain : public testing::Test {
protected:
    plain() { EnterHall(client); }

    static MainPlayer& me() { return MainPlayer::Instance(); }
    static MatchMsgCenter& center() { return MatchMsgCenter::Instance(); }

    template <class T>
    void Push(msg::MsgID id, const T& message) {
        client.servers().Push(id, message);
        client.RunUntilDelivered();
    }
    template <class T>
    T LastRequest(msg::MsgID id) {
        client.RunUntilDelivered();
        const auto& all = client.servers().Heard(id);
        return all.empty() ? T() : Decode<T>(all.back());
    }
    TestClient client;
};

// ---- the begin of a match

// The server counts the requests to begin. So the client may not repeat its own while another player still loads.
TEST_F(plain, MatchWaitsForAPlayerWhoLoadsSlowly) {
    UseHeadlessPresenter();
    client.servers().Swallow(GameBeginReqID, 100);
    AskForRankedMatch(client);
    client.RunUntil([] { return center().phase() == MatchPhase::beginning; }, 5, "the loading");
    for (const uint32_t progress : {5, 35, 50, 80}) {
        Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast{.acc_id = "7", .progress = progress});
        client.Run(20);
    }
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 1u);
    Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast{.acc_id = "7", .progress = 100});
    client.Run(11);
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 2u) << "The first request may be lost.";
    Push(GameBeginRespID, msg::GameBeginResp());
    EXPECT_TRUE(CurrentMatch()->running);
}

// The server has begun the match without this client, and doesn't answer its request to begin.
TEST_F(plain, MatchThatBeganWithoutThisClientBeginsOnceLoaded) {
    UseHeadlessPresenter().loadingSeconds = 3;
    client.servers().Swallow(GameBeginReqID, 100);
    const GameMatch& match = AskForRankedMatch(client);
    Push(GameBeginRespID, msg::GameBeginResp());
    EXPECT_FALSE(match.running);
    client.RunUntil([&] { return match.running; }, 4, "the begin");
    client.RunUntilDelivered();
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 1u);
}

// ---- matches that this client can't play

TEST_F(plain, PlatformLearnsThatCareerMatchOrDrillCantBePlayed) {
    client.log().ExpectError("A match was announced without this account");
    const msg::PlayerData stranger{.acc_id = "7", .roles = {{.id = 4242}}};
    struct Case {
        const char* what;
        msg::NotifyGameStart start;
        bool isRefused;
        std::optional<msg::ExitMatchType> report;
    };
    const Case cases[] = {
        {"a lost match, with the least that an announcement must have", {.rejoin = 1}, false, EMT_END},
        {"a lost career match",
         {.rejoin = 1,
          .match_data = msg::MatchDetailData{.match_type = MatchType::MT_NORMAL, .league_type = LeagueType::LT_CAREER}},
         false,
         EMT_END},
        {"a career match with an unknown role",
         {.match_data = msg::MatchDetailData{.match_type = MatchType::MT_NORMAL,
                                             .league_type = LeagueType::LT_CAREER,
                                             .role_players = {stranger},
                                             .room_id = "12"},
          .session_id = "s"},
         true,
         EMT_OPTION},
        {"an unknown drill",
         {.match_data =
              msg::MatchDetailData{.match_type = MatchType::MT_SPECALTRIN, .league_type = LeagueType::LT_PRACTISE},
          .diff_data = msg::MatchDiffDetailData{.practise = msg::PractiseDiffData{.practise_id = 4242}}},
         true,
         EMT_OPTION},
        {"a match between people, which would count as lost",
         {.match_data = msg::MatchDetailData{.match_type = MatchType::MT_NORMAL,
                                             .league_type = LeagueType::LT_QUALIFYING,
                                             .isPvP = 1,
                                             .role_players = {stranger}}},
         true,
         std::nullopt},
    };
    client.log().AllowError("4242");
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const size_t before = client.servers().Heard(ExitGameReqID).size();
        client.servers().Swallow(ExitGameReqID);
        Push(NotifyGameStartID, c.start);
        client.Run(0.5);
        EXPECT_EQ(client.IsShown("PopupMessage"), c.isRefused);
        if (c.isRefused) client.Tap("PopupMessage/Window/OK");
        ASSERT_EQ(client.servers().Heard(ExitGameReqID).size(), before + (c.report ? 1 : 0));
        if (!c.report) continue;
        const auto report = LastRequest<msg::ExitGameReq>(ExitGameReqID);
        EXPECT_EQ(report.exit_type, *c.report);
        EXPECT_EQ(report.session_id, c.start.session_id);
        EXPECT_EQ(report.room_id, c.start.match_data.value_or(msg::MatchDetailData()).room_id);
    }
}

TEST_F(plain, RunningCareerMatchSurvivesABriefSecondAnnouncement) {
    const GameMatch& match = AskForCareerMatch(client);
    RunUntilPlaying(client);
    Push(NotifyGameStartID, msg::NotifyGameStart{.rejoin = 1});
    const int32_t turn = match.curTurnID;
    client.RunUntil([&] { return match.curTurnID > turn + 20; }, 5, "more turns");
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// ---- results

// Some servers answer SUCCESS to all players of a match. Their answers may also lack the statistics.
TEST_F(plain, ResultScreenShowsTheVerdictOfTheMatch) {
    struct Case {
        int32_t home, away;
        msg::ErrorID result;
        const char* verdict;
    };
    using enum msg::ErrorID;
    for (const Case& c : {Case{12, 7, SUCCESS, "Victory!"}, Case{7, 12, SUCCESS, "Defeat"},
                          Case{12, 7, MATCH_LOSE, "Defeat"}, Case{7, 12, MATCH_LOSE, "Defeat"}}) {
        SCOPED_TRACE(Format("{0}:{1} {2}", c.home, c.away, c.result));
        GameMatch& match = StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}});
        match.set_m_homeScore(c.home);
        match.set_m_awayScore(c.away);
        Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(c.result),
                                               .match_type = MatchType::MT_NORMAL,
                                               .league_type = LeagueType::LT_ROOM,
                                               .exit_type = EMT_END});
        client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
        client.Run(0.6);
        client.Picture(Format("verdict_{0}_{1}", c.home, c.result));
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Verdict")), c.verdict);
        EXPECT_FALSE(client.IsShown(In("UIChallengeResult", "Board"))) << "It would be empty.";
        LeaveResults(client);
    }
}

TEST_F(plain, BoxScoreNamesPlayersWithoutTheirLevels) {
    RunScript(Format(R"(TopPanelManager:CloseAll() -- as after a match
        local screen = TopPanelManager:Open("UIChallengeResult")
        screen.hasBoxScore = true
        screen.pack = protobuf.encode({0}, {{
            match_type = MatchType.MT_NORMAL, league_type = LeagueType.LT_ROOM,
            home_data = {{{{role_id = 1005, name = "Ann"}}}}, away_data = {{{{role_id = 1004}}}}}}))",
                     static_cast<int>(ExitGameRespID)));
    client.RunUntilShown("Lines/ScoreLine(Clone)");
    EXPECT_EQ(client.TextOf("Lines/ScoreLine(Clone)/Name"), "Ann");
}

TEST_F(plain, DrillEndsWithoutItsRecordInTheAnswer) {
    StartOfflineMatch(client, {.roles = {me().CaptainID()}});
    Push(ExitGameRespID,
         msg::ExitGameResp{
             .match_type = MatchType::MT_SPECALTRIN, .league_type = LeagueType::LT_PRACTISE, .exit_type = EMT_END});
    client.RunUntilShown(In("UIPracticeCourt"), 10);
    EXPECT_FALSE(CurrentMatch());
}

}  // namespace
}  // namespace hc
