// Tests clips on objects: how they are blended, the events that they raise, and the choice of clips by an animator.
#include "StageTest.h"
#include "stage/objects/Describe.h"
#include "stage/play/Animator.h"
#include "stage/play/AnimatorPlan.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"

namespace hc {
namespace {

// Receives what clips send: a track writes its text, and events call its functions by the names
// under which they were described.
class Listener : public Component {
public:
    std::string text;
    void OnStep() { StageTest::Write("step"); }
    void OnSay(const std::string& words) { StageTest::Write(words); }
    void OnEnd() { object().DestroyNow(); }
};

// Returns a clip of one second. In this time, "Hips" and "Hips/Hand" both move through the local positions `places`.
std::shared_ptr<Clip> MakeClip(std::string_view name, std::vector<Vector3> places, ClipWrap wrap = ClipWrap::Loop) {
    auto clip = std::make_shared<Clip>();
    clip->name = name;
    clip->length = 1;
    clip->wrap = wrap;
    // Spreads the places over the one second: two places need a rate of 1, since the first lies at
    // 0 and the last at the end. The single rotation of each bone holds for the whole clip.
    clip->sampleRate = static_cast<float>(places.size() - 1);
    clip->bones = {{"Hips", places, {Quaternion::identity}}, {"Hips/Hand", places, {Quaternion::identity}}};
    return clip;
}

class PlayClipTest : public StageTest {
protected:
    PlayClipTest() {
        DescribePlay();
        // Lets a test advance by a whole second in one frame, without the world shortening the
        // step.
        world.longestDelta = 10;
        // The fixture is built for each test, but the component must be described only once per
        // process.
        static const bool once = [] {
            DescribeComponent<Listener>("Listener")
                .Member<&Listener::text>("text")
                .Function<&Listener::OnStep>("OnStep")
                .Function<&Listener::OnSay>("OnSay", {"words"})
                .Function<&Listener::OnEnd>("OnEnd");
            return true;
        }();
        static_cast<void>(once);
    }

    // Runs a frame of this length, and returns the x positions of hips and hand.
    std::string After(double seconds) {
        world.Frame(seconds);
        return Format("{0:F2} {1:F2}", hips.transform.localPosition().x, hand.transform.localPosition().x);
    }

