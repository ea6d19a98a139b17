// The whole client in a test. It starts as the program does, in other surroundings: a data folder of its own, no window,
// seeded chance, and a clock that moves only with its frames. It acts only as a person can: a tap lands on the screen
// and must reach its widget. An error in the log that nobody expected fails the test.
//
//     TestClient client;
//     client.Tap("UILogin/Guest");
//     client.RunUntilShown("UIHall");
//     client.Picture("hall");
//
// What can't go on (a wait in vain, a covered button) throws, and so ends the test with its reason.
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
#include "tests/rig/TestLog.h"
#include "tests/rig/TestServers.h"

namespace hc {

class SceneObject;
class SecondLook;
class Watcher;

// What the command line of `playtest` says.
struct PlaytestSettings {
    uint32_t seed = FirstSeed();
    uint32_t contrary = 0;           // servers with the fault injector of this seed; 0: the usual ones
    bool looksTwice = false;         // fails when something was drawn before it was ready (SecondLook.h)
    std::filesystem::path pictures;  // empty: none are taken
    bool printsTold = false;
    bool printsLog = false;
};
PlaytestSettings& playtestSettings();

struct TestSetup {
    std::string language = "en";
    Vector2 screen = {1280, 720};
    double framesPerSecond = 30;
    size_t fingers = 10;  // that can lie on the screen at once
    bool isDeveloper = false;
    std::string firstScene = GameOptions().firstScene;
    std::filesystem::path bundles{};
    IKeyring* keyring = nullptr;
    std::string serverConfig{};                              // empty: the usual servers
    standin::Options servers = TestServers::UsualOptions();  // later changes go to servers().options
    // In a process of its own, among others: the machine's clock, threads and sockets, and the servers that
    // `serverConfig` names. There is then neither clock() nor servers().
    bool isInRealTime = false;
};

class TestClient {
public:
    explicit TestClient(TestSetup setup = {});
    ~TestClient();

    // --- its life
    void Quit();
    // After a Quit: once more, on the same data folder.
    void Start();
    void Restart();
    // The phone shows something else for so long. Threads and servers go on, frames don't.
    void GoToBackground(double seconds);

    // --- time
    void Frame();
    void Run(double seconds);
    // Until it has heard what the servers have to say, and has shown it.
    void RunUntilTold();
    // `what` names the wait when it is in vain.
    void RunUntil(const std::function<bool()>& condition, double seconds, std::string_view what = "a condition");
    SceneObject& RunUntilShown(std::string_view path, double seconds = 10);
    void RunUntilGone(std::string_view path, double seconds = 10);
    void RunUntilScene(std::string_view name, double seconds = 10);
    ManualClock& clock() { return m_clock.value(); }

    // --- eyes. A path may begin anywhere: "Window/Ok".
    bool IsShown(std::string_view path) const;
    // Of the first label on that object or below it.
    std::string TextOf(std::string_view path) const;
    // A tap on its middle would reach it.
    bool IsInReach(const SceneObject& object) const { return WhyUnreachable(object).empty(); }
    // Where on the screen its middle is, in pixels from the lower left corner.
    Vector2 PlaceOf(const SceneObject& object) const;
    // FOLDER/name.png, when the playtest was asked for pictures. Takes no time and changes nothing.
    void Picture(std::string_view name);
    // Another shape of screen; two frames pass, in which the widgets find their places.
    void Resize(Vector2 screen);

    // --- hands. These wait a little for what is still flying in, and return when the client has felt it.
    void Tap(std::string_view path);
    void Tap(SceneObject& object);
    void Drag(Vector2 from, Vector2 to, double seconds = 0.3);
    // Taps the field, and replaces what stands in it.
    void Type(std::string_view path, std::string_view text);
    void Press(Key key);
    // These are felt with the next frame. One finger more than he has is an error.
    void FingerDown(int finger, Vector2 place);
    void FingerMove(int finger, Vector2 place);
    void FingerUp(int finger);
    void SetKey(Key key, bool isDown);

    // --- what happened: states, scenes, screens, messages and sounds, a line each
    // The lines since the last call.
    std::string Tell();
    // A line of the test's own, or of a watcher.
    void Note(std::string line);
    TestLog& log() { return m_log; }

    TestServers& servers() { return m_servers.value(); }
    const std::filesystem::path& home() const { return m_home.path(); }

    TestSetup setup;  // a change counts from the next start; the frame rate at once

private:
    struct Eye;

    // Gives the seconds that have passed.
    double WaitForFrame();
    // `find` gives the object as it is in that frame, or none.
    void TapOnceInReach(const std::function<SceneObject*()>& find, std::string_view name);
    // Why a tap on its middle would not reach it; empty when it would.
    std::string WhyUnreachable(const SceneObject& object) const;

    TestLog m_log;
    std::optional<ManualClock> m_clock;
    Clock::Duration m_lastFrame = Clock::Now();
    TemporaryFolder m_home;
    std::optional<TestServers> m_servers;
    std::unique_ptr<Eye> m_eye;
    std::unique_ptr<Game> m_game;
    std::unique_ptr<Watcher> m_watcher;
    std::unique_ptr<SecondLook> m_secondLook;
    std::vector<std::function<void(TouchInput&)>> m_touches;  // for the next frame
    std::set<int> m_fingersDown;
    std::string m_told;
    uint32_t m_starts = 0;
};

}  // namespace hc
