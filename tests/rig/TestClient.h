// Runs the whole client in a test. It starts as the program does, but with its own data folder, no window, seeded
// random numbers, and a clock that moves only with its frames. A test can act only as a person can: a tap lands on the
// screen and must reach its widget. An unexpected error in the log fails the test.
//
//     TestClient client;
//     EnterHall(client);  // Hall.h
//     client.Tap("Ways/Squad");
//     client.RunUntilShown("UISquad(Clone)");
//     client.Picture("squad");
//
// If a function can't continue, because a wait is in vain or a button is covered, it throws Error. This ends the test
// with the reason.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Ref.h"
#include "client/app/Game.h"
#include "stage/maths/Vector.h"
#include "stage/touch/TouchInput.h"
#include "tests/base/Seed.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/CallSite.h"
#include "tests/rig/TestLog.h"
#include "tests/rig/TestServers.h"

namespace hc {

class SceneObject;
class FirstFrameCheck;
class FlashCheck;
class Watcher;
struct Picture;

// Settings from the command line of `playtest`.
struct PlaytestSettings {
    uint32_t seed = FirstSeed();
    uint32_t faultSeed = 0;          // seed for faults that the servers inject; 0: no faults
    bool checksFirstFrames = false;  // a playtest fails if something is drawn before it is ready (FirstFrameCheck.h)
    bool checksFlashes = false;      // a playtest fails if something is shown for a few frames only (FlashCheck.h)
    bool checksImages = false;       // a playtest fails if a window would still show an old image
    std::filesystem::path pictures;  // folder for screenshots; empty: none are taken
    bool printsTold = false;
    bool printsLog = false;
};
PlaytestSettings& playtestSettings();

struct TestSetup {
    std::string language = "en";
    Vector2 screen = {1280, 720};
    double framesPerSecond = 30;
    size_t fingers = 10;  // number of fingers that can touch the screen at once
    bool isDeveloper = false;
    std::string firstScene = GameOptions().firstScene;
    std::filesystem::path bundles{};
    IKeyring* keyring = nullptr;
    std::string serverConfig{};                              // empty: the usual servers
    standin::Options servers = TestServers::UsualOptions();  // for changes during the test, use servers().options
    // See PlaytestSettings. The check for flashes includes the other. A small screen makes both much faster.
    bool checksFlashes = false;
    bool checksImages = false;
    // Makes the client use the machine's clock, threads and sockets, and the servers that `serverConfig` names. For
    // example, a client in a process of its own needs this. Don't call clock() or servers() then.
    bool isInRealTime = false;
};

class TestClient {
public:
    explicit TestClient(TestSetup setup = {});
    ~TestClient();

    // --- start and end
    void Quit();
    // Starts the client again after Quit(), with the same data folder.
    void Start();
    void Restart();
    // Puts the client into the background for this time. Threads and servers continue, but there are no frames.
    void GoToBackground(double seconds);

    // --- time
    void Frame();
    void Run(double seconds);
    // Runs long enough for everything that the servers have just sent to arrive and be shown.
    void RunUntilDelivered();
    // Runs until the condition is true. Throws Error if the time is up before; `what` names the condition in its
    // message.
    void RunUntil(const std::function<bool()>& condition, double seconds, std::string_view what = "a condition",
                  CallSite caller = {});
    SceneObject& RunUntilShown(std::string_view path, double seconds = 10, CallSite caller = {});
    void RunUntilGone(std::string_view path, double seconds = 10, CallSite caller = {});
    void RunUntilScene(std::string_view name, double seconds = 10, CallSite caller = {});
    ManualClock& clock() { return m_clock.value(); }

    // --- what the player sees. A path may begin at any object: "Window/Ok".
    bool IsShown(std::string_view path) const;
    // Returns the text of the first label on this object or below it.
    std::string TextOf(std::string_view path) const;
    // Returns whether a tap on the object's centre would reach it.
    bool IsInReach(const SceneObject& object) const { return WhyUnreachable(object).empty(); }
    // Returns the position of the object's centre on the screen, in pixels from the lower left corner.
    Vector2 PlaceOf(const SceneObject& object) const;
    // Saves a screenshot as FOLDER/name.png, if the playtest was started with --pictures FOLDER. Takes no time.
    // Calls OpenWindow() first.
    void Picture(std::string_view name);
    // Opens a hidden window, unless there is one. The game itself needs it to take screenshots.
    void OpenWindow();
    // Returns how many frames a window wouldn't have drawn, because their image hadn't changed. Counts only if images
    // are checked.
    int unchangedFrames() const { return m_unchangedFrames; }
    // Changes the size of the screen. Then runs two frames, in which the widgets are laid out again.
    void Resize(Vector2 screen);

    // --- what the player does. Tap, Drag, Type and Press return when the client has processed the input. Tap and Type
    // first wait until the object is shown, and then until it can be tapped, for up to three seconds each.
    void Tap(std::string_view path, CallSite caller = {});
    void Tap(SceneObject& object, CallSite caller = {});
    void Drag(Vector2 from, Vector2 to, double seconds = 0.3);
    // Taps an input field, and replaces its text.
    void Type(std::string_view path, std::string_view text, CallSite caller = {});
    void Press(Key key);
    // These four functions return immediately, and take effect in the next frame. FingerDown throws Error if more than
    // TestSetup::fingers would touch the screen.
    void FingerDown(int finger, Vector2 place);
    void FingerMove(int finger, Vector2 place);
    void FingerUp(int finger);
    void SetKey(Key key, bool isDown);

    // --- the record of what happened: states, scenes, screens, messages and sounds, a line each
    // Returns the lines since the last call.
    std::string Tell();
    // Adds a line from the test or a watcher.
    void Note(std::string line);
    TestLog& log() { return m_log; }

    TestServers& servers() { return m_servers.value(); }
    const std::filesystem::path& home() const { return m_home.path(); }

    TestSetup setup;  // changes take effect at the next start, but those of framesPerSecond and fingers immediately

private:
    struct Eye;

    void CheckImage();
    // Returns the last frame's image. Logs an error if a window would still show an older one.
    hc::Picture LookAtFrame();
    // Waits until the next frame is due. Returns the seconds since the last one.
    double WaitForFrame();
    // Taps an object as soon as it can be reached. `find` returns the object in the current frame, or nullptr.
    void TapOnceInReach(const std::function<SceneObject*()>& find, std::string_view name, const CallSite& caller);
    // Returns why a tap on the object's centre wouldn't reach it; empty if it would.
    std::string WhyUnreachable(const SceneObject& object) const;

    TestLog m_log;
    std::optional<ManualClock> m_clock;
    Clock::Duration m_lastFrame = Clock::Now();
    TemporaryFolder m_home;
    std::optional<TestServers> m_servers;
    std::unique_ptr<Eye> m_eye;
    std::unique_ptr<Game> m_game;
    std::unique_ptr<Watcher> m_watcher;
    std::unique_ptr<FirstFrameCheck> m_firstFrameCheck;
    bool m_checksImages = false;
    std::unique_ptr<FlashCheck> m_flashCheck;
    int m_filmStrips = 0;
    int m_unchangedFrames = 0;
    std::vector<std::function<void(TouchInput&)>> m_touches;  // input for the next frame
    std::set<int> m_fingersDown;
    std::string m_told;
    uint32_t m_starts = 0;
};

}  // namespace hc
