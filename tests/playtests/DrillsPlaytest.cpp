// Plays the lessons of the practice court, a screen of the hall. Each starts from its card there, and returns there.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/drills/DuelDrills.h"
#include "client/practice/drills/PractiseBehaviourSkillGuide.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "client/practice/widgets/Hints.h"
#include "client/practice/widgets/PractiseCards.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Screens.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerView.h"
#include "headless/DataFolder.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

// The number is part of the card's name in the court, such as "Drills/Drill10001/Widget", and is
// also the key of the lesson's row in `PractiseConfig`.
constexpr uint32_t kMove = 10001, kPass = 10002, kRules = 10003, kShoot = 10004, kLayup = 10008, kBlock = 10009,
                   kRebound = 10010, kSkill = 20002;

// Each test begins logged in, with the practice court open. `Begin` taps a card and waits for the
// lesson, `pupil` then follows its hints, and `AwaitCourt` and `CloseResult` handle the way back.
// `Begin` needs the court on the screen, so a test that has left a lesson must first wait for the
// court and close the result window, if there is one.
class drills : public testing::Test {
protected:
    drills() {
        LogIn(client);
        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    }

    // True for each screen of that scene, so it doesn't tell whether the court is open.
    // `AwaitCourt` checks that as well.
    static bool IsInHall() { return Scenes::Instance().active() == "Hall"; }

    void Begin(uint32_t id) {
        // The loading screen may still cover the cards after an earlier lesson.
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap(Format("Drills/Drill{0}/Widget", id));
        client.RunUntil(Pupil::Lesson, 30, "the lesson");
    }

    // Lets the pupil learn until `condition` holds, and takes a screenshot of each new text that he is shown.
    void LearnUntil(const std::string& lesson, const std::function<bool()>& condition, std::string_view what) {
        // Serves as the pupil's stop condition, so it runs again and again while he learns, and
        // takes the pictures on the side.
        const auto isDone = [&] {
            for (const char* place : {"UIPractise(Clone)/Tip", "GuideTip_2(Clone)", "GuideTip_3(Clone)",
                                      "DialogShowLeft/Dialog", "DialogShowRight/Dialog"}) {
                // `insert` reports whether the text is new, so a text that stays or returns gives
                // no second picture. The number is the count of texts so far: the third one in
                // lesson 10002 gives "drill_10002_03". Since `read` lasts for the whole test, the
                // numbers go on in a second try.
                if (!client.IsShown(place) || !read.insert(client.TextOf(place)).second) continue;
                // Gives the tip time to open before it is photographed.
                client.Run(0.3);
                client.Picture(Format("{0}_{1:D2}", lesson, read.size()));
            }
            return condition();
        };
        pupil.LearnUntil(isDone, 400, what);
    }

    // A lesson ends either with the award window or directly in the hall. Waiting for both keeps a
    // failed try from running into the time limit, and the last line tells which of the two it
    // was.
    bool EarnsAward(uint32_t id) {
        const auto isOver = [this] { return client.IsShown(In("GoodsAcquirePopup")) || IsInHall(); };
        LearnUntil(Format("drill_{0}", id), isOver, "the result");
        return client.IsShown(In("GoodsAcquirePopup"));
    }

    // May be called while the lesson still runs or when the award is already shown, because
    // `EarnsAward` stops as soon as it sees the window.
    void TakeAward(uint32_t id) {
        EXPECT_TRUE(EarnsAward(id));
        client.Run(0.5), client.Picture(Format("drill_{0}_award", id));
        client.Tap(In("GoodsAcquirePopup", "Window/OK"));
        AwaitCourt();
    }

    // Makes the platform offer this guide to the account again, and logs in again without restarting the program.
    void OfferGuideAgain(uint32_t module) {
        client.Run(1);
        client.servers().Change([module](standin::Account& account) {
            // Without its record, the guide counts as not yet done. The first chapter gets exactly
            // two completed sections, whatever the account had before, so that repeated calls
            // start from the same progress.
            std::erase_if(account.info.guide_info->info, [module](const auto& guide) { return guide.id == module; });
            account.extra().chapters.at(0).sections = {{.id = 101, .is_complete = 1}, {.id = 102, .is_complete = 1}};
        });
        // The change was made on the servers' side, so the client must log in again to learn of
        // it.
        RunScript("GameSystem.Instance.mNetworkManager:ReturnToLogin()");
        client.RunUntilShown("FBLogin", 30);
        LogIn(client);
    }

    // Taps an object behind an open message box, at a point that no button of the box covers. The tap must have no
    // effect.
    void ExpectModal(const std::string& question, std::string_view behind) {
        const Vector2 place = client.PlaceOf(client.RunUntilShown(behind));
        client.RunUntilShown(question);
        // A drag that ends where it began is a tap.
        client.Drag(place, place, 0.1);
        client.Run(0.5);
        client.Picture("question");
        // A tap that came through would open another screen, close this one or start a lesson. So
        // the question and the object must both still be shown, and no match may exist.
        EXPECT_TRUE(client.IsShown(question) && client.IsShown(behind) && !CurrentMatch()) << behind;
    }

    // The scene comes first and the screen later, so both are awaited.
    void AwaitCourt() {
        client.RunUntilScene("Hall", 30);
        client.RunUntilShown(In("UIPracticeCourt"));
    }

    // Closes the result window, which only a lesson with objectives has.
    void CloseResult(uint32_t id, const std::string& verdict) {
        client.RunUntilGone(In("UISwitchLoading"));
        const bool hasObjectives = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(id)->num_total > 0;
        // A lesson without objectives must not show the window at all. If this fails, only this
        // helper is left, and the test goes on.
        ASSERT_EQ(client.IsShown(In("PractiseResult")), hasObjectives);
        if (!hasObjectives) return;
        // The first three letters keep the pictures of both verdicts apart: "Pas" for "Passed!"
        // and "Not" for "Not yet".
        client.Picture(Format("drill_{0}_{1}", id, verdict.substr(0, 3)));
        const auto& result = PartOf<PractiseResult>(client.RunUntilShown(In("PractiseResult")), ".");
        EXPECT_EQ(result.practise_id(), id);
        EXPECT_EQ(result.completed(), verdict == "Passed!");
        EXPECT_EQ(client.TextOf(In("PractiseResult", "Window/Result")), verdict);
        client.Tap(In("PractiseResult", "Window/OK"));
    }

    // Plays a lesson until it is passed, at most four times: not every rebound can be caught.
    void Pass(uint32_t id, bool hasTriedBefore = false) {
        constexpr int kMostTries = 4;
        const uint32_t gold = MainPlayer::Instance().Gold();
        Begin(id);
        // Whoever has played the lesson to its end before, even without success, must not be given
        // the explanation again.
        EXPECT_FALSE(hasTriedBefore && Pupil::Lesson()->in_tutorial());
        // The loop judges three tries. After the third failure it begins a fourth, `tries` becomes
        // 4 and the loop ends, so that `TakeAward` below plays that last try and demands success.
        // Each failed try must show "Not yet" before the card can be tapped again.
        for (int tries = 1; tries < kMostTries && !EarnsAward(id); ++tries) {
            AwaitCourt();
            CloseResult(id, "Not yet");
            Begin(id);
        }
        TakeAward(id);
        CloseResult(id, "Passed!");
        EXPECT_TRUE(MainPlayer::Instance().IsPractiseCompleted(id));
        // The gold may arrive a little later than the result, so it gets a second.
        client.RunUntil([&] { return MainPlayer::Instance().Gold() > gold; }, 1, "the award");
    }

