// Goes through the transitions between the game's screens and matches. None may flash, and no window may appear before
// it is complete (FlashCheck.h). `playtest transitions --pictures FOLDER` saves the frames around each fault.
#include <gtest/gtest.h>

#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/net/Links.h"
#include "client/platform/movie/CGPlayer.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Career.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Gives the setup from which each test here builds its client: a small screen with the flash check
// switched on. Tests that pass false keep the introduction, as the tutorial and the first guides
// need it; the others start past it.
TestSetup Watched(bool skipsIntroduction = true) {
    TestSetup setup;
    setup.screen = {320, 180};
    setup.checksFlashes = true;
    setup.servers.skipsIntroduction = skipsIntroduction;
    return setup;
}

TEST(transitions, FromTheMovieToTheHallAndBackToTheLogin) {
    TestClient client(Watched());
    // This must come before the login, so that a mark left in the preferences can't decide whether
    // the movie is part of this run.
    Preferences::Instance().Delete(CGPlayer::kSeenKey);
    LogIn(client);
    client.Run(2);
    for (const char* way : {"Squad", "Fashion", "Lottery"}) {
        // A way that the hall doesn't show is passed over, so the test can succeed without having
        // visited all three.
        if (!client.IsShown(In("UIHall", Format("Ways/{0}", way)))) continue;
        client.Tap(In("UIHall", Format("Ways/{0}", way)));
        client.Run(2);
        client.Tap("Back");
        client.Run(1);
    }
    client.Tap(In("UIHall", "Corner/Logout"));
    client.Run(0.5);
    client.Tap("PopupMessage1/Window/OK");
    // Logging out leads back to the login by itself once the popup is confirmed. The second login
    // then goes through the same transitions in a client that has already been used.
    client.RunUntilShown("FBLogin", 30);
    client.Run(2);
    LogIn(client);
    client.Run(2);
}

// Lets a pupil learn who needs half a second to react to a new text or mark.
void LearnSlowly(TestClient& client, const std::function<bool()>& condition, double seconds, std::string_view what) {
    Pupil pupil(client);
    // Zero lets the pupil decide from the first frame on, until something new appears.
    double begin = 0;
    // The result is dropped, so the loop below searches only what later calls return.
    client.Tell();
    // This is both the condition and the pupil's turn, since RunUntil calls it again and again.
    // News at second 10.0 puts off his next decision to 10.5, and more news at 10.3 moves it to
    // 10.8. The condition is still checked while he waits.
    const auto isDone = [&] {
        if (client.Tell().find("screen ") != std::string::npos) begin = Clock::Seconds() + 0.5;
        if (Clock::Seconds() >= begin) pupil.Decide();
        return condition();
    };
    client.RunUntil(isDone, seconds, what);
    // The condition can come true while a thumb is down. Letting go keeps that touch from running
    // on into the caller's next taps.
    pupil.thumbs().LetGo();
}

TEST(transitions, Tutorial) {
    TestClient client(Watched(false));
    LearnSlowly(
        client, [] { return Scenes::Instance().active() == "Welcome"; }, 400, "the tutorial's end");
    client.Run(3);
}

// The guides lead a new player from the hall to his first match, over a network with a usual delay.
TEST(transitions, GuidesToTheFirstMatch) {
    TestClient client(Watched(false));
    SkipToWelcome(client);
    GlobalConst::Instance().IS_GUIDE = true;
    // The delay is set only after the skip, so it applies to the form, the guides and the way into
    // the match.
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(150)});
    client.Run(1);
    client.Tap("Form/Suggest");
    client.Run(0.5);
    client.Tap("Form/Start");
    // The steps must come in this order, because each round waits for its own ID before it touches
    // anything.
    for (const uint32_t id : {13101, 13102, 13103, 13104}) {
        // The step is fetched anew at each call, and may be null while no step is current, so the
        // wait tests it before reading its ID.
        const auto step = [] { return GuideSystem::Instance().curStep(); };
        client.RunUntil([&] { return step() && step()->ID == id; }, 20, Format("the guide's step {0}", id));
        client.Run(1);
        const std::string& button = step()->highlightButton;
        // A step without a button to highlight is answered by touching the tip itself. The finger
        // stays down for exactly one frame.
        client.FingerDown(0, client.PlaceOf(client.RunUntilShown(button.empty() ? In("GuideTip") : button)));
        client.Frame();
        client.FingerUp(0);
    }
    client.RunUntilShown(In("UIChallengeLoading_1"));
    client.Run(1);
}

