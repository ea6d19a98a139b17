// Plays a newcomer's first minutes: the tutorial, the choice of his name, and the guides of the hall.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <map>
#include <set>

#include "base/Format.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/halltables/PractiseConfig.h"
#include "client/hud/input/UController.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "client/session/Client.h"
#include "client/views/MatchView.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/players/Player.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

// The servers are told not to skip the introduction, so each test's account has to go through the
// tutorial and the hall's guides itself.
TestSetup NewAccount() {
    TestSetup setup;
    setup.servers.skipsIntroduction = false;
    return setup;
}

class tutorial : public testing::Test {
protected:
    static bool IsWelcome() { return Scenes::Instance().active() == "Welcome"; }

    // The reference isn't const, because some tests rewrite conditions in the live table. Call
    // this only when the client has loaded the table, since the pointer is dereferenced unchecked.
    static PractiseStepConfig& table() { return *ConfigManager::GetConfig<PractiseStepConfig>(); }

    // There are moments without a current step, so the condition checks Step() before it reads the
    // ID. The third argument names the goal that wasn't reached in 120 seconds.
    void LearnUntilStep(uint32_t id) {
        pupil.LearnUntil([id] { return Pupil::Step() && Pupil::Step()->ID == id; }, 120, Format("step {0}", id));
    }

    // Takes `seconds` plus `pause` in all, so Press(Key::J, 0.35, 3.6) moves the game on by 3.95
    // seconds. The pause lets the step react before the caller looks at it.
    void Press(Key key, double seconds, double pause) {
        client.SetKey(key, true);
        client.Run(seconds);
        client.SetKey(key, false);
        client.Run(pause);
    }

    // Notes the current step, and returns true if it has just begun.
    bool NoteStep() {
        const PractiseStep* const step = Pupil::Step();
        // Only the last entry is compared. So a step that comes back after another one is noted
        // again: 152, 154, 152 makes three entries. A step that follows directly on itself stays
        // one entry.
        if (!step || (!steps.empty() && steps.back() == step->ID)) return false;
        client.Note(Format("step {0} {1}", step->ID, step->name));
        steps.push_back(step->ID);
        return true;
    }

    // A step gives the ball to its owner in the first frame, wherever the ball was.
    static void ExpectBallWithItsOwner(const PractiseStep& step) {
        // A negative owner means that the step gives the ball to nobody in particular, so there is
        // nothing to check.
        if (step.ballOwner < 0) return;
        const MatchView& view = *MatchView::Current();
        const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
        // The player's position is at his feet, so the limit of 2 leaves room for a ball held at
        // the height of his hands.
        EXPECT_LT(Distance(ball, view.GetPlayerView(step.ballOwner)->transform()->position()), 2) << step.ID;
    }

    // The loading screen has to be gone before the first tap, because it would still cover the
    // form. In the end, many taps on the start button must have led to a single request to create
    // the team.
    void TakeName() {
        client.RunUntilShown(In("UIWelcome"));
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap("Form/Suggest");
        // The player taps the button again and again until he is in the hall.
        const Vector2 start = client.PlaceOf(client.RunUntilShown("Form/Start"));
        // Each check moves the finger once: the first call puts it down, the second lifts it, and
        // so on. It can return true only after lifting, so no finger stays on the screen for the
        // steps that follow.
        const auto isInHall = [&, isDown = false]() mutable {
            isDown = !isDown;
            isDown ? client.FingerDown(0, start) : client.FingerUp(0);
            return !isDown && client.IsShown(In("UIHall"));
        };
        client.RunUntil(isInHall, 20, "the hall");
        EXPECT_EQ(client.servers().Heard(msg::MsgID::CreateTeamID).size(), 1u);
    }

    // Taps what the guide's step points at, or its tip. With `button`, taps that button of the tip.
    void FollowGuide(uint32_t id, std::string button = {}) {
        const auto isThere = [id] {
            return GuideSystem::Instance().curStep() && GuideSystem::Instance().curStep()->ID == id;
        };
        // Waits for the step first, because the button to tap is read from the current step below.
        // The loading screen must be gone as well, or it would take the tap.
        client.RunUntil(isThere, 20, Format("the guide's step {0}", id));
        client.RunUntilGone(In("UISwitchLoading"));
        client.Run(1);
        client.Picture(Format("guide_{0}", id));
        if (button.empty()) button = GuideSystem::Instance().curStep()->highlightButton;
        // There are three cases. A button given by the caller wins, otherwise the step's own
        // highlighted button is tapped, and if the step has none, the tip itself.
        const SceneObject& target = client.RunUntilShown(button.empty() ? In("GuideTip") : button);
        client.FingerDown(0, client.PlaceOf(target));
        // One frame has to pass between touch and release, so that the client sees the finger down
        // at all.
        client.Frame();
        client.FingerUp(0);
        // Returns only when the step is no longer current, so that a following call for the next
        // step starts from a settled state.
        client.RunUntil([&] { return !isThere(); }, 3, "the step's end");
    }