    // Follows the explanation, and then only repeats the mistake until the lesson ends.
    void Fail(uint32_t id, const std::function<void()>& mistake) {
        const uint32_t gold = MainPlayer::Instance().Gold();
        Begin(id);
        // Mistakes don't count during the explanation, so the pupil first follows it to the end.
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        // The comma expression makes the mistake and yields false, so it is repeated until the
        // hall appears. Once there, `mistake` is no longer called.
        client.RunUntil([&] { return IsInHall() || (mistake(), false); }, 180, "the result");
        // The mistake may have left a button pressed or the stick pushed, which would disturb the
        // next taps.
        pupil.thumbs().LetGo();
        AwaitCourt();
        CloseResult(id, "Not yet");
        // A failed lesson must leave no trace: neither the mark of completion nor gold.
        EXPECT_FALSE(MainPlayer::Instance().IsPractiseCompleted(id));
        EXPECT_EQ(MainPlayer::Instance().Gold(), gold);
    }

    // Plays the lesson kMove while the platform can't be reached, and then restores the connection.
    void PlayMoveDisconnected() {
        // The platform must have let the lesson begin before the connection is lost.
        Begin(kMove);
        MemoryNetwork& network = client.servers().network();
        // New connections are refused before the old one is cut. In the other order, the client
        // could reconnect in between.
        network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
        network.Cut(standin::kPlatformPort);
        // Stops while the last task is being wound up. The pause button must be hidden from then
        // until the match is over, and be back afterwards, as the checks below demand.
        pupil.LearnUntil([] { return Pupil::Lesson()->isFinishing(); }, 120, "the last task");
        EXPECT_FALSE(client.IsShown(In("ButtonPause"))) << "Who leaves now loses what he has earned.";
        pupil.LearnUntil([] { return MatchMsgCenter::Instance().isMatchOver(); }, 120, "the end");
        EXPECT_TRUE(client.IsShown(In("ButtonPause")));
        // The outage outlasts the lesson, so the result can't be reported at once and has to wait
        // for the connection.
        client.Run(8);
        network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    }

    // For lessons that open `UIPause`. The skill lesson asks with a message box instead, so its
    // tests tap that themselves.
    void LeaveByButton() {
        client.Tap(In("ButtonPause"));
        client.Tap(In("UIPause", "Window/Out"));
        AwaitCourt();
    }

    // The order matters. `Fail` expects that the lesson hasn't been completed yet, and `Pass` with
    // `true` expects that it has been tried. Only then can the third part repeat a lesson that is
    // already passed.
    void PlayAllOutcomes(uint32_t id, const std::function<void()>& mistake) {
        Fail(id, mistake);
        Pass(id, true);

        // If the player repeats a lesson that he has passed, it gives its explanation only on request. Mistakes during
        // the explanation must not end the lesson.
        Begin(id);
        // Leaves time in which an explanation could begin by itself, so that the next check means
        // something.
        client.Run(3);
        EXPECT_FALSE(Pupil::Lesson()->in_tutorial());
        client.Tap(In("UIPractise", "Tutorial"));
        client.Run(0.5);
        // Succeeds only if there was a text to tap, which shows that the button has really started
        // the explanation.
        EXPECT_TRUE(pupil.TapDialogue());
        // About 13 seconds at 30 frames a second, far longer than one mistake takes.
        for (int frame = 0; frame < 400; ++frame) mistake(), client.Frame();
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        // The moment is fixed once, so the pupil plays for 40 seconds from here. The limit of 60
        // is never what ends the wait. After that time the lesson must still be going on, since a
        // repeated one has no last try.
        const double end = Clock::Seconds() + 40;
        pupil.LearnUntil([end] { return Clock::Seconds() > end; }, 60, "a while");
        EXPECT_FALSE(Pupil::Lesson()->isFinishing());
        LeaveByButton();
    }

    // Keeps the shoot button pressed for far too long, without moving. While a partner has the ball, calls for the ball
    // instead.
    void ShootLate() {
        // There is no lesson once it has ended, and no holder while the ball is loose. Both give
        // null, and then nothing is pressed.
        const Player* const holder = Pupil::Lesson() ? Pupil::Lesson()->match->mCurScene->mBall()->m_owner() : nullptr;
        // Index 0 is the player himself. `None` releases the shoot button as soon as he has lost
        // the ball, so the next shot begins with a new press.
        pupil.thumbs().Hold(holder && holder->index == 0 ? Command::Shoot : Command::None);
        if (holder && holder->index != 0) pupil.thumbs().Hold(Command::RequireBall);
    }

    // Steers towards the basket and checks the condition in each frame. The direction is computed
    // anew each time, because the player may be pushed off his line. There must be a lesson until
    // the condition holds.
    void RunToBasketUntil(const std::function<bool()>& condition, std::string_view what) {
        const auto isThere = [&] {
            const GameMatch& match = *Pupil::Lesson()->match;
            const IM::Vector3 way = BasketPoint(match) - match.m_homeTeam->GetMember(0)->position();
            // The court lies in x and z, so the world's z becomes the stick's y.
            pupil.thumbs().Push(Vector2{static_cast<float>(way.x), static_cast<float>(way.z)});
            return condition();
        };
        client.RunUntil(isThere, 40, what);
        // Otherwise he would run on while the test does something else.
        pupil.thumbs().LetGo();
    }

    // Must stay above `pupil`, which is built from it. Members are constructed in the order of
    // their declaration.
    TestClient client;
    Pupil pupil{client};
    // The texts that `LearnUntil` has photographed in this test.
    std::set<std::string> read;
};

// Tries three ways out of one lesson: passing it for the award, repeating it until it returns by
// itself, and leaving it by the pause button.
TEST_F(drills, Moving) {
    Pass(kMove);
    Begin(kMove);
    pupil.LearnUntil(IsInHall, 60, "the way back");
    Begin(kMove);
    LeaveByButton();
}

TEST_F(drills, BeginWithoutCountdown) {
    int count = 0;
    // Listens before the lesson is opened, because a count-down would sound right at its start.
    const Subscription listener = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t number) {
        const MatchSoundEvent sound{number};
        count += sound == MatchSoundEvent::GameBegin3Sec || sound == MatchSoundEvent::ReadyGo;
    });
    Begin(kShoot);
    RunUntilPlaying(client);
    // One more second, so that a late sound would be counted too.
    client.Run(1);
    EXPECT_EQ(count, 0);
}

// Leaving by the button doesn't count as a try, so the explanation comes in the second round as
// well. After a lesson that was played and failed it is left out, as `Pass` checks.
TEST_F(drills, AbandonedDrillRepeatsItsExplanation) {
    for (int time = 0; time < 2; ++time) {
        Begin(kBlock);
        EXPECT_TRUE(Pupil::Lesson()->in_tutorial());
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        LeaveByButton();
    }
}

// The angle must also survive a click on the hint. The hand hangs below the rotated part, so its
// up direction is compared with the world's: a hand that turned along would point sideways at 90
// degrees.
TEST_F(drills, StickHintRotatesButItsFingerStaysUpright) {
    Begin(kMove);
    const SceneObject& hint = client.RunUntilShown("UIGuide2(Clone)");
    PartOf<TouchGuideUp>(hint, ".").set_angle(90);
    PartOf<TouchGuideUp>(hint, ".").Click();
    EXPECT_NEAR(PartOf<TouchGuideUp>(hint, ".").angle(), 90, 0.01);
    EXPECT_NEAR(Length(PartOf(hint, "Point/Hand").transform.up() - Vector3::up), 0, 0.01);
    EXPECT_EQ(PartOf<Sprite>(hint, "Point").spriteName(), "stick_base");
}

