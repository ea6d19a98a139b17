// Plays ranked matches from the hall and back: the room, the role, a match on the relay, and what it does to the grade.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/ui/Screens.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/msg/MatchResults.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// One match as a test tells it. PlayUntilItFits writes score and scream into the account and
// repeats the match until its outcome agrees with wins. Tell then compares the last three fields
// with what the client shows.
struct Story {
    const char* name;
    uint32_t score, scream;
    bool wins;
    uint32_t scoreAfter;
    const char* title;
    const char* shown;  // steps of the result screen, and after each "+" an animation of the badge
};

// Changes the account on the servers first and restarts the client afterwards, so that it logs in
// with the new values. It ends on the open ranked screen. The change runs after the level is set,
// so it may choose another level.
void BeginWith(TestClient& client, const std::function<void(msg::PlayerInfo&)>& change) {
    client.servers().Change([&](standin::Account& account) {
        account.info.level = 3;
        change(account.info);
        // The awards for ranks are already paid, so that they don't interrupt the test.
        for (uint32_t rank = 1; rank <= 14; ++rank) account.info.qualifying_newer->grade_awarded_flag.push_back(rank);
    });
    client.Restart();
    EnterHall(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
}

// Ends a season with this score. The player opens the ranked screen, and sees the new season's screen.
void BeginNewSeasonWith(TestClient& client, uint32_t score) {
    BeginWith(client, [score](msg::PlayerInfo& info) {
        info.qualifying_newer_score = score;
        // Season 0 turns the stored figures into those of an ended season. Without it, the ranked
        // screen would open with nothing in front of it.
        info.qualifying_newer->season = 0;
        info.qualifying_newer->race_times = 12;
    });
}

// Rebuilds the course of a result screen from the log. A step contributes a space and its last
// word, an animation a "+" and what follows the last colon. A step PLAY_DAN and an animation
// ADD_STAR give " PLAY_DAN+ADD_STAR", and the first character is cut off. On the new season's
// screen, which logs no steps, that character is a "+".
std::string Shown(TestClient& client) {
    std::string words;
    for (const std::string& line : client.log().LinesWith("")) {
        if (line.starts_with("Ranked result: ")) words += " " + line.substr(line.rfind(' ') + 1);
        if (line.starts_with("播放排位赛结算动画")) words += "+" + line.substr(line.rfind(':') + 1);
    }
    // If nothing was logged, substr(1) would throw. The minimum makes it substr(0), so the
    // comparison in the test fails with an empty text instead.
    return words.substr(std::min<size_t>(words.size(), 1));
}

// Repeats the match until it has the result that the story needs, because the test can't choose who wins.
void PlayUntilItFits(TestClient& client, const Story& story) {
    // Each attempt writes the story's score again, so a match with the wrong outcome leaves no
    // trace in the next one.
    for (int attempt = 0; attempt < 40; ++attempt) {
        BeginWith(client, [&](msg::PlayerInfo& info) {
            info.qualifying_newer_score = story.score;
            info.qualifying_newer->scream_score = story.scream;
        });
        client.Tap(In("UIQualifyingNewer", "Play"));
        client.RunUntilShown(In("UISelectRole"));
        client.Tap("Roles/Role1005");
        client.Tap("Ready");
        RunUntilBegun(client);
        // A win needs somebody who plays. For a defeat, the match just runs to its end.
        story.wins ? ScriptedPerson(client).PlayToEnd() : RunUntilOver(client);
        client.RunUntilShown(In("UIChallengeResult"), 30);
        // A score that hasn't risen counts as not won. With 40 before the match, both 30
        // (demotion) and 40 (averted demotion) fit a story without a win. The score is read only
        // now because the result has arrived by the time its screen is shown.
        if ((MainPlayer::Instance().QualifyingNewerScore > story.score) == story.wins) return;
    }
    throw Error("No match ended that way.");
}

void Tell(const Story& story) {
    TestSetup setup;
    setup.servers.matchSeconds = 12;
    TestClient client(setup);
    EnterHall(client);
    PlayUntilItFits(client, story);

    client.Tap(In("UIChallengeResult", "Continue"));
    // The log still holds the matches that didn't fit. It is cleared before the tap that opens the
    // result panel, so that Shown finds only the steps of this panel.
    client.log().Clear();
    client.Tap(In("UIMatchResult", "Window/Continue"));
    // Must outlast the longest of the sequences, because Shown reads only what has been logged so
    // far.
    client.Run(12);
    client.Picture(story.name);
    EXPECT_EQ(Shown(client), story.shown);
    EXPECT_EQ(client.TextOf("Middle/Middle/Title"), story.title);

    client.Tap("Middle/ButtonOK");
    client.RunUntilShown(In("UIQualifyingNewer"));
    EXPECT_EQ(client.TextOf("Grade/Name"), story.title);
    // The client's copy and the platform's account must agree. The title alone wouldn't show a
    // difference within one grade.
    EXPECT_EQ(MainPlayer::Instance().QualifyingNewerScore, story.scoreAfter);
    EXPECT_EQ(client.servers().account().info.qualifying_newer_score, story.scoreAfter);
}

TEST(ranked, WinAddsStarAndCrowdNoiseAddsPromotion) {
    // The score rises by two stars of 10 points. The win animates the first one, from 20 to 30.
    // After the steps for the crowd noise comes the second one, from 30 to 40, and 40 is where
    // Bronze begins.
    Tell({"promotion", 20, 119, true, 40, "Bronze",
          "PLAY_DAN+ADD_STAR SHOW_ALL PLAY_ACHIVE_LIST SHOW_PROCESS UPGRADE_FORUPDATE_DATA GENERATE_STAR SHOW_PROCESS "
          "MOVE_STAR PLAY_DAN+UPGRADE+ADD_STAR"});
}

TEST(ranked, ALossOnTheLastStarIsADemotion) {
    Tell({"demotion", 40, 0, false, 30, "Deckhand",
          "PLAY_DAN+REMOVE_STAR+REDUCE SHOW_ALL PLAY_ACHIVE_LIST SHOW_PROCESS UPGRADE_FORUPDATE_DATA"});
}

TEST(ranked, CrowdNoisePreventsDemotion) {
    // Starts from the same 40 points as the demotion, but with crowd noise. The star is removed
    // and, after PROTECT_DAN, added again, so the score stays at 40.
    Tell({"averted", 40, 80, false, 40, "Bronze",
          "REMOVE_STAR_FORREDUCE+REMOVE_STAR SHOW_ALL PLAY_ACHIVE_LIST PROTECT_DAN SHOW_PROCESS UPGRADE_FORUPDATE_DATA "
          "ADD_STAR_FORREDUCE+ADD_STAR"});
}

TEST(ranked, LeadingMatchInAStatisticAddsCrowdNoise) {
    TestSetup setup;
    setup.servers.matchSeconds = 60;
    TestClient client(setup);
    core::MatchRoleData stats;
    // Plays until the player has the most points, rebounds or blocks of a match. Otherwise nothing would be tested.
    for (int match = 1; stats.score_king + stats.rebound_king + stats.block_king == 0; ++match) {
        ASSERT_LE(match, 10);
        if (match > 1) client.Restart();
        EnterHall(client);
        GameMatch& played = AskForRankedMatch(client);
        RunUntilBegun(client);
        ScriptedPerson(client).PlayToEnd();
        // Copied after the last turn and before the result screen. The loop's condition reads this
        // copy after the match itself may be gone.
        stats = played.GetMainRole(MainPlayer::Instance().AccountID())->mStatistics->data;
        client.RunUntilShown(In("UIChallengeResult"), 30);

        ASSERT_TRUE(MainPlayer::Instance().QualifyingNewerScreamInfo);
        const msg::ScreamScoreInfo& cheers = *MainPlayer::Instance().QualifyingNewerScreamInfo;
        // Only the signs are compared: whoever leads in a statistic must get some noise for it,
        // and nobody else. Steals and assists are compared too, although they don't end the loop.
        EXPECT_EQ(cheers.score_king > 0, stats.score_king > 0);
        EXPECT_EQ(cheers.rebound_king > 0, stats.rebound_king > 0);
        EXPECT_EQ(cheers.block_king > 0, stats.block_king > 0);
        EXPECT_EQ(cheers.steal_king > 0, stats.steal_king > 0);
        EXPECT_EQ(cheers.assist_king > 0, stats.assist_king > 0);
    }
}

// The defeats count from the last match that he hasn't lost.
TEST(ranked, ThirdDefeatInARowBringsAdvice) {
    TestSetup setup;
    setup.servers.matchSeconds = 12;
    TestClient client(setup);
    EnterHall(client);
    std::string read;
    // A negative lead is a defeat. The win in third place starts the count again: two more defeats
    // bring comfort, and only the third after it brings advice. The last entry shows that a fourth
    // one brings advice as well.
    for (const int32_t lead : {-9, -9, 9, -9, -9, -9, -9}) {
        GameMatch& match = AskForRankedMatch(client);
        RunUntilPlaying(client);
        const bool amHome = match.GetMainRole(MainPlayer::Instance().AccountID())->m_team == match.m_homeTeam.get();
        // The comparison is true if the home team must win. A player of the away team with lead -9
        // gives false == false, so the home team gets 9 points and he loses.
        match.set_m_homeScore(amHome == (lead > 0) ? 9 : 0);
        match.set_m_awayScore(amHome == (lead > 0) ? 0 : 9);
        client.RunUntilShown(In("UIChallengeResult"), 100);
        client.Tap(In("UIChallengeResult", "Continue"));
        const std::string words =
            client.RunUntilShown(In("UIMatchResult", "Window/Words")).GetComponent<Label>()->text();
        read += words.starts_with("Hold Guard") ? "advice " : words.starts_with("Chin up") ? "comfort " : "praise ";
        client.Run(1);
        // The text grows with each match, so its length (8, 16, 23 and so on) gives each picture
        // its own name.
        client.Picture(Format("defeat_{0}", read.size()));
        client.Tap(In("UIMatchResult", "Window/Continue"));
        client.Tap("Middle/ButtonOK");
        client.RunUntilScene("Hall", 20);
    }
    EXPECT_EQ(read, "comfort comfort praise comfort comfort advice advice ");
}

// Native code changes the old badge only when the new one has grown.
TEST(ranked, GrowingBadgeHasItsOwnName) {
    constexpr const char* kScreen = "UIQualifyingNewerResultPanel";
    const auto isShown = [](TestClient& client, const char* part) {
        return client.IsShown(In(kScreen, Format("Middle/Middle/{0}", part)));
    };
    // A step into a new grade, a step within one, and a step into a grade whose badge has no
    // numeral.
    const struct {
        uint32_t before, now;
        const char* title;
        bool hasNumeral;
    } kPromotions[] = {{30, 40, "Bronze", true}, {60, 70, "Bronze", true}, {450, 460, "Harbour Legend", false}};
    TestClient client;
    EnterHall(client);
    for (const auto& promotion : kPromotions) {
        SCOPED_TRACE(promotion.now);
        // The panel animates from the previous score to the current one. Setting both here spares
        // the test a match.
        MainPlayer::Instance().QualifyingNewerPreScore = promotion.before;
        MainPlayer::Instance().QualifyingNewerScore = promotion.now;
        RunScript(Format("TopPanelManager:Open('{0}')", kScreen));
        client.RunUntil([&] { return isShown(client, "upgrade"); }, 10, "the new badge");
        // Checks each frame from the first one with the growing badge until the ordinary icon is
        // back. The new title must be there from the beginning, while the numeral stays hidden.
        // The asserts end the test at the first wrong frame.
        for (; !isShown(client, "Icon"); client.Frame()) {
            ASSERT_EQ(client.TextOf("Middle/Middle/Title"), promotion.title);
            ASSERT_FALSE(isShown(client, "danLevel"));
            client.Picture(Format("growing-{0}", promotion.now));
        }
        client.Run(0.5);
        EXPECT_EQ(client.TextOf("Middle/Middle/Title"), promotion.title);
        EXPECT_EQ(isShown(client, "danLevel"), promotion.hasNumeral);
        client.Tap("Middle/ButtonOK");
        // The next promotion opens the same panel, so this one must be gone first, or its parts
        // could be taken for the new ones.
        client.RunUntilGone(In(kScreen));
    }
}

TEST(ranked, NewSeasonScreenAppearsOnceAndClimbsToHalfScore) {
    TestClient client;
    EnterHall(client);
    BeginNewSeasonWith(client, 100);
    client.RunUntilShown(In("UINewSeason", "Middle/Middle/ButtonOK"), 20);
    // Half of 100 is 50, which is five stars of 10 points. The badge changes after the third,
    // because the fourth reaches 40, the first score of Bronze.
    EXPECT_EQ(Shown(client), "ADD_STAR+ADD_STAR+ADD_STAR+UPGRADE+ADD_STAR+ADD_STAR");
    EXPECT_EQ(client.TextOf("Middle/Middle/Title"), "Bronze");
    EXPECT_TRUE(client.IsShown("Middle/Middle/danLevel"));
    client.Tap("Middle/ButtonOK");
    client.Tap(In("UIQualifyingNewer", "Back"));
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    EXPECT_FALSE(client.IsShown(In("UINewSeason")));

    client.Restart();
    EnterHall(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("UINewSeason")));
}

