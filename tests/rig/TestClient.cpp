/*
 * Drives a client frame by frame. The player's actions only queue functions for the touch input.
 * Frame() moves the clock, hands over the queue, runs the world and then lets the checks look at
 * the result. The waiting methods repeat Frame() until a condition holds or a deadline passes, and
 * Tap(), Drag() and Type() are built from both parts. Start() and Quit() build and remove the game
 * with its observers, while the clock, servers and data folder last as long as the TestClient.
 */
#include "tests/rig/TestClient.h"

#include <cstdlib>
#include <iostream>
#include <thread>
#include <utility>

#include "base/AutosavedFile.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "client/common/ClientStatus.h"
#include "client/common/CosmeticRandom.h"
#include "client/platform/movie/CGPlayer.h"
#include "headless/MatchVersion.h"
#include "stage/device/PhoneBridge.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Picture.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "stage/render/Camera.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Window.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "tests/rig/FirstFrameCheck.h"
#include "tests/rig/FlashCheck.h"
#include "tests/rig/Watcher.h"

namespace hc {

namespace {

// The number of the finger that Tap() and Drag() use. Tests that move fingers themselves use other numbers.
constexpr int kTappingFinger = 99;
constexpr double kTimeout = 3;  // seconds that Tap() waits until the object is shown, and again until it can be tapped

// Extends a time limit if the servers inject faults, because they then delay messages by up to three seconds each.
double WithFaultDelay(double seconds) {
    // With faults, the 3 s of Tap() become 18 s, and the default 10 s of RunUntilShown() become 25
    // s.
    return playtestSettings().faultSeed == 0 ? seconds : seconds + 15;
}

// Throws instead of returning nullptr, so that callers can use the result without a check.
SceneObject& Shown(std::string_view path) {
    SceneObject* const object = World::Instance().Find(path);
    if (!object) throw MissingError(Format("\"{0}\" is not shown.", path));
    return *object;
}

// The folder and both seeds are set here, so values that a test gives them in its options are
// lost. Its other options remain.
standin::Options ServerOptions(const std::filesystem::path& home, standin::Options options) {
    options.home = home / "standin";
    options.seed = playtestSettings().seed;
    options.faults.seed = playtestSettings().faultSeed;
    return options;
}

}  // namespace

// A hidden window. It draws only the frames of which a screenshot is taken.
struct TestClient::Eye : IDrawBackend {
    explicit Eye(Vector2 size) : window("Playtest", size.x, size.y, Window::Kind::Hidden) {
        World::Instance().drawBackend = this;
    }
    // Quit() destroys the game before the eye, so the world may be gone already. If it isn't, it
    // must not keep a pointer to this object.
    ~Eye() override {
        if (World* const world = World::Existing()) world->drawBackend = nullptr;
    }
    // Keeps only the address and draws nothing, so the list must still exist when Read() draws it.
    void Show(const DrawList& list) override { shownBefore = std::exchange(shown, &list); }
    // Needs an earlier Show(). If a frame has shown list A and a screenshot then shows list B,
    // `shown` is B and `shownBefore` is A. This draws B and goes back to A.
    hc::Picture Read(const Texture* target) override {
        window.backend().Show(*shown);
        shown = shownBefore;  // the list of a screenshot is soon gone
        return window.backend().Read(target);
    }

