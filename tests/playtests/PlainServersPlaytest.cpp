// Plays on servers that send only what the protocol requires of them. The stand-ins send more, so each test replaces
// their answers. It covers matches and their results, the squad, the roles and the career.
#include <gtest/gtest.h>

#include "client/account/Chapter.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "schema/msg/Career.h"
#include "schema/msg/Goods.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Matching.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Roles.h"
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

// 1004 is the role that the last test expects the client to request after section 102. 4011 is the
// material that raising the captain's level costs, one piece in the training test.
constexpr uint32_t kGiftedRole = 1004, kNotes = 4011;

// GoogleTest builds a new fixture for each test, so every test begins with a client of its own
// that has already entered the hall. The tests also read and change the state behind me() and
// center() directly, without a message from the platform.
class plain : public testing::Test {
protected:
    // `client` is declared at the end of the class, but members are constructed before this body
    // runs, so it is ready here.
    plain() { EnterHall(client); }

    static MainPlayer& me() { return MainPlayer::Instance(); }
    static MatchMsgCenter& center() { return MatchMsgCenter::Instance(); }

    // Returns once the message has been delivered, so a test can check its immediate effect on the
    // next line. Effects that take time, such as a change of the screen, still need a Run or
    // RunUntil afterwards.
    template <class T>
    void Push(msg::MsgID id, const T& message) {
        client.servers().Push(id, message);
        client.RunUntilDelivered();
    }
    // Delivers what is still under way first, so a request that a tap has just caused is found
    // too. If none was heard, it returns an empty T. A test then fails on its values instead of
    // reading the back of an empty list.
    template <class T>
    T LastRequest(msg::MsgID id) {
        client.RunUntilDelivered();
        const auto& all = client.servers().Heard(id);
        return all.empty() ? T() : Decode<T>(all.back());
    }
    // Sends the result of a match. Its statistics name these people and the player, or nobody if `people` is empty.
    void PushResult(LeagueType league, const std::vector<std::string>& people = {}, msg::ExitMatchType type = EMT_END) {
        msg::ExitGameResp result{.match_type = MatchType::MT_NORMAL, .league_type = league, .exit_type = type};
        // The player is named only together with others. {"1", "2"} gives one entry at home and
        // two away, while an empty list leaves both sides empty, so that the client can't tell
        // from names whose result it is.
        if (!people.empty()) result.home_data = {{.acc_id = me().AccountID()}};
        for (const std::string& id : people) result.away_data.push_back({.acc_id = id});
        Push(ExitGameRespID, result);
    }
    // Plays a ranked match in which these people take part, too.
    GameMatch& PlayRankedMatch(const std::vector<std::string>& people) {
        GameMatch& match = AskForRankedMatch(client);
        // The people are written straight into the configuration of the match, after its
        // announcement and before its begin. The client later compares the names in a result with
        // them, so they must be there before the match is left.
        for (const std::string& id : people) match.config().matchData.role_players.push_back({.acc_id = id});
        RunUntilPlaying(client);
        return match;
    }
    // Begins an offline match, and leaves it.
    void LeaveOfflineMatch(LeagueType league) {
        // Takes the way back to the hall directly, and the test pushes no result. So the client
        // has left a match of this league behind when the next one begins.
        StartOfflineMatch(client, {.league = league, .roles = {me().CaptainID()}});
        center().BackToHallByMatch(CurrentMatch());
        client.RunUntilScene("Hall");
    }
    // Leaves the match. Returns the message with which the platform announces it again.
    msg::NotifyGameStart LeaveRankedMatch() {
        // This is a copy, made before the exit, because the center need not keep the announcement
        // of a match that the player has left. Tests push the copy later, and `rejoin` marks it as
        // a match that already runs.
        msg::NotifyGameStart again = *center().notifyGameStart();
        again.rejoin = 1;
        center().OptionExitMatch();
        client.RunUntilShown(In("UIQualifyingNewer"));
        return again;
    }
    // Gives the client this progress in the career, as if the platform had sent it at the login.
    static void SetCareer(const std::vector<uint32_t>& wonSections) {
        // Without this, the sections of one case would still count in the next, because the tests
        // call this several times with different progress.
        me().ChapterList.Clear();
        for (const uint32_t section : wonSections) {
            // The chapter is the section's number without its last two digits: 102 / 100 is 1.
            // AddChapter is called for each section, so 101, 102 and 103 add chapter 1 three
            // times.
            me().AddChapter(section / 100);
            me().AddSection(section / 100, section);
            // The section must have been added before, because the result of GetSection is used
            // without a check.
            me().GetSection(section / 100, section)->is_complete = true;
        }
    }

    TestClient client;
};

// ---- the begin of a match

// The server counts the requests to begin. So the client may not repeat its own while another player still loads.
TEST_F(plain, MatchWaitsForAPlayerWhoLoadsSlowly) {
    UseHeadlessPresenter();
    // The count of 100 is far above what this test lets the client send, so no request to begin
    // gets an answer here. Swallowed requests still appear in Heard, which is how the test counts
    // them.
    client.servers().Swallow(GameBeginReqID, 100);
    AskForRankedMatch(client);
    client.RunUntil([] { return center().phase() == MatchPhase::beginning; }, 5, "the loading");
    // Four reports, 20 seconds apart, make 80 seconds of loading. Since each report shows
    // progress, the client may neither give up with a message nor repeat its request in this time.
    for (const uint32_t progress : {5, 35, 50, 80}) {
        Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast{.acc_id = "7", .progress = progress});
        client.Run(20);
    }
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 1u);
    Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast{.acc_id = "7", .progress = 100});
    // Once the other player has loaded, the repetition is due. Within 11 seconds exactly one more
    // request must come, which makes two in all.
    client.Run(11);
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 2u) << "The first request may be lost.";
    Push(GameBeginRespID, msg::GameBeginResp());
    EXPECT_TRUE(CurrentMatch()->running);
}

// His client hangs, and reports the same progress for ever.
TEST_F(plain, NobodyWaitsForEverForAPlayerWhoDoesntLoad) {
    UseHeadlessPresenter();
    client.servers().Swallow(GameBeginReqID, 100);
    AskForRankedMatch(client);
    client.RunUntil([] { return center().phase() == MatchPhase::beginning; }, 5, "the loading");
    // Sends at most 60 reports, one for every 5 seconds, and stops as soon as the client shows its
    // message. If none comes within 300 seconds, the loop just ends, and the tap below has nothing
    // to press.
    for (int seconds = 0; seconds < 300 && !client.IsShown("PopupMessage"); seconds += 5) {
        // The value stays at 35. In the test before, a rising value kept the client waiting for 80
        // seconds, so here it must tell a repeated report from real progress.
        Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast{.acc_id = "7", .progress = 35});
        client.Run(5);
    }
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilShown(In("UIQualifyingNewer"));
}

// The server has begun the match without this client, and doesn't answer its request to begin.
TEST_F(plain, MatchThatBeganWithoutThisClientBeginsOnceLoaded) {
    client.servers().Swallow(GameBeginReqID, 100);
    const GameMatch& match = AskForRankedMatch(client);
    // The response comes while the client still loads. It may not start the match at once, but it
    // must remember the response, because no second one follows.
    Push(GameBeginRespID, msg::GameBeginResp());
    EXPECT_FALSE(match.running);
    client.RunUntil([&] { return match.running; }, 30, "the begin");
    client.RunUntilGone(In("UIChallengeLoading_1"), 3);
    client.RunUntilDelivered();
    // The client still sends its own request when it has loaded, but only once. It already knows
    // that the match has begun, and so has no reason to repeat it.
    EXPECT_EQ(client.servers().Heard(GameBeginReqID).size(), 1u);
}

