/*
 * Runs the debug consoles with real messages: they enter through Debug, pass the LoggerCoreAdapter
 * and show up in the consoles, while the logger that was set before must keep receiving its share.
 * The fixture sets up this chain and takes it down in reverse, and World frames stand for the
 * running game. Some tests log from several threads or feed touches, others store settings and
 * load them again. The LogListTest cases use a LogList alone, where lines are added first and then
 * collected.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/Errors.h"
#include "client/debug/log/ErrorDisplay.h"
#include "client/debug/log/GuiConsole.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/touch/TouchInput.h"

namespace hc {
namespace {

// Stands for the logger that was in place before the adapter. The counter is atomic because
// several threads log at once. `wantsAll` isn't, so change it only while no other thread is
// logging.
class CountingLog : public ILogger {
public:
    bool enabled() const override { return wantsAll; }
    void Log(std::string_view) override { ++lines; }
    void LogWarning(std::string_view) override { ++lines; }
    void LogError(std::string_view) override { ++lines; }

    bool wantsAll = true;
    std::atomic<int> lines = 0;
};

class ConsoleTest : public testing::Test {
protected:
    ConsoleTest() {
        // This has to come before Install, so that the adapter finds a previous logger to pass
        // messages on to and to put back later.
        Debug::set_logger(&programs);
        LoggerCoreAdapter::Install(true);
    }
    ~ConsoleTest() override {
        World::Destroy();
        DestroySingletons();
        LoggerCoreAdapter::Uninstall();
        // Uninstall must have restored the previous logger. It is then unset because `programs`
        // dies with the fixture.
        EXPECT_EQ(Debug::logger(), &programs);
        Debug::set_logger(nullptr);
    }

    static void Frame() { World::Instance().Frame(0.02); }

    CountingLog programs;
    // The World owns the component, so this reference is invalid after World::Destroy. As a
    // member, it is initialised before the constructor's body installs the adapter.
    ErrorDisplay& console = SceneObject::Create("Console").AddComponent<ErrorDisplay>();
};

TEST_F(ConsoleTest, EightThreadsLogWhileItDrawsAndClears) {
    constexpr int kThreads = 8;
    constexpr int kFrames = 60;
    SceneObject::Create("Simple").AddComponent<GuiConsole>().Visible = true;
    console.hide = false;
    console.enableFunc = true;
    console.settings.errorPause = true;
    const std::thread::id mainThread = std::this_thread::get_id();
    int pauses = 0;
    // Errors are logged on the worker threads, but the pause must be reported on the thread that
    // runs the frames. This is also why `pauses` can be a plain int.
    const Subscription pausing = console.onPause.Add([&](bool) {
        EXPECT_EQ(std::this_thread::get_id(), mainThread);
        ++pauses;
    });
    Frame();

    std::atomic<int> written = 0;
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < kThreads; ++thread) {
        threads.emplace_back([&, thread](std::stop_token stop) {
            while (!stop.stop_requested()) {
                Debug::LogFormat("line of {0}", thread);
                Debug::LogWarning("a warning");
                Debug::LogException(Error("an error\nstack traceback:\n\there"));
                console.SupplementLastLogStackTrace("\n\tand there");
                // The supplement extends an existing entry and isn't a message of its own, so each
                // round counts three.
                written += 3;
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            }
        });
    }
    for (int frame = 0; frame < kFrames; ++frame) {
        // Waits for at least 24 new lines, so that each frame has something to collect, however
        // slowly the threads run.
        for (const int before = written; written < before + 3 * kThreads;) std::this_thread::yield();
        Frame();
        const LogList& list = console.list();
        EXPECT_FALSE(World::Instance().drawList().cameras().empty());
        EXPECT_LE(list.logs().size(), ErrorDisplay::maxCount + 1);
        // These are the only types that the threads log, so their counts must add up to the length
        // of the list, even after old lines were dropped or the list was cleared.
        EXPECT_EQ(list.CountOf(LogType::Log) + list.CountOf(LogType::Warning) + list.CountOf(LogType::Exception),
                  std::ssize(list.logs()));
        if (frame % 3 == 0) console.Clear();
        if (frame % 20 == 0) {
            ErrorDisplay::set_IsEnabled(false);
            ErrorDisplay::set_IsEnabled(true);
            console.enableFunc = true;
        }
    }
    // Destroying a jthread requests its stop and joins it. Only then do both counters stand still
    // and can be compared.
    threads.clear();
    EXPECT_EQ(programs.lines, written);
    EXPECT_GT(pauses, 0);
}

TEST_F(ConsoleTest, PreviousLoggerStillGetsSameMessages) {
    LoggerCoreAdapter::Uninstall();
    programs.wantsAll = false;
    for (const bool isDeveloper : {false, true}) {
        programs.lines = 0;
        console.Clear();
        // The second round installs the adapter over itself. The fixture's destructor checks that
        // the original logger is still the one that gets restored.
        LoggerCoreAdapter::Install(isDeveloper);
        Debug::LogWarning("a warning");
        Debug::LogError("an error");
        Debug::LogException(Error("what went wrong in a script"));
        Frame();
        // Of the three messages, the previous logger, which says it isn't enabled, gets two in
        // both modes. The console keeps all three only for a developer.
        EXPECT_EQ(programs.lines, 2);
        EXPECT_EQ(console.list().logs().size(), isDeveloper ? 3u : 2u);
    }
}

TEST_F(ConsoleTest, SecondConsoleDestroysItself) {
    // A Ref turns false once its object is destroyed, which a plain reference couldn't show.
    const Ref<ErrorDisplay> second = &SceneObject::Create("Second").AddComponent<ErrorDisplay>();
    Frame();
    EXPECT_FALSE(second);
    EXPECT_EQ(ErrorDisplay::Current(), &console);
}

TEST_F(ConsoleTest, FiltersAndScriptHistoryAreSavedWithoutGaps) {
    ConsoleSettings first;
    first.filters = {"a", "b", "c"};
    first.Store();
    // Now there are fewer filters than in the first Store. The empty one must be skipped without
    // leaving a gap, and the old third entry must not come back on loading.
    first.filters = {"", "a", "c"};
    first.showWarning = false;
    // The history keeps ten different lines, newest first. "11" pushes out "1", the second "5"
    // moves to the front instead of appearing twice, and the empty line is ignored.
    for (const char* line : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "5", ""}) first.Remember(line);
    first.Store();

    ConsoleSettings second;
    // The preset doesn't appear in the result, since stored filters exist.
    second.Load({"preset"});
    EXPECT_EQ(second.filters, (std::vector<std::string>{"a", "c"}));
    EXPECT_EQ(second.scriptHistory, (std::vector<std::string>{"5", "11", "10", "9", "8", "7", "6", "4", "3", "2"}));
    EXPECT_FALSE(second.showWarning);
    EXPECT_TRUE(second.showLog);
}

TEST_F(ConsoleTest, TwoFingerDragTogglesGuiConsoleAtMostEveryTwoSeconds) {
    GuiConsole& simple = SceneObject::Create("Simple").AddComponent<GuiConsole>();
    TouchInput& input = TouchInput::Instance();
    for (const int finger : {0, 1}) input.TouchDown(finger, {0, 0});
    int changes = 0;
    // Fifty frames of 0.1 s make 5 s in which both fingers keep moving. Without the pause between
    // toggles, the console could switch far more often than twice.
    for (int frame = 1; frame <= 50; ++frame) {
        input.BeginFrame();
        for (const int finger : {0, 1}) input.TouchMoved(finger, {500, 10.0f * frame});
        const bool before = simple.Visible;
        World::Instance().Frame(0.1);
        changes += simple.Visible != before;
    }
    EXPECT_EQ(changes, 2);

    for (int i = 0; i < 300; ++i) Debug::Log("a line");
    EXPECT_EQ(simple.CountOf(GuiConsole::kAll), GuiConsole::MAX_LOG);
    EXPECT_EQ(simple.CountOf(GuiConsole::kErrors), 0u);
}

TEST(LogListTest, RemovesOldestLinesAndUpdatesCounts) {
    LogList list(3);
    for (int i = 1; i <= 5; ++i) list.Add(LogType::Log, std::to_string(i), "");
    list.Collect();
    list.Add(LogType::Warning, "6", "trace\r\n");
    list.Collect();
    // The line break at the end of the trace is removed before the supplement is attached, which
    // gives "trace, late".
    list.SupplementLast(", late");
    list.Collect();
    EXPECT_EQ(list.logs().front().log, "3");
    EXPECT_EQ(list.logs().back().stackTrace, "trace, late");
    EXPECT_EQ(list.CountOf(LogType::Log), 3);
    EXPECT_EQ(list.CountOf(LogType::Warning), 1);
}

TEST(LogListTest, FiltersIncludeOrExcludeLinesButNeverHideErrors) {
    const struct {
        LogType type;
        const char* line;
        std::vector<std::string> filters;
        bool passes;
    } cases[] = {
        {LogType::Warning, "net ping", {"net", "~ping"}, false},
        {LogType::Warning, "net", {"net", "~ping"}, true},
        {LogType::Log, "Net", {"net", "~ping"}, false},
        {LogType::Error, "ping", {"net", "~ping"}, true},
        {LogType::Log, "anything", {"~", ""}, true},
        {LogType::Log, "ball", {"net", "ball"}, true},
    };
    // Plain filters are alternatives, of which one must occur in the line, and "~" excludes lines.
    // Case matters, so "Net" doesn't match "net". Empty filters and a lone "~" have no effect.
    for (const auto& it : cases) EXPECT_EQ(LogList::Passes({it.type, it.line, ""}, it.filters), it.passes) << it.line;
}

}  // namespace
}  // namespace hc
