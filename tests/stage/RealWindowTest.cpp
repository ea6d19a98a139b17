// Tests a real window with real keys. The numbers are key codes, which stand for positions on the keyboard.
#include <SDL_video.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

#include "StageTest.h"
#include "stage/render/Window.h"
#include "stage/touch/TouchInput.h"

namespace hc {
namespace {

// Starts a display of its own, where nobody else types.
class VirtualDisplay {
public:
    VirtualDisplay() {
        int number = 0;
        EXPECT_EQ(fscanf(m_server, "%d %d", &m_serverId, &number), 2);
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
    FILE* m_server = popen("echo $$; exec Xvfb -displayfd 1 -noreset 2>/dev/null", "r");
    int m_serverId = 0;
};

class RealWindowTest : public StageTest {
protected:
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
    EXPECT_EQ(Do("xdotool key F11; sleep 0.2; xdotool key Escape"), "");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
}

// The desktop's own shortcuts can make the window full screen, too. But a window may also cover the screen because it has
// no title bar, and the player must be able to quit.
TEST_F(RealWindowTest, EscapeQuitsAWindowThatCoversTheScreenOnlyTheSecondTime) {
    SDL_Window* const own = SDL_GL_GetCurrentWindow();
    SDL_Rect screen;
    ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
    SDL_SetWindowSize(own, screen.w, screen.h);
    EXPECT_EQ(Do("xdotool key Escape"), "");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    EXPECT_EQ(Do("xdotool key F11; sleep 0.2; xdotool key Escape"), "");
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    // After a change of size, Escape must again be pressed twice.
    SDL_SetWindowSize(own, 200, 100);
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ");
    SDL_SetWindowSize(own, screen.w + 100, screen.h + 100);
    EXPECT_EQ(Do("xdotool key Escape"), "Escape ") << "A window from a larger screen isn't in full screen.";
    SDL_SetWindowSize(own, screen.w, screen.h);
    EXPECT_EQ(Do("xdotool key Escape"), "");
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

}  // namespace
}  // namespace hc