// All stars of the highest grade would take over a minute.
TEST(ranked, NewSeasonScreenCanBeLeftAfterTenSeconds) {
    TestClient client;
    EnterHall(client);
    BeginNewSeasonWith(client, 920);
    for (int season = 1; season <= 2; ++season) {
        client.RunUntilShown(In("UINewSeason", "Middle/Middle/ButtonOK"), 10.2);
        // Half of 920 is 460, which is Harbour Legend. Another title proves that the button came
        // before the climb was over.
        EXPECT_NE(client.TextOf("Middle/Middle/Title"), "Harbour Legend");
        client.Tap(In("UINewSeason", "Middle/Middle/ButtonOK"));
        client.RunUntilGone(In("UINewSeason"), 1);
        EXPECT_EQ(client.TextOf("Grade/Name"), "Harbour Legend ×1");
        // With the season's figures dropped, the screen has no reason to open again. The script
        // then hands in new ones for the second round.
        EXPECT_FALSE(MainPlayer::Instance().NewSeasonStatsInfo);
        RunScript("TopPanelManager:Current():BeginSeason{race_times = 12, win_times = 7, max_grades_score = 440}");
    }
}

// The player accepts an invitation before the button is shown. Later, his connection is lost twice.
TEST(ranked, NewSeasonScreenCoversNoRoomAndOpensOnceAfterReconnections) {
    TestClient client;
    EnterHall(client);
    BeginNewSeasonWith(client, 920);
    client.RunUntilShown(In("UINewSeason"));
    RunScript("jumpToUI('UIRoom')");
    client.Frame();
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
    EXPECT_FALSE(client.IsShown(In("UINewSeason")));

    // The screen wasn't confirmed, only left, so it must return with the ranked screen.
    RunScript("jumpToUI('UIQualifyingNewer')");
    client.RunUntilShown(In("UINewSeason"));
    for (int times = 0; times < 2; ++times) {
        const auto requests = [&] {
            return client.servers().Heard(msg::MsgID::QualifyingNewerSeasonStatsReqID).size();
        };
        const size_t before = requests();
        client.servers().network().Cut(standin::kPlatformPort);
        client.RunUntil([&] { return requests() > before; }, 20, "the request after the reconnection");
        // The answer must have arrived as well, since it is what could open a second season screen
        // over the first. One tap on the button must then be enough.
        client.RunUntilDelivered();
    }
    client.RunUntilShown(In("UINewSeason", "Middle/Middle/ButtonOK"), 10.2);
    client.Tap(In("UINewSeason", "Middle/Middle/ButtonOK"));
    client.Frame();
    EXPECT_FALSE(client.IsShown(In("UINewSeason")));
}