TEST_F(drills, StickHintStaysUntilStickIsPushed) {
    Begin(kMove);
    const SceneObject& hint = client.RunUntilShown("UIGuide2(Clone)");
    const std::string text = client.TextOf("UIPractise(Clone)/Tip");
    // The hint's parent lies where the stick is, so the drags below begin on the stick itself.
    const Vector2 stick = client.PlaceOf(*hint.parent());
    for (int tap = 0; tap < 2; ++tap) {
        // Start and end are the same, so the stick is touched but not pushed. Neither tap may
        // close the hint or move on to the next text.
        client.Drag(stick, stick, 0.1);
        client.Run(1);
        EXPECT_TRUE(hint.activeInHierarchy());
        EXPECT_EQ(client.TextOf("UIPractise(Clone)/Tip"), text);
    }
    client.Picture("stick_hint");
    // Sixty units away from the start is a real push, and the lesson must go on.
    client.Drag(stick, stick + Vector2{0, 60});
    client.Run(1);
    EXPECT_FALSE(hint.activeInHierarchy());
    EXPECT_NE(client.TextOf("UIPractise(Clone)/Tip"), text);
}

TEST_F(drills, Passing) {
    PlayAllOutcomes(kPass, [this] { ShootLate(); });
}

// Measures where the players are on the screen. The partner must neither be hidden by the player nor look like a rival.
TEST_F(drills, PartnerIsSeenAndMarkedAsMate) {
    for (const uint32_t id : {kPass, kShoot}) {
        Begin(id);
        // In this lesson the partner can be measured only once the explanation is over.
        if (id == kShoot) pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the partner");
        client.Run(0.5);
        client.Picture(Format("partner_{0}", id));
        const MatchView& view = *MatchView::Current();
        const PlayerView& partner = *view.GetPlayerView(1);
        // The badge has one part for mates and one for rivals, and exactly the first may be
        // active.
        const SceneObject& badge = PartOf(*partner.infoVisualizer()->goPlayerInfo(), "Plate/Position");
        EXPECT_TRUE(PartOf(badge, "Ours").activeInHierarchy());
        EXPECT_FALSE(PartOf(badge, "Theirs").activeInHierarchy());
        const auto place = [&](int player) {
            return view.m_cam->camera()->WorldToScreen(view.GetPlayerView(player)->sceneObject()->transform.position());
        };
        constexpr float kWidthOfAPlayer = 60;
        // Only the passing lesson is measured. Places 300 and 350 would fail, because 50 is less
        // than a player's width and the partner would be partly covered.
        EXPECT_TRUE(id != kPass || std::abs(place(0).x - place(1).x) > kWidthOfAPlayer);
        LeaveByButton();
    }
}

// A drill promises its reward after each success, but not once too many tries have failed.
TEST_F(drills, RewardIsPromisedWhileItCanBeWon) {
    // One drill with the tries to be made in it, and what must be seen after each of them. Both
    // strings have the same length.
    struct Case {
        uint32_t drill;
        std::string tries, promises;  // '+' is a success, or a promise after it
    };
    // In the passing drill "+-+" gives "+  ": one failure is already too many, so the success
    // after it promises nothing. In the layup drill "-++" gives " ++": one failure is forgiven,
    // and both later successes promise the reward.
    for (const auto& [drill, tries, promises] : {Case{kPass, "+-+", "+  "}, Case{kLayup, "-++", " ++"}}) {
        Begin(drill);
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        const SceneObject& reward = PartOf(client.RunUntilShown("UIPractise(Clone)"), "HPTip");
        std::string seen;
        for (size_t i = 0; i < tries.size(); ++i) {
            // A promise from the last try would otherwise be taken for one after this try. A scale
            // of 0 means that it is closed.
            client.RunUntil([&] { return reward.transform.localScale().x == 0; }, 5, "the end of the last promise");
            // The try with this index is over as soon as its state is no longer `Undone`, whether
            // it succeeded or failed.
            const auto isOver = [i] { return Pupil::Lesson()->states().at(i) != ObjectiveState::Undone; };
            if (tries[i] == '+') {
                pupil.LearnUntil(isOver, 60, "a success");
            } else {
                // `ShootLate` runs in each frame until the try is judged. The button is released
                // afterwards, so that the next try doesn't begin with it pressed.
                client.RunUntil([&] { return isOver() || (ShootLate(), false); }, 60, "a mistake");
                pupil.thumbs().LetGo();
            }
            client.Run(0.5);
            client.Picture(Format("reward_{0}_{1}", drill, i));
            seen += reward.transform.localScale().x > 0 ? '+' : ' ';
        }
        EXPECT_EQ(seen, promises) << drill;
        // The last promise decides how the drill ends: with the award, or directly in the court.
        if (promises.back() == '+') TakeAward(drill);
        AwaitCourt();
        CloseResult(drill, promises.back() == '+' ? "Passed!" : "Not yet");
    }
}

// The lesson tells the player to call for the ball, so his partner must have it. Long passes are dropped only at
// random, so the test drops this one.
TEST_F(drills, PartnerPicksUpPassThatHeDropped) {
    Begin(kPass);
    // The first text must be tapped away before the player can act.
    EXPECT_TRUE(pupil.TapDialogue());
    const GameMatch& match = *Pupil::Lesson()->match;
    UBasketball& ball = *match.mCurScene->mBall();
    client.Press(Key::L);
    client.RunUntil([&] { return ball.m_ballState() == BallState::eUseBall_Pass; }, 3, "the pass");
    // The ball is in the air by then, so the miss happens during the pass and not in the passer's
    // hands.
    client.Run(0.2);
    ball.OnMissCatch(match.m_homeTeam->GetMember(0), match.m_homeTeam->GetMember(1));
    // The player runs after his pass, but must not pick up the ball.
    client.SetKey(Key::W, true);
    client.Run(3);
    client.SetKey(Key::W, false);
    EXPECT_FALSE(match.m_homeTeam->GetMember(0)->m_bWithBall());
    // The explanation can end only if the partner has fetched the ball, since the player has to
    // call for it.
    pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 30, "the end of the explanation");
}

// The text changes while the tip is invisible, after it has closed and before it opens again.
TEST_F(drills, SpaceBarContinuesToNextTip) {
    Begin(kPass);
    // The arrow is shown once the tip can be continued, so waiting for it keeps the key from being
    // pressed too early. Its parent is the tip itself.
    const SceneObject& tip = *client.RunUntilShown("UIPractise(Clone)/Tip/Arrow").parent();
    client.Run(0.5);
    const std::string before = client.TextOf("UIPractise(Clone)/Tip");
    client.Press(Key::Space);
    client.RunUntil([&] { return client.TextOf("UIPractise(Clone)/Tip") != before; }, 0.5, "the next tip");
    // Checked in the very frame in which the text changes. At 0.3 or more, the player would see
    // the words jump.
    EXPECT_LT(tip.GetComponent<Sprite>()->alpha(), 0.3f);
    client.Run(0.5);
    EXPECT_EQ(tip.GetComponent<Sprite>()->alpha(), 1);
}