// ---- matches that this client can't play

TEST_F(plain, PlatformLearnsThatCareerMatchOrDrillCantBePlayed) {
    client.log().ExpectError("A match was announced without this account");
    // Announcements that list only this player lack the client's own account. The number 4242
    // stands for a role, and below also for a drill, that the client doesn't know, so errors that
    // mention it are allowed.
    const msg::PlayerData stranger{.acc_id = "7", .roles = {{.id = 4242}}};
    // `isRefused` tells whether the player sees a message. `report` is the exit type that the
    // platform must receive, and nullopt means that no exit request may be sent at all.
    struct Case {
        const char* what;
        msg::NotifyGameStart start;
        bool isRefused;
        std::optional<msg::ExitMatchType> report;
    };
    // The first two cases are matches that already run and can't be resumed. The client reports
    // their end without a message. New matches that can't be played show one and are reported as
    // left by choice, except the match between people, which isn't reported.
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
        // Heard keeps the requests of the earlier cases, so each case compares the count with the
        // one before its own announcement.
        const size_t before = client.servers().Heard(ExitGameReqID).size();
        // Without this the server would answer the report, and that answer could disturb the next
        // case. The last case sends no report, so nothing uses up its order.
        client.servers().Swallow(ExitGameReqID);
        Push(NotifyGameStartID, c.start);
        client.Run(0.5);
        EXPECT_EQ(client.IsShown("PopupMessage"), c.isRefused);
        if (c.isRefused) client.Tap("PopupMessage/Window/OK");
        // This has to be an ASSERT. If no report had come, LastRequest would return that of an
        // earlier case, and the checks below would compare the wrong message.
        ASSERT_EQ(client.servers().Heard(ExitGameReqID).size(), before + (c.report ? 1 : 0));
        if (!c.report) continue;
        const auto report = LastRequest<msg::ExitGameReq>(ExitGameReqID);
        EXPECT_EQ(report.exit_type, *c.report);
        EXPECT_EQ(report.session_id, c.start.session_id);
        // The report must repeat the session and the room of the announcement, "s" and "12" in the
        // case with the unknown role. The first case has no match data, so an empty value takes
        // its place.
        EXPECT_EQ(report.room_id, c.start.match_data.value_or(msg::MatchDetailData()).room_id);
    }
}

// Both a bare announcement and an exact copy of the first one must leave the running match alone.
// The list copies the center's announcement before the loop pushes anything, so the second entry
// can't be changed by the first.
TEST_F(plain, RunningCareerMatchSurvivesABriefSecondAnnouncement) {
    const GameMatch& match = AskForCareerMatch(client);
    RunUntilPlaying(client);
    // Some servers repeat the first announcement.
    for (const msg::NotifyGameStart& again : {msg::NotifyGameStart{.rejoin = 1}, *center().notifyGameStart()}) {
        SCOPED_TRACE(again.rejoin);
        Push(NotifyGameStartID, again);
        const int32_t turn = match.curTurnID;
        // A match that was replaced or stopped wouldn't advance this object. So 20 more turns
        // within 5 seconds prove that the same match goes on, beyond the mere absence of a
        // message.
        client.RunUntil([&] { return match.curTurnID > turn + 20; }, 5, "more turns");
        EXPECT_FALSE(client.IsShown("PopupMessage"));
    }
}

// ---- results

// Some servers answer SUCCESS to all players of a match. Their answers may also lack the score and the statistics.
TEST_F(plain, ResultScreenShowsTheVerdictOfTheMatch) {
    struct Case {
        int32_t home, away;
        msg::ErrorID result;
        const char* verdict;
    };
    using enum msg::ErrorID;
    // MATCH_LOSE means a defeat even at 12:7. SUCCESS alone proves nothing, so there the score
    // decides: 12:7 is a victory and 7:12 a defeat. The player belongs to the home team in these
    // offline matches.
    for (const Case& c : {Case{12, 7, SUCCESS, "Victory!"}, Case{7, 12, SUCCESS, "Defeat"},
                          Case{12, 7, MATCH_LOSE, "Defeat"}, Case{7, 12, MATCH_LOSE, "Defeat"}}) {
        SCOPED_TRACE(Format("{0}:{1} {2}", c.home, c.away, c.result));
        GameMatch& match = StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}});
        // The score is set in the client's own match, because the result below carries none. The
        // screens can take it only from here.
        match.set_m_homeScore(c.home);
        match.set_m_awayScore(c.away);
        Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(c.result),
                                               .match_type = MatchType::MT_NORMAL,
                                               .league_type = LeagueType::LT_ROOM,
                                               .exit_type = EMT_END});
        client.RunUntilShown(In("UIGameOver"), 20);
        const bool hasWon = std::string_view(c.verdict) == "Victory!";
        EXPECT_EQ(client.TextOf(In("UIGameOver", "Sprite/Words")), hasWon ? "We won!" : "That's the game");
        client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
        client.Run(0.6);
        client.Picture(Format("verdict_{0}_{1}", c.home, c.result));
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Verdict")), c.verdict);
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Score")), Format("{0} : {1}", c.home, c.away));
        EXPECT_FALSE(client.IsShown(In("UIChallengeResult", "Board"))) << "It would be empty.";
        // The next case starts a new match, so the player must first be back from the result
        // screens.
        LeaveResults(client);
    }
}

// The rivals leave before anybody has scored.
TEST_F(plain, PlatformDecidesWhoHasWonAMatchThatTheRivalsLeaveAtALevelScore) {
    // The score is the same in both rounds, so nothing but the platform's code can tell a victory
    // from a defeat.
    for (const auto& [result, verdict] :
         {std::pair(msg::ErrorID::SUCCESS, "Victory!"), std::pair(msg::ErrorID::MATCH_LOSE, "Defeat")}) {
        SCOPED_TRACE(verdict);
        AskForRankedMatch(client);
        RunUntilPlaying(client);
        Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(result),
                                               .match_type = MatchType::MT_NORMAL,
                                               .league_type = LeagueType::LT_QUALIFYING,
                                               .exit_type = EMT_FEW_END});
        // The client first tells the player that the others have left. The final banner appears
        // only after this message is confirmed.
        client.Tap("PopupMessage/Window/OK");
        client.RunUntilShown(In("UIGameOver"), 20);
        client.Run(1);
        client.Picture(Format("forfeit_{0}", result));
        // A level score would normally mean a draw, but a match that ends this way has a winner.
        // The banner must follow the platform's code here, as the verdict on the next screen does.
        EXPECT_NE(client.TextOf(In("UIGameOver", "Sprite/Words")), CommonFunction::GetConstString("MATCH_DRAW"));
        client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Verdict")), verdict);
        LeaveResults(client);
    }
}