    // Plays the first match until it is won. After the first defeat, declines the drill that a guide offers.
    void WinFirstMatch() {
        // The scripted person may lose, so several tries are allowed. Whether he has won is read
        // from the account, not from the results screen.
        constexpr int kMostTries = 6;
        for (int tries = 1; tries <= kMostTries; ++tries) {
            ScriptedPerson(client).PlayToEnd();
            LeaveResults(client);
            if (MainPlayer::Instance().CheckSectionComplete(1, 101)) return;
            // The guide offers the drill after the first defeat. Declining completes that guide,
            // so later defeats lead straight back to the career screen.
            if (tries == 1) FollowGuide(13601, In("GuideTip", "SecondButton"));
            client.Tap(In("UICareer", "Sections/Grid/Section101"));
            client.Tap(In("UICareerSection", "Window/Start"));
            client.RunUntil([] { return Client::Current()->mCurMatch(); }, 30, "the next try");
        }
        // Reached after the sixth defeat, when a seventh match has already been opened. FAIL
        // leaves only this function, so the calling test goes on.
        FAIL() << "He never wins his first match.";
    }

    // Skips the tutorial match, and loses the first match of the career.
    void LoseFirstMatch() {
        SkipToWelcome(client);
        // Must be set before TakeName opens the hall, since the steps 13101 to 13104 there belong
        // to a guide. They lead into the first match of the career.
        GlobalConst::Instance().IS_GUIDE = true;
        TakeName();
        for (const uint32_t step : {13101, 13102, 13103, 13104}) FollowGuide(step);
        LoseMatch();
    }

    // Precondition: a match is starting. The guides that answer a defeat appear after the results,
    // so this leaves the results screen before it returns.
    void LoseMatch() {
        RunUntilBegun(client).set_m_awayScore(99);  // his mates might win without him
        RunUntilOver(client);
        LeaveResults(client);
    }

    // The order matters: `pupil` is built from `client`, so the client has to be declared first,
    // and it is destroyed last.
    TestClient client{NewAccount()};
    TestPhone phone;
    Pupil pupil{client};
    // IDs of the steps in the order in which NoteStep saw them, with repetitions. A test that
    // restarts the client clears it to see where the tutorial begins again.
    std::vector<uint32_t> steps;
};

TEST_F(tutorial, LeadsFromTheLoginToTheFirstMatchAndTheFirstRaisedRole) {
    // LearnUntil calls this again and again while the pupil plays, so it also does the watching.
    // The ball is checked at once, before the half second for the picture moves the game on.
    const auto isOver = [this] {
        const PractiseStep* const step = NoteStep() ? Pupil::Step() : nullptr;
        if (step) ExpectBallWithItsOwner(*step);
        // The three texts joined are empty only if each of them is, so a step with any voice,
        // dialogue or track gets a picture.
        if (step && !(step->voiceover + step->dialog + step->trackplayRes).empty()) {
            client.Run(0.5);  // time to read
            client.Picture(Format("step_{0}", step->ID));
        }
        return IsWelcome();
    };
    pupil.LearnUntil(isOver, 240, "the tutorial's end");

    // The first step stands in the list from the start, whether or not NoteStep has caught it, and
    // the loop leaves it out so that it isn't entered twice.
    std::vector<uint32_t> passed = {table().GetFirstStep()->ID};
    for (size_t i = 0; i < steps.size(); ++i) {
        // A step counts as passed if the one after it is its `next`, or if it is the last. Say 152
        // leads to 153: then the run 152, 153 keeps 152, while 152, 154 drops it, because it
        // failed. Only passed steps may be reported.
        const bool hasPassed = i + 1 == steps.size() || steps[i + 1] == table().GetStep(steps[i])->next;
        if (hasPassed && steps[i] != passed.front()) passed.push_back(steps[i]);
    }
    EXPECT_EQ(pupil.Reported(), passed);

    TakeName();
    for (const uint32_t step : {13101, 13102, 13103, 13104}) FollowGuide(step);
    WinFirstMatch();
    CloseLevelUp(client);
    client.Tap(In("UICareer", "Back"));
    for (const uint32_t step : {13201, 13202, 13203}) FollowGuide(step);
    const MainPlayer& account = MainPlayer::Instance();
    client.RunUntil([&] { return account.GetRoleInfo(account.CaptainID())->level == 2; }, 1, "the next level");

    client.Tap(In("RoleDetail", "Back"));
    client.Tap(In("UISquad", "Back"));
    FollowGuide(13301);
    client.RunUntilShown(In("UILearnRuleDlg"));
    for (const uint32_t module : {1001, 1002, 1003}) EXPECT_TRUE(account.IsGuideCompleted(module)) << module;

    const auto isNamingTime = [](const std::string& event) { return event.starts_with("createNameToFirstHallGuide,"); };
    // The time from the name to the first guide is measured once per newcomer, so a second event
    // would distort the statistics. The list of crash reports must be empty.
    EXPECT_EQ(std::ranges::count_if(phone.Heard("Analytics.countWithProperty"), isNamingTime), 1);
    EXPECT_EQ(phone.Heard("CrashReports.reportScriptException"), TestPhone::Calls());
}