// A package may bring a panel of its own that lacks some parts. The lesson must still show its
// text, continue at a tap and bring up the controls.
TEST_F(drills, DrillWorksWithIncompletePanelTemplate) {
    std::string panel = ReadFile(DataFolder::DefaultFolder() / "art/Prefab/GUI/UIPractise.xml").value();
    // Renaming a part has the same effect as leaving it out, because parts are looked up by name.
    // An error that names the part is expected for each.
    for (const char* part : {"Arrow", "Title", "HPTip", "Signal"}) {
        panel = ReplaceAll(panel, Format("name=\"{0}\"", part), "name=\"x\"");
        client.log().ExpectError(part);
    }
    // Must be in place before the lesson begins and builds the panel from it.
    Templates::Instance().Add("Prefab/GUI/UIPractise", panel);
    Begin(kPass);
    client.RunUntilShown("UIPractise(Clone)/Tip");
    client.Run(0.5);
    const std::string before = client.TextOf("UIPractise(Clone)/Tip");
    // The arrow is missing here, so the tap goes to the middle of the screen.
    client.Drag(client.setup.screen * 0.5f, client.setup.screen * 0.5f, 0.1);
    client.Run(0.5);
    EXPECT_NE(client.TextOf("UIPractise(Clone)/Tip"), before);
    EXPECT_TRUE(client.IsShown("UIController(Clone)"));
}

TEST_F(drills, Shooting) {
    PlayAllOutcomes(kShoot, [this] { ShootLate(); });
}

// Counts the misses as the match reports them and the sighs as they are told, and expects the same
// number. Two misses are needed to notice a sigh that comes only once or adds up.
TEST_F(drills, CrowdSighsOnceAtEachMissedShot) {
    Begin(kShoot);
    pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
    int misses = 0;
    const Subscription hearing = MatchSoundPlayer::Instance().onEvent.Add(
        [&](int32_t event) { misses += event == static_cast<int32_t>(MatchSoundEvent::ShootNoGoal); });
    // Takes away what was told so far, so that the count below covers the same time as the
    // listener.
    client.Tell();
    // The comma first makes the mistake, then yields whether the second miss has come.
    client.RunUntil([&] { return ShootLate(), misses == 2; }, 60, "two misses");
    client.Run(1);
    // Cutting a text at each sigh gives one piece more than there are sighs: two sighs give three
    // pieces, so 1 is subtracted.
    EXPECT_EQ(std::ssize(Split(client.Tell(), "sound Aww")) - 1, misses);
}

// In the shooting drill a short tap must count as a throw, so that the player is told what was
// wrong with it. Elsewhere the same tap leaves the ball in his hands.
TEST_F(drills, TappedShotComesTooEarly) {
    Begin(kShoot);
    EXPECT_TRUE(pupil.TapDialogue());
    client.Press(Key::J);
    const std::string grade = "StrengthBar(Clone)/Bar/Word";
    // The bar may appear before its word is filled in, so both are awaited.
    client.RunUntil([&] { return client.IsShown(grade) && !client.TextOf(grade).empty(); }, 3, "the grade");
    EXPECT_EQ(client.TextOf(grade), "Too early");
    client.Picture("shot_tapped");

    // In other matches, a tap stays a feint.
    LeaveByButton();
    client.Tap(In("UIPracticeCourt", "Free"));
    RunUntilPlaying(client);
    client.Press(Key::J);
    // A throw would have left his hands by then, so having the ball proves that it was a feint.
    client.Run(1.5);
    EXPECT_TRUE(CurrentMatch()->m_homeTeam->GetMember(0)->m_bWithBall());
}

// Asks for the explanation in the middle of the drill, after two of three throws. The states must
// be as before: nothing may be erased, and throws during the explanation must not count.
TEST_F(drills, ReplayingExplanationKeepsObjectiveStates) {
    using enum ObjectiveState;
    Begin(kShoot);
    const auto state = [](size_t i) { return Pupil::Lesson()->states().at(i); };
    // Builds a condition for the throw with index `i`. The index is copied, because the inner
    // function outlives the call, while `state` lives as long as the test.
    const auto isCounted = [&](size_t i) { return [&state, i] { return state(i) != Undone; }; };
    pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
    // Index 1 is the second throw, so two are judged and the third is still open.
    pupil.LearnUntil(isCounted(1), 60, "two throws");
    const ObjectiveState first = state(0), second = state(1);
    client.Tap(In("UIPractise", "Tutorial"));
    EXPECT_TRUE(Pupil::Lesson()->in_tutorial());
    pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
    EXPECT_EQ(std::tuple(state(0), state(1), state(2)), std::tuple(first, second, Undone));

    // All three throws are judged now, but the drill still runs for a moment. The button must no
    // longer have any effect.
    pupil.LearnUntil([] { return Pupil::Lesson()->isFinishing(); }, 200, "the last throw");
    pupil.thumbs().LetGo();
    client.Tap(In("UIPractise", "Tutorial"));
    EXPECT_FALSE(Pupil::Lesson()->in_tutorial()) << "Nothing is left to be explained.";
}

TEST_F(drills, LayupsAndDunks) {
    PlayAllOutcomes(kLayup, [this] { ShootLate(); });
}

// Here the mistake is to do nothing: an empty function lets each shot of the rival pass.
TEST_F(drills, Blocking) {
    PlayAllOutcomes(kBlock, [] {});
}

// As with blocking, a pupil who does nothing fails.
TEST_F(drills, Rebounding) {
    PlayAllOutcomes(kRebound, [] {});
}

// The result waits through the outage and is sent after it. Exactly one request may reach the
// platform, even though the connection was lost while the lesson ended.
TEST_F(drills, ResultIsReportedOnceAfterReconnect) {
    PlayMoveDisconnected();
    TakeAward(kMove);
    EXPECT_EQ(client.servers().Heard(msg::MsgID::ExitGameReqID).size(), 1u);
}

// The platform hears the first report but doesn't answer it. The award at the end can therefore
// come only from a report that was sent again.
TEST_F(drills, ResultIsReportedAgainIfServerAnnouncesDrillAgain) {
    client.servers().Swallow(msg::MsgID::ExitGameReqID);
    PlayMoveDisconnected();
    client.RunUntil([&] { return !client.servers().Heard(msg::MsgID::ExitGameReqID).empty(); }, 10, "the report");
    // A copy of the announcement with which this drill began, marked as a return to it. The client
    // must take it for the same drill and not start a new one.
    msg::NotifyGameStart again = *MatchMsgCenter::Instance().notifyGameStart();
    again.rejoin = 1;
    client.servers().Push(msg::MsgID::NotifyGameStartID, again);
    TakeAward(kMove);
}

// The answer names only the kind of match and the way it ended. The client can't show a result
// then, but it must still find its way back to the court.
TEST_F(drills, DrillEndsWithoutItsRecordInTheAnswer) {
    client.servers().Replace(msg::MsgID::ExitGameReqID, [](standin::Line& line, const Pack&) {
        line.Send(msg::MsgID::ExitGameRespID, msg::ExitGameResp{.match_type = msg::MatchType::MT_SPECALTRIN,
                                                                .league_type = msg::LeagueType::LT_PRACTISE,
                                                                .exit_type = msg::ExitMatchType::EMT_END});
    });
    Begin(kMove);
    pupil.LearnUntil([this] { return !client.servers().Heard(msg::MsgID::ExitGameReqID).empty(); }, 120, "the report");
    AwaitCourt();
}