// A phone call may keep a player from the last minutes, until the others have reported the result.
TEST_F(plain, MatchThatOthersHaveFinishedEndsWithTheirScore) {
    struct Case {
        uint32_t own, rivals;
        msg::ErrorID result;
        const char *banner, *score, *verdict;
    };
    using enum msg::ErrorID;
    for (const Case& c : {Case{14, 10, SUCCESS, "We won!", "14 : 10", "Victory!"},
                          Case{10, 14, MATCH_LOSE, "That's the game", "10 : 14", "Defeat"}}) {
        SCOPED_TRACE(c.score);
        GameMatch& match = AskForRankedMatch(client);
        RunUntilPlaying(client);
        // The platform draws who plays at home.
        const bool isHome = match.m_homeTeam->InTeam(me().AccountID());
        // The cases give the score as the player sees it, while the message gives it as home and
        // away. If he plays away in the first case, own 14 and rivals 10 become home 10 and away
        // 14.
        const uint32_t home = isHome ? c.own : c.rivals, away = isHome ? c.rivals : c.own;
        // The two values are swapped on purpose, so the client's own score names the wrong winner.
        // At 14:10 for the home team, the client believes 10:14 until the message corrects it.
        // Without the swap, the test would also pass if the message's score were ignored.
        match.set_m_homeScore(away);
        match.set_m_awayScore(home);
        Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(c.result),
                                               .match_type = MatchType::MT_NORMAL,
                                               .league_type = LeagueType::LT_QUALIFYING,
                                               .exit_type = EMT_END,
                                               .home_score = home,
                                               .away_score = away});
        client.RunUntilShown(In("UIGameOver"), 20);
        client.Run(0.5);
        client.Picture(Format("missed_end_{0}", c.own));
        EXPECT_EQ(client.TextOf(In("UIGameOver", "Sprite/Words")), c.banner);
        // The expected text begins with the player's own score whether he plays at home or away.
        // The same holds for the score on the result screen below.
        EXPECT_EQ(client.TextOf(In("UIGameOver", "Sprite/Line")), c.score);
        client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Verdict")), c.verdict);
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Score")), c.score);
        LeaveResults(client);
    }
}

// The platform waits for the results of all players, and the client has sent its own again meanwhile.
TEST_F(plain, RefusedRepetitionOfTheResultIsNotItsAnswer) {
    UseHeadlessPresenter();
    Line* platform = nullptr;
    // This handler answers nothing. It just keeps the connection, so that `answer` can reply
    // whenever the test wants. `answer` may therefore be called only after the first report has
    // arrived.
    client.servers().Replace(ExitGameReqID, [&](Line& line, const Pack&) { platform = &line; });
    StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}, .seconds = 12});
    client.RunUntil([&] { return platform; }, 300, "the report");
    const auto answer = [&](msg::ErrorID result) {
        platform->Send(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(result),
                                                         .match_type = MatchType::MT_NORMAL,
                                                         .league_type = LeagueType::LT_ROOM,
                                                         .exit_type = EMT_END});
    };
    // From now on a report is refused at once. Within 7 seconds the client repeats its unanswered
    // report, so a refusal reaches it while the true answer to the first one is still to come.
    client.servers().Replace(ExitGameReqID, [&](Line&, const Pack&) { answer(msg::ErrorID::INVALID_OPERATION); });
    client.Run(7);
    EXPECT_EQ(client.servers().Heard(ExitGameReqID).size(), 2u);
    // The refusal belongs to the repetition, because the platform had already accepted the first
    // report. Showing it would send the player away before his result arrives.
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    answer(msg::ErrorID::SUCCESS);
    client.RunUntil([] { return center().exitGameResp(); }, 1, "the result");
}

// The first report gets no answer, and the second gets two refusals and the result at once. The
// client has to look at all that has arrived before it decides. If it acted on the refusals alone,
// it would lose the result behind them.
TEST_F(plain, ResultCountsAlsoInTheSameFrameAsARefusal) {
    UseHeadlessPresenter();
    client.servers().Swallow(ExitGameReqID);
    StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}, .seconds = 12});
    // This is a reference to the list that the server goes on filling, so its size grows while the
    // client runs.
    const auto& reports = client.servers().Heard(ExitGameReqID);
    client.RunUntil([&] { return reports.size() == 1; }, 300, "the report");
    client.servers().Replace(ExitGameReqID, [](Line& line, const Pack&) {
        using enum msg::ErrorID;
        for (const msg::ErrorID result : {INVALID_OPERATION, INVALID_OPERATION, SUCCESS}) {
            line.Send(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(result),
                                                        .match_type = MatchType::MT_NORMAL,
                                                        .league_type = LeagueType::LT_ROOM,
                                                        .exit_type = EMT_END});
        }
    });
    client.RunUntil([&] { return reports.size() == 2; }, 6, "the second report");
    client.RunUntil([] { return center().exitGameResp(); }, 1, "the result");
}

// A refusal may name another way to leave, follow a lost report, or come while an earlier match's report is unanswered.
TEST_F(plain, RefusalOfTheResultIsShown) {
    UseHeadlessPresenter();
    client.log().ExpectError("Complete section error");
    // In the first case, one report is lost before a refusal comes. That report remains unanswered
    // when the second case begins its match. The third case refuses with an exit type other than
    // the one that the client reported.
    for (const auto& [lostReports, type] : {std::pair(1, EMT_END), std::pair(0, EMT_END), std::pair(0, EMT_VOID)}) {
        SCOPED_TRACE(Format("{0} {1}", lostReports, type));
        int32_t reports = 0;
        const auto refuse = [&, lost = lostReports, exitType = type](Line& line, const Pack&) {
            // With `lost` = 1, the first report gives 1 <= 1 and is dropped, and the second gives
            // 2 <= 1 and is refused. With 0, the first one is already refused.
            if (++reports <= lost) return;
            line.Send(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(msg::ErrorID::INVALID_OPERATION),
                                                        .match_type = MatchType::MT_NORMAL,
                                                        .league_type = LeagueType::LT_ROOM,
                                                        .exit_type = exitType});
        };
        client.servers().Replace(ExitGameReqID, refuse, 100);
        StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}, .seconds = 12});
        client.RunUntil([&] { return reports > 0; }, 300, "the report");
        // A refusal of the first report must be shown within a second. After a lost report the
        // client can't be sure what a refusal means, so it gets 12 seconds, enough for further
        // reports and their refusals.
        client.RunUntilShown("PopupMessage", lostReports > 0 ? 12 : 1);
        client.Tap("PopupMessage/Window/OK");
        // The platform has never accepted a result here, and still the player must get out of the
        // match once he has confirmed the message.
        client.RunUntil([] { return !CurrentMatch(); }, 5, "the way to the hall");
        client.RunUntilScene("Hall");
    }
}

// The platform sends the result to all players, also to those who left the match long before.
TEST_F(plain, AMatchThatHeHasLeftDoesntDisturbThePlayer) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    const auto leave = [&] {
        center().OptionExitMatch();
        client.RunUntilShown(In("UIQualifyingNewer"));
    };
    const msg::ExitGameResp result{
        .match_type = MatchType::MT_NORMAL, .league_type = LeagueType::LT_QUALIFYING, .exit_type = EMT_END};
    leave();
    // No match is running, and the player looks at the screen to which he has returned. The late
    // result must neither open a result screen nor move him elsewhere.
    Push(ExitGameRespID, result);
    EXPECT_TRUE(client.IsShown(In("UIQualifyingNewer")));

    AskForRankedMatch(client);
    RunUntilPlaying(client);
    msg::NotifyGameStart again = *center().notifyGameStart();
    again.rejoin = 1;
    leave();
    const GameMatch& next = AskForCareerMatch(client);
    RunUntilPlaying(client);
    Push(NotifyGameStartID, again);  // as after each brief loss of the connection
    client.Run(1);
    // The addresses are compared first, with an ASSERT, because `next` would refer to a destroyed
    // match if the announcement had replaced it.
    ASSERT_EQ(CurrentMatch(), &next);
    Push(ExitGameRespID, result);
    EXPECT_FALSE(next.over);
}