TEST_F(tutorial, CameraDoesntJumpAfterLoadingScreen) {
    // The match already exists while the loading screen still covers it. Counting starts when the
    // screen goes, because only then can the player see a jump.
    client.RunUntil([] { return CurrentMatch(); }, 60, "the first match");
    client.RunUntilGone(In("UIChallengeLoading_1"), 60);
    for (int frame = 0; frame < 15; ++frame) {
        const Vector3 eye = Camera::Main()->transform().position();
        client.Frame();
        // `eye` is a copy taken before the frame, so this is the way of one frame. A moving camera
        // stays below half a unit, but a cut to another place doesn't.
        EXPECT_LT(Distance(eye, Camera::Main()->transform().position()), 0.5f) << "A cut in the frame " << frame;
    }
}

// The flight has a camera of its own, which comes much nearer than the match's camera.
TEST_F(tutorial, NamePlatesStaySmallInOpeningFlight) {
    client.RunUntil([] { return Pupil::Step() && Pupil::Step()->ID == 101; }, 60, "the flight");
    // Projects the plate's origin and the point one unit to its right, and takes the difference in
    // pixels. If they land at x = 300 and x = 340, the width is 40. The camera has to be the one
    // for the layer "Player", not the main one.
    const auto widthOfPlate = [] {
        const Transform& plate = MatchView::Current()->GetPlayerView(0)->infoVisualizer()->goPlayerInfo()->transform;
        const Camera& camera = *Camera::Of(Layer("Player"));
        return camera.WorldToScreen(plate.ToWorld({1, 0, 0})).x - camera.WorldToScreen(plate.ToWorld({})).x;
    };
    client.Run(0.5);
    const float before = widthOfPlate();
    client.Run(2.5);
    // Compares the widths at 0.5 and 3 seconds of the flight. The ratio may differ from 1 by 5
    // percent, however near the camera comes.
    EXPECT_NEAR(widthOfPlate() / before, 1, 0.05);
}

TEST_F(tutorial, NewcomerHoldsTheBallInOpeningFlight) {
    client.RunUntil([] { return Pupil::Step() && Pupil::Step()->ID == 101; }, 60, "the flight");
    client.Run(0.5);
    const MatchView& view = *MatchView::Current();
    const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
    // The ball must be near both hands, so a ball that hangs at one hand or floats before him
    // fails.
    for (const char* hand : {"L Hand", "R Hand"}) {
        EXPECT_LT(Distance(ball, view.GetPlayerView(0)->model->GetBone(hand)->transform.position()), 0.25f) << hand;
    }
}