TEST_F(drills, RulesLessonIsOfferedOnce) {
    constexpr uint32_t kOffer = 1004;
    OfferGuideAgain(kOffer);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    // Two cards and the way out of the court, so that the box is tested over different places on
    // the screen.
    for (const char* behind : {"Drills/Drill10001/Widget", "Drills/Drill10010/Widget", "UIPracticeCourt(Clone)/Back"}) {
        ExpectModal(In("UILearnRuleDlg"), behind);
    }
    client.Tap(In("UILearnRuleDlg", "Window/ButtonCancel"));
    client.Run(1);
    client.Picture("court");
    // Declining counts as well. Otherwise the offer would return at the next visit.
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(kOffer));

    // The offer was used up by the refusal, so it has to be made again before it can be accepted.
    OfferGuideAgain(kOffer);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap(In("UILearnRuleDlg", "Window/ButtonOK"));
    client.RunUntil(Pupil::Lesson, 30, "the lesson");
    pupil.LearnUntil([] { return Pupil::Step() && Pupil::Step()->ID == 330; }, 60, "the two goals");
    // One goal from near and one from far: 2 + 3 = 5 points.
    EXPECT_EQ(Pupil::Lesson()->match->m_homeScore(), 2 + 3);
    client.RunUntil([] { return Pupil::Step()->ID == 332; }, 30, "the end of his time");
    client.Run(0.5);
    client.Picture("no_hurry");
    EXPECT_FALSE(client.IsShown("daojishi_red(Clone)")) << "He has as much time as he likes.";
    TakeAward(kRules);
    EXPECT_TRUE(MainPlayer::Instance().IsPractiseCompleted(kRules));
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(kOffer));
}

// The guide must end on both ways out, because a running guide would block other things, such as
// invitations.
TEST_F(drills, GuideEndsIfServerRefusesLessonOrPlayerLeavesIt) {
    const auto acceptOffer = [this] {
        OfferGuideAgain(1004);
        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
        client.Tap(In("UILearnRuleDlg", "Window/ButtonOK"));
    };
    const auto isGuideOver = [] { return !GuideSystem::Instance().curModule(); };
    client.servers().Refuse<msg::CreateRoomResp>(msg::MsgID::CreateRoomReqID, msg::MsgID::CreateRoomRespID,
                                                 msg::ErrorID::INVALID_OPERATION);
    acceptOffer();
    client.Tap("PopupMessage/Window/OK");
    // The flag must fall as soon as the message is closed, whereas the module itself may take up
    // to 16 seconds.
    EXPECT_FALSE(ClientStatus::Instance().isGuideRunning) << "He can be invited.";
    client.RunUntil(isGuideOver, 16, "the guide's end");

    acceptOffer();
    client.RunUntil(Pupil::Lesson, 30, "the lesson");
    // Jumps out of the lesson by script, without the pause button. The guide must already be over
    // when the hall appears.
    RunScript("jumpToUI('UIHall')");
    client.RunUntilShown(In("UIHall"), 30);
    EXPECT_TRUE(isGuideOver());
}

// The player taps Shoot all the way to the basket. The feints must be corrected once, not at each
// tap, and must not keep him from dribbling on and completing the first try.
TEST_F(drills, CorrectedOnceHeMayDribbleOnAfterAFeint) {
    Begin(kLayup);
    pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
    int frame = 0, corrections = 0;
    const auto tapsAllTheWay = [&] {
        // Pressed in 3 of 12 frames: down in frames 12, 13 and 14, up from 15 to 23, and down
        // again from 24.
        client.SetKey(Key::J, ++frame % 12 < 3);
        // `TapDialogue` returns whether it closed a text, so true adds 1.
        corrections += pupil.TapDialogue();
        return Pupil::Lesson()->states().front() != ObjectiveState::Undone;
    };
    RunToBasketUntil(tapsAllTheWay, "the first try");
    EXPECT_EQ(Pupil::Lesson()->states().front(), ObjectiveState::Completed);
    EXPECT_EQ(corrections, 1);
}

// Places the defender right in front of the player who demonstrates the layup, so that the two block each other. The
// lesson must still continue.
TEST_F(drills, ADefenderInTheWayDoesNotEndTheLayupLesson) {
    Begin(kLayup);
    const auto isHisTurn = [] {
        const GameMatch& match = *Pupil::Lesson()->match;
        const Player& walker = *match.m_homeTeam->GetMember(0);
        const IM::Vector3 ahead = MatchUtils::HorizonalNormalized(BasketPoint(match), walker.position());
        // As long as the lesson moves him, the defender is put back in his way in each frame, half
        // a unit towards the basket. Once the player has his turn, nobody is moved any more.
        if (walker.m_bIsAI())
            match.m_awayTeam->GetMember(0)->set_position(walker.position() + ahead * IM::Number::half);
        return dynamic_cast<DuelDrill&>(*Pupil::Lesson()).step() == DuelDrill::Step::Tip1;
    };
    pupil.LearnUntil(isHisTurn, 40, "his turn");
}

// A player who shoots while he runs away from the basket is corrected. If the table has no text for that, the text of
// the task stays.
TEST_F(drills, WhoRunsAwayFromTheBasketAsHeShootsIsCorrected) {
    // Pushes the stick backwards and holds Shoot at once. The arrow at the tip is the sign that a
    // correction is open.
    const auto shootsOnHisWayOut = [this] {
        pupil.thumbs().Push({0, -1});
        pupil.thumbs().Hold(Command::Shoot);
        return client.IsShown("UIPractise(Clone)/Tip/Arrow");
    };
    // Refers to the loaded table itself and not to a copy, so that the lesson reads the shortened
    // list.
    PractiseData& row = *ConfigManager::GetConfig<PractiseConfig>()->GetConfig(kLayup);
    // Both numbers are fixed before the first round: the full length, which changes nothing, and
    // then 3, which cuts off the text of this correction.
    for (const size_t tips : {row.tips.size(), size_t{3}}) {
        row.tips.resize(tips);
        Begin(kLayup);
        const auto& drill = dynamic_cast<DuelDrill&>(*Pupil::Lesson());
        pupil.LearnUntil([&] { return drill.step() == DuelDrill::Step::Tip1; }, 40, "his turn");
        const std::string task = client.TextOf("UIPractise(Clone)/Tip");
        client.RunUntil(shootsOnHisWayOut, 10, "the correction");
        pupil.thumbs().LetGo();
        client.Run(0.3), client.Picture(Format("layup_corrected_{0}", tips));
        // With the full table the text must differ from the task, and with only three tips it must
        // be the same. The comparison covers both cases in one line.
        EXPECT_EQ(client.TextOf("UIPractise(Clone)/Tip") == task, tips == 3);
        pupil.LearnUntil([] { return !Pupil::Lesson()->in_tutorial(); }, 60, "the end of the explanation");
        LeaveByButton();
    }
}

