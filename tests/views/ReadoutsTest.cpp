/*
 * Plays offline matches through a test client and compares what a player would hear and see with
 * the state of the match engine. A test starts a match, lets simulated time pass, often sets
 * engine values directly, and then reads widgets, scene objects or the sounds that reached its own
 * listener. Clocks leaves the start of the match to each test and keeps a log of clock sounds,
 * while Readouts hands over a match that is already in play. The match view, sound player and
 * scene world are reached through global accessors, so a match must have been started before its
 * view is looked up.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "client/hud/IMatchUI.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/hud/tips/MatchAchievementItem.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/session/Client.h"
#include "client/session/IMatchPresenter.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneDynamicAD.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/players/PlayerView.h"
#include "client/views/readouts/AssistTipView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "schema/msg/MatchData.h"
#include "stage/effects/Gizmos.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/Widget.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Records the sounds of a match's clocks. A sound that is played several times in a row is recorded only once.
struct Clocks : testing::Test {
    // Doesn't empty the log, so a test that starts a second match must clear it first. Assigning
    // to ear replaces the listener of the previous match, so a sound isn't logged twice.
    GameMatch& Start(uint32_t seconds, msg::LeagueType league = msg::LeagueType::LT_PRACTISE, uint32_t seed = 1) {
        GameMatch& match = StartOfflineMatch(client, {.league = league, .seconds = seconds, .seed = seed});
        ear = MatchSoundPlayer::Instance().onEvent.Add([this](int32_t sound) { Hear(MatchSoundEvent{sound}); });
        return match;
    }
    void Hear(MatchSoundEvent sound) {
        using enum MatchSoundEvent;
        // The range test needs TimeCount1 to TimeCount5 to have consecutive values with nothing
        // else between them. Other sounds of the match, such as those of a goal, are dropped here,
        // so that play can't change the expected text.
        const bool isOfClock = sound == Foul || sound == Last0Sec || sound == Foul3Sec || sound == Last3Sec ||
                               sound == ReadyGo || sound == GameBegin3Sec ||
                               (sound >= TimeCount1 && sound <= TimeCount5);
        const std::string name = EnumText(sound) + " ";
        // The space belongs to the name, so a sound is compared as a whole word. If Last3Sec comes
        // at 10, 9, 8, 7, 6 and 5 seconds, one entry results, and the next one can only follow
        // after TimeCount5.
        if (isOfClock && !heard.ends_with(name)) heard += name;
    }

    // Ten ticks of Last3Sec shrink to five entries here: those from 10 to 5 merge into the first,
    // and those at 4, 3, 2 and 1 each follow a TimeCount sound. Last0Sec is the horn at the end.
    const std::string kLastSeconds =
        "Last3Sec TimeCount5 Last3Sec TimeCount4 Last3Sec TimeCount3 Last3Sec TimeCount2 Last3Sec TimeCount1 "
        "Last0Sec ";

    TestClient client;
    std::string heard;
    // Declared last and therefore destroyed first, while the log that its handler writes to still
    // exists.
    Subscription ear;
};

TEST_F(Clocks, PlaySoundsInLastSecondsAndAtEnd) {
    const GameMatch& match = Start(30);
    // Nobody moves. So the first attack ends with the shot clock, and the next one with the match.
    const auto isOver = [&] {
        // The players are stopped only during play. If they also stood still at the tip-off,
        // nobody would win it and play wouldn't begin. The mode is set again at each check, so
        // that one which has changed in the meantime doesn't last.
        if (match.curState() == MatchStateType::ePlaying) {
            for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
        }
        // Time being up isn't enough, because play goes on while a shot is still in the air.
        return match.m_gameTime->m_bTimeUp && match.curState() != MatchStateType::ePlaying;
    };
    client.RunUntil(isOver, 90, "the end");
    EXPECT_EQ(heard, "GameBegin3Sec ReadyGo Foul3Sec Foul GameBegin3Sec ReadyGo " + kLastSeconds);
}

// The second countdown follows a foul. It begins a second after its phase, unlike that of the tip-off.
TEST_F(Clocks, CountdownIsHeardWhenItIsSeen) {
    const GameMatch& match = Start(60);
    std::string seen;
    bool isHeard = false;
    int gos = 0;
    // The listener only notes that a sound came. The screen is read later, in the check, when the
    // counter has had its chance to change in the same turn.
    const Subscription listener = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t number) {
        const MatchSoundEvent sound{number};
        gos += sound == MatchSoundEvent::ReadyGo;
        isHeard |= sound == MatchSoundEvent::GameBegin3Sec || sound == MatchSoundEvent::ReadyGo;
    });
    const auto haveBothEnded = [&] {
        if (match.curState() == MatchStateType::ePlaying) {
            for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
        }
        // Reading the flag also clears it, so each check adds at most one entry. A visible counter
        // without a number counts as "go" and a hidden one as "nothing", so a sound that comes
        // before its picture spoils the expected text.
        if (std::exchange(isHeard, false)) {
            const std::string number = client.IsShown("Counter") ? client.TextOf("Counter/Number") : "nothing";
            seen += (number.empty() ? "go" : number) + " ";
        }
        return gos == 2;
    };
    client.RunUntil(haveBothEnded, 60, "both countdowns");
    EXPECT_EQ(seen, "3 2 1 go 3 2 1 go ");
}

TEST_F(Clocks, TipOffThatNobodyWinsHasOneGo) {
    const GameMatch& match = Start(30);
    int count = 0;
    const Subscription listener = MatchSoundPlayer::Instance().onEvent.Add(
        [&](int32_t sound) { count += MatchSoundEvent{sound} == MatchSoundEvent::ReadyGo; });
    client.RunUntil([&] { return match.curState() == MatchStateType::eTipOff; }, 60, "the tip-off");
    // Stopping the players once the tip-off has begun leaves the ball without a winner, so the
    // state can outlast its countdown.
    for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
    // The countdown takes three seconds, so Go is still due after 2.9. The next 12 seconds are
    // long enough to reveal a second Go if the unfinished tip-off caused one.
    client.Run(2.9);
    EXPECT_EQ(count, 0);
    client.Run(12);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(match.curState(), MatchStateType::eTipOff);
}

TEST_F(Clocks, TickWithEachOfTheLastTenSeconds) {
    // With 13 seconds, the match begins above ten, so each of the last ten whole seconds is passed
    // while the clock runs.
    const GameMatch& match = Start(13, msg::LeagueType::LT_REGULAR);
    std::vector<float> late, apart;
    double ticked = 0;
    const Subscription listener = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t number) {
        const MatchSoundEvent sound{number};
        const float left = ToFloat(match.m_gameTime->remainingTime);
        // Measures how long ago the clock passed a whole second: with 9.96 seconds left it gives
        // 0.04. A tick that came too early, with 10.02 left, would give 0.98 and fail the limit
        // below.
        if (sound == MatchSoundEvent::Last3Sec) late.push_back(std::ceil(left) - left), ticked = Clock::Seconds();
        // Relies on Last3Sec being played before the TimeCount sound of the same second. The
        // difference is exactly zero only if both are played at the same reading of the clock.
        if (sound >= MatchSoundEvent::TimeCount1 && sound <= MatchSoundEvent::TimeCount5)
            apart.push_back(static_cast<float>(Clock::Seconds() - ticked));
    });
    client.RunUntil([&] { return match.m_gameTime->m_bTimeUp; }, 90, "the end");
    ASSERT_EQ(late.size(), 10u);
    EXPECT_LT(std::ranges::max(late), 0.06f) << "A turn at most.";
    EXPECT_EQ(apart, std::vector<float>(5, 0)) << "Both ticks of a second are heard as one.";
}

TEST_F(Clocks, ShotClockRestartsInOvertime) {
    const GameMatch& match = Start(20, msg::LeagueType::LT_REGULAR);
    const auto isOvertime = [&] {
        // With nobody moving during play, no basket falls, and the level score leads to overtime.
        if (match.curState() == MatchStateType::ePlaying) {
            for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
        }
        return match.m_gameTime->m_bOverTime;
    };
    client.RunUntil(isOvertime, 60, "overtime");
    // Drops the sounds of regular time, so that the text below holds those of overtime alone.
    heard.clear();
    std::set<std::string> shown;
    const auto isPlaying = [&] {
        // Gathers each different text that the shot clock shows until play begins. A single entry
        // at the end proves that it neither kept an old value nor ran during the countdown.
        if (client.IsShown("TimeCounter24")) shown.insert(client.TextOf("TimeCounter24"));
        return match.curState() == MatchStateType::ePlaying;
    };
    client.RunUntil(isPlaying, 60, "play");
    client.Run(0.5);
    EXPECT_EQ(heard, "GameBegin3Sec ReadyGo ");
    EXPECT_EQ(shown, std::set<std::string>{"18"});
}

// Not every shot hits the rim, so the test plays matches until one does.
TEST_F(Clocks, ShotInTheAirAtEndTriggersOnlyMatchHorn) {
    int rimHits = 0;
    for (uint32_t seed = 1; rimHits == 0; ++seed) {
        ASSERT_LE(seed, 10u);
        // The first pass uses the client as the fixture made it. Later ones need a fresh client,
        // and with another seed the shot may take another course.
        if (seed > 1) client.Restart();
        heard.clear();
        const GameMatch& match = Start(15, msg::LeagueType::LT_PRACTISE, seed);
        ScriptedPerson person(client);
        const auto me = [] { return MatchView::Current()->mainRole(); };
        const auto secondsLeft = [&] { return ToFloat(match.m_gameTime->remainingTime); };
        const auto isMine = [&] {
            for (Player* rival : *me()->rivalTeam()) rival->set_operMode(PlayerOperMode::None);
            // A team that still has to check the ball may not be able to shoot, so having the ball
            // isn't enough to start the attempt.
            return match.curState() == MatchStateType::ePlaying && me()->m_bWithBall() &&
                   !match.m_ruler->m_toCheckBallTeam();
        };
        person.PlayUntil(isMine, 60, "the ball");
        client.RunUntil([&] { return secondsLeft() < 1.2f; }, 20, "the last second");
        // Counts only touches of the rim after time is up. The subscription ends with its pass of
        // the loop, before the client is restarted.
        const Subscription rim =
            match.mCurScene->mBall()->onRimCollision.Add([&](UBasketball*) { rimHits += match.m_gameTime->m_bTimeUp; });
        // The key goes down with about 1.2 seconds left and up with about 0.3, so the ball leaves
        // the hand in time but can still be flying when the clock reaches zero.
        client.SetKey(Key::J, true);
        client.RunUntil([&] { return secondsLeft() < 0.3f; }, 2);
        client.SetKey(Key::J, false);
        client.RunUntil([&] { return match.curState() != MatchStateType::ePlaying; }, 10, "the end of play");
        // Checked in each match, including those whose shot misses the rim. No Foul sound may
        // appear, although the ball is still in play when time runs out.
        EXPECT_EQ(heard, "GameBegin3Sec ReadyGo " + kLastSeconds);
    }
}

TEST(Baskets, GoalSoundsPlayOnceForBallThatBouncesIn) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.seconds = 900});
    int told = 0, nets = 0, cheers = 0;
    const Subscription basket = match.mCurScene->mBasket->onGoal.Add([&](UBasket*, UBasketball*) { ++told; });
    const Subscription ear = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t number) {
        using enum MatchSoundEvent;
        const MatchSoundEvent sound{number};
        nets += sound == Goal;
        cheers += sound == NormalShoot || sound == FarShoot || sound == AssistGoal;
    });
    const auto hasBouncedIn = [&] {
        const bool isToldTwice = told == 2;
        // Everything is counted from zero again at each check until the basket reports two goals
        // between two checks. The sounds of ordinary goals are thrown away, and those that remain
        // belong to the ball that was reported twice.
        if (!isToldTwice) told = nets = cheers = 0;
        return isToldTwice;
    };
    ScriptedPerson(client).PlayUntil(hasBouncedIn, 900, "a ball that bounces in");
    // The basket has told of two goals, yet the net and the cheer may each be heard only once.
    EXPECT_EQ(nets, 1);
    EXPECT_EQ(cheers, 1);
}

TEST(ChangeOfBall, IsAnnouncedToBothTeamsOnlyWhenAwayTeamGetsBall) {
    // The local player is put on each side in turn, which shows that the message depends on the
    // away team getting the ball and not on whose team that is.
    for (const uint32_t isAtHome : {1, 0}) {
        TestClient client;
        const auto chooseSides = [&](msg::MatchDetailData& data) {
            for (auto& player : data.role_players) player.is_home_field = isAtHome;
            for (auto& team : data.npc_players) team.is_home_field = 1 - isAtHome;
        };
        const GameMatch& match = StartOfflineMatch(client, {.change = chooseSides});
        RunUntilPlaying(client);
        const auto isTold = [] { return World::Instance().Find("BasePanel/Msg_ExchangeBall(Clone)") != nullptr; };
        // Brings the ball to the home team if it isn't there yet. That change must stay silent, so
        // the next call is the first one that may show the message.
        if (match.m_awayTeam->m_role == MatchRole::eOffense) match.m_ruler->SwitchRole();
        EXPECT_FALSE(isTold()) << isAtHome;
        match.m_ruler->SwitchRole();
        EXPECT_TRUE(isTold()) << isAtHome;
    }
}

struct Readouts : testing::Test {
    // The body runs after the member initialisers below, so the match exists by the time it is
    // played forward.
    Readouts() { RunUntilPlaying(client); }

    // The order of these three matters: the match needs the client, and the current view exists
    // only once the match has been started.
    TestClient client;
    GameMatch& match = StartOfflineMatch(client);
    MatchView& view = *MatchView::Current();
};

TEST_F(Readouts, AHintStaysASecondAndIsNotRepeatedSoon) {
    const auto isShown = [&] { return client.IsShown("GuideTip_6(Clone)"); };
    AssistTipView& hints = *view.assistTipView();
    // A late pass has no hint of its own. This shows that the widget isn't already visible before
    // the block is tried.
    hints.ShowTip(Command::Pass, SkillFailReason::TooLate);
    EXPECT_FALSE(isShown());
    hints.ShowTip(Command::Block, SkillFailReason::TooLate);
    EXPECT_TRUE(isShown());
    client.Run(1.2);
    // After 1.2 seconds the first hint is gone, and the same command with the same reason is still
    // held back. Another reason for the same command counts as a new hint and appears at once.
    hints.ShowTip(Command::Block, SkillFailReason::TooLate);
    EXPECT_FALSE(isShown());
    hints.ShowTip(Command::Block, SkillFailReason::TooEarly);
    EXPECT_TRUE(isShown());
}

TEST(Hints, OnlyAGuardWithTeamMatesIsToldToLeaveRebounds) {
    for (const bool hasMate : {false, true}) {
        TestClient client;
        const std::vector<uint32_t> alone = {1001}, together = {1001, 1005};
        StartOfflineMatch(client, {.roles = hasMate ? together : alone, .rivals = {1002, 1006}});
        RunUntilPlaying(client);
        MatchView& view = *MatchView::Current();
        const auto isTold = [&](SkillFailReason reason) {
            view.OnSkillFailed(view.mainRole(), Command::Rebound, reason);
            const bool isShown = client.IsShown("GuideTip_6(Clone)");
            // Lets the hint run out, so that the next question can't be answered by the old text.
            client.Run(1.2);
            return isShown;
        };
        EXPECT_EQ(isTold(SkillFailReason::BadPGRebound), hasMate);
        EXPECT_EQ(isTold(SkillFailReason::BadSGRebound), hasMate);
        // This hint comes with or without a team mate, which proves that the missing ones above
        // weren't just a failure to show hints.
        EXPECT_TRUE(isTold(SkillFailReason::TooLate));
    }
}

TEST_F(Readouts, DeadDribbleHintAppearsWhenClientHasCaughtUp) {
    const auto isTold = [&] { return client.IsShown("TipgameInterface_text_lock"); };
    IMatchPresenter& presenter = Client::Current()->presenter();
    // While the presenter is hidden, the player gets into his dead dribble unseen. The hint must
    // therefore come from his state when the presenter is shown again, not from the moment of the
    // change.
    presenter.Hide();
    Player& me = *view.mainRole();
    me.GrabBall(match.mCurScene->mBall(), false);
    me.m_bMovedWithBall = true;
    me.m_StateMachine->SetState(PlayerStateType::eHold, true);
    view.tipView()->HideAllTip();  // as after a restart of the client
    EXPECT_FALSE(isTold());
    presenter.Show();
    EXPECT_TRUE(isTold());
}

// If a person controls a whole team, another of his players may have the ball by now.
TEST_F(Readouts, DeadDribbleHintIsForWhoeverHasTheBallNow) {
    IMatchPresenter& presenter = Client::Current()->presenter();
    for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
    for (Player* player : *view.mainRole()->m_team) {
        presenter.Hide();
        UBasketball& ball = *match.mCurScene->mBall();
        // The player of the previous pass still holds the ball, so it is taken from him before the
        // next one grabs it.
        if (ball.m_owner()) ball.m_owner()->DropBall();
        match.SwitchMainrole(player);
        // Repeated because the switch of the main role comes after everybody was stopped. The new
        // main player must stay in his hold until the hint is read.
        player->set_operMode(PlayerOperMode::None);
        player->GrabBall(&ball, false);
        player->m_bMovedWithBall = true;
        player->m_StateMachine->SetState(PlayerStateType::eHold, true);
        presenter.Show();
        client.Run(0.1);
        EXPECT_EQ(view.mainRole(), player);
        EXPECT_TRUE(client.IsShown("TipgameInterface_text_lock")) << player->index;
    }
}

// A lesson may change his team at any time.
TEST_F(Readouts, DeadDribbleHintNamesOnlyWhatPlayerCanDo) {
    // Joins the visible hints in a fixed order: "lock", "shoot", both together, or an empty text
    // for neither. The short run lets the view notice what was changed just before.
    const auto hints = [&] {
        client.Run(0.1);
        std::string all;
        for (const char* hint : {"lock", "shoot"}) {
            if (client.IsShown(Format("TipgameInterface_text_{0}", hint))) all += hint;
        }
        return all;
    };
    Player& me = *view.mainRole();
    for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
    me.GrabBall(match.mCurScene->mBall(), false);
    me.m_bMovedWithBall = true;
    me.m_StateMachine->SetState(PlayerStateType::eHold, true);
    EXPECT_EQ(hints(), "lock");
    EXPECT_FALSE(client.IsShown("GuideTip_6(Clone)")) << "A second text would only repeat it.";
    // Alone in his team he has nobody to pass to, so shooting is all that is left to suggest.
    me.m_team->Clear();
    me.m_team->AddMember(&me);
    EXPECT_EQ(hints(), "shoot");
    // His team now has to check the ball first, and he stands seven units out with nobody to pass
    // to. Neither hint would be true, so none may be shown.
    match.m_ruler->set_m_toCheckBallTeam(me.m_team);
    me.set_position(IM::Vector3::forward * IM::Number::FromInt(7));
    EXPECT_EQ(hints(), "") << "From here he can't shoot.";
    match.m_ruler->set_m_toCheckBallTeam(nullptr);
    EXPECT_EQ(hints(), "shoot");
    // Outside play there is nothing to suggest, although he still holds the ball.
    match.m_stateMachine->SetState(MatchStateType::eFoul);
    EXPECT_EQ(hints(), "");
}

TEST_F(Readouts, PromptDependsOnScoreAndRemainingTime) {
    // The player's team is the home team.
    struct Case {
        int32_t ours, theirs, secondsLeft;
        std::string prompt;
    };
    // The second and third cases have the same gap of one point. Only the remaining time, 100 or
    // 20 seconds, turns a calm message into an urgent one.
    const Case cases[] = {
        {0, 5, 100, "We trail by 5"},
        {4, 5, 100, "Only just behind"},
        {6, 7, 20, "Hurry, score now!"},
    };
    for (const Case& one : cases) {
        // The clock is set before the scores, because the message is chosen when a score changes
        // and depends on the time left.
        match.m_gameTime->remainingTime = IM::Number::FromInt(one.secondsLeft);
        match.set_m_awayScore(one.theirs);
        match.set_m_homeScore(one.ours);
        client.Run(0.3);
        EXPECT_EQ(client.TextOf("Top/Prompt"), one.prompt);
    }
}

// Sets the score, as the local player sees it, and returns the message about the lead that is then shown.
std::string PromptAt(const TestClient& client, GameMatch& match, int32_t ours, int32_t theirs) {
    // The engine keeps scores by side, so ours and theirs are swapped when the local player is on
    // the away team. No frame is run between setting the scores and reading the widget, so the
    // message has to follow at once. An empty text means that it is hidden.
    const bool isHome = MatchView::Current()->mainRole()->m_team->m_side == TeamSide::eHome;
    match.set_m_homeScore(isHome ? ours : theirs);
    match.set_m_awayScore(isHome ? theirs : ours);
    return client.IsShown("Top/Prompt") ? client.TextOf("Top/Prompt") : "";
}

TEST(ScorePrompt, FollowsScoreWhileItIsShown) {
    struct Step {
        int32_t ours, theirs;
        std::string prompt;
    };
    // Each step changes only one of the two scores, so no false score arises between the two
    // setters. A lead of 6 is announced, but falling to 2 at 7:5 hides the message. At 10:8 the
    // lead is also 2, but it has just been won back, and that has a message of its own.
    const Step steps[] = {
        {7, 0, "We lead by 7"},     {7, 1, "We lead by 6"},    {7, 5, ""},
        {7, 8, "Only just behind"}, {10, 8, "Back in front!"}, {10, 10, ""},
        {22, 10, "We lead by 12"},
    };
    for (const uint32_t isAtHome : {1, 0}) {
        SCOPED_TRACE(isAtHome);
        TestClient client;
        const auto chooseSides = [&](msg::MatchDetailData& data) {
            for (auto& player : data.role_players) player.is_home_field = isAtHome;
            for (auto& team : data.npc_players) team.is_home_field = 1 - isAtHome;
        };
        GameMatch& match = StartOfflineMatch(client, {.change = chooseSides});
        RunUntilPlaying(client);
        for (const Step& step : steps) EXPECT_EQ(PromptAt(client, match, step.ours, step.theirs), step.prompt);

        SceneObject& hud = *MatchView::Current()->m_uiMatch.object;
        hud.SetActive(false);  // as in a close-up
        // The result is ignored because the display is off. The lead shrinks from 12 to 10
        // meanwhile, and the message must have caught up when the display returns.
        PromptAt(client, match, 22, 12);
        hud.SetActive(true);
        EXPECT_EQ(client.TextOf("Top/Prompt"), "We lead by 10");
        // The message lasts two seconds: it is still there after 1.9 and gone after 2.1.
        client.Run(1.9);
        EXPECT_TRUE(client.IsShown("Top/Prompt"));
        client.Run(0.2);
        // The step from 7:0 to 7:1 did change the text, but there a message was still on screen to
        // be updated. Here the old one has run out.
        EXPECT_EQ(PromptAt(client, match, 22, 13), "") << "A rival's basket alone brings no message while we lead.";
    }
}

TEST(ScorePrompt, GivesNoHopeWhenMatchHasJustBeenLost) {
    using enum msg::MatchType;
    // Three ways in which a basket can decide the match: time has run out, overtime has begun, or
    // the type of match is such that the score alone decides.
    const std::pair<msg::MatchType, std::function<void(GameTime&)>> endings[] = {
        {MT_NORMAL, [](GameTime& clock) { clock.remainingTime = IM::Number::zero; }},
        {MT_NORMAL, [](GameTime& clock) { clock.EnterOverTime(); }},
        {MT_BULLFIGHT, [](GameTime&) {}},
    };
    for (const auto& [type, end] : endings) {
        SCOPED_TRACE(EnumText(type));
        TestClient client;
        GameMatch& match = StartOfflineMatch(client, {.type = type});
        client.RunUntilShown("UIMatch(Clone)");
        // The ending is applied before the score, so that the rival's basket counts as the one
        // that decides.
        end(*match.m_gameTime);
        // Two points behind would otherwise call for encouragement, which makes no sense now. The
        // plain statement at three points behind is still true and stays.
        EXPECT_EQ(PromptAt(client, match, 2, 4), "");
        EXPECT_EQ(PromptAt(client, match, 2, 5), "We trail by 3");
    }
}

TEST(HotSpots, LampsTouchNeitherMessageNorBall) {
    TestClient client;
    StartOfflineMatch(client, {.type = msg::MatchType::MT_GRABPOINT});
    RunUntilPlaying(client);
    const MatchView& view = *MatchView::Current();
    view.tipView()->ShowMatchPromptTip(false, "STR_FIELD_PROMPT77", 0);
    client.Frame();
    const SceneObject& top = PartOf(*view.m_uiMatch.object, "Top");
    // Lamps, message and ball icons have different parents, so their rectangles are brought into
    // the space of the top bar before they are compared.
    const auto placeOf = [&](const Widget& widget) {
        return MapRect(widget.rect(), widget.transform(), &top.transform);
    };
    for (const std::string side : {"Left", "Right"}) {
        for (const Widget* lamp : PartOf(top, side + "Speed").GetComponentsBelow<Widget>()) {
            for (const std::string& other : {std::string("Prompt"), side + "Ball"}) {
                const Rect shared = placeOf(*lamp).Intersection(placeOf(PartOf<Widget>(top, other)));
                // An overlap needs both width and height. Rectangles that merely share an edge
                // have an area of zero and pass.
                EXPECT_FALSE(shared.width() > 0 && shared.height() > 0) << other << ", lamp " << lamp->object().name;
            }
        }
    }
    const Label& words = PartOf<Label>(top, "Prompt/Text");
    // A label that had to shrink its text would report a smaller shown size than the one it was
    // given.
    EXPECT_EQ(words.shownFontSize(), static_cast<float>(words.fontSize())) << "The longest text fits.";
}

TEST_F(Readouts, EachAchievementIsShownOnce) {
    const auto cards = [] { return World::Instance().FindComponents<MatchAchievementItem>().size(); };
    PlayerStatistics& box = *view.mainRole()->mStatistics;
    box.set_success_rebound_times(3);
    client.Run(0.2);
    EXPECT_EQ(cards(), 1u);
    // The fourth rebound changes the same statistic again while the first card is still up. A
    // second card would raise the count to two.
    box.set_success_rebound_times(4);
    client.Run(0.2);
    EXPECT_EQ(cards(), 1u);
}

TEST_F(Readouts, TeamworkCardShowsWhoseTeamworkItIs) {
    MatchTipView& tips = *view.tipView();
    const auto show = [&](const Player& player, StatisticsType type) {
        const auto* const feat = ConfigManager::GetConfig<MatchAchievementConfig>()->GetMatchAchievement(type, 6);
        tips.ShowMatchAchievement(&player, *feat);
        const SceneObject& card = client.RunUntilShown("MatchAchievementItem/Widget1/Widget_zise", 1);
        const std::string face = PartOf<Sprite>(card, "Icon").spriteName();
        // Waits until the card has gone, otherwise the next call could find this one and return
        // its picture.
        client.RunUntilGone("MatchAchievementItem");
        return face;
    };
    const std::string mine = show(*view.mainRole(), StatisticsType::Rebound);
    // The same feat by a rival must show another picture, and another feat by the local player the
    // same one. So the picture follows the player's team and not the kind of feat.
    EXPECT_NE(show(*view.mainRole()->rivalTeam()->GetMember(0), StatisticsType::Rebound), mine);
    EXPECT_EQ(show(*view.mainRole(), StatisticsType::OpenPass), mine);
}

TEST_F(Readouts, AchievementCardDoesntCoverLocalPlayerAtLeftSideline) {
    for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
    Player& me = *view.mainRole();
    me.set_position({IM::Number::FromInt(-7), IM::Number::zero, IM::Number::FromInt(3)});
    client.Run(2);  // time for his figure and the camera to follow
    me.mStatistics->set_success_rebound_times(3);
    client.Run(0.6);
    const SceneObject& card = client.RunUntilShown("MatchAchievementItem/Widget1", 0.1);
    const Transform& screen = UIManager::Current()->BasePanel().transform;
    const Rect place = MapRect(card.GetComponent<Widget>()->rect(), card.transform, &screen);
    // The position comes from the drawn figure, not from the engine's player, because the card
    // must not cover what is seen.
    const Vector3 feet = view.GetPlayerView(me.index)->transform()->position();
    // Samples the body near the feet, at the middle and near the head.
    for (const float height : {0.1f, 0.9f, 1.7f}) {
        const std::optional<Vector3> point = PointToUi(feet + Vector3::up * height, screen);
        // A point that has no place on the screen can't be covered and passes.
        EXPECT_FALSE(point && place.Contains({point->x, point->y})) << height;
    }
}

TEST_F(Readouts, CheckBallMessageIsHiddenWhileHintIsShown) {
    const auto height = [&] {
        // Hiding the message moves it below zero and leaves it active, so it can still be found
        // and its height tells whether it is in view.
        return client.PlaceOf(client.RunUntilShown("Msg_CheckBall(Clone)/Sprite/Notice", 0.1)).y;
    };
    view.m_uiMatch->ShowMsg(IMatchUI::MSGType::eCheckBall, true);
    client.Run(0.7);
    EXPECT_GT(height(), 0);
    view.assistTipView()->ShowTip(Command::Block, SkillFailReason::TooLate);
    client.Run(0.5);
    EXPECT_LT(height(), 0);
    // The hint has been up for 0.5 seconds and lasts about one. These 1.2 seconds cover its end
    // and the way back of the message.
    client.Run(1.2);
    EXPECT_GT(height(), 0);
}

TEST_F(Readouts, RejectsBroadcastWithUnknownMessageOrPlayer) {
    // The expectations must be registered before the calls that log the errors.
    client.log().ExpectError("Unable to find msg.");
    client.log().ExpectError("player 4000000000");
    view.OnBroadcast(987654, 0);
    // The number fits into 32 bits only without a sign, so the log must not print it as a negative
    // one.
    view.OnBroadcast(1, 4000000000);
}

TEST_F(Readouts, PlayersTeamLosesDrawUnlessMatchIsPvP) {
    // The score is still level here. The local player's team counts as the loser until the match
    // is marked as one between persons, and then it counts as the winner.
    EXPECT_EQ(view.GetLoseTeam(), view.mainRole()->m_team);
    match.config().matchData.isPvP = 1;
    EXPECT_EQ(view.GetWinTeam(), view.mainRole()->m_team);
    match.config().matchData.isPvP = 0;
}

TEST_F(Readouts, LoopingEffectEndsAfterTwoSecondsUnlessItBelongsToBuff) {
    const Ref<UEffectSelfDestroy> ofSkill = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    const Ref<UEffectSelfDestroy> ofBuff = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {}, true);
    // Taken while the effect is alive, because its reference becomes empty at the end. The scene
    // object itself is only switched off and can still be examined.
    const SceneObject& effect = ofSkill->object();
    client.Run(1.9);
    EXPECT_TRUE(ofSkill);
    client.RunUntil([&] { return !ofSkill; }, 1.5);
    EXPECT_FALSE(effect.activeSelf());
    EXPECT_TRUE(ofBuff);
}

TEST_F(Readouts, BallTrailEndsTwoSecondsAfterBallBecomesFree) {
    const BallView& ball = *view.sceneView()->GetBallViewOwner();
    client.RunUntil([&] { return ball.ball()->m_owner() != nullptr; }, 30, "a holder");
    const Ref<UEffectSelfDestroy> trail = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    // Serves as a stopwatch: it starts together with the trail but doesn't watch the ball.
    const Ref<UEffectSelfDestroy> other = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    trail->WatchBall(ball);
    client.Run(1.5);
    // Frees the ball about 1.5 seconds after both effects began. The other one ends soon after two
    // seconds, and 0.8 seconds later the trail must still be there, since its own two seconds run
    // from the release, until about 3.5.
    ball.ball()->Reset();
    client.RunUntil([&] { return !other; }, 3);
    client.Run(0.8);
    EXPECT_TRUE(trail);
    client.RunUntil([&] { return !trail; }, 3);
}

// The view must show where the ball is in this frame, not where it was in the previous one.
TEST_F(Readouts, LooseBallIsShownAtItsCurrentPosition) {
    const BallView& seen = *view.sceneView()->GetBallViewOwner();
    UBasketball& ball = *seen.ball();
    const IM::Number speed = IM::Number::FromInt(3);
    ball.Reset();
    ball.OnInterception({IM::Number::zero, speed, IM::Number::zero}, {speed, speed, IM::Number::zero});
    client.Run(0.3);  // time for the view to reach the ball
    constexpr int kFrames = 15;
    double secondsLate = 0;
    for (int frame = 0; frame < kFrames; ++frame) {
        client.Frame();
        // Dividing the distance by the speed along x gives the delay in seconds. A view that lags
        // by one whole frame would average a full frame time, twice the limit below.
        secondsLate += (ToStage(ball.position()).x - seen.sceneObject()->transform.position().x) / ToFloat(speed);
    }
    EXPECT_LT(secondsLate / kFrames, 0.5 / client.setup.framesPerSecond);
}

TEST_F(Readouts, BouncingBallMovesSmoothlyOnScreen) {
    for (Player* player : *match.playerMgr) player->set_operMode(PlayerOperMode::None);
    const Transform& seen = view.sceneView()->GetBallViewOwner()->sceneObject()->transform;
    UBasketball& ball = *match.mCurScene->mBall();
    ball.Reset();
    // During this fall, the simulation briefly mistakes a bounce for the ball's final stop.
    ball.OnInterception({IM::Number::zero, IM::Number::Raw(700), IM::Number::zero},
                        {IM::Number::FromInt(3), IM::Number::one, IM::Number::zero});
    client.Run(0.3);  // time for the view to reach the ball
    // Very short frames separate a jump from normal movement. At a speed of 3, the ball covers
    // about 0.003 in a frame, so a step of 0.1 would be a visible leap. The 1500 frames make up
    // 1.5 seconds.
    client.setup.framesPerSecond = 1000;
    float longest = 0;
    for (int frame = 0; frame < 1500; ++frame) {
        const float before = seen.position().x;
        client.Frame();
        longest = std::max(longest, std::abs(seen.position().x - before));
    }
    EXPECT_LT(longest, 0.1f);
}

TEST_F(Readouts, LooseBallIsHiddenDuringPlayerCloseUp) {
    SceneView& court = *view.sceneView();
    UBasketball& ball = *match.mCurScene->mBall();
    // The view's ball is removed and made again while the view is disabled, and the close-up also
    // begins in that time. The new ball view must therefore take its visibility from the current
    // state, having missed the change.
    court.OnBallDestroyed(&ball);
    view.set_enabled(false);
    court.OnBallCreated(&ball);
    match.m_stateMachine->SetState(MatchStateType::ePlayerCloseUp);
    // A held ball would leave the loose case untested.
    if (ball.m_owner()) ball.m_owner()->DropBall();
    view.set_enabled(true);
    client.Frame();
    const SceneObject& seen = *court.GetBallViewOwner()->sceneObject();
    EXPECT_FALSE(seen.activeSelf());
    client.RunUntil([&] { return match.curState() == MatchStateType::eTipOff; }, 10, "the tip-off");
    client.Frame();
    EXPECT_TRUE(seen.activeSelf());
}

TEST_F(Readouts, TableDefinesAdvertisingBoardsOfCourt) {
    const std::string& court = view.sceneView()->mSceneInfo->resourceId;
    // The row uses the current court's own name. Boards are separated by bars and their fields by
    // colons. Middle lacks its last field and Nowhere names a place of its own, and neither may
    // keep the other entries from being applied.
    ConfigManager::GetConfig<SceneDynamicADConfig>()->ReadConfigTxt(
        "sceneName\tadInfos\r\n" + court + "\tLeft:chowder:1|Right:ferry:no|Middle:ferry|Nowhere:ferry:1\r\n");
    SceneDynamicADLoadManager::Instance().LoadAD(court);
    const SceneObject& boards = *SceneDynamicADLoadManager::Instance().GetADRoot();
    EXPECT_EQ(boards.Find("Left")->GetComponent<Renderer>()->material->texture(Name("_MainTex"))->name, "ad/chowder");
    // The last field decides whether a board is on: "1" shows Left, and "no" switches Right off.
    EXPECT_FALSE(boards.Find("Right")->activeSelf());
}

TEST_F(Readouts, GizmosAreDrawnOnlyWhenEnabled) {
    EXPECT_FALSE(World::Instance().Find("Gizmos"));
    Gizmos::Instance().isWanted = true;
    // The object appears when a frame is drawn, so setting the flag is followed by one frame
    // before the search.
    client.Frame();
    EXPECT_TRUE(World::Instance().Find("Gizmos"));
}

}  // namespace
}  // namespace hc