TEST_F(tutorial, SignAtStarNeverCoversThePlayer) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 110; }, 60, "the star");
    const SceneObject& sign = client.RunUntilShown("TipOnScene(Clone)");
    // The sign object stays in the scene when it is hidden, so its transparency tells whether the
    // player sees it.
    const auto isSeen = [&] { return sign.GetComponent<Panel>()->alpha() > 0; };
    // Brings the sign's ground and four points of the body, from 0.5 to 1.6 above the feet, into
    // the space of the sign's parent, where they can be compared. One point inside is enough. A
    // point without a place on the screen counts as not covered.
    const auto coversHim = [&] {
        const Widget& ground = *sign.Find("BG")->GetComponent<Widget>();
        const Rect place = MapRect(ground.rect(), ground.transform(), &sign.parent()->transform);
        const Vector3 feet = MatchView::Current()->GetPlayerView(0)->transform()->position();
        return std::ranges::any_of(std::array{0.5f, 0.9f, 1.3f, 1.6f}, [&](float height) {
            const auto point = PointToUi(feet + Vector3::up * height, sign.parent()->transform);
            return point && place.Contains({point->x, point->y});
        });
    };
    client.Run(0.5);
    EXPECT_TRUE(isSeen());
    Player& me = *MatchView::Current()->mainRole();
    const Vector3 star = World::Instance().Find("PracticeMarkers(Clone)/Wing")->transform.position();
    int covered = 0;
    // The distances run from 5 metres before the star to 2.5 metres beyond it, where the number is
    // negative.
    for (const float metres : {5.0f, 4.0f, 3.0f, 2.0f, -1.5f, -2.5f}) {
        // The match counts in whole units of 1/1024 metre, so a star at x = 2.5 gives the raw
        // value 2560. This moves the player of the match, and his figure follows later.
        me.set_position({IM::Number::Raw(std::lround(1024 * star.x)), IM::Number::zero,
                         IM::Number::Raw(std::lround(1024 * (star.z - metres)))});
        client.Run(1.5);  // time for his figure and the camera to follow
        covered += coversHim();
        EXPECT_FALSE(isSeen() && coversHim()) << metres;
    }
    // Keeps the test meaningful: at one place at least, the sign would have covered him and had to
    // hide. Otherwise the loop would pass without testing anything.
    EXPECT_GT(covered, 0);
}

TEST_F(tutorial, BriefPressIsAShotAndStartsGuarding) {
    LearnUntilStep(131);
    Press(Key::J, 0.1, 0.9);
    EXPECT_EQ(client.TextOf("StrengthBar(Clone)/Bar/Word"), "Too early");
    // Together with the pause of 0.9 seconds in the press above, this makes 3.6 seconds after the
    // release, the same as after each shot below.
    client.Run(2.7);
    for (int shot = 0; shot < 2; ++shot) Press(Key::J, 0.35, 3.6);
    EXPECT_EQ(Pupil::Step()->ID, 133u) << "he has scored";
    // The loop ends as soon as the step changes, so a shot too many can't disturb the next step.
    // Six shots are the limit for the repeated hint.
    for (int shot = 0; shot < 6 && Pupil::Step()->ID == 133; ++shot) Press(Key::J, 0.35, 3.6);
    EXPECT_NE(Pupil::Step()->ID, 133u) << "he has been told often enough";
    LearnUntilStep(162);
    client.Run(0.5);  // time to read
    Press(Key::K, 0.1, 2);
    EXPECT_EQ(Pupil::Step()->ID, 170u) << "he guards by himself until the stick moves";
}

TEST_F(tutorial, WhoGuardsAndStillPushesTheStickIsCorrectedOnce) {
    LearnUntilStep(162);
    const double read = Clock::Seconds() + 0.5;
    // The comma makes one condition of two things: each check pushes the stick again, and then the
    // clock decides. Nothing lets go of the stick afterwards.
    client.RunUntil([&] { return pupil.thumbs().Push({-1, 0}), Clock::Seconds() > read; }, 1, "the end of the text");
    // With the first taps he only comes nearer to his opponent.
    for (int tap = 0; tap < 4 && Pupil::Step()->ID == 162; ++tap) Press(Key::K, 0.1, 1);
    // Guarding with a pushed stick leads to the correction in step 164. The same press there leads
    // on to 170, so he isn't corrected a second time.
    EXPECT_EQ(Pupil::Step()->ID, 164u);
    client.Picture("guard_again");
    Press(Key::K, 0.1, 2);
    EXPECT_EQ(Pupil::Step()->ID, 170u);
}