// Follows the lesson that is offered in the hall: first declined, then accepted, played up to free
// play and left by the pause button. Both paths end with the same panel, which has to be closed.
TEST_F(drills, SkillLessonIsOfferedPlayedAndLeft) {
    constexpr uint32_t kOffer = 1005;
    OfferGuideAgain(kOffer);
    for (const char* behind : {"Ways/Squad", "Ways/Solo/Career"}) ExpectModal(In("GuideTip_5"), behind);
    client.Tap(In("GuideTip_5", "Button2"));
    client.Tap(In("GuideIsKnowPanel", "Window/ButtonClose"));

    // Declining has already completed the guide, so it is offered anew.
    OfferGuideAgain(kOffer);
    client.Tap(In("GuideTip_5", "Button"));
    client.RunUntilShown(In("UIGuide"), 30);
    client.Run(0.5);
    client.Picture("skill_00");
    client.Tap(In("UIGuide", "Button"));
    client.Run(0.5);
    client.Picture("skill_00_play");
    // He runs without shooting, which brings up the correction instead of the dunk.
    RunToBasketUntil([this] { return client.IsShown("UIPractise(Clone)/Tip/Arrow"); }, "the correction");
    LearnUntil(
        "skill", [this] { return client.IsShown("Window/continue_btn"); }, "the praise");
    client.Tap("Window/continue_btn");
    // The arrow belongs to a text that waits for a tap. When it is gone, the player is free to
    // move.
    LearnUntil(
        "skill", [this] { return !client.IsShown("UIPractise(Clone)/Tip/Arrow"); }, "free play");
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntilShown(In("GuideIsKnowPanel"), 30);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Tap(In("GuideIsKnowPanel", "Window/ButtonClose"));
    client.Run(1);
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(kOffer));
    // Compares the whole list, so a step that is missing, repeated or in another place fails the
    // test.
    EXPECT_EQ(pupil.Reported(), (std::vector<uint32_t>{1000007, 1000006, 1000000, 1000001, 1000002, 1000003, 1000005}));
}

// After the correction the player runs again, and time stands still on the stripe until he shoots.
// The test leaves the lesson from there, and the second time stays and finishes it.
TEST_F(drills, SkillLessonWaitsOnTheStripeAfterACorrection) {
    const auto runToStripe = [&] {
        Begin(kSkill);
        client.Tap(In("UIGuide", "Button"));
        RunToBasketUntil([this] { return client.IsShown("UIPractise(Clone)/Tip/Arrow"); }, "the correction");
        EXPECT_TRUE(pupil.TapDialogue());
        client.Run(0.5);
        // Without this button he can't shoot before he reaches the stripe.
        EXPECT_FALSE(Thumbs::ButtonFor(Command::Shoot));
        client.Picture("skill_before_stripe");
        // The pause is the sign that the stripe is reached, so he is let go exactly there.
        RunToBasketUntil([] { return Client::Current()->pause(); }, "the stripe");
        client.Run(1);
        client.Picture("skill_on_stripe");
    };
    runToStripe();
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/OK");
    AwaitCourt();
    // Time stood still when he left. Another lesson must run normally afterwards.
    Pass(kMove);

    runToStripe();
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/Cancel");
    client.Run(1);
    // Closing the dialog must not let time run again, because the lesson still waits for the shot.
    EXPECT_TRUE(Client::Current()->pause());
    EXPECT_TRUE(client.IsShown("UIPractise(Clone)/Tip"));
    client.Press(Key::J);
    client.RunUntil([this] { return !client.IsShown("UIPractise(Clone)/Tip"); }, 1.5, "the end of the correction");
    // Taken only now, because the lesson of the first run no longer exists.
    const auto& lesson = dynamic_cast<const PractiseBehaviourSkillGuide&>(*Pupil::Lesson());
    client.RunUntil([&] { return lesson.step() > PractiseBehaviourSkillGuide::Step::Retutor; }, 5, "the praise");
}

// The key goes down before he runs and stays down. The lesson must accept that as the shot,
// although it sees no new press at the stripe.
TEST_F(drills, SkillLessonAcceptsShootButtonHeldAllTheWay) {
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    const auto& lesson = dynamic_cast<const PractiseBehaviourSkillGuide&>(*Pupil::Lesson());
    client.SetKey(Key::J, true);
    const auto isPraised = [&] {
        pupil.TapDialogue();
        // Steps are compared by their order, so any step after the correction counts as reaching
        // the praise.
        return lesson.step() > PractiseBehaviourSkillGuide::Step::Retutor;
    };
    RunToBasketUntil(isPraised, "the dunk");
}

// Opened from the court and left at once, the lesson must lead back there. When it is offered in
// the hall, it ends in the hall instead.
TEST_F(drills, SkillLessonFromPracticeCourtReturnsThere) {
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/OK");
    AwaitCourt();
}

// A tap on Shoot is a feint where no dunk can begin. In free play, nothing else would let the player go on.
TEST_F(drills, AfterSkillLessonHeMayDribbleOnAfterAFeint) {
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    const auto& lesson = dynamic_cast<const PractiseBehaviourSkillGuide&>(*Pupil::Lesson());
    const auto isFree = [&] {
        // The praise waits for its button, and free play doesn't begin before it is tapped.
        if (client.IsShown("Window/continue_btn")) client.Tap("Window/continue_btn");
        return lesson.step() == PractiseBehaviourSkillGuide::Step::FreePlay;
    };
    pupil.LearnUntil(isFree, 60, "free play");
    const Player& me = *lesson.match->m_homeTeam->GetMember(0);
    // After the dunk the ball is loose. He runs towards where it is now, in each frame, until he
    // has it.
    const auto fetchesBall = [&] {
        const IM::Vector3 way = lesson.match->mCurScene->mBall()->position() - me.position();
        pupil.thumbs().Push(Vector2{static_cast<float>(way.x), static_cast<float>(way.z)});
        return me.m_bWithBall();
    };
    client.RunUntil(fetchesBall, 20, "the ball");
    // Pushes the stick in one direction for the given time. An empty direction makes him stand
    // still. The limit is one second longer, so that the clock ends the run and not the limit.
    const auto runs = [&](Vector2 direction, double seconds) {
        const double end = Clock::Seconds() + seconds;
        client.RunUntil([&] { return pupil.thumbs().Push(direction), Clock::Seconds() > end; }, seconds + 1);
    };
    // He runs out of the dunk's range, and taps there: first while he runs, then while he stands.
    for (const double rest : {0.0, 0.5}) {
        runs({0.2f, -1}, 1.5);
        runs({}, rest);
        client.Press(Key::J);
        client.Run(1.5);
        client.Picture(Format("feint_{0}", rest));
        const IM::Vector3 before = me.position();
        // Sideways for one second. A player who is stuck in his feint would move less than one
        // unit or have lost the ball.
        runs({-1, 0}, 1);
        EXPECT_TRUE(me.m_bWithBall());
        EXPECT_GT(MatchUtils::HorizonalDistance(me.position(), before), IM::Number::one) << rest;
    }
    // Back in range, the dunk must still be possible, so the feints haven't spoilt it.
    pupil.LearnUntil([&] { return IsIn(me, PlayerStateType::eDunk); }, 10, "another dunk");
}

// Simulates a package that lacks the window that praises the player, and the hint at the button. The lesson must work
// without them.
TEST_F(drills, SkillLessonWorksWithoutPraiseWindowAndButtonHint) {
    client.log().AllowError("No document element found");  // none with the plain package
    for (const char* name : {"SkillGuidePraise", "TipAtButton"})
        Templates::Instance().Add(Format("Prefab/GUI/{0}", name), "");
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    const auto& lesson = dynamic_cast<const PractiseBehaviourSkillGuide&>(*Pupil::Lesson());
    LearnUntil(
        "unpraised", [&] { return lesson.step() == PractiseBehaviourSkillGuide::Step::FreePlay; }, "free play");
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/OK");
    AwaitCourt();
}

// A tip and a pause dialog as another team may have made them. Our own lack some of these parts.
constexpr const char* kOtherTip = R"(<object name="GuideTip_3" layer="GUI"><Panel/>
    <object name="Tip" template="Kit/Text"><Label width="600" height="100"/></object>
    <object name="Button" template="Kit/Button"/><object name="SecondButton" template="Kit/Button"/>
    <object name="Next"/><object name="Instructor"><Sprite/></object>
    <object name="Frame"><Widget/><object name="Arrow"><Sprite atlas="Atlas/ui" spriteName="ball"/></object></object></object>)";
