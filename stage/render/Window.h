// The game's window, with its OpenGL context. It passes fingers, mouse and keys on to TouchInput. A hidden window needs
// no display, so it can draw images on any machine. While there is a window, the device doesn't go to sleep by itself,
// and the game continues behind other windows.
//
//     while (window.BeginFrame()) {
//         world.Frame(window.SecondsSinceLastFrame());
//         window.Present();
//     }
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/render/FramePace.h"

struct SDL_Window;
union SDL_Event;

namespace hc {

class GlBackend;
enum class Key;
struct Picture;

class Window {
public:
    enum class Kind { Visible, Hidden };

    // Sets the world's draw backend. Throws Error if there is no display, or if it can't draw with OpenGL ES 3.
    Window(const std::string& title, int width, int height, Kind kind = Kind::Visible);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Handles all events since the last frame. Returns false when the player has closed the window, or the game wants
    // to quit.
    bool BeginFrame();
    double SecondsSinceLastFrame();
    // Shows the image if there is a new one, then waits as World::framesPerSecond demands. The wait ends early if a
    // finger, button or key goes down or up, because the player would notice the delay.
    void Present();

    GlBackend& backend() { return *m_backend; }
    // Sets the icon that stands for the window in a task bar. Has no effect on Wayland.
    void set_icon(Picture icon);

    // The smallest and the largest ratio of the image's width to its height. If the window is narrower or wider than
    // that, black bars fill the rest.
    float minAspect = 0;
    float maxAspect = 1000;

private:
    void FollowSize();
    void FollowPlace(bool hasNewSize);
    // Remembers the window's position and size, to which it returns after full screen.
    void RememberPlace();
    // Returns whether Escape leaves full screen. The game doesn't receive this press.
    bool IsFullScreen() const;
    void ToggleFullScreen();
    // Returns false if the event closes the window.
    bool Handle(const SDL_Event& event);
    void HandleTouch(const SDL_Event& event);
    void HandleKey(const SDL_Event& event);
    void FollowTextInput();
    // Converts a position in the window, from 0 to 1, to screen pixels from the lower left corner.
    Vector2 PointAt(float fromLeft, float fromTop) const;
    // Converts a position in screen pixels to the window's coordinates, in which SDL reports the mouse.
    Vector2 PlaceOf(Vector2 point) const;

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    std::unique_ptr<GlBackend> m_backend;
    Vector2 m_size;  // in window coordinates, like SDL events
    uint64_t m_lastFrame = 0;
    uint64_t m_lastPicture = 0;
    uint32_t m_shownImage = 0;                  // the backend's imageCount() when the window last got an image
    int m_imagesDue = 0;                        // how many more images are drawn, even if nothing has changed
    bool m_wasMaximised = false;                // whether the window is maximised, or was before full screen
    int m_left = 0, m_top = 0, m_titleBar = 0;  // window's position and title bar's height outside full screen
    int m_width = 0, m_height = 0;              // window's size outside full screen
    // Escape was pressed, and the window still covers the whole screen. So the game must receive the next Escape.
    bool m_staysFull = false;
    FramePace m_pace;
    std::vector<SDL_Event> m_events;  // received while Present() waited
    std::map<int, Key> m_keys;        // keys that are down, by scan code
    bool m_isShortcut = false;        // the last event was a key, pressed while Control was held
    Vector2 m_caretFoot;              // lower end of the text cursor, in window coordinates
    bool m_isComposing = false;       // an input method is composing a word
};

}  // namespace hc
