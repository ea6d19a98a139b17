// Tests the life cycle of objects and components: the order of their callbacks, even if these create, move or destroy
// other objects.
#include "StageTest.h"
#include "base/Errors.h"

namespace hc {
namespace {

class LifeTest : public StageTest {
protected:
    World& world = World::Instance();

    static Witness& Add(const char* name, SceneObject* parent = nullptr) {
        return SceneObject::Create(name, parent).AddComponent<Witness>();
    }
    // Empties the log before the frame, so the result holds only what this frame wrote. Some tests
    // call it just to get past the start of their objects and to drop those lines.
    std::string LogOfFrame(double seconds = 0.02) {
        TakeLog();
        world.Frame(seconds);
        return TakeLog();
    }
};

// Takes part in every step of the frame, and runs a routine.
class Worker : public Witness {
protected:
    void OnStarted() override {
        Witness::OnStarted();
        // A routine runs at once up to its first co_await, so its first note comes straight after
        // "started".
        StartRoutine(Work());
    }
    void OnFixedStep(const StageTime& time) override { Note(Format("fixed step at {0:F2}", time.now)); }
    void OnPose(const StageTime& time) override { Note("pose"); }
    void OnLateUpdate(const StageTime& time) override { Note("late update"); }
    void OnLayout() override { Note("layout"); }
    void OnDraw(DrawList& list) override { Note("draw"); }

private:
    // Each co_await gives control back to the frame, so the notes show at which point of the frame
    // the routine goes on.
    Routine Work() {
        Note("routine begins");
        co_await NextFrame();
        Note("routine, next frame");
        co_await EndOfFrame();
        Note("routine, end of frame");
        co_await WaitSeconds(1);
        Note("never");
    }
};

TEST_F(LifeTest, FrameCallbacksRunInOrder) {
    Worker& worker = SceneObject::Create("A").AddComponent<Worker>();
    EXPECT_EQ(TakeLog(),
              "A: created\n"
              "A: enabled\n");
    // A frame of 0.05 seconds holds the fixed steps at 0.02 and 0.04. The remaining 0.01 is
    // carried over.
    EXPECT_EQ(LogOfFrame(0.05),
              "A: started\n"
              "A: routine begins\n"
              "A: fixed step at 0.02\n"
              "A: fixed step at 0.04\n"
              "A: update\n"
              "A: pose\n"
              "A: late update\n"
              "A: layout\n"
              "A: draw\n");
    worker.object().Destroy();
    // Destroy() takes effect only after the late updates of the next frame: the worker is still
    // updated and posed, but not laid out or drawn. The total time is 0.055, short of the next
    // fixed step at 0.06.
    EXPECT_EQ(LogOfFrame(0.005),
              "A: update\n"
              "A: routine, next frame\n"
              "A: pose\n"
              "A: late update\n"
              "A: disabled\n"
              "A: destroyed\n");
    // The routine was waiting for the end of a frame when its object was destroyed. The empty log
    // shows that it ended along with it.
    EXPECT_EQ(LogOfFrame(2), "");
}

TEST_F(LifeTest, NewObjectStartsBeforeItIsDrawnInSameFrame) {
    Witness& maker = Add("Maker");
    // The witness calls the function stored under a note's text when it makes that note, so tests
    // can act from within a callback.
    maker.then["update"] = [&] {
        maker.then.clear();
        // The name changes only after AddComponent() has returned. So the log shows which
        // callbacks came at once (created and enabled, as "Child") and which came later in the
        // frame (as "Child!").
        SceneObject::Create("Child", &maker.object()).AddComponent<Worker>().object().name += "!";
        StageTest::Write("the maker goes on");
    };
    // The child has missed the updates of this frame, but is started in time for pose, late
    // update, layout and drawing. At 0.01 no fixed step is due yet.
    EXPECT_EQ(LogOfFrame(0.01),
              "Maker: started\n"
              "Maker: update\n"
              "Child: created\n"
              "Child: enabled\n"
              "the maker goes on\n"
              "Child!: started\n"
              "Child!: routine begins\n"
              "Child!: pose\n"
              "Child!: late update\n"
              "Child!: layout\n"
              "Child!: draw\n");
    EXPECT_EQ(LogOfFrame(0.005),
              "Maker: update\n"
              "Child!: update\n"
              "Child!: routine, next frame\n"
              "Child!: pose\n"
              "Child!: late update\n"
              "Child!: layout\n"
              "Child!: draw\n"
              "Child!: routine, end of frame\n");
}

TEST_F(LifeTest, ObjectCreatedByNewObjectStartsInSameFrame) {
    struct Seen : Witness {
        void OnLateUpdate(const StageTime& time) override { Note("late update"); }
        void OnDraw(DrawList& list) override { Note("draw"); }
    };
    Seen& card = SceneObject::Create("Card").AddComponent<Seen>();
    // These words are made while the card starts, and are started before the updates begin, so
    // they take part in the whole frame.
    card.then["started"] = [&] { SceneObject::Create("Words", &card.object()).AddComponent<Seen>(); };
    // This mark is made during the late updates. It is started after them and gets no late update
    // of its own, but is drawn in the same frame.
    card.then["late update"] = [&] { SceneObject::Create("Mark", &card.object()).AddComponent<Seen>(); };
    EXPECT_EQ(LogOfFrame(0.01),
              "Card: started\n"
              "Words: created\n"
              "Words: enabled\n"
              "Words: started\n"
              "Card: update\n"
              "Words: update\n"
              "Card: late update\n"
              "Mark: created\n"
              "Mark: enabled\n"
              "Words: late update\n"
              "Mark: started\n"
              "Card: draw\n"
              "Words: draw\n"
              "Mark: draw\n");
}

// Each start creates another object that must be started, so the frame has to give up at some
// point. The test asks only that it returns and that more than the first object exists, not how
// many.
TEST_F(LifeTest, EndlessObjectCreationDoesntBlockFrame) {
    struct Endless : Component {
        void OnStarted() override { SceneObject::Create("Another").AddComponent<Endless>(); }
    };
    SceneObject::Create("First").AddComponent<Endless>();
    world.Frame(0.01);
    EXPECT_GT(world.objects().size(), 1u);
}

TEST_F(LifeTest, ComponentIsEnabledOnlyIfItsObjectIsActive) {
    Witness& parent = Add("Parent");
    SceneObject& sleeper = SceneObject::Create("Sleeper", &parent.object());
    // The object sleeps before it gets its component, so even OnCreated has to wait.
    sleeper.SetActive(false);
    Witness& child = sleeper.AddComponent<Witness>();
    child.set_enabled(false);
    LogOfFrame();

    // OnCreated comes when the object is first active, OnEnabled only when the component is enabled, too.
    sleeper.SetActive(true);
    StageTest::Write("switch on");
    child.set_enabled(true);
    EXPECT_EQ(TakeLog(),
              "Sleeper: created\n"
              "switch on\n"
              "Sleeper: enabled\n");

    // If a component is disabled before it could start, it starts once it is enabled again.
    parent.object().SetActive(false);
    // In this frame the sleeper is inactive along with its parent, so its start remains pending.
    // The call also drops the lines about disabling.
    LogOfFrame();
    parent.object().SetActive(true);
    EXPECT_EQ(TakeLog(),
              "Parent: enabled\n"
              "Sleeper: enabled\n");
    // Only the sleeper starts here. The parent did so in the first frame, and being enabled again
    // doesn't repeat it.
    EXPECT_EQ(LogOfFrame(),
              "Sleeper: started\n"
              "Parent: update\n"
              "Sleeper: update\n");
}

TEST_F(LifeTest, AChildMovedOutOfADoomedObjectSurvives) {
    Witness& doomed = Add("Doomed");
    Witness& early = Add("Early", &doomed.object());
    Witness& late = Add("Late", &doomed.object());
    Add("Lost", &doomed.object());
    LogOfFrame();

    // Destroy() only marks the object, so all four witnesses still get their update.
    doomed.then["update"] = [&] { doomed.object().Destroy(); };
    // Early leaves before the destruction is carried out, and isn't even disabled.
    early.then["update"] = [&] { early.object().SetParent(nullptr); };
    // Late leaves in the midst of it. The whole tree is disabled first, then destroyed from the
    // parent down, so Late has already been disabled when it moves out. It is enabled again and
    // lives on, while Lost, which stays, is destroyed.
    doomed.then["destroyed"] = [&] { late.object().SetParent(nullptr); };
    EXPECT_EQ(LogOfFrame(),
              "Doomed: update\n"
              "Early: update\n"
              "Late: update\n"
              "Lost: update\n"
              "Doomed: disabled\n"
              "Late: disabled\n"
              "Lost: disabled\n"
              "Doomed: destroyed\n"
              "Late: enabled\n"
              "Lost: destroyed\n");
    EXPECT_EQ(LogOfFrame(),
              "Early: update\n"
              "Late: update\n");
}

// The handles to both objects must stay valid during their OnDestroyed callbacks and be empty as
// soon as DestroyNow() returns, although the killer's own callback is still running.
TEST_F(LifeTest, DestroyNowEmptiesHandlesAtOnceAndFreesMemoryLater) {
    Witness& killer = Add("Killer");
    Witness& victim = Add("Victim", &killer.object());
    const Ref<Witness> victimRef = victim;
    const Ref<SceneObject> killerRef = killer.object();
    victim.then["destroyed"] = [&] {
        // Objects that are destroyed together still have handles to each other.
        EXPECT_TRUE(victimRef && killerRef);
        // Both objects are being destroyed already, so these calls must neither recurse nor add
        // lines to the log.
        killer.object().DestroyNow();
        victim.object().DestroyNow();
    };
    killer.then["update"] = [&] {
        killer.object().DestroyNow();
        EXPECT_FALSE(victimRef || killerRef);
        EXPECT_EQ(victimRef, nullptr);
        EXPECT_THROW(victimRef->Note("dead"), MissingError);
        // Works although the handles are empty: the memory of a destroyed component is kept at
        // least until its running callback has ended.
        killer.Note("reads its own members");
    };
    EXPECT_EQ(LogOfFrame(),
              "Killer: started\n"
              "Victim: started\n"
              "Killer: update\n"
              "Killer: disabled\n"
              "Victim: disabled\n"
              "Killer: destroyed\n"
              "Victim: destroyed\n"
              "Killer: reads its own members\n");
    EXPECT_EQ(world.objects().size(), 0u);

    // The slot is used again, the old handle stays empty.
    const Witness& next = Add("Next");
    EXPECT_TRUE(Ref<Witness>(next));
    EXPECT_FALSE(victimRef);
}

TEST_F(LifeTest, DestructorMayDestroyAnotherObject) {
    Witness& killer = Add("Killer");
    Witness& victim = Add("Victim");
    LogOfFrame();
    // The witness's destructor frees this function, and so calls the deleter.
    killer.then["never"] = [last = std::shared_ptr<void>(nullptr, [&](void*) { victim.object().DestroyNow(); })] {};
    // Writes the killer's own lines at once, and LogOfFrame() drops them. The victim's lines turn
    // up in the log of the frame, so the killer's destructor runs there and not in this call.
    killer.object().DestroyNow();
    EXPECT_EQ(LogOfFrame(),
              "Victim: disabled\n"
              "Victim: destroyed\n");
    EXPECT_EQ(LogOfFrame(), "");
}

// Has no end of its own: it notes one number at once and one more per frame, until its host stops
// it. It keeps a reference to the witness, which therefore has to outlive it.
Routine Count(Witness& witness) {
    for (int i = 1;; ++i) {
        witness.Note(std::to_string(i));
        co_await NextFrame();
    }
}

TEST_F(LifeTest, RoutinesEndWhenObjectBecomesInactive) {
    Witness& host = Add("Host");
    host.StartRoutine(Count(host));
    host.then["3"] = [&] { host.StopAllRoutines(); };  // a routine that stops itself still runs to its next wait
    LogOfFrame();
    // Disabling the component doesn't end its routines. "1" came with StartRoutine() and "2" with
    // the frame above, so "3" follows although the host is disabled. At that note the routine
    // stops itself, and the next frame is silent.
    host.set_enabled(false);
    EXPECT_EQ(LogOfFrame(), "Host: 3\n");
    EXPECT_EQ(LogOfFrame(), "");

    host.StartRoutine(Count(host));
    // An inactive object, in contrast, loses its routines for good: activating it again doesn't
    // bring them back. The host is still disabled, so no update shows up in the log either.
    host.object().SetActive(false);
    host.object().SetActive(true);
    EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(LifeTest, AnErrorEndsOnlyItsCallback) {
    Witness& broken = Add("Broken", &SceneObject::Create("Hall"));
    const auto fail = [] { throw Error("It broke."); };
    // Lets the witness fail in four places. Each error is written with the object's path, the
    // component and the callback, and the next callback comes all the same: after a failed start,
    // Broken is still updated.
    broken.then = {{"started", fail}, {"update", fail}, {"1", fail}, {"destroyed", fail}};
    Witness& sound = Add("Sound");
    // Using an empty handle throws as well, and ends the callback in the same way.
    sound.then["update"] = [gone = Ref<Witness>()] { gone->Note("nothing"); };
    EXPECT_EQ(LogOfFrame(),
              "Broken: started\n"
              "Hall/Broken (Witness), OnStarted: It broke.\n"
              "Sound: started\n"
              "Broken: update\n"
              "Hall/Broken (Witness), OnUpdate: It broke.\n"
              "Sound: update\n"
              "Sound (Witness), OnUpdate: An empty handle was used.\n");
    // The routine fails at its first note, inside StartRoutine(). The error is logged, not passed
    // on to the caller, so the test continues.
    broken.StartRoutine(Count(broken));
    broken.DestroyNow();
    EXPECT_EQ(TakeLog(),
              "Broken: 1\n"
              "Hall/Broken (Witness), a routine: It broke.\n"
              "Broken: disabled\n"
              "Broken: destroyed\n"
              "Hall/Broken (Witness), OnDestroyed: It broke.\n");
}

}  // namespace
}  // namespace hc
