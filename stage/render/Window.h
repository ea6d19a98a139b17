// The window that shows the game, with its context for drawing, and the way by which fingers, mouse and keys reach
// TouchInput. A hidden one needs no display: it draws pictures on any machine. While there is a window, a device
// doesn't go to sleep by itself, and the game goes on when another window lies above.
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

    // Becomes the world's draw backend. Throws Error when there is no display, or none that can draw.
    Window(const std::string& title, int width, int height, Kind kind = Kind::Visible);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Reads what has happened since the last frame. False when the player has closed the window.
    bool BeginFrame();
    double SecondsSinceLastFrame();
    // Waits as long as World::framesPerSecond asks for. But a finger, button or key that comes or goes has a frame at
    // once: the player would feel the wait.
    void Present();

    GlBackend& backend() { return *m_backend; }
    // Stands for the window in lists of all windows. Wayland knows none.
    void set_icon(Picture icon);

    // Width by height of the slimmest picture, and of the widest. Beyond that a window has dark edges.
    float minAspect = 0;
    float maxAspect = 1000;

private:
    void FollowSize();
    void ToggleFullScreen();
    // False when it ends the window.
    bool Handle(const SDL_Event& event);
    void HandleTouch(const SDL_Event& event);
    void HandleKey(const SDL_Event& event);
    void FollowTextInput();
    // In pixels from the lower left corner.
    Vector2 PointAt(float fromLeft, float fromTop) const;
    // Where such a point lies, as events count it.
    Vector2 PlaceOf(Vector2 point) const;

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    std::unique_ptr<GlBackend> m_backend;
    Vector2 m_size;  // as events count it
    uint64_t m_lastFrame = 0;
    uint64_t m_lastPicture = 0;
    // Before it filled the screen.
    bool m_wasMaximised = false;
    int m_left = 0, m_top = 0, m_titleBar = 0;
    FramePace m_pace;
    std::vector<SDL_Event> m_events;  // that came while it waited
    std::map<int, Key> m_keys;        // that are down, by their places on the keyboard
    Vector2 m_caretFoot;              // as events count it
    bool m_isComposing = false;       // an input method has shown a text that isn't finished
};

}  // namespace hc
