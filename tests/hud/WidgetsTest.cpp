// Tests the scoreboards and the small animated widgets of the screens, one by one.
#include <map>
#include <set>

#include "HudTest.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/hud/boards/Indicators.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIMatch.h"
#include "client/hud/boards/UIMatchBlockStorm.h"
#include "client/hud/boards/UScore.h"
#include "client/hud/boards/UTimeCounter24.h"
#include "client/hud/numbers/UIMatchNumber.h"
#include "client/hud/numbers/UINumberEffector.h"
#include "client/session/Client.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/ui/widgets/LabelFlashAnimation.h"
#include "client/ui/widgets/ParabolaAnimation.h"
#include "client/ui/widgets/TweenNumber.h"
#include "client/ui/widgets/UTimeCounter.h"
#include "client/views/players/PlaneShadow.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerViewActionEventHandler.h"
#include "client/views/preview/ModelShowItem.h"
#include "client/views/preview/PreviewStudio.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "schema/msg/Roles.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/Tween.h"
#include "stage/render/Camera.h"
#include "stage/widgets/TextureWidget.h"
#include "tests/rig/Scripts.h"

namespace hc {
namespace {

using WidgetsTest = HudTest;

// A space follows each name, the last one too, so expected texts end with a space. The result is
// empty if there are no sprites.
std::string SpritesBelow(const SceneObject& object) {
    std::string names;
    for (const Sprite* sprite : object.GetComponentsBelow<Sprite>()) names += sprite->spriteName() + " ";
    return names;
}

// Calls `look` in each of the next frames. Returns the results as one text. A result that equals the previous one is
// left out.
std::string Sequence(TestClient& client, int frames, const std::function<std::string()>& look) {
    std::string seen, last;
    for (int i = 0; i < frames; ++i) {
        client.Frame();
        // `look` runs twice per frame: one result becomes the new `last`, the other is compared
        // with the old one. It must therefore have no side effects and give the same answer both
        // times. Results a, a, b give "a b ". As `last` starts empty, an empty result in the first
        // frame leaves no trace.
        if (std::exchange(last, look()) != look()) seen += last + " ";
    }
    return seen;
}

// While two clips blend, both may be playing. The one that comes first in the player's list is
// then returned, and the text is empty if none plays.
std::string ClipOf(const ModelShowItem& preview) {
    ClipPlayer& clips = *preview.playerModel()->animation();
    for (const auto& clip : clips.clips()) {
        if (clips.Find(clip->name)->isPlaying()) return clip->name;
    }
    return "";
}

TEST_F(WidgetsTest, TheClocksRoundAsAPlayerExpectsAndTurnRed) {
    auto& clock = PartOf<TimerBoard>(ShowTemplate("Prefab/GUI/TimerBoard"), ".");
    const Label& text = PartOf<Label>(clock.object(), "Time");
    // Far from the end, a started second counts as whole: 125.3 becomes 126, shown as 02:06. In
    // the red range the time is cut instead: 4.5 shows 00:04, and a chronograph shows 5.678 as
    // seconds and hundredths, 05:67. Time below zero stays at 00:00.
    const std::tuple<float, bool, std::string> kCases[] = {{125.3f, false, "02:06"},   {59.2f, false, "01:00"},
                                                           {10, true, "00:10 red"},    {5.678f, true, "05:67 red"},
                                                           {4.5f, false, "00:04 red"}, {-1, false, "00:00 red"}};
    for (const auto& [seconds, isChronograph, shown] : kCases) {
        clock.isChronograph = isChronograph;
        clock.UpdateTime(seconds);
        EXPECT_EQ(text.text() + (text.colour().g == 0 ? " red" : ""), shown);
        // The outline has to come and go together with the red colour.
        EXPECT_EQ(text.effect() == TextEffect::Outline, text.colour().g == 0);
    }

    SceneObject& face = Show("<UTimeCounter24/><object name='S1'><object name='S1_E'><Label/></object></object>");
    const Label& number = PartOf<Label>(face, "S1/S1_E");
    // This clock rounds up to its end, so 0.2 still shows 1. Red starts at exactly 3.0, while 3.1
    // shows 4 in the usual colour. A negative time shows 0.
    for (const auto& [seconds, shown] : {std::pair{3.1f, "4"}, {3.0f, "3 red"}, {0.2f, "1 red"}, {-2.0f, "0 red"}}) {
        PartOf<UTimeCounter24>(face, ".").UpdateTime(seconds, false);
        EXPECT_EQ(number.text() + (number.colour().g == 0 ? " red" : ""), shown);
    }
}

TEST_F(WidgetsTest, AnOldScoreStaysUntilTheNewOneHasLanded) {
    // The tween starts disabled, and setting a score sets it off. Its finishCalls entry calls
    // OnFinish on the parent, where UScore sits, and that call moves the new number to the old
    // label.
    const SceneObject& board = Show(R"(
        <UScore arrLab='Old; New' arrAni='New'/>
        <object name='Old'><Label/></object>
        <object name='New'><Label/><TweenScale enabled='false' duration='0.2' finishCalls='OnFinish ..'/></object>)");
    PartOf<UScore>(board, ".").SetScore(2);
    client.Run(0.1);
    // After 0.1 of the 0.2 that the tween takes, the old label still reads 00 and the new one
    // already 02. After 0.3 the tween is over, so the old label has 02 and the new one is hidden.
    EXPECT_EQ(client.TextOf("Test(Clone)/Old") + client.TextOf("Test(Clone)/New"), "0002");
    client.Run(0.2);
    EXPECT_EQ(client.TextOf("Test(Clone)/Old"), "02");
    EXPECT_FALSE(client.IsShown("Test(Clone)/New"));
}

TEST_F(WidgetsTest, ALatencyAtItsLimitHasTheWorseColour) {
    auto& gauge = PartOf<ButtonWifi>(ShowTemplate("Prefab/GUI/ButtonWifi"), ".");
    // A limit belongs to the worse range: 79 still has icon 4, but 80 has icon 3, and 160 has icon
    // 2.
    for (const auto& [milliseconds, icon] : {std::pair{79, "zjm_wifi_4"}, {80, "zjm_wifi_3"}, {160, "zjm_wifi_2"}}) {
        gauge.ShowLatency(milliseconds);
        EXPECT_EQ(PartOf<Sprite>(gauge.object(), "Icon").spriteName(), icon);
    }
}

TEST_F(WidgetsTest, PlayerStatisticsAppearAfterChangeOrOnHardPress) {
    auto& hud = PartOf<UIMatch>(ShowTemplate("Prefab/GUI/UIMatch"), ".");
    // The board counts as in when its title is hidden, so the condition is negated.
    const auto isIn = [&] { return !client.IsShown("Board/Title"); };
    hud.EnableStatisticsVisible(true);
    hud.UpdateStatistics(2, 0, 0, 0, true);
    EXPECT_FALSE(isIn());
    // One value differs from the call before, and that brings the board in. The first call, with
    // true at its end, left it out.
    hud.UpdateStatistics(2, 1, 0, 0, false);
    EXPECT_TRUE(isIn());
    EXPECT_EQ(client.TextOf("Info/Rebound/Num"), "1");
    client.Run(0.4);
    client.Tap("Board/Board/BG");
    EXPECT_FALSE(isIn());

    client.Run(0.5);
    const Vector2 beside = client.PlaceOf(PartOf(hud.object(), "3DTouch"));
    // The limit is exclusive: a pressure of 5.0 does nothing, 5.1 brings the board in. It stays
    // only while the finger is down, so lifting the finger must send it away again.
    for (const float pressure : {5.0f, 5.1f}) {
        client.FingerDown(1, beside);
        client.Frame();
        TouchInput::Instance().TouchMoved(1, beside, pressure);
        client.Run(0.1);
        EXPECT_EQ(isIn(), pressure > 5);
        client.FingerUp(1);
        client.Frame();
        EXPECT_FALSE(isIn());
    }
}

TEST_F(WidgetsTest, BlockStormShowsAllScoreDigitsAndKeepsEarnedStars) {
    auto& hud = PartOf<UIMatchBlockStorm>(ShowTemplate("Prefab/GUI/UIMatchBlockStorm"), ".");
    hud.set_score(1234);
    hud.set_maxScore(1500);
    hud.set_starNum(2);
    // A lower number doesn't take a star back: after 2 and then 1, the second star is still shown.
    hud.set_starNum(1);
    client.Frame();
    std::string row;
    for (const SceneObject* part : hud.object().children()) {
        // The last letter of a sprite's name is enough to tell the digits apart. The t comes from
        // the sprite that separates the score 1234 from the maximum 1500.
        if (part->name.starts_with("Digit")) row += part->GetComponent<Sprite>()->spriteName().back();
    }
    EXPECT_EQ(row, "1234t1500");
    EXPECT_TRUE(client.IsShown("Star3/star2"));
    EXPECT_FALSE(client.IsShown("Star3/star3"));
    EXPECT_THROW(hud.Show24CounterUI(true), Error);
}

TEST_F(WidgetsTest, BothSidesOfTheSpriteBoardReadFromLeftToRight) {
    for (const std::string side : {"true", "false"}) {
        SceneObject& board =
            Show("<Widget/><ScoreBoard spritePrefix='' curScore='7' winScore='21' digitCount='2' gap='4' isLeft='" +
                 side + "'/><object name='BG'><Sprite/></object>");
        client.Run(0.1);
        // The map sorts the sprites by their x position, so the text is read as on the screen,
        // whatever the order of the children. The score 7 is filled up to 07 because of the two
        // digits asked for.
        std::map<float, std::string> byPlace;
        for (const Sprite* sprite : board.GetComponentsBelow<Sprite>())
            byPlace[sprite->transform().localPosition().x] = sprite->spriteName();
        std::string read;
        for (const auto& [x, name] : byPlace) read += name;
        EXPECT_EQ(read, "07Sprit21");
        board.DestroyNow();
    }
}

TEST_F(WidgetsTest, ANumberCountsUpFromWhatItsLabelSays) {
    // At 100 frames per second, the 100 frames below last one second, and the steps are small
    // enough to show how the count slows down.
    client.setup.framesPerSecond = 100;
    SceneObject& counter = Show("<Label text='x60'/><TweenNumber prefix='x'/>");
    int finished = 0;
    const Subscription counting = PartOf<TweenNumber>(counter, ".").onFinish.Add([&] { ++finished; });
    PartOf<TweenNumber>(counter, ".").set_targetValue(80);
    const std::string seen = Sequence(client, 100, [&] { return client.TextOf("Test(Clone)"); });
    // The count starts from the 60 in the label, with the prefix taken off. Near the target its
    // steps shrink from 2 to 1. It ends on exactly 80, and the frames after that must not report
    // the end again.
    EXPECT_TRUE(seen.ends_with("x63 x65 x67 x69 x71 x72 x73 x74 x75 x76 x77 x78 x79 x80 ")) << seen;
    EXPECT_EQ(finished, 1);
}

TEST_F(WidgetsTest, ALabelFlashesOnlyAfterAChangeAndComesBackAsItWas) {
    SceneObject& label = Show("<Label colour='#00FF00'/><LabelFlashAnimation/>");
    auto& flash = PartOf<LabelFlashAnimation>(label, ".");
    std::string told;
    // Without SetChanged(true), a call of Play does nothing, and its callback isn't called either.
    flash.Play({1, 0, 0, 1}, [&] { told += "unchanged "; });
    flash.SetChanged(true);
    flash.Play({1, 0, 0, 1}, [&] { told += "first "; });
    client.Run(0.2);
    EXPECT_GT(label.transform.localScale().x, 2);
    // This flash starts while the first is still running and takes its place, so the first
    // callback never comes. The flag set before the first flash still holds for this one.
    flash.Play({0, 0, 1, 1}, [&] { told += "second "; });
    client.Run(1);
    EXPECT_EQ(told, "second ");
    EXPECT_EQ(label.transform.localScale(), Vector3::one);
    // The second flash began when the label was already in flash colours. It must go back to the
    // green from before the first flash, not to what it found.
    EXPECT_EQ(PartOf<Label>(label, ".").colour(), (Colour{0, 1, 0, 1}));
}

TEST_F(WidgetsTest, TheSpriteCountDownShowsHundredthsAtItsEnd) {
    std::string parts;
    for (const char* name : {"M1", "M2", "S1", "S2"}) FormatTo(parts, "<object name='{0}'><Sprite/></object>", name);
    auto& counter = PartOf<UTimeCounter>(Show("<UTimeCounter/>" + parts), ".");
    const auto shownAt = [&](float seconds) {
        counter.time = seconds;
        client.Run(0.1);
        return ReplaceAll(SpritesBelow(counter.object()), "gameInterface_figure_white", "");
    };
    // The four sprites show minutes and seconds at first: 75.5 gives 01 and 15. Near the end they
    // show seconds and hundredths, so 9.5 gives 09 and 50. That 50 also shows that the time stands
    // still until `stop` is cleared.
    EXPECT_EQ(shownAt(75.5f), "0 1 1 5 ");
    EXPECT_EQ(shownAt(9.5f), "0 9 5 0 ");
    int ends = 0;
    const Subscription counting = counter.OnTimeUp.Add([&] { ++ends; });
    counter.stop = false;
    // The 0.1 that passes here is more than the 0.05 left. The display must stop at zero and
    // OnTimeUp must come once, though frames go on after the end.
    EXPECT_EQ(shownAt(0.05f), "0 0 0 0 ");
    EXPECT_EQ(ends, 1);
}

TEST_F(WidgetsTest, SpritesPlayTheirFrames) {
    // A looping animation goes from its last frame back to the first. Without the loop it stays on
    // f3, which Sequence lists once because equal results are left out.
    const std::pair<std::string, std::string> kCases[] = {
        {"<SpriteFrameAnimation deltaTime='0.19' spriteCount='3'/>", "2 3 1 2 "},
        {"<FrameAnimation spritePrefix='f' beginFrame='1' endFrame='3' frameRate='5'/>", "f1 f2 f3 f1 f2 "},
        {"<FrameAnimation spritePrefix='f' beginFrame='1' endFrame='3' frameRate='5' loop='false'/>", "f1 f2 f3 "},
    };
    for (const auto& [component, frames] : kCases) {
        SceneObject& object = Show("<Sprite/>" + component);
        EXPECT_EQ(Sequence(client, 28, [&] { return PartOf<Sprite>(object, ".").spriteName(); }), frames);
        object.DestroyNow();
    }

    SceneObject& object = Show("<Sprite spriteName='still'/><FrameAnimation spritePrefix='f' endFrame='9'/>");
    client.Run(0.5);
    EXPECT_EQ(SpritesBelow(object), "f4 ");
    // Stop is called by its name on the components. It gives the sprite back the name it had
    // before the animation.
    object.CallAll("Stop");
    client.Frame();
    EXPECT_EQ(SpritesBelow(object), "still ");
}

TEST_F(WidgetsTest, DrinkCanFliesToItsPlaceInArc) {
    // With AutoReleaseOnEnd off, the flying copy stays after landing, so its final position can be
    // checked. The object named Cola marks the goal.
    SceneObject& tray = Show("<ParabolaAnimation AutoReleaseOnEnd='false'/><object name='Cola' position='300 0 0'/>");
    PartOf<ParabolaAnimation>(tray, ".").StartAtPosition(tray.transform.ToWorld({-300, 0, 0}));
    const Transform& can = PartOf(tray, "Cola(Clone)").transform;
    client.Run(0.25);
    // A quarter of a second into the flight the can is high above the straight line, whose two
    // ends are at height 0.
    EXPECT_GT(can.localPosition().y, 400);
    client.Run(0.4);
    EXPECT_LT(Distance(can.localPosition(), {300, 0, 0}), 1);
}

TEST_F(WidgetsTest, DrinkCanDisappearsOnLandingAndTrayWobbles) {
    SceneObject& tray = Show(
        "<ParabolaAnimation TweenMax='2 2 1' NormalScaleToMaxDuration='0.2' MaxScaleToMinDuration='0.2' "
        "MinScaleToNormalDuration='0.1'/><object name='Cola'/>");
    PartOf<ParabolaAnimation>(tray, ".").StartAtPosition({1, 0, 0});
    client.RunUntil([&] { return tray.transform.localScale().x > 1.7f; }, 1, "the wobble");
    EXPECT_FALSE(tray.Find("Cola(Clone)"));
    // The wobble takes 0.2 + 0.2 + 0.1 = 0.5, so after 0.6 the tray must have its normal size
    // again.
    client.Run(0.6);
    EXPECT_EQ(tray.transform.localScale(), Vector3::one);
}

TEST_F(WidgetsTest, HighlightFramesStartOneAfterAnother) {
    const SceneObject& box =
        Show("<BoxHighlight interval='0.25' countExtra='2'/><object name='Frame'><TweenScale to='2'/></object>");
    client.Frame();
    std::vector<float> delays;
    for (const Tween* tween : box.GetComponentsBelow<Tween>()) delays.push_back(tween->delay);
    // The two extra copies join the original, and each starts 0.25 after the one before. Multiples
    // of 0.25 are exact as floats, so they can be compared directly.
    EXPECT_EQ(delays, (std::vector<float>{0, 0.25f, 0.5f}));
}

TEST_F(WidgetsTest, TouchOutsidePopupAsksItToHide) {
    AddScreen("Pool", "local Pool = Screen() function Pool:OnHide() print('asked to hide') end return Pool",
              "<UIWeekAwardPoolHide/><object name='Widget'><Widget width='300' height='300'/></object>");
    ShowTemplate("Prefab/GUI/Pool");
    // A drag that ends where it began is a touch at one point. The edge of the widget lies between
    // 730 and 750, so this touch is inside and the next one outside.
    client.Drag({730, 360}, {730, 360});
    EXPECT_EQ(client.log().Count("asked to hide"), 0u);
    client.Drag({750, 360}, {750, 360});
    EXPECT_EQ(client.log().Count("asked to hide"), 1u);
}

TEST_F(WidgetsTest, HardPressRunsOnlyLastAddedAction) {
    AddScreen("Hard", R"(
        local Hard = {}
        function Hard:Start()
            for _, name in ipairs {"first", "last"} do
                LuaHelper.Add3DTouchAction(self.gameObject, function() print(name .. " one answers") end)
            end
        end
        return Hard)",
              "<BoxCollider followsWidget='false' size='300 300 0'/>");
    ShowTemplate("Prefab/GUI/Hard");
    // Start has to run before the finger comes down, because it adds the actions.
    client.Run(0.1);
    client.FingerDown(1, {640, 360});
    client.Frame();
    TouchInput::Instance().TouchMoved(1, {640, 360}, 6);
    client.Run(0.1);
    EXPECT_EQ(client.log().Count("first one answers"), 0u);
    EXPECT_EQ(client.log().Count("last one answers"), 1u);
}

TEST_F(WidgetsTest, TickerItemsKeepTheirSpacingAndNeverRunOut) {
    SceneObject& band = Show("<basketballLabel_sender/>");
    client.Run(100);
    std::set<float> places;
    for (const SceneObject* item : band.children()) places.insert(item->transform.localPosition().x);
    // From the first item to the last there are three gaps of 584. The exact comparison would also
    // notice small errors that pile up over the long run.
    EXPECT_EQ(*places.rbegin() - *places.begin(), 3 * 584);
    // The last item must still be right of the middle, or the band would be running empty.
    EXPECT_GT(*places.rbegin(), 0);
}

TEST_F(WidgetsTest, SpeedButtonCyclesAndItsRemovalRestoresNormalSpeed) {
    SceneObject& button = Show(R"(<SpeedUpButton speedLevels="1 usual; 2 twice as fast"/>
        <object name="Button" template="Kit/Button"/>)");
    // The button starts at the first level, so the first tap leads to the second one, and a
    // further tap goes from the last back to the first.
    for (const auto& [speed, words] : {std::pair{2, "twice as fast"}, {1, "usual"}, {2, "twice as fast"}}) {
        client.Tap("Test(Clone)/Button");
        EXPECT_EQ(Client::Current()->timeScale, speed);
        EXPECT_EQ(client.TextOf("Test(Clone)"), words);
    }
    // The loop ends at double speed. The time scale belongs to the client and not to the button,
    // so it would stay at 2 if the button didn't reset it when destroyed.
    button.DestroyNow();
    EXPECT_EQ(Client::Current()->timeScale, 1);
}

TEST_F(WidgetsTest, PopupNumberIsCentredAndDisappearsAfterAnimation) {
    SceneObject& root = Show("<UIMatchNumber/><object name='Numbers' tag='Number' layer='GUI'/>");
    client.Frame();
    PartOf<UIMatchNumber>(root, ".").DrawUINumberSpring({}, 105, 1);
    client.Run(2.9);
    EXPECT_EQ(SpritesBelow(root), "Time1 Time0 Time5 ");
    // With three digits, the middle one stands at exactly 0 if the number is centred.
    EXPECT_EQ(root.GetComponentsBelow<Sprite>().at(1)->transform().localPosition().x, 0);
    client.Run(0.3);
    EXPECT_EQ(SpritesBelow(root), "");
}

TEST_F(WidgetsTest, MissTextTakesColourFromAnimationCurves) {
    SceneObject& miss = Show("<UIPopup_Miss/><object name='Word'><Sprite/></object>");
    client.Frame();
    UINumberSpringEffector flight(
        &miss, [](UINumberEffector&) {}, {}, 0, 1);
    // At 0.5, red and alpha are halfway from 0 to 1, while green and blue stay at 0. The colour
    // goes to the sprite below the moved object.
    flight.curves.red = flight.curves.alpha = Curve{{{0, 0}, {1, 1}}};
    flight.curves.green = flight.curves.blue = Curve{{{0, 0}, {1, 0}}};
    flight.Update(0.5f);
    EXPECT_EQ(PartOf<Sprite>(miss, "Word").colour(), (Colour{0.5f, 0, 0, 0.5f}));
}

TEST_F(WidgetsTest, BeatAnimationScalesNumberUntilItsCurveEnds) {
    SceneObject& number = Show("");
    int told = 0;
    // The curve rises from 1 to 2 and is back at 1 at 0.5. Two steps of 0.25 therefore hit first
    // the peak and then the end, where the callback is due.
    UINumberBeatEffector beat(
        &number, [&](UINumberEffector&) { ++told; }, Curve{{{0, 1}, {0.25f, 2}, {0.5f, 1}}});
    beat.Update(0.25f);
    EXPECT_EQ(number.transform.localScale(), (Vector3{2, 2, 1}));
    EXPECT_EQ(told, 0);
    beat.Update(0.25f);
    EXPECT_EQ(told, 1);
}

TEST_F(WidgetsTest, PreviewBlendsSmoothlyBetweenClips) {
    const SceneObject& place = Show("<Widget width='600' height='900'/><ModelShowItem ModelID='1006'/>");
    const SceneObject& model = *PartOf<ModelShowItem>(place, ".").playerModel()->sceneObject();
    const SceneObject& hand = *model.FindDeep("Bip001 R Hand");
    client.Frame();
    float leap = 0;
    for (int frame = 0; frame < 150; ++frame) {
        // The hand is measured in the model's own space, so a turn or move of the whole model
        // doesn't count, just the change of pose. A clip change without a blend would show up as
        // one big leap.
        const Vector3 before = model.transform.ToLocal(hand.transform.position());
        client.Frame();
        leap = std::max(leap, Distance(before, model.transform.ToLocal(hand.transform.position())));
    }
    EXPECT_LT(leap, 0.02f);
}

TEST_F(WidgetsTest, PreviewGreetsIdlesTurnsAndReplacesItsModel) {
    SceneObject& place =
        Show("<Widget width='600' height='900'/><BoxCollider/><ModelShowItem Rotation='true' ModelID='1005'/>");
    auto& preview = PartOf<ModelShowItem>(place, ".");
    // This Ref turns false once the object is destroyed, so it can tell a hidden model from a
    // removed one.
    const Ref<SceneObject> first = preview.playerModel()->sceneObject();
    const auto playing = [&] { return ClipOf(preview); };
    // The second space between the names comes from that frame without a clip: ClipOf returns an
    // empty text, and Sequence adds a space to it.
    EXPECT_EQ(Sequence(client, 150, playing), "hallGreet  hallEasy ");  // the idle clip follows a frame later
    client.Picture("preview");
    client.Drag({600, 360}, {700, 360});
    EXPECT_NEAR(first->transform.localEulerAngles().y, 105, 10);
    preview.SetPlaneShadow({0, 2, 0, 0});
    EXPECT_EQ(first->GetComponent<PlaneShadow>()->m_lightDir.y, 2);
    preview.playerModel()->RemoveAnimation({"hallEasy"});
    EXPECT_FALSE(preview.playerModel()->animation()->HasClip("hallEasy"));

    preview.set_ModelID(0);
    // Without a model ID, the old model is hidden at once but still exists. It is gone after the
    // next frame, so this check must come before that.
    EXPECT_FALSE(first->activeSelf());
    preview.set_ModelID(10002);
    client.Frame();
    EXPECT_FALSE(first);
    EXPECT_EQ(preview.playerModel()->sceneObject()->name, "1102");
    EXPECT_TRUE(place.FindDeep("basketBall(Clone)")->activeInHierarchy());

    // In other clothes, the player has a new model. The old one isn't drawn beside it, not even in a single frame.
    const Ref<SceneObject> old = preview.playerModel()->sceneObject();
    // The ID is the same as before, yet the model is built anew. No frame runs before the check,
    // as the old model has to be hidden within this very call.
    preview.set_ModelID(10002);
    EXPECT_FALSE(old->activeSelf());

    // With null there is no exception, so this preview is hidden too. ResumeHidden then brings it
    // back.
    ModelShowItem::HideExcept(nullptr);
    EXPECT_FALSE(place.activeSelf());
    ModelShowItem::ResumeHidden();
    EXPECT_TRUE(place.activeSelf());
}

// The template of a body may include the component that plays the sounds of its clips.
TEST_F(WidgetsTest, BallOfDribblingPreviewIsHeard) {
    auto& preview = PartOf<ModelShowItem>(Show("<ModelShowItem ModelID='1006'/>"), ".");
    preview.playerModel()->sceneObject()->AddComponent<PlayerViewActionEventHandler>();
    preview.RefreshAnimations({{"animation", {"standWithBallR"}}});
    int bounces = 0;
    const Subscription hearing = MatchSoundPlayer::Instance().onEvent.Add(
        [&](int32_t event) { bounces += event == static_cast<int32_t>(MatchSoundEvent::BallOnGround); });
    client.Run(2);
    EXPECT_GT(bounces, 0);
}

TEST_F(WidgetsTest, APreviewInATextureStandsOnItsLowerEdge) {
    auto& preview = PartOf<ModelShowItem>(Show("<ModelShowItem isRenderTexture='true' ModelID='1001'/>"), ".");
    client.Run(0.2);
    const Vector3 feet =
        preview.RenderCamera().WorldToViewport(preview.playerModel()->sceneObject()->transform.position());
    const Vector3 head = preview.RenderCamera().WorldToViewport(preview.playerModel()->head()->transform.position());
    EXPECT_NEAR(feet.x, 0.5, 0.01);
    // The viewport goes from 0 at the lower edge to 1 at the upper one, so the feet are just above
    // the edge. The head gets a wider margin than the feet.
    EXPECT_NEAR(feet.y, 0.05, 0.01);
    EXPECT_NEAR(head.y, 0.6, 0.15);
}

TEST_F(WidgetsTest, ClothesCanAddAnimationAndSoundToPreview) {
    constexpr uint32_t kCape = 990;
    // GetOrAdd creates the entry for the cape, so the next ID, kCape + 1, can serve as clothes
    // that the settings don't know.
    FashionItem& cape = ConfigManager::GetConfig<FashionConfig>()->configs.GetOrAdd(kCape);
    cape.displayAnimation.InsertOrAssign(0, {{"animation", {"goalBow"}}});
    cape.displayAnimationAudio.InsertOrAssign(0, "Rim_01");
    auto& preview = PartOf<ModelShowItem>(Show("<ModelShowItem ModelID='1001'/>"), ".");
    const auto next = [&] {
        client.Run(0.1);
        return ClipOf(preview);
    };
    EXPECT_FALSE(preview.PlayFashionAnimation(kCape + 1));
    EXPECT_TRUE(preview.PlayFashionAnimation(kCape));
    EXPECT_EQ(next(), "goalBow");
    EXPECT_NE(client.Tell().find("sound Rim_01"), std::string::npos);
    preview.PlayDefalutDisplayAnimation();
    EXPECT_EQ(next(), "hallSalute");

    // The same call that led to hallSalute above must now choose the clip of the cape, because the
    // player wears it.
    MainPlayer::Instance().GetRole2(1001)->fashion_slot_info = {{.goods_id = kCape}};
    EXPECT_TRUE(preview.isHaveFashionAudio(ModelShowItem::kDisplay));
    // Muting takes away the sound and not the movement, so the clip is still expected below.
    ModelShowItem::set_Mute(true);
    preview.PlayDefalutDisplayAnimation();
    EXPECT_EQ(next(), "goalBow");
    EXPECT_EQ(client.Tell().find("sound Rim_01"), std::string::npos);
}

TEST_F(WidgetsTest, GroupedPreviewsAreDrawnIntoOneTexture) {
    const SceneObject& group = Show(
        "<ModelsShow models='One' widgetTexture='Picture'/><object name='Picture'><TextureWidget/></object>"
        "<object name='One'><ModelShowItem ModelID='1001'/></object>");
    client.Run(0.2);
    // The group camera is read after some frames have run, when the group has been set up. The
    // picture and the camera must share one texture.
    const Camera& camera = *PreviewStudio::Instance().groupCamera;
    EXPECT_EQ(PartOf<TextureWidget>(group, "Picture").texture(), camera.target);
    const Vector3 head =
        camera.WorldToViewport(PartOf<ModelShowItem>(group, "One").playerModel()->head()->transform.position());
    EXPECT_NEAR(head.x, 0.5, 0.05);
    EXPECT_NEAR(head.y, 0.75, 0.2);
    // A point behind the camera could also give plausible x and y values, so the depth is checked
    // as well.
    EXPECT_GT(head.z, camera.nearZ);
}

}  // namespace
}  // namespace hc