// Both buttons are inactive in the template. The test can tap one only if the lesson switches it
// on.
constexpr const char* kOtherPause = R"(<object name="UIPause" template="Kit/Popup"><object name="Window">
    <object name="Message" template="Kit/Text"><Label width="600" height="100"/></object>
    <object name="goout_btn" template="Kit/Button" position="-200 -100 0" active="false"/>
    <object name="continue_btn" template="Kit/Button" position="200 -100 0" active="false"/></object></object>)";

TEST_F(drills, SkillLessonUsesPauseDialogAndTipIfItsOwnAreMissing) {
    client.log().AllowError("No document element found");  // none with the plain package
    for (const auto& [name, text] : {std::pair("SkillGuidePraise", ""), std::pair("TipAtButton", ""),
                                     std::pair("GuideTip_3", kOtherTip), std::pair("UIPause", kOtherPause)})
        Templates::Instance().Add(Format("Prefab/GUI/{0}", name), text);
    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    // With the window for the praise missing, the lesson shows its praise in the pause dialog, and
    // this waits for that dialog.
    LearnUntil(
        "other_skill", [&] { return client.IsShown("UIPause(Clone)"); }, "the praise");
    EXPECT_NE(client.TextOf("UIPause(Clone)/Window/Message"), "");
    client.Run(0.3), client.Picture("other_praise");
    client.Tap("UIPause(Clone)/Window/continue_btn");
    client.Run(0.5), client.Picture("other_hint");
    EXPECT_NE(client.TextOf("ButtonPause(Clone)/GuideTip_3(Clone)/Tip"), "");
    // This tip has a button of its own, which leads nowhere in the lesson and must therefore be
    // hidden.
    EXPECT_FALSE(client.IsShown("GuideTip_3(Clone)/Button"));
    client.Tap(In("ButtonPause"));
    client.Tap("PopupMessage1/Window/OK");
    AwaitCourt();
}

// Uses the same foreign tip as above, since the one-on-one shows its hints in it too.
TEST_F(drills, HintsOfTheGuidedOneOnOneHaveNoButton) {
    Templates::Instance().Add("Prefab/GUI/GuideTip_3", kOtherTip);
    client.Tap(In("UIPracticeCourt", "Duel"));
    LearnUntil(
        "other_duel", [&] { return client.IsShown("GuideTip_3(Clone)"); }, "the first hint");
    EXPECT_FALSE(client.IsShown("GuideTip_3(Clone)/Button"));
}

TEST_F(drills, TheGuidedOneOnOne) {
    client.Tap(In("UIPracticeCourt", "Duel"));
    const GameMatch& match = RunUntilBegun(client);
    LearnUntil(
        "duel", [&] { return match.curState() == MatchStateType::eOver; }, "the end");
    // The rival must not score while the pupil does what he is told.
    EXPECT_EQ(match.m_awayScore(), 0);
    AwaitCourt();
    // The steps are expected in the order in which they are played, which isn't that of their
    // numbers: 100199 comes before 100196.
    EXPECT_EQ(pupil.Reported(),
              (std::vector<uint32_t>{100191, 100192, 100193, 100194, 100195, 100199, 100196, 100197, 100200, 100198}));
}

// Dialogues pause the match while a count-down is shown.
TEST_F(drills, DialoguesOfTheGuidedOneOnOneHideTheCountDown) {
    using enum GuideStep1ON1;
    client.Tap(In("UIPracticeCourt", "Duel"));
    const auto& match = dynamic_cast<GameMatch_Guide1ON1&>(RunUntilBegun(client));
    // The count-down's texts, before which there is a '!' if a dialogue is open.
    std::map<GuideStep1ON1, std::string> seen;
    const auto hasBegunAgain = [&] {
        // There is no counter between two count-downs, so it may be null.
        const SceneObject* const counter = World::Instance().Find("UIBeginCounter(Clone)/Counter");
        if (counter) {
            // The number and the final word are separate parts. The word has a scale above 0 only
            // while it is shown.
            const bool isWord = PartOf(*counter, "Begin").transform.localScale().x > 0;
            const std::string text = isWord ? "GO" : PartOf<Label>(*counter, "Number").text();
            std::string& texts = seen[match.mGuideStep()];
            // Runs in each frame, so a single frame with both on the screen leaves a '!' and
            // spoils the comparison below.
            if (client.IsShown("UIPlayPlot(Clone)") && !text.empty()) texts += '!';
            // A number stays for many frames but is added once: "3", "32", "321", "321GO".
            if (!texts.ends_with(text)) texts += text;
        }
        return match.mGuideStep() == Done && match.curState() == MatchStateType::ePlaying;
    };
    LearnUntil("duel", hasBegunAgain, "the next attack");
    EXPECT_EQ(seen[TipOff], "321GO");
    // The step changes before the word appears, so its text ends at 1. A step without any
    // count-down, such as `Defend`, gives an empty text.
    EXPECT_EQ(seen[FirstGoal], "321");
    EXPECT_EQ(seen[Defend], "");
    EXPECT_EQ(seen[Done], "321GO");
}

// The notice "The ball changes hands" may then appear in the tip's place.
TEST_F(drills, LastTipOfTheGuidedOneOnOneDisappearsOnceSomebodyHasTheBall) {
    client.Tap(In("UIPracticeCourt", "Duel"));
    const auto& match = dynamic_cast<GameMatch_Guide1ON1&>(RunUntilBegun(client));
    pupil.LearnUntil([&] { return match.mGuideStep() == GuideStep1ON1::Done; }, 200, "the last step");
    int rightly = 0, wrongly = 0;  // number of frames in which it is shown
    const auto isOver = [&] {
        // Each frame with the tip adds to one of the two counters, depending on whether somebody
        // holds the ball.
        if (client.IsShown("GuideTip_3(Clone)")) ++(match.mCurScene->mBall()->m_owner() ? wrongly : rightly);
        return match.curState() == MatchStateType::eOver;
    };
    pupil.LearnUntil(isOver, 200, "the end");
    // If the tip didn't appear at all, the zero in the next line would prove nothing.
    EXPECT_GT(rightly, 0);
    EXPECT_EQ(wrongly, 0);
}

// In each new step the pupil first does nothing, for up to 40 seconds.
TEST_F(drills, TheGuidedOneOnOneWaitsForASlowPupil) {
    client.Tap(In("UIPracticeCourt", "Duel"));
    const auto& match = dynamic_cast<GameMatch_Guide1ON1&>(RunUntilBegun(client));
    GuideStep1ON1 known{};
    const auto isDone = [&] {
        // As long as the step stays the same, the pupil is allowed to act. A new one makes him
        // idle first.
        if (match.mGuideStep() == known) return false;
        known = match.mGuideStep();
        pupil.thumbs().LetGo();
        // 40 * 30 frames are 40 seconds. If the match goes on by itself in the meantime, the
        // idling ends early, and the next call sees another step.
        for (int frame = 0; frame < 40 * 30 && match.mGuideStep() == known; ++frame) client.Frame();
        return known == GuideStep1ON1::Done;
    };
    pupil.LearnUntil(isDone, 600, "the last step");
    // Waiting must neither skip a step nor repeat one, so the number of changes is fixed.
    EXPECT_EQ(client.log().Count("Set guide step to"), 10u);
    EXPECT_GE(match.m_homeScore(), 4);
}

