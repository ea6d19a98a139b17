// Tests a real window with real keys. The numbers are key codes, which stand for positions on the keyboard.
#include <SDL_version.h>
#include <SDL_video.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <xcb/xcb.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "StageTest.h"
#include "stage/render/Window.h"
#include "stage/touch/TouchInput.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

// Starts a display of its own, where nobody else types.
class VirtualDisplay {
public:
    explicit VirtualDisplay(const std::string& server = "Xvfb")
        : m_server(
              popen(("echo $$; exec setpriv --pdeathsig TERM " + server + " -displayfd 1 -noreset 2>/dev/null").c_str(),
                    "r")) {
        int number = -1;  // if the server doesn't start: no display, rather than the developer's own
        EXPECT_EQ(fscanf(m_server, "%d %d", &m_serverId, &number), 2) << "This didn't start: " << server;
        setenv("DISPLAY", Format(":{0}", number).c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
    }
    ~VirtualDisplay() {
        unsetenv("SDL_VIDEODRIVER");
        unsetenv("DISPLAY");
        kill(m_serverId, SIGTERM);
        pclose(m_server);
    }

private:
    FILE* m_server;
    int m_serverId = 0;
};

class RealWindowTest : public StageTest {
protected:
    explicit RealWindowTest(const std::string& server = "Xvfb") : display(server) {}
    ~RealWindowTest() override { TouchInput::Destroy(); }

    // Runs shell commands, and returns the keys that the game receives meanwhile.
    std::string Do(const std::string& commands) {
        // The End key is the same in every layout. Once it arrives, all other keys have arrived, too.
        EXPECT_EQ(std::system((commands + "; xdotool key End").c_str()), 0);
        std::string heard;
        const auto begin = std::chrono::steady_clock::now();
        while (!input.WentUp(Key::End) && std::chrono::steady_clock::now() - begin < std::chrono::seconds(20)) {
            window.BeginFrame();
            for (const TouchInput::Stroke& stroke : input.strokes()) {
                if (stroke.key != Key::End) heard += Format("{0} ", stroke.key);
            }
        }
        input.BeginFrame();
        return heard;
    }

    VirtualDisplay display;
    Window window{"Keys", 200, 100};
    TouchInput& input = TouchInput::Instance();
};

TEST_F(RealWindowTest, TheStickAndTheButtonsAreThereOnAnyKeyboard) {
    const std::string stickAndButtons = "xdotool key 25 38 39 40 44 45 46 31 30";
    const std::string all = "W A S D J K L I U ";
    EXPECT_EQ(Do("setxkbmap us; " + stickAndButtons), all);
    EXPECT_EQ(Do("setxkbmap ru; " + stickAndButtons), all);
    EXPECT_EQ(Do("setxkbmap tr; " + stickAndButtons), all);
    EXPECT_EQ(Do("setxkbmap fr; " + stickAndButtons), all);
    // On a French keyboard, the keys labelled W and A aren't in the usual positions. These keys work, too.
    EXPECT_EQ(Do("xdotool key 52 24"), "W A ");
    // On a Dvorak keyboard, J, K, L, I and U are in other positions. The keys with these letters must work, because the
    // screen shows the letters.
    EXPECT_EQ(Do("setxkbmap us -variant dvorak; xdotool key 54 55 33 42 41"), "J K L I U ");
}

TEST_F(RealWindowTest, AKeyIsHeldUntilItIsLetGo) {
    // The layout changes while the key is held.
    Do("setxkbmap us; xdotool keydown 25");
    EXPECT_TRUE(input.IsHeld(Key::W));
    Do("setxkbmap fr; xdotool keyup 25");
    EXPECT_FALSE(input.IsHeld(Key::W));
    // On a French keyboard, two keys count as W. W is held until both are released.
    Do("xdotool keydown 25 keydown 52 keyup 52");
    EXPECT_TRUE(input.IsHeld(Key::W));
    Do("xdotool keyup 25");
    EXPECT_FALSE(input.IsHeld(Key::W));
}

TEST_F(RealWindowTest, ShortcutsTypeNoLetters) {
    input.wantsText = true;
    const std::string selectAll = "xdotool keydown 37 key 38 keyup 37";
    EXPECT_EQ(Do("setxkbmap us; " + selectAll), "Control SelectAll ");
    EXPECT_EQ(Do("setxkbmap ru; " + selectAll), "Control SelectAll ");
    EXPECT_EQ(Do("xdotool key 38"), "A None ") << "The letter itself must still arrive, as text.";
}

TEST_F(RealWindowTest, EscapeLeavesFullScreenBeforeItQuits) {
    if (SDL_PATCHLEVEL >= 50) GTEST_SKIP() << "sdl2-compat needs a window manager for this.";
    EXPECT_EQ(Do("xdotool key 95; sleep 0.2; xdotool key Escape"), "");  // F11
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
}

// The desktop's own shortcuts can make the window full screen, too. But a window may also cover the screen because it
// has no title bar, and the player must be able to quit.
TEST_F(RealWindowTest, EscapeQuitsAWindowThatCoversTheScreenOnlyTheSecondTime) {
    SDL_Window* const own = SDL_GL_GetCurrentWindow();
    SDL_Rect screen;
    ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
    SDL_SetWindowSize(own, screen.w, screen.h);
    EXPECT_EQ(Do("xdotool key Escape"), "");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    EXPECT_EQ(Do("xdotool key 95; sleep 0.2; xdotool key Escape"), "");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    // After a change of size, Escape must again be pressed twice.
    SDL_SetWindowSize(own, 200, 100);
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    SDL_SetWindowSize(own, screen.w + 100, screen.h + 100);
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ") << "A window from a larger screen isn't in full screen.";
    SDL_SetWindowSize(own, screen.w, screen.h);
    EXPECT_EQ(Do("xdotool key Escape"), "");
}

// On a small screen, some desktops shrink the window when it leaves full screen. Here, xdotool does that.
TEST_F(RealWindowTest, WindowIsAsLargeAfterFullScreenAsBefore) {
    if (SDL_PATCHLEVEL >= 50) GTEST_SKIP() << "sdl2-compat needs a window manager for this.";
    const auto widthAfterFullScreen = [this] {
        Do("xdotool key 95");  // F11
        Do("xdotool search --name Keys windowsize --sync 150 80; xdotool key 95");
        int width = 0;
        SDL_GetWindowSize(SDL_GL_GetCurrentWindow(), &width, nullptr);
        return width;
    };
    EXPECT_EQ(widthAfterFullScreen(), 150) << "A desktop that gives no title bar may choose the size itself.";
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 200, 100);
    Do("xprop -name Keys -f _NET_FRAME_EXTENTS 32c -set _NET_FRAME_EXTENTS 0,0,30,0");
    EXPECT_EQ(widthAfterFullScreen(), 200);
}