// Both matches are ranked, so the kind of the result can't tell them apart. The names can: the
// rival took part only in the first match.
TEST_F(plain, ResultOfALeftMatchDoesntEndTheNextOfTheSameKind) {
    UseHeadlessPresenter();
    msg::ExitGameResp result{
        .match_type = MatchType::MT_NORMAL, .league_type = LeagueType::LT_QUALIFYING, .exit_type = EMT_END};
    result.home_data = {{.acc_id = me().AccountID()}};
    result.away_data = {{.acc_id = "rival"}};
    AskForRankedMatch(client).config().matchData.role_players.push_back({.acc_id = "rival"});
    RunUntilPlaying(client);
    center().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));

    AskForRankedMatch(client);
    RunUntilPlaying(client);
    Push(ExitGameRespID, result);
    EXPECT_FALSE(center().exitGameResp()) << "The rival doesn't take part in this match.";
    // Now the result names nobody but the player himself, which fits the current match. The left
    // match has already had its result, so this one must count.
    result.away_data.clear();
    Push(ExitGameRespID, result);
    EXPECT_TRUE(center().exitGameResp());
}

// The results of left matches may come in any order, and twice. Until then, the platform announces these matches again
// after each loss of the connection.
TEST_F(plain, SeveralLeftMatchesDontDisturbThePlayer) {
    UseHeadlessPresenter();
    // Ann plays in all of these matches, so her name proves nothing. Only the other rival tells
    // which match a result belongs to.
    const auto play = [&](const char* rival) {
        auto& people = AskForRankedMatch(client).config().matchData.role_players;
        for (const char* id : {"Ann", rival}) people.push_back({.acc_id = id});
        RunUntilPlaying(client);
    };
    const auto end = [&](const char* rival) {
        msg::ExitGameResp result{
            .match_type = MatchType::MT_NORMAL, .league_type = LeagueType::LT_QUALIFYING, .exit_type = EMT_END};
        result.home_data = {{.acc_id = me().AccountID()}, {.acc_id = "Ann"}};
        result.away_data = {{.acc_id = rival}};
        Push(ExitGameRespID, result);
    };
    std::vector<msg::NotifyGameStart> left;
    for (const char* rival : {"Bob", "Cid", "Dee"}) {
        play(rival);
        left.push_back(*center().notifyGameStart());
        left.back().rejoin = 1;
        // The result of Dee's match arrives before the player leaves, so that match is finished.
        // For Bob's and Cid's matches the results are still to come.
        if (std::string_view(rival) == "Dee") end(rival);
        center().OptionExitMatch();
        client.RunUntilShown(In("UIQualifyingNewer"));
    }
    // The platform announces again only matches that still run, so Dee's is taken from the list.
    // Bob's match stays in front, and Cid's comes after it.
    left.pop_back();

    play("Eve");
    const GameMatch* const current = CurrentMatch();
    // Checks that the same match is still there and has got no result. The half second lets a
    // wrong reaction show itself.
    const auto expectPlay = [&](const char* what) {
        client.Run(0.5);
        EXPECT_EQ(CurrentMatch(), current) << what;
        EXPECT_FALSE(center().exitGameResp()) << what;
    };
    for (const msg::NotifyGameStart& again : left) Push(NotifyGameStartID, again);
    expectPlay("Both matches run.");
    end("Cid");
    Push(NotifyGameStartID, left.front());
    expectPlay("Bob's match runs.");
    // Cid's result is a repetition by now, Bob's is first new and then repeated. None of the three
    // names Eve, so her match goes on.
    for (const char* rival : {"Cid", "Bob", "Bob"}) end(rival);
    expectPlay("Both matches are over.");
    end("Eve");
    EXPECT_TRUE(center().exitGameResp());

    center().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    // Again a repetition, now after the last match is over. The client may not take it for an
    // answer that leads to another screen.
    end("Cid");
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UIQualifyingNewer"))) << "Nothing takes him from his screen.";
    Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.league_type = LeagueType::LT_QUALIFYING, .time = 30});
    client.RunUntilShown(In("UISelectRole"));
    end("Bob");
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UISelectRole")));
}

// A result may arrive several times, and may lack the statistics, which would name its players.
TEST_F(plain, RepeatedResultWithoutNamesDisturbsNothing) {
    UseHeadlessPresenter();
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    center().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    // A single left match gets nine results from this in all: three on the qualifying screen,
    // three during the choice of roles and three during a career match. None of them has names, so
    // the client can go only by their kind and by what it expects.
    const auto endThrice = [&] {
        for (int times = 0; times < 3; ++times) {
            Push(ExitGameRespID, msg::ExitGameResp{.match_type = MatchType::MT_NORMAL,
                                                   .league_type = LeagueType::LT_QUALIFYING,
                                                   .exit_type = EMT_END});
        }
        client.Run(1);
    };
    endThrice();
    EXPECT_TRUE(client.IsShown(In("UIQualifyingNewer")));
    Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.league_type = LeagueType::LT_QUALIFYING, .time = 30});
    client.RunUntilShown(In("UISelectRole"));
    endThrice();
    EXPECT_TRUE(client.IsShown(In("UISelectRole")));

    // The career match is of another kind than the repeated results. So they must leave it
    // untouched even though they name nobody.
    const GameMatch& next = AskForCareerMatch(client);
    RunUntilPlaying(client);
    endThrice();
    ASSERT_EQ(CurrentMatch(), &next);
    EXPECT_FALSE(center().exitGameResp());
}

// Unlike in the test before, the first result of the left match arrives while the roles for the
// next one are chosen. Both are ranked matches and the result has no names, yet it may not close
// the screen.
TEST_F(plain, ResultOfALeftMatchDoesntEndTheChoiceOfRolesForTheNext) {
    UseHeadlessPresenter();
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    center().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.league_type = LeagueType::LT_QUALIFYING, .time = 30});
    client.RunUntilShown(In("UISelectRole"));
    Push(ExitGameRespID,
         msg::ExitGameResp{
             .match_type = MatchType::MT_NORMAL, .league_type = LeagueType::LT_QUALIFYING, .exit_type = EMT_END});
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UISelectRole")));
}

// Friends may play several matches in one room. One of them leaves the first match, and plays alone until the next.
TEST_F(plain, NextMatchInTheRoomOfALeftMatchBegins) {
    UseHeadlessPresenter();
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // `rejoin` keeps the value from the first announcement, unlike in the tests that announce a
    // left match again. So this is a new match that happens to use the same room, and the client
    // must accept it.
    msg::NotifyGameStart start = *center().notifyGameStart();
    start.match_data->isPvP = 0;  // the next one is against the computer, so it needs no relay
    center().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    Push(NotifyGameStartID, start);
    const auto hasBegun = [&] {
        // Between the two matches there may be none, so the pointer is checked first. The room
        // then tells the new match from the career match that the player was in.
        return CurrentMatch() && CurrentMatch()->config().room_id() == start.match_data->room_id;
    };
    client.RunUntil(hasBegun, 20, "the next match");
}

// The player goes back to the hall before his report is answered. The answer that then arrives
// there settles that match. If the client still expected another one, it could mistake the result
// of the next match for it.
TEST_F(plain, LateAnswerToALeftMatchIsntExpectedAgain) {
    UseHeadlessPresenter();
    client.servers().Swallow(ExitGameReqID);
    AskForRankedMatch(client);
    RunUntilOver(client);
    // The report must have been sent before he leaves, or there would be no answer that could come
    // late.
    client.RunUntil([&] { return !client.servers().Heard(ExitGameReqID).empty(); }, 30, "the report");
    center().BackToHallByMatch(CurrentMatch());
    client.RunUntilScene("Hall");
    const auto end = [&](LeagueType league) {
        Push(ExitGameRespID,
             msg::ExitGameResp{.match_type = MatchType::MT_NORMAL, .league_type = league, .exit_type = EMT_END});
    };
    end(LeagueType::LT_QUALIFYING);
    // This match is of another kind than the left one, and its result comes right after its start.
    // The client must take it at once, without waiting for any further report.
    StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}});
    end(LeagueType::LT_ROOM);
    EXPECT_TRUE(center().exitGameResp()) << "The platform has ended the current match.";
}