TEST(transitions, DrillAndSkillLesson) {
    TestClient client(Watched());
    LogIn(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap("Drills/Drill10001/Widget");
    client.RunUntil(Pupil::Lesson, 30, "the lesson");
    LearnSlowly(
        client, [&] { return client.IsShown(In("GoodsAcquirePopup")); }, 120, "the result");
    client.Run(1);
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    client.RunUntilShown(In("UIPracticeCourt"), 30);
    // The court can already be shown while the loading screen is still there, so both waits are
    // needed before the next card is tapped.
    client.RunUntilGone(In("UISwitchLoading"));
    client.Run(1);
    client.Tap("Drills/Drill10002/Widget");
    client.RunUntil(Pupil::Lesson, 30, "the lesson");
    // This drill may end with the goods popup or go straight to its result, so either one ends the
    // lesson.
    LearnSlowly(
        client, [&] { return client.IsShown(In("GoodsAcquirePopup")) || client.IsShown(In("PractiseResult")); }, 400,
        "the result");
    // The comma keeps both calls under the condition: without a popup there is neither a pause nor
    // a tap, and the wait for the result follows at once.
    if (client.IsShown(In("GoodsAcquirePopup"))) client.Run(1), client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    client.RunUntilShown(In("PractiseResult"), 30);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Run(1);
    client.Tap(In("PractiseResult", "Window/OK"));
    client.Run(1);
    // This card leads to a guide window instead of a lesson for the pupil. The test only starts
    // it, then leaves through the pause button and confirms that in the popup.
    client.Tap("Drills/Drill20002/Widget");
    client.RunUntilShown(In("UIGuide"), 30);
    client.RunUntilGone(In("UIChallengeLoading_1"));
    client.Run(0.5);
    client.Tap(In("UIGuide", "Button"));
    client.Run(2);
    client.Tap(In("ButtonPause"));
    client.Run(0.5);
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntilShown(In("UIPracticeCourt"), 30);
    client.Run(1);
}

// Plays one more drill, from its card to its result.
void PlayDrill(uint32_t id) {
    // Each drill gets a client and a login of its own, so no drill depends on what another one
    // left behind.
    TestClient client(Watched());
    LogIn(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap(Format("Drills/Drill{0}/Widget", id));
    client.RunUntil(Pupil::Lesson, 30, "the lesson");
    // Drills differ in which of the two windows comes first. The test stops a second after either,
    // and closes neither.
    const auto isOver = [&] { return client.IsShown(In("GoodsAcquirePopup")) || client.IsShown(In("PractiseResult")); };
    LearnSlowly(client, isOver, 400, "the result");
    client.Run(1);
}

TEST(transitions, Rules) {
    PlayDrill(10003);
}

TEST(transitions, Shooting) {
    PlayDrill(10004);
}

TEST(transitions, Layups) {
    PlayDrill(10008);
}

TEST(transitions, Blocking) {
    PlayDrill(10009);
}

TEST(transitions, Rebounding) {
    PlayDrill(10010);
}

// From the first dialogue to the last tip.
TEST(transitions, GuidedOneOnOne) {
    TestClient client(Watched());
    LogIn(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap(In("UIPracticeCourt", "Duel"));
    // The cast to a reference throws if the button led to any other kind of match, so the test
    // can't go on with an unguided one.
    const auto& match = dynamic_cast<const GameMatch_Guide1ON1&>(RunUntilBegun(client));
    LearnSlowly(
        client, [&] { return match.mGuideStep() == GuideStep1ON1::SecondShot; }, 200, "the last tip");
    client.Run(1);
}

// He does nothing, so he loses, and gets advice. Most of the match is skipped.
TEST(transitions, LostPracticeMatch) {
    TestClient client(Watched());
    LogIn(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    MainPlayer::Instance().set_Level(2);  // a beginner would get a guided match
    client.Tap(In("UIPracticeCourt", "Duel"));
    RunUntilPlaying(client);
    GameMatch& match = *CurrentMatch();
    // The score and the clock are changed only once play has begun. With the other side given 2
    // points and 4 seconds left, a player who does nothing has no way to catch up.
    match.set_m_awayScore(2);
    match.m_gameTime->remainingTime = IM::Number::FromInt(4);
    client.RunUntilShown(In("UIChallengeResult"), 60);
    client.Run(1);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Run(1);
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("UIPracticeCourt"), 30);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Run(2);
}

// Enters a career match of a special mode, reads its rules, and watches its opening.
void BeginMode(uint32_t section) {
    TestClient client(Watched());
    LogIn(client);
    EnterSection(client, section);
    client.RunUntilShown("MatchRule(Clone)", 30);
    client.Run(0.5);
    // Play is awaited only after the rules have been confirmed.
    client.Tap("MatchRule(Clone)/Window/OK");
    RunUntilPlaying(client);
    client.Run(1);
}

TEST(transitions, MassBall) {
    BeginMode(103);
}

TEST(transitions, ReboundStorm) {
    BeginMode(201);
}

TEST(transitions, GrabZone) {
    BeginMode(202);
}

// To its end and its result.
TEST(transitions, GrabPoint) {
    TestClient client(Watched());
    LogIn(client);
    EnterSection(client, 301);
    client.RunUntilShown("MatchRule(Clone)", 30);
    client.Run(0.5);
    ScriptedPerson person(client);
    // Unlike in BeginMode, the rules aren't tapped away here: the scripted person takes over while
    // they are shown, and carries on until the match is in play.
    person.PlayUntil([] { return CurrentMatch()->curState() == MatchStateType::ePlaying; }, 60, "play");
    person.PlayFor(12);
    CurrentMatch()->m_gameTime->remainingTime = IM::Number::FromInt(4);  // skips the rest
    person.PlayToEnd();
    client.RunUntilShown(In("UIChallengeResult"), 30);
    client.Run(1);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Run(1);
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.Run(2);
}

TEST(transitions, BlockStorm) {
    BeginMode(203);
}

// Requests a ranked match, and looks at the choice of roles before he makes it.
GameMatch& EnterRankedMatch(TestClient& client) {
    const std::string& me = MainPlayer::Instance().AccountID();
    constexpr auto kLeague = msg::LeagueType::LT_QUALIFYING;
    Links& links = Links::Instance();
    // The request for the room goes out before the one to start, with no frame run in between.
    // Both name the same account, match type and league.
    links.SendToPlatform(
        msg::MsgID::CreateRoomReqID,
        msg::CreateRoomReq{.acc_id = me, .match_type = msg::MatchType::MT_NORMAL, .league_type = kLeague});
    links.SendToPlatform(
        msg::MsgID::StartMatchReqID,
        msg::StartMatchReq{.acc_id = me, .match_type = msg::MatchType::MT_NORMAL, .league_type = kLeague});
    client.RunUntilShown(In("UISelectRole"));
    client.Run(0.5);
    client.Tap("Ready");
    return RunUntilBegun(client);
}

TEST(transitions, RankedMatchWithOvertime) {
    TestSetup setup = Watched();
    // The servers' settings must be changed before the client is built from them. Six seconds
    // bring the end of regular time quickly.
    setup.servers.matchSeconds = 6;
    TestClient client(setup);
    LogIn(client);
    GameMatch& match = EnterRankedMatch(client);
    RunUntilPlaying(client);
    // With every player on both sides set to no operation, nobody is there to score, so the match
    // should end level and go into overtime.
    for (const Team* side : {match.m_homeTeam.get(), match.m_awayTeam.get()}) {
        for (Player* player : *side) player->set_operMode(PlayerOperMode::None);
    }
    client.RunUntilShown(In("UIOvertime"), 60);
    client.RunUntilShown(In("UIChallengeResult"), 60);
    client.Run(1);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Run(1);
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("UIQualifyingNewerResultPanel"));
    client.Run(12);
    client.Tap("Middle/ButtonOK");
    client.Run(2);
}

// Expects that a window wouldn't draw this screen again.
void ExpectStill(TestClient& client, std::string_view screen) {
    client.RunUntilShown(screen);
    client.Run(2.5);  // until it has opened, and its last text has faded out
    // The counter runs on through the whole test, so only its growth counts.
    const int before = client.unchangedFrames();
    client.Run(1);
    // Every frame of that second must be unchanged. At 30 frames a second, a count of 75 must
    // become 105; a single redrawn frame would make it 104 and fail.
    EXPECT_EQ(client.unchangedFrames() - before, client.setup.framesPerSecond) << screen;
}

bool AnyParticles() {
    // A system without living particles doesn't count, and if there are no systems at all the
    // answer is false.
    const std::vector<ParticleSystem*> all = World::Instance().FindComponents<ParticleSystem>();
    return std::ranges::any_of(all, [](const ParticleSystem* system) { return system->livingCount() > 0; });
}

// A tap on a screen in which nothing moves must show its effect at once (TestClient::LookAtFrame).
TEST(transitions, ScreensInWhichNothingMovesAreDrawnOnce) {
    struct Stop {
        const char* way;
        const char* screen;
        // Null means that the screen is only checked for stillness; popup and wayOut are then not
        // read.
        const char* button;  // opens a popup
        const char* popup;
        const char* wayOut;
    };
    constexpr Stop kStops[] = {
        {"Squad", "UISquad", "Places/1Player", "RoleDetail", "Back"},
        {"Lottery", "UILottery", "Draw1/Go", "GoodsLotteryPopup", "Won/OK"},
        {"Room", "UIRoom", "Away/Seat1", "RoomInvite", "Window/Cancel"},
        {"Solo/Tour", "UIPracticeCourt", nullptr, nullptr, nullptr},
        {"Solo/Career", "UICareer", "Section101", "UICareerSection", "Window/Close"},
    };
    TestClient client(Watched());
    EnterHall(client);
    for (const auto& [way, screen, button, popup, wayOut] : kStops) {
        OpenFromHall(client, way, screen);
        ExpectStill(client, In(screen));
        if (button) {
            client.Tap(button);
            client.RunUntilShown(In(popup));
            client.Run(3);
            client.Tap(In(popup, wayOut));
            // The screen is checked a second time, since a closed popup could leave something
            // behind that keeps it redrawing.
            ExpectStill(client, In(screen));
        }
        client.Tap(In(screen, "Back"));
        client.Run(0.5);
    }
    PlayAlone(client);
    client.RunUntil([] { return AnyParticles(); }, 30, "dust");
    client.Tap(In("ButtonPause"));
    // Dust must still be alive in the pause. Otherwise the stillness checked next would only show
    // that there was nothing to move, not that the pause holds the particles.
    EXPECT_TRUE(AnyParticles());
    ExpectStill(client, In("UIPause"));
    client.Tap(In("UIPause", "Window/Continue"));
    client.Run(3);
}

TEST(transitions, LostConnectionInAMatch) {
    TestClient client(Watched());
    LogIn(client);
    EnterRankedMatch(client);
    RunUntilPlaying(client);
    client.Run(2);
    MemoryNetwork& network = client.servers().network();
    // New connections are refused before the present one is cut. In the other order, the client
    // could be back at once, and the loading sign might never appear.
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    network.Cut(standin::kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.Run(3);
    // From here on the test does nothing but wait: the client has to reconnect by itself and take
    // the sign away within 10 seconds, with the match still open.
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    client.RunUntilGone("NetLoading", 10);
    client.Run(3);
}

}  // namespace
}  // namespace hc