// A desktop that ignores the sizes that windows request. In full screen, a window is 300 pixels wide, otherwise 150.
class TilingDesktop {
public:
    TilingDesktop() {
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(m_display)).data->root;
        const uint32_t events = XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
        const auto request = xcb_change_window_attributes_checked(m_display, root, XCB_CW_EVENT_MASK, &events);
        EXPECT_EQ(xcb_request_check(m_display, request), nullptr) << "There is another desktop.";
    }
    ~TilingDesktop() {
        m_thread = {};
        xcb_disconnect(m_display);
    }

private:
    void Run(const std::stop_token& end) {
        while (!end.stop_requested()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            xcb_generic_event_t* const event = xcb_poll_for_event(m_display);
            if (event && (event->response_type & 0x7f) == XCB_CLIENT_MESSAGE) {
                const auto& message = *reinterpret_cast<xcb_client_message_event_t*>(event);
                const uint32_t width = message.data.data32[0] ? 300 : 150;  // full screen begins, or ends
                xcb_configure_window(m_display, message.window, XCB_CONFIG_WINDOW_WIDTH, &width);
                xcb_flush(m_display);
            }
            free(event);
        }
    }

    xcb_connection_t* m_display = xcb_connect(nullptr, nullptr);
    std::jthread m_thread{[this](const std::stop_token& end) { Run(end); }};
};

// If another window opens during full screen, a tiling desktop makes this one smaller. The image must not be cut off.
TEST_F(RealWindowTest, DesktopMayChooseAnotherSizeAfterFullScreen) {
    if (SDL_PATCHLEVEL >= 50) GTEST_SKIP() << "sdl2-compat needs a window manager for this.";
    Do("xprop -name Keys -f _NET_FRAME_EXTENTS 32c -set _NET_FRAME_EXTENTS 0,0,30,0");
    const TilingDesktop desktop;
    Do("xdotool key 95");  // F11
    Do("xdotool key 95");
    int width = 0;
    SDL_GetWindowSize(SDL_GL_GetCurrentWindow(), &width, nullptr);
    EXPECT_EQ(width, 150);
}

// A minimised window isn't drawn. Otherwise it would need as much computing time as a visible one.
TEST_F(RealWindowTest, WhatIsMinimisedIsNotDrawn) {
    const World& world = World::Instance();
    const auto isUnseenAfter = [&](const char* command) {
        const bool before = world.skipsDrawing;
        EXPECT_EQ(std::system(command), 0);
        for (int wait = 0; wait < 1000 && world.skipsDrawing == before; ++wait) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            window.BeginFrame();
        }
        return world.skipsDrawing;
    };
    EXPECT_TRUE(isUnseenAfter("xdotool search --name Keys windowunmap"));
    EXPECT_FALSE(isUnseenAfter("xdotool search --name Keys windowmap"));
    // Some window managers report a maximised window as hidden when it is minimised.
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
    window.BeginFrame();
    EXPECT_TRUE(world.skipsDrawing);
}