// Small platforms number their accounts from 1, like the computer players.
TEST_F(plain, ResultNamesComputerPlayersByTheIdsOfFormerRivals) {
    UseHeadlessPresenter();
    // The former rival has the account "3", and this match is left without a result. So a later
    // result that names "3" could seem to belong to it.
    PlayRankedMatch({"3"});
    LeaveRankedMatch();
    for (int times = 0; times < 2; ++times) {
        PlayRankedMatch({});
        // "3" is now just one of five computer players. The client may not give the result to the
        // earlier match because of this one name.
        PushResult(LeagueType::LT_QUALIFYING, {"1", "2", "3", "4", "5"});
        EXPECT_TRUE(center().exitGameResp());
        LeaveRankedMatch();
    }
}

// If an announcement names no opponents, the client draws them.
TEST_F(plain, ResultNamesOpponentsThatTheClientHasDrawn) {
    UseHeadlessPresenter();
    // Leaves a match of the same kind without a result. So the client has a second candidate to
    // which the career result below could belong.
    LeaveOfflineMatch(LeagueType::LT_CAREER);
    // The test makes sense only if the announcement names no opponents. The client then gives them
    // ids by itself, and it must recognise these ids in the result.
    ASSERT_TRUE(AskForCareerMatch(client).config().matchData.npc_players.empty());
    RunUntilPlaying(client);
    PushResult(LeagueType::LT_CAREER, {"1", "2", "3"});
    EXPECT_TRUE(center().exitGameResp());
}

// Their results may come in any order, twice, and without names.
TEST_F(plain, LeftMatchesThatAreAnnouncedAgainDontFetchThePlayer) {
    UseHeadlessPresenter();
    std::vector<msg::NotifyGameStart> left;
    for (const char* rival : {"Ann", "Bob"}) {
        PlayRankedMatch({rival});
        left.push_back(LeaveRankedMatch());
    }
    const GameMatch& career = AskForCareerMatch(client);
    RunUntilPlaying(client);
    for (int times = 0; times < 2; ++times) {
        // This result has no names, so it doesn't tell which of the two ranked matches is over.
        // Both are then announced again, and neither may replace the career match.
        PushResult(LeagueType::LT_QUALIFYING);
        for (const msg::NotifyGameStart& again : left) Push(NotifyGameStartID, again);
        client.Run(0.5);
        ASSERT_EQ(CurrentMatch(), &career);
    }
    EXPECT_FALSE(center().serverResponsed());
}

// A platform may reuse its rooms, or name none.
TEST_F(plain, LeftMatchThatIsAnnouncedAgainInTheSameRoomDoesntStopTheCurrentOne) {
    UseHeadlessPresenter();
    for (const char* room : {"", "R"}) {
        SCOPED_TRACE(room);
        // The room is set both in the match and in the saved announcement, because the test
        // overwrites what the platform had sent. The next match then gets the same room, so the
        // room can't tell the two apart.
        PlayRankedMatch({}).config().matchData.room_id = room;
        msg::NotifyGameStart again = LeaveRankedMatch();
        again.match_data->room_id = room;
        PlayRankedMatch({}).config().matchData.room_id = room;
        for (int times = 0; times < 2; ++times) {
            Push(NotifyGameStartID, again);
            // The second push checks that the first one hasn't changed how the client sees the
            // left match, or made it forget that it was left.
            EXPECT_EQ(center().phase(), MatchPhase::playing);
        }
        LeaveRankedMatch();
    }
}

// This platform says that each match was played in a room.
TEST_F(plain, NamesTellWhoseResultItIsIfItsKindIsWrong) {
    UseHeadlessPresenter();
    // An offline match of the kind LT_ROOM is left first. So a result of this kind has a match to
    // which it would fit if the client looked at the kind alone.
    LeaveOfflineMatch(LeagueType::LT_ROOM);
    PlayRankedMatch({"Ann"});
    LeaveRankedMatch();
    PlayRankedMatch({"Bob"});
    // Ann played in the left ranked match and Bob plays in the current one. Both results claim the
    // wrong kind, so the names alone must decide: the first is ignored and the second ends the
    // match.
    PushResult(LeagueType::LT_ROOM, {"Ann"});
    EXPECT_FALSE(center().serverResponsed());
    PushResult(LeagueType::LT_ROOM, {"Bob"});
    EXPECT_TRUE(center().exitGameResp());
}

// While he was away, the others have played his match to the end.
TEST_F(plain, ResultEndsAMatchToWhichThePlayerReturns) {
    // A loading time of 3 seconds keeps the client in the loading phase long enough for the result
    // to arrive in it.
    UseHeadlessPresenter().loadingSeconds = 3;
    PlayRankedMatch({});
    LeaveRankedMatch();
    // The cut makes the client enter the platform again, and this leads it back into the match
    // that the player has left. The test waits until it loads, and then sends the result.
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([] { return center().phase() == MatchPhase::loading; }, 20, "the way back");
    PushResult(LeagueType::LT_QUALIFYING);
    client.RunUntil([] { return center().phase() == MatchPhase::answered; }, 5, "the end");
}

// Other halls' scripts may send the exit request by themselves.
TEST_F(plain, AnswerToAScriptThatLeavesAMatchLeadsToTheHall) {
    UseHeadlessPresenter();
    PlayRankedMatch({});
    PushResult(LeagueType::LT_QUALIFYING);
    LeaveRankedMatch();
    // This repeats a result that has already been used, so the player stays where he is. The next
    // one looks the same apart from its exit type, and that type alone makes the client go to the
    // hall.
    PushResult(LeagueType::LT_QUALIFYING);
    EXPECT_TRUE(client.IsShown(In("UIQualifyingNewer")));
    PushResult(LeagueType::LT_QUALIFYING, {}, EMT_OPTION);
    client.RunUntilShown(In("UIHall"));
}

// The platform may need some time to find out.
TEST_F(plain, VerdictOnCheatingInAnEarlierMatchIsShownInTheHall) {
    UseHeadlessPresenter();
    const auto push = [this](msg::ErrorID verdict) {
        Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(verdict),
                                               .match_type = MatchType::MT_NORMAL,
                                               .league_type = LeagueType::LT_QUALIFYING,
                                               .exit_type = EMT_CHEAT});
    };
    PlayRankedMatch({"Ann"});
    PushResult(LeagueType::LT_QUALIFYING, {"Ann"});
    LeaveRankedMatch();
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    // The verdict is about the match with Ann, which is over. It may not end the career match that
    // runs now, although it comes with an exit type of its own.
    push(msg::ErrorID::ERROR_CHEAT_OTHER);
    EXPECT_FALSE(center().serverResponsed());
    center().BackToHallByMatch(CurrentMatch());
    client.RunUntilShown(In("UICareer"));
    // Both verdicts come one after the other without a tap between them, so the second must
    // replace the text of the first.
    for (const auto& [verdict, text] :
         {std::pair(msg::ErrorID::ERROR_CHEAT_OTHER, "OTHER_CHEAT"), {msg::ErrorID::ERROR_CHEAT, "KICK_CHEAT"}}) {
        push(verdict);
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString(text));
    }
}

// Here a whole login lies between the match and its result. The result is of the kind of the old
// match, while a career match runs, so it must not count for the current one.
TEST_F(plain, ResultFromBeforeTheLoginDoesntEndTheCurrentMatch) {
    UseHeadlessPresenter();
    StartOfflineMatch(client, {.league = LeagueType::LT_ROOM, .roles = {me().CaptainID()}});
    ReturnToLogin();
    client.Tap("FBLogin/normal");
    EnterHall(client);
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    PushResult(LeagueType::LT_ROOM);
    EXPECT_FALSE(center().serverResponsed());
}