// The player presses Shoot before the match stops for the jump, and doesn't let go. The held key
// must not close the explanation at once, but after a while it must count, or he would be stuck.
TEST_F(drills, ButtonHeldSinceBeforeThePauseEndsIt) {
    using enum GuideStep1ON1;
    client.Tap(In("UIPracticeCourt", "Duel"));
    const auto& match = dynamic_cast<GameMatch_Guide1ON1&>(RunUntilBegun(client));
    // The step alone isn't enough: the key has to go down while time runs.
    pupil.LearnUntil([&] { return match.mGuideStep() == TipOff && !Client::Current()->pause(); }, 20, "the tip-off");
    client.SetKey(Key::J, true);
    client.RunUntil([&] { return match.mGuideStep() == Jump; }, 10, "the moment to jump");
    client.Run(1);
    EXPECT_TRUE(Client::Current()->pause()) << "He still reads.";
    client.RunUntil([&] { return match.mGuideStep() == ShotClock; }, 5, "the rebound");
}

// The statistics must show how far the pupil has come when the time is up.
TEST_F(drills, TheGuidedOneOnOneCountsItsEndAsAStep) {
    using enum GuideStep1ON1;
    // If time runs out at the first goal, steps 1 to 5 are followed directly by 11, the end. The
    // steps in between must not be reported. A pupil who reaches the last step reports all eleven.
    const std::pair<GuideStep1ON1, std::string> cases[] = {{FirstGoal, "1 2 3 4 5 11 "},
                                                           {Done, "1 2 3 4 5 6 7 8 9 10 11 "}};
    for (const auto& [last, expected] : cases) {
        client.Tap(In("UIPracticeCourt", "Duel"));
        auto& match = dynamic_cast<GameMatch_Guide1ON1&>(RunUntilBegun(client));
        TestPhone phone;
        pupil.LearnUntil([&, step = last] { return match.mGuideStep() == step; }, 200, "the last step");
        // Ends the time directly instead of waiting for the clock, so the step at that moment is
        // known.
        match.MatchTimeUp();
        EXPECT_EQ(match.mGuideStep(), Done);
        const auto stepsIn = [&](std::string_view event) {
            std::string steps;
            for (const std::string& call : phone.Heard("Analytics.countWithProperty")) {
                // The comma after the name keeps the event with "_time" out of the shorter one.
                // Cut at its quotes, a property such as {"a":"5"} has its value in the piece with
                // index 3.
                if (call.starts_with(Format("{0}, ", event))) steps += Format("{0} ", Split(call, '"')[3]);
            }
            return steps;
        };
        EXPECT_EQ(stepsIn("gameMatch_Guide1ON1"), expected);
        // The end itself has no duration, so its 11 is missing among the times and is added for
        // the comparison.
        EXPECT_EQ(stepsIn("gameMatch_Guide1ON1_time") + "11 ", expected);
        AwaitCourt();
    }
}

TEST_F(drills, OneOnOneHasNoGuideFromSecondLevelOn) {
    MainPlayer::Instance().set_Level(2);
    client.Tap(In("UIPracticeCourt", "Duel"));
    RunUntilPlaying(client);
    ScriptedPerson(client).PlayFor(20);
    // Nothing may be reported, because there are no guide steps in this match.
    EXPECT_EQ(pupil.Reported(), std::vector<uint32_t>{});

    // The player does nothing for the rest of the match. He loses it, and gets advice.
    client.RunUntilShown(In("UIChallengeResult"), 400);
    client.RunUntil([&] { return client.TextOf(In("UIChallengeResult", "Verdict")) == "Defeat"; }, 5, "the verdict");
    client.Tap(In("UIChallengeResult", "Continue"));
    client.RunUntilShown(In("UIMatchResult", "Window/Advice"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    AwaitCourt();
}

// Big players have no Drive, which one step of the tutorial asks for.
TEST_F(drills, CaptainsWithoutDriveCompleteTheTutorial) {
    // Two captains, each playing the tutorial from the beginning to the end.
    for (const uint32_t captain : {1007, 1010}) {
        MainPlayer::Instance().set_CaptainID(captain);
        RunScript("GuideSystem.Instance:BeginPractiseGuide() jumpToFristMatch()");
        client.RunUntil(Pupil::Step, 30, "the tutorial");
        // Makes sure that the chosen captain really plays. With another role, the test would prove
        // nothing.
        EXPECT_EQ(Pupil::Lesson()->match->m_homeTeam->GetMember(0)->m_id(), captain);
        pupil.LearnUntil(IsInHall, 240, "the tutorial's end");
        client.RunUntilShown(In("UIHall"));
    }
}

TEST_F(drills, FreePractice) {
    client.Tap(In("UIPracticeCourt", "Free"));
    RunUntilPlaying(client);
    // He plays for a while before leaving, so the button is tested in the middle of a running
    // match.
    ScriptedPerson(client).PlayFor(20);
    client.Picture("free");
    LeaveByButton();
}

// Lessons replace player states, alter rates, raise a skill's weight and stop time. None of this may affect the next
// match.
TEST_F(drills, DrillsDontAffectLaterMatches) {
    std::vector<uint32_t> roles = MainPlayer::Instance().GetRoleIDList();
    roles.resize(3);
    // A raised weight of the skill could change a match only if somebody in it has that skill.
    ASSERT_EQ(std::ranges::count(roles, 1005), 1) << "who has the skill that is taught";
    // Plays a match without any input and reduces it to one number. The same roles and length must
    // give the same digest, so a difference can come only from what the lessons have left behind.
    const auto digestOfMatch = [&] {
        const GameMatch& match = StartOfflineMatch(client, {.roles = roles, .seconds = 60});
        client.RunUntil([] { return MatchMsgCenter::Instance().isMatchOver(); }, 400, "the match's end");
        const uint64_t digest = DigestOf(match);
        RunScript("jumpToUI(LeagueType.LT_PRACTISE)");
        AwaitCourt();
        return digest;
    };
    const uint64_t before = digestOfMatch();

    Begin(kSkill);
    client.Tap(In("UIGuide", "Button"));
    pupil.LearnUntil([this] { return client.IsShown("Window/goout_btn"); }, 60, "the praise");
    // Leaves at the praise, before free play, so the lesson has to undo its changes on this way
    // out too.
    client.Tap("Window/goout_btn");
    client.RunUntilScene("Hall");
    RunScript("GuideSystem.Instance:BeginPractiseGuide() jumpToFristMatch()");
    client.RunUntil(Pupil::Step, 30, "the tutorial");
    EXPECT_EQ(Pupil::Lesson()->match->m_homeTeam->GetMember(0)->m_id(), MainPlayer::Instance().CaptainID());
    pupil.LearnUntil(IsInHall, 240, "the tutorial's end");
    client.RunUntilShown(In("UIHall"));
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    for (const uint32_t id : {kMove, kRules, kPass, kShoot, kLayup, kBlock}) Pass(id);
    client.Tap(In("UIPracticeCourt", "Duel"));
    RunUntilBegun(client);
    pupil.LearnUntil(IsInHall, 400, "the one-on-one's end");
    AwaitCourt();
    // Rebounding isn't passed like the others but abandoned while time stands still. That is the
    // moment in which leftovers are most likely to reach the next match.
    Begin(kRebound);
    pupil.LearnUntil([] { return Client::Current()->pause(); }, 30, "the moment to jump");
    LeaveByButton();

    // The second match is played in the same run of the program as the first, after all the
    // lessons.
    EXPECT_EQ(digestOfMatch(), before);
}

}  // namespace
}  // namespace hc