    Window window;
    const DrawList* shown = nullptr;
    const DrawList* shownBefore = nullptr;
};

// All callers share this one instance, which is created at the first call. The checks are chosen
// from it in Start(), so switching one on later has no effect until the next start.
PlaytestSettings& playtestSettings() {
    static PlaytestSettings settings;
    return settings;
}

// ---- start and end

TestClient::TestClient(TestSetup testSetup) : setup(std::move(testSetup)), m_log(playtestSettings().printsLog) {
    // The simulated clock must exist before the servers and the game. m_lastFrame is read again,
    // because its initializer ran before this clock was there, and the difference would count as
    // time in the first frame.
    if (!setup.isInRealTime) {
        m_clock.emplace(ManualClock::kUsualStart + playtestSettings().seed);
        m_lastFrame = Clock::Now();
        m_servers.emplace(ServerOptions(home(), setup.servers));
    }
    Start();
}

// Without Quit(), m_touches and m_told would be destroyed before the watcher and the game, because
// they are declared after them.
TestClient::~TestClient() {
    Quit();
}

void TestClient::Start() {
    World::Instance().screenSize = setup.screen;
    // A restarted client gets other random numbers, but the same ones in each run: with seed 7,
    // the first start uses 7 and the second 8. From here on, m_starts is 1 during the first start,
    // on which the mark for the movie below depends.
    CosmeticRandom::Instance().Seed(playtestSettings().seed + m_starts++);
    GameOptions options;
    options.home = home();
    options.language = setup.language;
    options.isDeveloper = setup.isDeveloper;
    options.bundles = setup.bundles;
    options.keyring = setup.keyring;
    if (!setup.serverConfig.empty()) options.serverConfig = setup.serverConfig;
    options.firstScene = setup.firstScene;
    if (setup.isInRealTime) options.version = MatchVersion;
    m_game = std::make_unique<Game>(options);
    // In real time there are no servers here, and the answer is false.
    AutosavedFiles::Instance().hasSaveErrorElsewhere = [this] { return m_servers && m_servers->hasSaveError(); };
    // Marks the start movie as seen. A test of the movie deletes this mark.
    if (m_starts == 1) Preferences::Instance().SetInt(CGPlayer::kSeenKey, 1);
    Preferences::Instance().Save();
    m_watcher = std::make_unique<Watcher>(*this);
    if (playtestSettings().checksFirstFrames) m_firstFrameCheck = std::make_unique<FirstFrameCheck>();
    const bool checksFlashes = playtestSettings().checksFlashes || setup.checksFlashes;
    m_checksImages = checksFlashes || playtestSettings().checksImages || setup.checksImages;
    if (checksFlashes) m_flashCheck = std::make_unique<FlashCheck>();
    // Without a check of images there is no window until OpenWindow() makes one.
    if (m_checksImages) m_eye = std::make_unique<Eye>(setup.screen);
}

// The checks and the watcher go before the game that they observe, and the eye goes after it, so
// that the world has its backend until the end. Waiting input and fingers still down are
// forgotten, so the next start begins untouched. A second call finds nothing left to do, so a test
// may call this before the destructor does.
void TestClient::Quit() {
    m_firstFrameCheck.reset();
    m_flashCheck.reset();
    m_watcher.reset();
    m_game.reset();
    m_eye.reset();
    m_touches.clear();
    m_fingersDown.clear();
}

void TestClient::Restart() {
    Quit();
    Start();
}

// Leaves m_lastFrame alone, so the next frame reports the whole absence to the world. This needs
// the simulated clock, because clock() throws in real time.
void TestClient::GoToBackground(double seconds) {
    World::Instance().paused(true);
    clock().Advance(seconds);
    World::Instance().paused(false);
}

// ---- time

double TestClient::WaitForFrame() {
    const std::chrono::duration<double> length(1 / setup.framesPerSecond);
    if (m_clock) {
        // The test may have advanced the clock since the last frame, for example in GoToBackground(). That time counts,
        // too.
        const std::chrono::duration<double> away = Clock::Now() - m_lastFrame;
        // After 5 s in the background, at 30 frames per second, `away` is 5 s, the clock moves by
        // 1/30 s, and the result is about 5.033 s. Usually `away` is 0.
        m_clock->Advance(length.count());
        m_lastFrame = Clock::Now();
        return (away + length).count();
    }
    // Sleeps only for the rest of the frame. If the last frame took too long, the rest is
    // negative, the sleep ends at once, and the longer time is returned.
    std::this_thread::sleep_for(m_lastFrame + length - Clock::Now());
    const Clock::Duration before = std::exchange(m_lastFrame, Clock::Now());
    return std::chrono::duration<double>(m_lastFrame - before).count();
}

// Does in each frame what the window does for the real program.
void TestClient::Frame() {
    const double seconds = WaitForFrame();
    TouchInput& input = TouchInput::Instance();
    input.BeginFrame();
    // Empties the queue before any of it runs, so input that is queued meanwhile waits for the
    // next frame and can't disturb this loop.
    for (const auto& touch : std::exchange(m_touches, {})) touch(input);
    PhoneBridge::Instance().Deliver();
    World::Instance().Frame(seconds);
    // Puts all faults of a frame into one error, so that they count only once towards the limit of
    // ThrowIfFlooded().
    if (m_firstFrameCheck) {
        std::string faults;
        for (const std::string& fault : m_firstFrameCheck->Look()) faults += "\n  " + fault;
        if (!faults.empty()) Debug::LogError("Drawn before it was ready:" + faults);
    }
    if (m_checksImages) CheckImage();
    m_watcher->Look();
    // Throws here, on the test's own thread, and not while logging, because other threads log,
    // too.
    m_log.ThrowIfFlooded();
}

void TestClient::CheckImage() {
    // While tables load, the game runs many short frames, and draws only a few of them.
    if (!m_eye->shown || World::Instance().isUncapped) return;
    // Needed even without a check for flashes, because LookAtFrame() itself reports old images and
    // counts unchanged frames.
    hc::Picture image = LookAtFrame();
    if (!m_flashCheck) return;
    std::string faults;
    for (const std::string& fault : m_flashCheck->Look(std::move(image))) faults += "\n  " + fault;
    if (faults.empty()) return;
    // The log and the file share this name, so that they can be matched. The first is flash_001,
    // and the count goes on after a restart, so later strips don't overwrite earlier ones.
    const std::string name = Format("flash_{0:D3}", ++m_filmStrips);
    Debug::LogErrorFormat("Shown too briefly ({0}):{1}", name, faults);
    const std::filesystem::path& folder = playtestSettings().pictures;
    if (!folder.empty()) WriteFile(folder / (name + ".png"), m_flashCheck->FilmStrip().ToPng());
}

// Shows the list as a window would, which may skip an image that it takes for a repeat. If
// imageCount() has grown, the image is new and there is nothing to compare. Otherwise the eye
// draws the same list without skipping, and any difference in the pixels means that the skip was
// wrong.
hc::Picture TestClient::LookAtFrame() {
    GlBackend& backend = m_eye->window.backend();
    const uint32_t images = backend.imageCount();
    backend.skipsRepeats = true;
    backend.Show(*m_eye->shown);
    backend.skipsRepeats = false;
    hc::Picture image = backend.Read();
    if (backend.imageCount() != images) return image;
    ++m_unchangedFrames;
    if (m_eye->Read(nullptr).pixels != image.pixels) Debug::LogError("The window would still show an old image.");
    return image;
}

void TestClient::Run(double seconds) {
    // The number of frames is rounded: at 30 frames per second, 0.2 s are 6 frames, and 0.01 s are
    // none.
    for (long frames = std::lround(seconds * setup.framesPerSecond); frames > 0; --frames) Frame();
}

void TestClient::RunUntilDelivered() {
    Run(playtestSettings().faultSeed == 0 ? 0.2 : 3.5);
}

void TestClient::RunUntil(const std::function<bool()>& condition, double seconds, std::string_view what,
                          CallSite caller) {
    const double end = Clock::Seconds() + WithFaultDelay(seconds);
    // The condition comes before the time, so nothing runs if it is already true, and a success in
    // the very last frame still counts.
    while (!condition()) {
        if (Clock::Seconds() >= end) {
            Picture("stuck");
            throw Error(Format("{0}: Timed out after {1} s, waiting for {2}.", caller.ToText(), seconds, what));
        }
        Frame();
    }
}

SceneObject& TestClient::RunUntilShown(std::string_view path, double seconds, CallSite caller) {
    RunUntil([&] { return IsShown(path); }, seconds, Format("\"{0}\"", path), caller);
    // No frame runs between the wait and this search, so the object is still there.
    return Shown(path);
}

void TestClient::RunUntilGone(std::string_view path, double seconds, CallSite caller) {
    RunUntil([&] { return !IsShown(path); }, seconds, Format("the end of \"{0}\"", path), caller);
}

void TestClient::RunUntilScene(std::string_view name, double seconds, CallSite caller) {
    // The name alone isn't enough: a scene that is active but still loading doesn't count yet.
    const auto isThere = [&] {
        return Scenes::Instance().active() == name &&
               ClientStatus::Instance().CurrentSceneState == LoadSceneState::NotLoading;
    };
    RunUntil(isThere, seconds, Format("the scene \"{0}\"", name), caller);
}

// ---- what the player sees

bool TestClient::IsShown(std::string_view path) const {
    return World::Instance().Find(path) != nullptr;
}

std::string TestClient::TextOf(std::string_view path) const {
    const Label* const label = Shown(path).GetComponentBelow<Label>();
    if (!label) throw MissingError(Format("\"{0}\" has no label.", path));
    return label->text();
}

Vector2 TestClient::PlaceOf(const SceneObject& object) const {
    const Camera* const camera = Camera::Of(Layer("GUI"));
    if (!camera) throw MissingError("No camera shows widgets.");
    Vector3 middle;
    const auto* const collider = object.GetComponent<BoxCollider>();
    const auto* const widget = object.GetComponent<Widget>();
    // The centre is in the object's own coordinates. A collider that doesn't follow its widget has
    // a box of its own, and then that box decides where to tap.
    if (widget && (!collider || collider->followsWidget)) {
        const Vector2 centre = widget->rect().centre();
        middle = {centre.x, centre.y, 0};
    } else if (collider) {
        middle = collider->centre;
    }
    const Vector3 place = camera->WorldToScreen(object.transform.ToWorld(middle));
    return {place.x, place.y};
}

void TestClient::Picture(std::string_view name) {
    const std::filesystem::path& folder = playtestSettings().pictures;
    if (folder.empty() || !m_game) return;
    OpenWindow();
    // Collects the draw calls without a frame, so the clock stands still. The list is local, so
    // Read() must draw it and let go of it before this function returns.
    DrawList list;
    World::Instance().CollectDrawCalls(list);
    list.Finish();
    m_eye->Show(list);
    WriteFile(folder / Format("{0}.png", name), m_eye->Read(nullptr).ToPng());
}

void TestClient::OpenWindow() {
    if (!m_eye) m_eye = std::make_unique<Eye>(setup.screen);
}

void TestClient::Resize(Vector2 screen) {
    // The old window has the old size. If images aren't checked, OpenWindow() makes one of the new
    // size when it is needed.
    m_eye.reset();
    if (m_checksImages) m_eye = std::make_unique<Eye>(screen);
    World::Instance().screenSize = setup.screen = screen;
    Frame();
    Frame();
}

// ---- what the player does

std::string TestClient::WhyUnreachable(const SceneObject& object) const {
    const UICamera* const camera = UICamera::Current();
    if (!camera || !TouchInput::Instance().enabled()) return "touch input is off";
    const Vector2 place = PlaceOf(object);
    if (place.x < 0 || place.y < 0 || place.x > setup.screen.x || place.y > setup.screen.y) {
        return "it is outside the screen";
    }
    const std::optional<UICamera::Hit> hit = camera->Pick(place);
    if (!hit) return "nothing there can be touched";
    // A hit on a part of the object is as good as one on the object, for example if a button's
    // collider belongs to a child. Anything else lies on top and is named.
    const SceneObject& uppermost = hit->collider->object();
    return uppermost.IsBelow(object) ? "" : Format("\"{0}\" covers it", uppermost.path());
}

void TestClient::Tap(std::string_view path, CallSite caller) {
    RunUntilShown(path, kTimeout, caller);
    // Looks for the object in each frame, because a notification may replace it.
    TapOnceInReach([path] { return World::Instance().Find(path); }, path, caller);
}

void TestClient::Tap(SceneObject& object, CallSite caller) {
    const Ref<SceneObject> target = object;
    TapOnceInReach([target] { return target.get(); }, object.path(), caller);
}

void TestClient::TapOnceInReach(const std::function<SceneObject*()>& find, std::string_view name,
                                const CallSite& caller) {
    const double end = Clock::Seconds() + WithFaultDelay(kTimeout);
    SceneObject* target = nullptr;
    const auto problem = [&]() -> std::string {
        target = find();
        if (!target) return "it is gone";
        if (std::string reason = WhyUnreachable(*target); !reason.empty()) return reason;
        // There is a current camera here, because WhyUnreachable() gives a reason if there is
        // none.
        return UICamera::Current()->IsUnseen(PlaceOf(*target)) ? "it has only just appeared" : "";
    };
    // `continue` leads to Frame() and then to a new check. After the check that succeeds, no frame
    // runs before FingerDown(), so the target and its place are still right.
    for (std::string reason; !(reason = problem()).empty(); Frame()) {
        if (Clock::Seconds() < end) continue;
        Picture("stuck");
        throw Error(Format("{0}: \"{1}\" can't be tapped: {2}.", caller.ToText(), name, reason));
    }
    // Noted before the tap, because its effects may add lines of their own, and may destroy the
    // target.
    Note("tap " + target->name);
    FingerDown(kTappingFinger, PlaceOf(*target));
    // The finger needs a frame between down and up, or both would arrive in the same one.
    Frame();
    FingerUp(kTappingFinger);
    Frame();
}

void TestClient::Drag(Vector2 from, Vector2 to, double seconds) {
    FingerDown(kTappingFinger, from);
    Frame();
    // By default, 0.3 s at 30 frames per second make 9 moves, from 1/9 of the way to the end. Even
    // a drag of 0 s makes two, so it passes through the middle.
    const long frames = std::max(2L, std::lround(seconds * setup.framesPerSecond));
    for (long frame = 1; frame <= frames; ++frame) {
        FingerMove(kTappingFinger, Lerp(from, to, static_cast<float>(frame) / static_cast<float>(frames)));
        Frame();
    }
    FingerUp(kTappingFinger);
    Frame();
}

void TestClient::Type(std::string_view path, std::string_view text, CallSite caller) {
    Tap(path, caller);
    const Input* const field = Shown(path).GetComponentBelow<Input>();
    if (!field) throw MissingError(Format("\"{0}\" isn't an input field.", path));
    Press(Key::End);
    // The first length limits the presses, so a field that keeps its text can't hold up the test
    // forever. The loop ends early if a press removes more than one unit of the length.
    for (size_t left = field->value().size(); left > 0 && !field->value().empty(); --left) Press(Key::Backspace);
    m_touches.push_back([typed = std::string(text)](TouchInput& input) { input.TextTyped(typed); });
    Frame();
}

void TestClient::Press(Key key) {
    SetKey(key, true);
    Frame();
    SetKey(key, false);
    Frame();
}

void TestClient::FingerDown(int finger, Vector2 place) {
    // A finger that is already down isn't counted twice, because this is a set. If `fingers` is 1,
    // a second finger makes the size 2, and its touch is never queued.
    m_fingersDown.insert(finger);
    if (m_fingersDown.size() > setup.fingers) throw Error(Format("The player has only {0} finger(s).", setup.fingers));
    m_touches.push_back([=](TouchInput& input) { input.TouchDown(finger, place); });
}

void TestClient::FingerMove(int finger, Vector2 place) {
    m_touches.push_back([=](TouchInput& input) { input.TouchMoved(finger, place); });
}

void TestClient::FingerUp(int finger) {
    // The finger is free at once, so another may go down before the next frame. The queue keeps
    // their order.
    m_fingersDown.erase(finger);
    m_touches.push_back([=](TouchInput& input) { input.TouchUp(finger); });
}

void TestClient::SetKey(Key key, bool isDown) {
    m_touches.push_back([=](TouchInput& input) { input.KeyChanged(key, isDown); });
}

// ---- the record of what happened

std::string TestClient::Tell() {
    return std::exchange(m_told, {});
}

void TestClient::Note(std::string line) {
    // The time is only printed and isn't part of the record, so tests can compare the result of
    // Tell() regardless of timing.
    if (playtestSettings().printsTold) std::cout << Format("{0,7:F2}  {1}\n", Clock::Seconds(), line);
    m_told += line + '\n';
}

}  // namespace hc