TEST_F(plain, LateResultsDontCancelAnAnnouncedMatch) {
    UseHeadlessPresenter();
    for (const char* rival : {"Ann", "Bob"}) {
        PlayRankedMatch({rival});
        LeaveRankedMatch();
    }
    // The delay on the way to the relay holds the client in the entering phase. Without it, the
    // match could begin before the results arrive, and the test would check another phase.
    client.servers().network().set_quality(standin::kRelayPort, {.delay = std::chrono::milliseconds(300)});
    const auto announce = [&] {
        SearchRankedMatch(client);
        client.RunUntil([] { return center().phase() == MatchPhase::entering; }, 10, "the announcement");
    };
    announce();
    // Two left matches are waiting for their results, but three arrive: one without names, then
    // Ann's and Bob's. None of them may end the match that is just being entered.
    PushResult(LeagueType::LT_QUALIFYING);
    PushResult(LeagueType::LT_QUALIFYING, {"Ann"});
    PushResult(LeagueType::LT_QUALIFYING, {"Bob"}, EMT_OFFLINE_LOSE);
    EXPECT_EQ(center().phase(), MatchPhase::entering);
    RunUntilPlaying(client);
    LeaveRankedMatch();

    announce();
    // EMT_BLANK is different from the types above: it calls off the announced match, even though
    // it names nobody and the match just before it was also left without a result.
    PushResult(LeagueType::LT_QUALIFYING, {}, EMT_BLANK);
    EXPECT_EQ(center().phase(), MatchPhase::none) << "The platform has called the match off.";
}

// The first match's result comes late, and that of the second one comes twice.
TEST_F(plain, ResultsOfEarlierMatchesOfOtherKindsDontEndTheCurrentOne) {
    UseHeadlessPresenter();
    PlayRankedMatch({"Ann"});
    LeaveRankedMatch();
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    // This is a career result during a career match, so it counts although Ann's ranked match is
    // still open. Its repetition comes later, while the match with Bob runs.
    PushResult(LeagueType::LT_CAREER);
    ASSERT_TRUE(center().exitGameResp());
    center().BackToHallByMatch(CurrentMatch());
    client.RunUntilShown(In("UICareer"));

    PlayRankedMatch({"Bob"});
    for (int times = 0; times < 2; ++times) {
        PushResult(LeagueType::LT_CAREER);
        PushResult(LeagueType::LT_QUALIFYING, {"Ann"});
    }
    EXPECT_FALSE(center().serverResponsed());
    // Four results have been ignored by now: two from the career match and two that name Ann. The
    // client must still be ready to accept the one that names Bob.
    PushResult(LeagueType::LT_QUALIFYING, {"Bob"});
    EXPECT_TRUE(center().exitGameResp());
}

// The platform answers late. Then a script of the hall leaves the last match by itself, and its answer ends that match.
TEST_F(plain, LateAnswersToLeavingCareerMatchesDontEndTheNextOne) {
    UseHeadlessPresenter();
    // The two swallowed requests are those with which the player leaves the first two matches.
    // Their answers are still owed when the third and the fourth match are played.
    client.servers().Swallow(ExitGameReqID, 2);
    for (int times = 0; times < 2; ++times) {
        AskForCareerMatch(client);
        RunUntilPlaying(client);
        center().OptionExitMatch();
        client.RunUntilShown(In("UICareer"));
    }
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    // The third match ends with EMT_END, while the answers that are owed would say EMT_OPTION. So
    // the client can tell that this result doesn't belong to the matches left before.
    PushResult(LeagueType::LT_CAREER);
    ASSERT_TRUE(center().exitGameResp());
    center().BackToHallByMatch(CurrentMatch());
    client.RunUntilShown(In("UICareer"));

    const GameMatch& next = AskForCareerMatch(client);
    RunUntilPlaying(client);
    // These are the two answers that are owed, and the fourth match goes on. The next one is no
    // longer owed to any earlier match, so it ends the current one, although it looks the same.
    for (int times = 0; times < 2; ++times) PushResult(LeagueType::LT_CAREER, {}, EMT_OPTION);
    ASSERT_EQ(CurrentMatch(), &next);
    PushResult(LeagueType::LT_CAREER, {}, EMT_OPTION);
    EXPECT_FALSE(CurrentMatch());
}

// The platform waits for the others' results, and then answers the client's two reports only once. The next match soon
// ends because the others leave it.
TEST_F(plain, SingleAnswerToTwoReportsDoesntHideTheEndOfTheNextMatch) {
    UseHeadlessPresenter();
    const auto& reports = client.servers().Heard(ExitGameReqID);
    client.servers().Swallow(ExitGameReqID, 4);
    // The list of reports grows through both rounds, with two reports in each. So the first round
    // waits until it holds 2, and the second until it holds 4. The order above swallows exactly
    // these four.
    for (const size_t sent : {2, 4}) {
        PlayRankedMatch({}).GameOver();
        client.RunUntil([&] { return reports.size() == sent; }, 15, "the second report");
        PushResult(LeagueType::LT_QUALIFYING);
        ASSERT_TRUE(center().exitGameResp());
        LeaveRankedMatch();
        PlayRankedMatch({});
        // By this time the client should no longer expect an answer to the second report. If it
        // did, it would take the next result for that answer, and the match would go on without
        // players.
        client.Run(10);
        PushResult(LeagueType::LT_QUALIFYING);
        EXPECT_TRUE(center().exitGameResp());
        LeaveRankedMatch();
    }
}

// All other answers arrive while he reads the result. His next match soon ends because the others leave it.
TEST_F(plain, AnswersThatArriveAfterTheResultDontHideTheEndOfTheNextMatch) {
    UseHeadlessPresenter();
    const auto& reports = client.servers().Heard(ExitGameReqID);
    client.servers().Swallow(ExitGameReqID, 4);
    PlayRankedMatch({}).GameOver();
    client.RunUntil([&] { return reports.size() == 4; }, 20, "the fourth report");
    // Four reports get four answers. The first ends the match, and the other three arrive while
    // the result is shown. They must be counted as answers already received, because the next
    // match follows without any pause.
    for (size_t i = 0; i < reports.size(); ++i) PushResult(LeagueType::LT_QUALIFYING);
    ASSERT_TRUE(center().exitGameResp());
    LeaveRankedMatch();
    PlayRankedMatch({});
    PushResult(LeagueType::LT_QUALIFYING);
    EXPECT_TRUE(center().exitGameResp());
}

// The platform names computer players by ids of its own. One of them is also the account of a former rival.
TEST_F(plain, ResultThatSeemsToBelongToAnEarlierMatchComesLate) {
    UseHeadlessPresenter();
    PlayRankedMatch({"2001"});
    LeaveRankedMatch();
    // The answers name only "2001", who is known from an earlier match that never got its result.
    // The order covers six reports over both rounds, so the client may report several times.
    client.servers().Replace(
        ExitGameReqID,
        [](Line& line, const Pack&) {
            line.Send(ExitGameRespID, msg::ExitGameResp{.match_type = MatchType::MT_NORMAL,
                                                        .league_type = LeagueType::LT_QUALIFYING,
                                                        .exit_type = EMT_END,
                                                        .home_data = {{.acc_id = "2001"}}});
        },
        6);
    for (int times = 0; times < 2; ++times) {
        PlayRankedMatch({}).GameOver();
        // The client may hesitate over a result that seems to belong to the other match, but not
        // for ever. Within 12 seconds it must accept that the platform means the current one.
        client.RunUntil([] { return center().exitGameResp(); }, 12, "the result");
        LeaveRankedMatch();
    }
}