// A player may drag the window to a second screen that is exactly as large as its content.
TEST_F(RealWindowTest, WindowWithTitleBarIsNotInFullScreen) {
    SDL_Rect screen;
    ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), screen.w, screen.h);
    Do("xprop -name Keys -f _NET_FRAME_EXTENTS 32c -set _NET_FRAME_EXTENTS 0,0,30,0");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    // Some window managers enlarge the window before they remove its title bar.
    Do("xdotool search --name Keys windowmove --sync 0 0");
    EXPECT_EQ(Do("xdotool key Escape"), "");
}

// A display with a touch screen, and with none of the machine's own devices. The driver "inputtest" receives its input
// through sockets in the folder {0}: see `man inputtestdrv`.
constexpr const char* kTouchScreen = R"(
    Section "ServerFlags"
        Option "AutoAddDevices" "off"
        Option "AutoAddGPU" "off"
    EndSection
    Section "Device"
        Identifier "screen"
        Driver "dummy"
    EndSection
    Section "InputDevice"
        Identifier "touch"
        Driver "inputtest"
        Option "DeviceType" "Touch"
        Option "TouchCount" "5"
        Option "SocketPath" "{0}/touch"
    EndSection
    Section "InputDevice"
        Identifier "keys"
        Driver "inputtest"
        Option "DeviceType" "Keyboard"
        Option "SocketPath" "{0}/keys"
    EndSection
    Section "ServerLayout"
        Identifier "all"
        InputDevice "touch" "CorePointer"
        InputDevice "keys" "CoreKeyboard"
    EndSection)";

class TouchScreenTest : private TemporaryFolder, public RealWindowTest {
protected:
    // Not in TMPDIR, because a socket's path has at most 107 characters, and the server's command allows no spaces.
    TouchScreenTest() : TemporaryFolder("/tmp"), RealWindowTest(Server(path().string())) {
        sockaddr_un address = {AF_UNIX, {}};
        (path() / "touch").string().copy(address.sun_path, sizeof address.sun_path - 1);
        EXPECT_EQ(connect(m_driver, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        Ask({12, 0, 1});  // the protocol's version
    }
    ~TouchScreenTest() override { close(m_driver); }

    // Touches the middle of the screen, or lifts the finger.
    void Touch(bool isDown) {
        const struct {
            uint32_t size = sizeof(*this), type = 6, finger = 0, phase;
            uint32_t hasRawValues = 0;
            uint8_t validValues[8] = {3};
            double values[128] = {0x8000, 0x8000};
        } touch = {.phase = isDown ? 18U : 20U};  // XI_TouchBegin, XI_TouchEnd
        EXPECT_EQ(write(m_driver, &touch, sizeof touch), ssize_t{sizeof touch});
        Ask({8, 1});  // waits until the server has handled the touch
    }

private:
    static std::string Server(const std::string& folder) {
        std::ofstream(folder + "/config") << Format(kTouchScreen, folder);
        // Without -configdir, the server would also use the graphics card if the machine's settings describe it.
        return Format("/usr/lib/xorg/Xorg -novtswitch -sharevts -config {0}/config -configdir {0} -logfile {0}/log",
                      folder);
    }

    // Sends a request, and waits for the response, which has the same size.
    void Ask(std::vector<uint32_t> request) {
        const size_t size = request.size() * sizeof(uint32_t);
        EXPECT_EQ(write(m_driver, request.data(), size), static_cast<ssize_t>(size));
        EXPECT_EQ(recv(m_driver, request.data(), size, MSG_WAITALL), static_cast<ssize_t>(size));
    }

    int m_driver = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// While the mouse is captured, X11 doesn't report that a finger is lifted. A player would run on until the match ends.
TEST_F(TouchScreenTest, MouseIsCapturedOnlyWhileNoFingerIsDown) {
    Touch(true);
    Do("xdotool click 3");
    EXPECT_EQ(input.touches().size(), 1u);
    Touch(false);
    Do("true");
    EXPECT_EQ(input.touches().size(), 0u);
    // The mouse still moves the stick when it leaves the window.
    Do("xdotool mousedown 1");
    Do("xdotool mousemove 0 0");
    EXPECT_LT(input.pointer().x, 0);
    Do("xdotool mouseup 1");
    EXPECT_EQ(input.touches().size(), 0u);
}

}  // namespace
}  // namespace hc