    World& world = World::Instance();
    // The names and the nesting have to match the bone paths "Hips" and "Hips/Hand" of the clips,
    // which are looked up from the figure that holds the player.
    SceneObject& figure = SceneObject::Create("Figure");
    SceneObject& hips = SceneObject::Create("Hips", &figure);
    SceneObject& hand = SceneObject::Create("Hand", &hips);
    ClipPlayer& player = figure.AddComponent<ClipPlayer>();
};

TEST_F(PlayClipTest, ACrossFadeLeadsFromOneToTheOther) {
    player.AddClip(MakeClip("stand", {{0, 0, 0}, {0, 0, 0}}));
    player.AddClip(MakeClip("run", {{8, 0, 0}, {8, 0, 0}}));
    player.AddClip(MakeClip("jump", {{4, 0, 0}, {4, 0, 0}}, ClipWrap::Once));
    player.Play("stand");
    EXPECT_EQ(After(0.1), "0.00 0.00");
    player.CrossFade("run", 0.4f);
    // After 0.1 of 0.4 seconds the new clip has a weight of 0.25: 0.75 * 0 + 0.25 * 8 = 2. Once
    // the fade is over, the old clip no longer plays.
    EXPECT_EQ(After(0.1), "2.00 2.00");
    EXPECT_EQ(After(0.3), "8.00 8.00");
    EXPECT_FALSE(player.Find("stand")->isPlaying());

    // If the previous clip has ended, the cross-fade begins at the pose in which that clip left the figure.
    player.Play("jump");
    EXPECT_EQ(After(1.0), "4.00 4.00");
    world.Frame(1);
    EXPECT_FALSE(player.isPlaying());
    player.CrossFade("run", 0.4f);
    // The jump has ended, but the figure still stands at 4, so a quarter of the way to 8 is 5.
    EXPECT_EQ(After(0.1), "5.00 5.00");
}

TEST_F(PlayClipTest, HigherLayerAffectsOnlyMaskedBones) {
    player.AddClip(MakeClip("run", {{1, 0, 0}, {1, 0, 0}}));
    ClipState& pass = player.AddClip(MakeClip("pass", {{5, 0, 0}, {5, 0, 0}}, ClipWrap::Once), "pass_mixing");
    pass.layer = 1;
    pass.AddToMask(hand);
    player.Play("run");
    player.Play("pass_mixing");
    // The mask holds only the hand, so the hips keep the 1 of the lower layer.
    EXPECT_EQ(After(0.5), "1.00 5.00");
    pass.weight = 0.25f;
    // The lower layer fills up what the weight leaves: 0.25 * 5 + 0.75 * 1 = 2.
    EXPECT_EQ(After(0.1), "1.00 2.00");
    // When the clip of the pass ends, the hand follows the lower layer again.
    After(0.5);
    EXPECT_EQ(After(0.1), "1.00 1.00");

    ClipState& nod = player.AddClip(MakeClip("nod", {{3, 0, 0}, {4, 0, 0}}));
    // An additive clip adds only its change since its first pose. Halfway from 3 to 4 that is 0.5,
    // on top of the 1 of the run.
    nod.blend = ClipBlend::Additive;
    nod.layer = 2;
    player.Play("nod");
    EXPECT_EQ(After(0.5), "1.50 1.50");
    EXPECT_EQ(After(0.25), "1.75 1.75");
}

// A pose fades in over 0.1 seconds, while clips on other layers go on.
TEST_F(PlayClipTest, PoseChangesSmoothlyBetweenClips) {
    player.AddClip(MakeClip("run", {{0, 0, 0}, {4, 0, 0}}));
    player.AddClip(MakeClip("stand", {{9, 0, 0}, {9, 0, 0}}));
    ClipState& pass = player.AddClip(MakeClip("pass", {{8, 0, 0}, {8, 0, 0}}, ClipWrap::Once), "pass_mixing");
    pass.layer = 1;
    pass.AddToMask(hand);
    player.Play("run");
    EXPECT_EQ(After(0.5), "2.00 2.00");
    player.Play("pass_mixing");
    // The run goes on to 0.55 * 4 = 2.2 in the hips. The hand fades by an offset that shrinks to
    // nothing within 0.1 seconds: it begins as the shown pose minus the new one, 2 - 8 = -6, so
    // halfway the hand is at 8 - 3 = 5.
    EXPECT_EQ(After(0.05), "2.20 5.00");
    EXPECT_EQ(After(0.05), "2.40 8.00");
    player.Stop("pass_mixing");
    // The same rule on the way back: the offset begins as 8 - 2.4 = 5.6, and halfway 2.6 + 2.8 =
    // 5.4.
    EXPECT_EQ(After(0.05), "2.60 5.40");
    EXPECT_EQ(After(0.05), "2.80 2.80");
    player.PlayFromStart("run");
    // The run shows 0.2 after 0.05 seconds, and half of the offset of 2.8 is left: 0.2 + 1.4 =
    // 1.6.
    EXPECT_EQ(After(0.05), "1.60 1.60");
    player.Play("stand");
    EXPECT_EQ(After(0.05), "5.30 5.30");
    player.Play("run");
    // Drops the fade, so the next frame shows the pose of the run alone, 0.05 * 4 = 0.2.
    player.Cut();
    EXPECT_EQ(After(0.05), "0.20 0.20");

    // Nobody sees the figure while it is inactive, so its pose needn't fade.
    figure.SetActive(false);
    player.Play("stand");
    figure.SetActive(true);
    EXPECT_EQ(After(0.05), "9.00 9.00");
}

TEST_F(PlayClipTest, ClipSpeedAndTimeCanBeChanged) {
    player.AddClip(MakeClip("go", {{0, 0, 0}, {10, 0, 0}}, ClipWrap::Hold));
    ClipState& state = *player.Find("go");
    state.speed = 2;
    player.Play("go");
    EXPECT_EQ(After(0.25), "5.00 5.00");
    state.speed = 0;
    EXPECT_EQ(After(0.25), "5.00 5.00");
    state.speed = -1;
    EXPECT_EQ(After(0.2), "3.00 3.00");
    // A clip that runs backwards stops at its start if it holds: 0.3 - 0.5 becomes 0, not a time
    // from the end.
    EXPECT_EQ(After(0.5), "0.00 0.00");
    // Sample() shows a new time without waiting for the next frame.
    state.time = 0.7f;
    player.Sample();
    EXPECT_NEAR(hips.transform.localPosition().x, 7, 1e-4f);
    player.PlayFromStart("go");
    EXPECT_EQ(state.time, 0);
    // An unknown clip is no exception: Play() returns false and writes a line to the log.
    EXPECT_FALSE(player.Play("fly"));
    EXPECT_EQ(TakeLog(), "Figure (ClipPlayer) has no clip \"fly\".\n");
}

TEST_F(PlayClipTest, XmlClipSetsMembersAndCallsFunctions) {
    Listener& listener = hips.AddComponent<Listener>();
    figure.AddComponent<Listener>();
    // The clip is played by the last part of its name, "Open". Numbers marked Linear are
    // interpolated, while a text keeps the value of the last key passed. An event for a function
    // that nobody has is skipped silently.
    player.AddClip(Clip::Read("Popup/Open", R"(<clip wrap="Once">
        <track object="Hips" member="Transform.position">
            <key time="0" value="1 0 0" form="Linear"/><key time="1" value="3 0 0"/>
        </track>
        <track object="Hips" member="Listener.text"><key time="0" value="a"/><key time="0.5" value="b"/></track>
        <event time="0" call="OnStep"/>
        <event time="0.4" call="OnSay" text="hello"/>
        <event time="0.4" call="NobodyHasIt"/>
        <event time="1" call="OnEnd"/>
    </clip>)"));
    EXPECT_TRUE(player.Play("Open"));
    EXPECT_EQ(After(0.25), "1.50 0.00");
    EXPECT_EQ(listener.text, "a");
    EXPECT_EQ(After(0.25), "2.00 0.00");
    EXPECT_EQ(listener.text, "b");
    // Each event appears once although the hips have a Listener, too: events go to the object with
    // the player.
    EXPECT_EQ(TakeLog(), "step\nhello\n");
    // The last event destroys the figure from within its own clip.
    const Ref<SceneObject> doomed = figure;
    // Calls the world directly, as After() would read hips and hand, which are destroyed along
    // with the figure.
    world.Frame(0.5);
    EXPECT_FALSE(doomed);
    world.Frame(0.5);
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(PlayClipTest, EventIsRaisedOncePerLoop) {
    figure.AddComponent<Listener>();
    auto clip = MakeClip("run", {{0, 0, 0}, {1, 0, 0}});
    clip->events = {{0, "OnSay", "left"}, {0.5f, "OnSay", "right"}};
    player.AddClip(clip);
    player.Play("run");
    for (int i = 0; i < 8; ++i) world.Frame(0.25);
    // Eight frames make 2 seconds, and the event at 0 belongs to the start of each loop: left at
    // 0, right at 0.5, left at 1, right at 1.5, left at 2.
    EXPECT_EQ(TakeLog(), "left\nright\nleft\nright\nleft\n");
    player.Find("run")->speed = -1;
    for (int i = 0; i < 4; ++i) world.Frame(0.3);
    // Backwards from 2 to 0.8, the clip passes 1.5 and 1. The event at 2 has been raised already
    // and isn't repeated.
    EXPECT_EQ(TakeLog(), "right\nleft\n");
}

TEST_F(PlayClipTest, BoneClipCanBeSavedAndLoaded) {
    auto clip = MakeClip("run", {{0, 0, 0}, {2, 0, 0}});
    // Bone 1 is the hand. Half of the 80 degrees are expected at half the time, which shows that
    // rotations survive saving as well.
    clip->bones[1].rotations = {Quaternion::Euler(0, 0, 0), Quaternion::Euler(0, 80, 0)};
    clip->events = {{0.5f, "OnStep", {}}};
    const std::string bytes = clip->ToBytes();
    player.AddClip(Clip::Read("Moves/run", bytes));
    player.Play("run");
    EXPECT_EQ(After(0.5), "1.00 1.00");
    EXPECT_NEAR(hand.transform.localEulerAngles().y, 40, 0.1f);
    // Wherever the file is cut, even by one byte, reading must fail rather than return a shorter
    // clip.
    for (const size_t size : {bytes.size() - 1, bytes.size() / 2, size_t(5)}) {
        EXPECT_THROW(Clip::Read("Moves/run", bytes.substr(0, size)), FormatError);
    }
}

TEST_F(PlayClipTest, AnAnimatorFollowsItsPlan) {
    const auto motion = [](std::string_view name, float x) {
        // A single key at 0 gives a constant position, so the length is stated.
        return Clip::Read(name, Format(R"(<clip wrap="Loop" length="1"><track object="Hips" member="Transform.position">
            <key time="0" value="{0} 0 0"/></track></clip>)",
                                       x));
    };
    // The plan names its clips by these paths, so they have to be among the assets before the
    // animator plays.
    Assets::Instance().Add<Clip>("Test/Idle", motion("Test/Idle", 1));
    Assets::Instance().Add<Clip>("Test/Open", motion("Test/Open", 5));
    Animator& animator = figure.AddComponent<Animator>();
    animator.set_plan(AnimatorPlan::Read("Test/Sign", R"(<states first="Idle">
        <parameter name="Go" type="Trigger"/><parameter name="level" type="Int"/>
        <state name="Idle" clip="Test/Idle"><next state="Open" when="Go; level > 1" fade="0.5"/></state>
        <state name="Open" clip="Test/Open"><next state="Idle" after="2"/></state>
    </states>)"));
    EXPECT_EQ(After(0.25), "1.00 0.00");
    animator.SetTrigger("Go");
    // The trigger alone isn't enough, as both conditions must hold. It stays set until level is 2
    // as well.
    EXPECT_EQ(After(0.25), "1.00 0.00");
    animator.SetInt("level", 2);
    // The transition begins within this frame, and 0.25 of its 0.5 seconds have passed: halfway
    // from 1 to 5 is 3. Taking it uses up the trigger.
    EXPECT_EQ(After(0.25), "3.00 0.00");
    EXPECT_TRUE(animator.isInTransition());
    EXPECT_FALSE(animator.GetBool("Go"));
    EXPECT_EQ(After(0.25), "5.00 0.00");
    // The time in a state counts from the beginning of the transition to it. Two frames of fading
    // and these six make 2 seconds, so the next frame goes back to Idle, at once, as that way has
    // no fade.
    for (int i = 0; i < 6; ++i) EXPECT_EQ(After(0.25), "5.00 0.00");
    EXPECT_EQ(After(0.25), "1.00 0.00");
    EXPECT_EQ(animator.stateName(), "Idle");
    // Only parameters that the plan declares can be set.
    EXPECT_THROW(animator.SetTrigger("Stop"), MissingError);
}

}  // namespace
}  // namespace hc