// This platform says that each match was played in a room, and doesn't say how it ended. It answers only once.
TEST_F(plain, ResultOfAWrongKindWithoutAnExitTypeCounts) {
    UseHeadlessPresenter();
    client.servers().Swallow(ExitGameReqID, 3);
    for (const LeagueType league : {LeagueType::LT_ROOM, LeagueType::LT_QUALIFYING, LeagueType::LT_CHALLENGE}) {
        SCOPED_TRACE(Format("{0}", league));
        StartOfflineMatch(client, {.league = league, .roles = {me().CaptainID()}}).GameOver();
        // The client has reported and waits for an answer. This is why a result without names must
        // count, even if its kind is wrong and its exit type is EMT_VOID. No second answer would
        // come.
        client.RunUntil([] { return center().phase() == MatchPhase::reporting; }, 30, "the report");
        PushResult(LeagueType::LT_ROOM, {}, EMT_VOID);
        EXPECT_TRUE(center().serverResponsed());
        center().BackToHallByMatch(CurrentMatch());
        client.RunUntilScene("Hall");
    }
}

// Opens the result screen from a script with a pack that holds only a few fields. The entries have
// no level, and Bob's side has not even a name, so the line must show "Ann" with nothing added.
TEST_F(plain, BoxScoreNamesPlayersWithoutTheirLevels) {
    // Format turns each doubled brace into a single one, so four of them give the two that a
    // nested Lua table needs. {0} is replaced by the number of the message.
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

// ---- the squad and its roles

TEST_F(plain, ChangedSquadIsKeptWhateverThePlatformAnswers) {
    const std::vector<msg::FightRole> first = me().SquadInfo;
    const auto ids = [](const std::vector<msg::FightRole>& squad) {
        std::vector<uint32_t> all;
        for (const msg::FightRole& place : squad) all.push_back(place.role_id);
        return all;
    };
    OpenFromHall(client, "Squad", "UISquad");
    // In the first round the platform repeats the squad, and in the second it sends an empty
    // answer. The client must keep its own change in both, and may not take the empty list for the
    // new squad.
    for (const bool hasSquad : {true, false}) {
        SCOPED_TRACE(hasSquad);
        client.servers().Replace(ChangeFightRoleID, [&](Line& line, const Pack& pack) {
            msg::ChangeFightRoleResp answer;
            if (hasSquad) answer.info = pack.Deserialize<msg::ChangeFightRole>().info;
            line.Send(ChangeFightRoleRespID, answer);
        });
        const std::vector<uint32_t> before = ids(me().SquadInfo);
        client.Drag(client.PlaceOf(client.RunUntilShown("Places/3AI")),
                    client.PlaceOf(client.RunUntilShown("Places/1Player")));
        client.RunUntilDelivered();
        client.Run(0.5);
        // Dropping the third place on the first swaps the two: {a, b, c} becomes {c, b, a}. The
        // captain is whoever stands in the first place, so he changes too. The second round swaps
        // them back.
        EXPECT_EQ(ids(me().SquadInfo), (std::vector{before[2], before[1], before[0]}));
        EXPECT_EQ(me().CaptainID(), before[2]);
    }
}

TEST_F(plain, EmptyPlacesOfTheSquadCanBeFilled) {
    // Both ids are read before the next line overwrites the squad, which leaves one entry with
    // role 0 and no entry for the captain.
    const uint32_t captain = me().CaptainID(), mate = me().SquadInfo.at(1).role_id;
    me().SquadInfo = {{0, msg::FightStatus::FS_ASSIST1}};  // a new player's captain may be missing, too
    client.servers().Replace(
        ChangeFightRoleID,
        [](Line& line, const Pack& pack) {
            line.Send(ChangeFightRoleRespID,
                      msg::ChangeFightRoleResp{.info = pack.Deserialize<msg::ChangeFightRole>().info});
        },
        2);
    OpenFromHall(client, "Squad", "UISquad");
    client.Picture("empty_places");
    EXPECT_FALSE(client.IsShown("Places/2AI/Name"));
    const auto drag = [&](const std::string& from, const char* to) {
        client.Drag(client.PlaceOf(client.RunUntilShown(from)), client.PlaceOf(client.RunUntilShown(to)));
        client.RunUntilDelivered();
        client.Run(0.5);
    };
    drag(Format("Bench/Role{0}", mate), "Places/3AI");
    EXPECT_TRUE(client.IsShown("Places/3AI/Name"));
    // A move to an empty place leaves the old one empty instead of swapping. The second place on
    // the screen is the one that the squad calls FS_ASSIST1.
    drag("Places/3AI", "Places/2AI");
    EXPECT_FALSE(client.IsShown("Places/3AI/Name"));
    EXPECT_EQ(me().GetFightRole(msg::FightStatus::FS_ASSIST1), mate);
    drag("Places/1Player", "Places/3AI");
    EXPECT_EQ(me().CaptainID(), captain) << "The captain's place is never empty.";
    // Filling a place and moving between places send one request each. The attempt to move the
    // captain to an empty place changes nothing, so it must not send a third.
    EXPECT_EQ(client.servers().Heard(ChangeFightRoleID).size(), 2u);
}

TEST_F(plain, RoleWithoutAttributesShowsThoseOfTheRoster) {
    // This is a copy, so clearing its attributes below doesn't touch the role that the client
    // holds.
    msg::RoleInfo bare = *me().GetRoleInfo(me().CaptainID());
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    const std::string strengths = client.TextOf("Card/Web/1");
    // Makes sure that the strengths aren't zero to begin with. Otherwise the comparison at the end
    // would also succeed if the missing attributes were shown as zeros.
    EXPECT_EQ(strengths.find("]0["), std::string::npos);
    bare.ext_attrs.clear();
    Push(EnhanceLevelRespID, msg::EnhanceLevelResp{.role = bare});
    EXPECT_EQ(client.TextOf("Card/Web/1"), strengths);
}

// Twice the captain is missing, once because the platform names none, and once because his role
// was lent and expires. In both cases the hall and the fashion screen must fall back to the
// player's main role.
TEST_F(plain, ClubWithoutItsCaptainShowsAnotherRole) {
    constexpr uint32_t kLent = 1012, kOnTrial = 3;
    const uint32_t main = me().MasterID();
    const auto expectMainRole = [&](const char* why) {
        SCOPED_TRACE(why);
        // The script returns the number as text, so it is compared with the text of the id. It
        // reads the figure that stands in the hall, which the fashion screen doesn't show.
        EXPECT_EQ(RunScript("return World.Instance:Find('UIHall(Clone)/Model/Figure'):GetComponent('ModelShowItem')"
                            ".ModelID"),
                  std::to_string(main));
        OpenFromHall(client, "Fashion", "UIFashion");
        EXPECT_EQ(client.TextOf(In("UIFashion", "Role")), me().GetRole(main)->m_name());
        client.Tap(In("UIFashion", "Back"));
        client.Run(0.3);
    };
    client.servers().Change([](standin::Account& his) { his.info.captain = 0; });
    client.servers().network().Cut(standin::kPlatformPort);
    // The first entry was made when the fixture entered the hall, so the second one proves that
    // the client has come back and read the changed account.
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 2; }, 10, "a new entry");
    client.Run(1);
    expectMainRole("The platform names no captain.");

    // The role is added and made captain before it expires. So the timeout removes the captain
    // himself, and the client has to choose another role to show.
    me().AddInviteRoleInList({.id = kLent, .identity = kOnTrial});
    me().set_CaptainID(kLent);
    Push(NotifyFreeRoleTimeoutID, msg::NotifyFreeRoleTimeout{.role_id_list = {kLent}});
    expectMainRole("The captain was only borrowed.");
}