TEST_F(tutorial, PushOfTheStickEndsNoDialogue) {
    const auto isSpoken = [this] { return client.IsShown("DialogShowRight") || client.IsShown("DialogShowLeft"); };
    pupil.LearnUntil(isSpoken, 120, "a dialogue");
    client.Run(0.5);
    const uint32_t step = Pupil::Step()->ID;
    const Vector2 stick = client.PlaceOf(*MatchView::Current()->m_uiController->joystick);
    for (const float units : {13, 20, 90}) {
        // The lengths are meant for a screen 1080 high and are scaled to the real one. On a screen
        // of 720, a push of 90 becomes 60 pixels.
        client.Drag(stick, stick + Vector2{units * client.setup.screen.y / 1080, 0});
        client.Run(0.5);
        EXPECT_EQ(Pupil::Step()->ID, step) << units;
        EXPECT_TRUE(isSpoken()) << units;
    }
    // A drag that ends where it began is a tap. It must end the dialogue at the very place where
    // the pushes didn't, so the place itself isn't deaf.
    client.Drag(stick, stick);
    client.Run(0.5);
    EXPECT_NE(Pupil::Step()->ID, step);
}

TEST_F(tutorial, FirstDriveBeatsTheDefender) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 140; }, 120, "the defender");
    client.Run(0.5);  // time to read
    client.Press(Key::I);
    const Player& flint = *MatchView::Current()->match()->playerMgr->GetPlayerByIndex(2);
    const auto isBeaten = [&] {
        return IsIn(flint, PlayerStateType::eCrossed) || IsIn(flint, PlayerStateType::eCrossedDown);
    };
    // A drive can end with the defender in either of two states, and both count as beaten. He has
    // 1.5 seconds to get there.
    client.RunUntil(isBeaten, 1.5, "the defender's stagger");
}

// Other tables may give the tutorial another captain. Big players have the button Post up instead of Drive.
TEST_F(tutorial, ACaptainWhoCantDrivePostsUp) {
    const auto lesson = [] {
        PractiseConfig* const lessons = ConfigManager::Instance().TryGetConfig<PractiseConfig>();
        return lessons ? lessons->configs.Find(20001) : nullptr;
    };
    // The lesson is null until its table is loaded. The captain has to be exchanged right then,
    // before the tutorial sets up its match with the old one.
    client.RunUntil(lesson, 30, "the table of lessons");
    lesson()->self_id.front() = 1009;
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 140; }, 120, "the defender");
    client.Run(0.5);  // time to read
    const SceneObject* const button = Thumbs::ButtonFor(Command::BackToBack);
    ASSERT_TRUE(button);
    EXPECT_TRUE(button->Find("TapEffect(Clone)"));
    client.Picture("post_up");
    // The key stays down beyond the change to step 141 and for one second more, since posting up
    // takes a held button. None of the steps up to the basket may fail on the way.
    client.SetKey(Key::I, true);
    client.RunUntil([] { return Pupil::Step()->ID == 141; }, 1, "the next step");
    client.Run(1);
    client.SetKey(Key::I, false);
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 160; }, 60, "the basket");
    EXPECT_EQ(client.log().Count("Success:False"), 0u);
}

TEST_F(tutorial, ShootButtonHeldTooEarlyStillCounts) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 141; }, 120, "the drive");
    // The button goes down in step 141, long before the shot is asked for, and isn't released.
    // Step 152 must accept it all the same.
    client.SetKey(Key::J, true);
    const auto runOn = [this] {
        pupil.thumbs().Push({3, 6.6f});
        return Pupil::Step()->ID == 153;
    };
    client.RunUntil(runOn, 10, "the basket");
    EXPECT_EQ(client.log().Count("End step:152 Success:False"), 0u);
}

TEST_F(tutorial, TappingShootWhileRunningRepeatsStep) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 141; }, 120, "the drive");
    // Pushes the stick anew in each check, so he keeps running while the steps change. The step is
    // read unchecked, so this may be used only while the tutorial has a current step.
    const auto runTo = [this](uint32_t id) {
        const auto isThere = [&] {
            pupil.thumbs().Push({3, 6.6f});
            return Pupil::Step()->ID == id;
        };
        client.RunUntil(isThere, 5, Format("the step {0}", id));
    };
    runTo(152);
    // Disables layups and dunks. Otherwise one would now and then replace the shot, at random.
    for (const Command command : {Command::Layup, Command::Dunk}) {
        MatchView::Current()->mainRole()->m_inputDispatcher->DisableCommand(command);
    }
    client.Run(0.2);  // time to read
    client.SetKey(Key::J, true);
    client.Run(0.1);
    client.SetKey(Key::J, false);
    // The tap of 0.1 seconds is too brief for a shot, so step 154 follows instead of 153. From
    // there the lesson must lead back to 142 for another try.
    runTo(154);
    client.Run(0.5);
    client.Picture("tapped");
    runTo(142);
}