// The player opens the ranked screen before the platform has answered his requests for awards.
TEST(ranked, AwardsDontCoverNewSeasonScreen) {
    TestClient client;
    EnterHall(client);
    // BeginWith isn't used here, because it marks the awards as paid. In this test they must be
    // due, so that they compete with the season screen.
    client.servers().Change([](standin::Account& account) {
        account.info.level = 3;
        account.info.qualifying_newer_score = 920;
        account.info.qualifying_newer->max_history_score = 920;
        account.info.qualifying_newer->season = 0;
        account.info.qualifying_newer->race_times = 12;
    });
    client.Restart();
    client.RunUntilShown(In("UIHall"), 30);
    OpenFromHall(client, "Ranked", "UINewSeason");
    client.RunUntilShown(In("UINewSeason", "Middle/Middle/ButtonOK"), 10.2);
    client.Tap(In("UINewSeason", "Middle/Middle/ButtonOK"));
    // The awards aren't lost. Their popup comes once the season screen is closed.
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
}

TEST(ranked, NewSeasonScreenShowsFinalBadgeAfterBeingHidden) {
    TestClient client;
    EnterHall(client);
    client.log().Clear();
    BeginNewSeasonWith(client, 200);
    client.RunUntil([&] { return client.log().Count("段位升星后，更新段位") == 1; }, 20,
                    "the first of three promotions");
    SceneObject& screen = client.RunUntilShown(In("UINewSeason"));
    // Hiding the screen interrupts the animation of the badge in the middle of the climb from 0 to
    // 100.
    for (const bool isShown : {false, true}) {
        screen.SetActive(isShown);
        client.Run(0.2);
    }
    client.Picture("season-again");
    // The badge must be the final one and not that of the first promotion, at which the screen was
    // hidden.
    EXPECT_EQ(PartOf<Sprite>(screen, "Middle/Middle/Icon").spriteName(), "z_12");
    EXPECT_TRUE(client.IsShown(In("UINewSeason", "Middle/Middle/Icon")));
    EXPECT_FALSE(client.IsShown(In("UINewSeason", "Middle/Middle/upgrade")));
}

}  // namespace
}  // namespace hc
