// Tests tweens: the values that they set, and the functions that they call.
#include "StageTest.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/play/DescribePlay.h"
#include "stage/play/Tweens.h"

namespace hc {
namespace {

// Checks where a tween puts an object after each frame, when it reports its end, and what that end
// can start. NoteFrames runs frames and logs the object's x after each, so positions and finish
// calls share one log in the order in which they happen. The longest step is set to 10 s, so that
// even a frame of 2 s counts in full.
class PlayTweenTest : public StageTest {
protected:
    PlayTweenTest() {
        DescribePlay();
        world.longestDelta = 10;
    }

    void NoteFrames(int count, double seconds) {
        for (int i = 0; i < count; ++i) {
            world.Frame(seconds);
            Write(Format("{0:F2}", thing.transform.localPosition().x));
        }
    }

    World& world = World::Instance();
    SceneObject& thing = SceneObject::Create("Thing");
};

TEST_F(PlayTweenTest, GoesToItsEndAndBack) {
    TweenPosition& tween = TweenPosition::Begin(thing, 1, {4, 0, 0});
    tween.delay = 0.5f;
    tween.ResetToBeginning();
    const Subscription told = tween.onFinished.Add([&] {
        Write(Tween::current() == &tween ? "there" : "?");
        if (tween.isForward()) tween.PlayReverse();
    });
    // The reset above has already taken the delay of 0.5 s, so the first frame still shows 0.00.
    // The way back then begins without a delay.
    tween.delay = 0;
    NoteFrames(8, 0.5);
    EXPECT_EQ(TakeLog(), "0.00\n2.00\nthere\n4.00\n2.00\nthere\n0.00\n0.00\n0.00\n0.00\n");
    EXPECT_FALSE(tween.enabled());
}

// A second tween of the same type reuses the component, and begins at the current value.
TEST_F(PlayTweenTest, NewTweenStartsFromCurrentValue) {
    TweenPosition& first = TweenPosition::Begin(thing, 1, {4, 0, 0});
    NoteFrames(2, 0.25);
    // The first tween has reached x = 2 after half its time. From there to 10, half a second leads
    // to 6, and a whole one to 10.
    TweenPosition& second = TweenPosition::Begin(thing, 1, {10, 0, 0});
    EXPECT_EQ(&first, &second);
    NoteFrames(2, 0.5);
    EXPECT_EQ(TakeLog(), "1.00\n2.00\n6.00\n10.00\n");
}

TEST_F(PlayTweenTest, PingPongKeepsItsPaceOverLongFrames) {
    TweenPosition::Begin(thing, 1, {4, 0, 0}).style = TweenStyle::PingPong;
    NoteFrames(1, 0.75);
    NoteFrames(1, 0.5);
    // The time is now 0.75 + 0.5 + 2 = 3.25 s. A round trip takes 2 s, so this equals 1.25 s: a
    // quarter of the way back, at x = 3.
    NoteFrames(1, 2.0);
    EXPECT_EQ(TakeLog(), "3.00\n3.00\n3.00\n");
    NoteFrames(1, 0.25);
    EXPECT_EQ(TakeLog(), "2.00\n");
}

TEST_F(PlayTweenTest, FinishedTweenMakesCallsFromTemplate) {
    Templates::Instance().Add("Prompt", R"(<object name="Prompt">
        <TweenScale from="0" to="1" duration="0.5" finishCalls="PlayForward Next"/>
        <object name="Next"><TweenPosition from="1 0 0" to="2 0 0" duration="0.5" enabled="false"/></object>
    </object>)");
    SceneObject& prompt = *Instantiate("Prompt");
    SceneObject& next = *prompt.Find("Next");
    // A tween sets its first value immediately.
    EXPECT_EQ(prompt.transform.localScale(), Vector3::zero);
    // This frame ends the scaling, whose finish call starts the tween of Next at its first value.
    // The next frame moves it.
    world.Frame(0.5);
    EXPECT_EQ(next.transform.localPosition(), Vector3::right);
    world.Frame(0.5);
    EXPECT_EQ(prompt.transform.localScale(), Vector3::one);
    EXPECT_EQ(next.transform.localPosition().x, 2);
    EXPECT_EQ(TakeLog(), "");
}

}  // namespace
}  // namespace hc