// The lesson stops time at the right moment. A long frame plays several turns, but none may come after that moment.
TEST_F(tutorial, OnASlowMachineHeBlocksAndReboundsAtTheFirstTry) {
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 170; }, 120, "the block");
    // A frame now takes a quarter of a second. The rate drops only when step 170 is reached, so
    // the steps before it run as usual.
    client.setup.framesPerSecond = 4;
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 210; }, 120, "the rebound");
    for (const int step : {173, 208})
        EXPECT_EQ(client.log().Count(Format("End step:{0} Success:False", step)), 0u) << step;
}

// In each new step the player first does nothing for a minute. Then he presses one key after another, first too
// briefly, then too long.
TEST_F(tutorial, AClumsyPersonIsNeverStuck) {
    std::set<uint32_t> fumbled;
    const auto isOver = [&] {
        // A step is fumbled only the first time it comes. When a failure leads back to it, the
        // pupil plays it properly, so the test gets on.
        if (!NoteStep() || !fumbled.insert(steps.back()).second) return IsWelcome();
        const uint32_t step = steps.back();
        const auto hasGoneOn = [&] { return !Pupil::Step() || Pupil::Step()->ID != step; };
        pupil.thumbs().LetGo();
        // At 30 frames per second, 1800 frames are the minute of doing nothing. It ends early if
        // the step goes on by itself.
        for (int frame = 0; frame < 60 * 30 && !hasGoneOn(); ++frame) client.Frame();
        for (const double seconds : {0.04, 2.5}) {
            for (const Key key : {Key::Escape, Key::K, Key::I, Key::U, Key::S, Key::L, Key::J, Key::A, Key::D}) {
                // Once the step has changed, the remaining keys are dropped, and the pupil takes
                // over until the next new step. Without this, the presses would hit a step that
                // hasn't had its idle minute.
                if (hasGoneOn()) return false;
                client.SetKey(key, true);
                client.Run(seconds);
                client.SetKey(key, false);
                client.Run(0.3);
            }
        }
        return false;
    };
    pupil.LearnUntil(isOver, 3000, "the tutorial's end");
    EXPECT_EQ(client.log().Count("End objective"), 8u);
}

// A player can hardly fail in most steps. So the test makes each step fail once, except steps that stop time, and steps
// for whose failure the table has no next step.
TEST_F(tutorial, EveryStepThatFailsIsTriedAgain) {
    // The table can be changed only after it is loaded, and a current step proves that it is.
    client.RunUntil(Pupil::Step, 60, "the tutorial");
    std::map<uint32_t, std::vector<StepCondition>> spoilt;
    for (auto& [id, step] : table().steps) {
        // The real condition is kept in `spoilt`, and a wait of zero seconds takes its place, so
        // the step fails as soon as it begins.
        if (step.failNext != 0 && step.timeScale != 0)
            spoilt[id] = std::exchange(step.failCondition, {StepCondition::Read("Wait:0")});
    }
    const auto isOver = [&] {
        // The predicate does two jobs: once the log shows a step's failure, it puts the real
        // condition back and drops the entry. The second try can then succeed.
        std::erase_if(spoilt, [this](const auto& entry) {
            const bool hasFailed = client.log().Count(Format("End step:{0} Success:False", entry.first)) > 0;
            if (hasFailed) table().steps.Find(entry.first)->failCondition = entry.second;
            return hasFailed;
        });
        return IsWelcome();
    };
    pupil.LearnUntil(isOver, 400, "the tutorial's end");
    // An entry left over would be a step that was never reached, or that didn't fail in spite of
    // its condition.
    EXPECT_TRUE(spoilt.empty());
    EXPECT_EQ(client.log().Count("End objective"), 8u);
}