TEST_F(plain, RoleWithoutALevelCanBeTrained) {
    // The message names the role but leaves out its level. The screen must treat the missing level
    // as one that can still be raised, and offer the button.
    Push(EnhanceLevelRespID, msg::EnhanceLevelResp{.role = msg::RoleInfo{.id = me().CaptainID()}});
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    EXPECT_TRUE(client.IsShown("Card/Level/Raise"));
}

TEST_F(plain, SquadShowsLevelsThatThePlatformRaises) {
    OpenFromHall(client, "Squad", "UISquad");
    const msg::DataInfo level{.name = uint32_t(msg::DataInfo::DataType::LEVEL),
                              .value_type = msg::DataInfo::ValueType::VT_INT32,
                              .value_int = 7};
    // The second entry is for a role that the player doesn't have. The client must skip it, and
    // still update the open screen for the captain.
    Push(UpdatePlayerDataID, msg::UpdatePlayerData{.role_data = {{.role_id = me().CaptainID(), .data_list = {level}},
                                                                 {.role_id = 4242, .data_list = {level}}}});
    EXPECT_NE(client.TextOf("Places/1Player/About").find("Level 7"), std::string::npos);
}

// A state of zero can mean that the platform hasn't handed out the award. The client must claim it
// by itself after the login, without a tap.
TEST_F(plain, AwardForALevelIsClaimedIfItsStateIsZero) {
    client.servers().Change([](standin::Account& his) { his.info.level = 2; });
    // The pair holds the level and the state of its award. The client reads both at the login, so
    // it is restarted after the change.
    client.servers().Change([](standin::Account& his) { his.extra().level_award_state = {{2, 0}}; });
    client.Restart();
    EnterHall(client);
    client.RunUntil([&] { return !client.servers().Heard(GetLevelAwardReqID).empty(); }, 10, "the request");
}

TEST_F(plain, TrainingNamesItsMaterialsAndShowsWhatIsLeft) {
    client.servers().Change([](standin::Account& account) { account.Give(kNotes, 5); });
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    const auto shown = [&] {
        // Looks through the rows of the price for the one whose text has a "/", since that row
        // shows how many pieces the player has and needs. Rows without it are skipped.
        return RunScript(Format(R"(
            for _, row in ipairs(World.Instance:Find("RoleDetail(Clone)/Card/Level/Price").children) do
                local text = row:Find("Count"):GetComponent("Label").text
                if text:find("/") then return text end
            end)"));
    };
    const uint32_t had = me().GetGoodsCount(kNotes);
    EXPECT_EQ(shown(), Format("{0} / 1", had));
    // The platform sends the change of the goods long after its response.
    client.servers().Replace(EnhanceLevelReqID, [&](Line& line, const Pack&) {
        // The answer raises the level by one but changes no goods, because this handler replaces
        // the platform's own. The player's stock therefore stays as it was until the test changes
        // it.
        msg::RoleInfo role = *me().GetRoleInfo(me().CaptainID());
        ++role.level;
        line.Send(EnhanceLevelRespID, msg::EnhanceLevelResp{.role = role});
    });
    client.Tap("Card/Level/Raise");
    const auto request = LastRequest<msg::EnhanceLevelReq>(EnhanceLevelReqID);
    // An ASSERT, because the next lines read the first entry. The request must name the goods by
    // id, number and uuid, for a server that takes just what it is told.
    ASSERT_EQ(request.goods_list.size(), 1u);
    EXPECT_EQ(request.goods_list[0].id, kNotes);
    EXPECT_EQ(request.goods_list[0].num, 1u);
    EXPECT_FALSE(request.goods_list[0].uuid.value_or("").empty());
    client.Run(2);
    // Only now does the platform take the piece, 2 seconds after its response. The open screen
    // must follow: with 5 pieces at first, it goes from "5 / 1" to "4 / 1".
    client.servers().Change([](standin::Account& account) { account.Take(kNotes, 1); });
    client.RunUntilDelivered();
    EXPECT_EQ(shown(), Format("{0} / 1", had - 1));
}

// ---- the career

TEST_F(plain, CareerOpensWhatFollowsTheSectionsWon) {
    // `locked` is 0 if nothing more is locked. The path then names a section 0 that doesn't exist,
    // so IsShown returns false, just as the comparison with 0 expects.
    struct Case {
        std::vector<uint32_t> won;
        uint32_t open, locked;
    };
    for (const Case& c : {Case{{}, 101, 102}, Case{{101}, 102, 103}, Case{{101, 102, 103}, 104, 0}}) {
        SCOPED_TRACE(c.open);
        // The progress is set before the screen opens, so the screen is built from it. After
        // {101}, for example, 102 is open and 103 is locked. Since no section says that it is
        // open, the client must derive this from the ones that are won.
        SetCareer(c.won);
        OpenFromHall(client, "Solo/Career", "UICareer");
        EXPECT_TRUE(client.IsShown(Format("Section{0}/Stars", c.open)));
        EXPECT_FALSE(client.IsShown(Format("Section{0}/Lock", c.open)));
        EXPECT_EQ(client.IsShown(Format("Section{0}/Lock", c.locked)), c.locked != 0);
        client.Tap(In("UICareer", "Back"));
        client.Run(0.3);
    }
}

TEST_F(plain, OpenCareerScreenFollowsNewChaptersAndReconnections) {
    // The higher level makes the client show its level-up screen, which has to be closed before
    // the career can be opened from the hall.
    client.servers().Change([](standin::Account& account) { account.info.level = 5; });
    CloseLevelUp(client);
    OpenFromHall(client, "Solo/Career", "UICareer");
    // An empty text means that the chapter isn't open yet. Once the platform adds it, the same
    // screen must show "0/12" without being opened again.
    EXPECT_EQ(client.TextOf("Chapter2/Stars"), "");
    Push(AddNewChapterID, msg::AddNewChapter{.chapter = msg::ChapterProto{.id = 2}});
    EXPECT_EQ(client.TextOf("Chapter2/Stars"), "0/12");
    EXPECT_TRUE(client.IsShown("Section102/Lock"));
    client.servers().Change([](standin::Account& account) {
        account.extra().chapters = {{.id = 1, .sections = {{.id = 101, .is_complete = 1}}}};
    });
    // The won section is set on the platform's side, and the client enters again after the cut.
    // Section 101 is won then, so the lock on 102 must disappear while the screen stays open.
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntilGone("Section102/Lock", 10);
}

// The platform gives the role of a won section only on request.
TEST_F(plain, RoleOfAWonSectionIsRequested) {
    client.servers().Replace(InviteRoleReqID, [](Line& line, const Pack& pack) {
        const msg::RoleInfo role{.id = pack.Deserialize<msg::InviteRoleReq>().role_id, .level = 1};
        line.Send(InviteRoleRespID, msg::InviteRoleResp{.role = role});
    });
    // The screen takes the chapter and the section from these two global variables. The awards are
    // empty, so the new role can't come from them, and the client has to ask for it.
    RunScript(R"(CurChapterID, CurSectionID = 1, 102
        TopPanelManager:Open("UIMatchResult"):Show({league_type = LeagueType.LT_CAREER, awards = {},
            career = {star_value = 2}}, true))");
    const auto request = LastRequest<msg::InviteRoleReq>(InviteRoleReqID);
    // The request names role 1004, chapter 1 and section 102, in this order. The platform needs
    // all three to know which win the role belongs to.
    EXPECT_EQ((std::vector{request.role_id, request.chapter, request.section_id}),
              (std::vector{kGiftedRole, 1u, 102u}));
    // The role joins the player's list with the answer, before he closes the result. The popup
    // that presents it follows only after he continues.
    EXPECT_TRUE(me().HasRole(kGiftedRole));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("RoleAcquirePopupNew"));
}

}  // namespace
}  // namespace hc