TEST_F(tutorial, BeginsAgainAfterARestartInAnyStep) {
    std::set<uint32_t> broken;
    while (true) {
        // True for a step that hasn't been interrupted before. Each round adds one step to
        // `broken`, so the loop ends when the table has no new ones and the pupil reaches the name
        // choice.
        const auto isInNewStep = [&] { return NoteStep() && broken.insert(steps.back()).second; };
        pupil.LearnUntil([&] { return IsWelcome() || isInNewStep(); }, 240, "a new step");
        // The list is cleared at each restart, so its front is the step with which this start
        // began. It must lie at the beginning, not where the client was stopped.
        EXPECT_LE(steps.front(), 101u);
        if (IsWelcome()) break;
        pupil.thumbs().LetGo();
        client.Restart();
        steps.clear();
    }
    // Follows the path of success from 101 until a step has no next one, and demands that each
    // step on it was interrupted once.
    for (uint32_t id = 101; id != 0; id = table().GetStep(id)->next) EXPECT_TRUE(broken.contains(id)) << id;
}

TEST_F(tutorial, RestartAfterTutorialResumesAtNameChoiceOrGuide) {
    client.RunUntil(Pupil::Step, 60, "the tutorial");
    // The servers lose the first two requests that record the tutorial's end. The client has to
    // ask a third time, or the account would still stand before the tutorial after the restart.
    client.servers().Swallow(msg::MsgID::CreateStepInID, 2);
    pupil.LearnUntil([this] { return client.servers().account().info.create_step == 2; }, 200, "the third request");
    client.Restart();
    client.RunUntilScene("Welcome", 30);
    TakeName();

    using Steps = std::vector<uint32_t>;
    const auto followWithRestarts = [this](std::initializer_list<Steps> tries) {
        for (const Steps& one : tries) {
            // `one` refers to the list's own element, so comparing addresses finds the first try,
            // which needs no restart before it.
            if (&one != tries.begin()) client.Restart();
            for (const uint32_t step : one) FollowGuide(step);
        }
    };
    // Step 13101 is remembered once it is done. After that, a restart leads back to 13102 until
    // the guide is complete, even if 13103 was done too.
    followWithRestarts({{13101}, {13102}, {13102, 13103}, {13102, 13103, 13104}});
    WinFirstMatch();
    client.Restart();
    followWithRestarts({{13201}, {13201, 13202}, {13201, 13202, 13203}, {13301}});
}

TEST_F(tutorial, WhoLosesHisFirstMatchIsLedToADrillAndBack) {
    LoseFirstMatch();
    FollowGuide(13601, In("GuideTip", "Button"));
    client.Tap("Drills/Drill10001/Widget");
    // The drill is played by the same pupil as the tutorial, and its award is the sign that it is
    // over.
    pupil.LearnUntil([this] { return client.IsShown(In("GoodsAcquirePopup")); }, 120, "the drill's award");
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    client.RunUntilShown(In("UIPracticeCourt"), 30);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Tap(In("UIPracticeCourt", "Back"));
    client.Tap(In("UIHall", "Ways/Solo/Career"));
    FollowGuide(13602);
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(1006));
    client.Tap(In("UICareerSection", "Window/Start"));
    RunUntilBegun(client);
}

TEST_F(tutorial, WhoDeclinesTheDrillAfterADefeatCanFollowAFriendAtOnce) {
    LoseFirstMatch();
    // She gets a function that runs a frame of the client, so that the client goes on while she
    // waits for an answer.
    BarePlayer ann("ann", [this] { client.Frame(); });
    ann.LogIn();
    // Without a captain, she couldn't open a room.
    client.servers().Change([](standin::Account& hers) { hers.info.captain = 1001; });
    const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM};
    ann.platform->Ask<msg::CreateRoomResp>(msg::MsgID::CreateRoomReqID, room, msg::MsgID::CreateRoomRespID);

    // The guide is declined first, and the invitation follows at once. Its message must open, and
    // its button must lead to the room, although a guide was active a moment ago.
    FollowGuide(13601, In("GuideTip", "SecondButton"));
    const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
    ann.platform->Send(msg::MsgID::RoomActionReqID,
                       msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"));
}

TEST_F(tutorial, WhoQuitsAfterADefeatIsAskedAgainAfterTheNext) {
    LoseFirstMatch();
    // Restarts while the offer of the drill is still unanswered. The guide isn't complete then, so
    // it has to come again after the next defeat, and declining it completes it.
    client.Restart();
    client.RunUntilShown(In("UIHall"), 30);
    StartSection(client, 101);
    LoseMatch();
    FollowGuide(13601, In("GuideTip", "SecondButton"));
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(1006));
}

}  // namespace
}  // namespace hc
