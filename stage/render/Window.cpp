#include "stage/render/Window.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL.h>

#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "stage/device/PhoneBridge.h"
#include "stage/draw/Picture.h"
#include "stage/objects/World.h"
#include "stage/render/GlBackend.h"
#include "stage/touch/TouchInput.h"

namespace hc {

namespace {

// Identifies the mouse among the devices that touch the screen (see TouchInput). No finger has this number.
constexpr int64_t kMouse = -1;
// How many frames a second are drawn while World::isUncapped is set. That is enough to see progress, and drawing a
// frame often costs more than computing it.
constexpr int kPicturesPerSecond = 10;
// Frames a second while nothing is drawn, if the game sets no rate. Nothing else would limit them: we wait for the
// display only when it gets a new image. With only 30, the pictures of the film at the start would come late.
constexpr int kFramesWithoutImage = 120;
// How many images are drawn after an event of the window, even if they are all the same. A window that changes its size
// may lose the first ones.
constexpr int kImagesAfterEvent = 15;

Key KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_a:
            return Key::A;
        case SDLK_c:
            return Key::C;
        case SDLK_d:
            return Key::D;
        case SDLK_g:
            return Key::G;
        case SDLK_h:
            return Key::H;
        case SDLK_i:
            return Key::I;
        case SDLK_j:
            return Key::J;
        case SDLK_k:
            return Key::K;
        case SDLK_l:
            return Key::L;
        case SDLK_m:
            return Key::M;
        case SDLK_n:
            return Key::N;
        case SDLK_o:
            return Key::O;
        case SDLK_p:
            return Key::P;
        case SDLK_s:
            return Key::S;
        case SDLK_u:
            return Key::U;
        case SDLK_v:
            return Key::V;
        case SDLK_w:
            return Key::W;
        case SDLK_x:
            return Key::X;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Return;
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return Key::Shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
            return Key::Control;
        case SDLK_LALT:
            return Key::Alt;
        default:
            return Key::None;
    }
}

// W, A, S and D must lie together on every keyboard, because they move the player. So a key whose letter the game
// doesn't use counts as the key at the same place on a US keyboard. On a French keyboard, for example, Z counts as W.
Key KeyOf(const SDL_Keysym& key) {
    const Key byLetter = KeyOf(key.sym);
    const bool isLettersPlace = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return byLetter == Key::None && isLettersPlace ? KeyOf(SDLK_a + (key.scancode - SDL_SCANCODE_A)) : byLetter;
}

// Returns whether a key is pressed together with Control. Control and Alt together can stand for AltGr, which types
// letters.
bool IsShortcut(const SDL_Keysym& key) {
    return key.mod & KMOD_CTRL && !(key.mod & KMOD_ALT) && key.sym != SDLK_LCTRL && key.sym != SDLK_RCTRL;
}

// Shrinks the window if it doesn't fit onto the screen together with its borders and title bar.
void FitToScreen(SDL_Window* window) {
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
    SDL_PumpEvents();  // the size of the window's borders arrives as an event
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    if (width <= room.w && height <= room.h) return;
    width = std::min(width, room.w);
    height = std::min(height, room.h);
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
}

int TitleBarOf(SDL_Window* window) {
    SDL_PumpEvents();  // the size of the window's borders arrives as an event
    int height = 0;
    SDL_GetWindowBordersSize(window, &height, nullptr, nullptr, nullptr);
    return height;
}

// Returns whether the window is exactly as large as its screen. SDL doesn't set its flag for full screen if the
// desktop's own shortcut was used. A larger window isn't in full screen: it was moved from a larger screen. Nor is a
// window with a title bar, unless the bar lies outside the screen: then the desktop is about to remove it.
bool CoversScreen(SDL_Window* window) {
    SDL_Rect screen;
    if (SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &screen) != 0) return false;
    int left = 0, top = 0, width = 0, height = 0, titleBar = 0;
    SDL_GetWindowPosition(window, &left, &top);
    SDL_GetWindowSize(window, &width, &height);
    SDL_GetWindowBordersSize(window, &titleBar, nullptr, nullptr, nullptr);
    const bool showsTitleBar = titleBar > 0 && (left != screen.x || top != screen.y);
    return width == screen.w && height == screen.h && !showsTitleBar;
}

// SDL captures the mouse while one of its buttons is held. X11 then doesn't report that a finger is lifted. So SDL must
// not capture it while a finger is down. SDL calls this before it handles the next event, which may already be a click.
int KeepMouseFree(void*, SDL_Event* event) {
    if (event->type == SDL_FINGERDOWN) SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "0");
    return 0;
}

bool IsFingerDown() {
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
        if (SDL_GetNumTouchFingers(SDL_GetTouchDevice(i)) > 0) return true;
    }
    return false;
}

// Returns whether a finger, a button or a key went down or up. Repeats of a held key don't count.
bool IsPressOrRelease(const SDL_Event& event) {
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
        case SDL_KEYUP:
            return true;
        case SDL_KEYDOWN:
            return event.key.repeat == 0;
        default:
            return false;
    }
}

// Makes a hidden window use Mesa's software renderer. Otherwise SDL selects a device for it, the graphics chip if there
// is one, and then Mesa ignores LIBGL_ALWAYS_SOFTWARE.
void SelectSoftwareRenderer() {
    const auto getDevices = reinterpret_cast<PFNEGLQUERYDEVICESEXTPROC>(eglGetProcAddress("eglQueryDevicesEXT"));
    const auto getText = reinterpret_cast<PFNEGLQUERYDEVICESTRINGEXTPROC>(eglGetProcAddress("eglQueryDeviceStringEXT"));
    std::array<EGLDeviceEXT, 8> devices{};  // SDL asks for this many, too
    EGLint count = 0;
    if (!getDevices || !getText || !getDevices(devices.size(), devices.data(), &count)) return;
    for (int i = 0; i < count; ++i) {
        const char* const extensions = getText(devices[i], EGL_EXTENSIONS);
        if (!extensions || std::string_view(extensions).find("EGL_MESA_device_software") == std::string_view::npos)
            continue;
        SDL_SetHint("SDL_HINT_EGL_DEVICE", std::to_string(i).c_str());  // SDL has no constant for this name
        return;
    }
}

[[noreturn]] void ThrowSdlError(std::string_view what) {
    throw Error(Format("{0}: {1}", what, std::string_view(SDL_GetError())));
}

}  // namespace

Window::Window(const std::string& title, int width, int height, Kind kind) {
    const bool isHidden = kind == Kind::Hidden;
    // Overrides the player's own settings for SDL.
    if (isHidden) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (isHidden && SDL_GetHintBoolean("LIBGL_ALWAYS_SOFTWARE", SDL_FALSE)) SelectSoftwareRenderer();
    // By default, SDL reports a finger also as a mouse and, on phones, a mouse also as a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Lets the input method show its own word list, and send long texts in one piece.
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // A click that activates the window also reaches the game.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Otherwise KDE turns off all desktop effects while the game runs.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // The desktop shows this name in its list of programs that keep the screen on.
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    if (SDL_Init(SDL_INIT_VIDEO) != 0) ThrowSdlError("There is no display");
    // Without a display, SDL silently chooses a driver that shows nothing.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!isHidden && (driver == "offscreen" || driver == "dummy")) {
        SDL_Quit();
        throw Error("There is no display for a window.");
    }
    SDL_AddEventWatch(KeepMouseFree, nullptr);

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    // The window needs no depth buffer, since the draw backend has its own.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (isHidden ? 0 : SDL_WINDOW_RESIZABLE);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (m_window) m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) {
        const std::string reason = SDL_GetError();
        if (m_window) SDL_DestroyWindow(m_window);
        SDL_Quit();
        throw Error(
            Format("Can't create a window with OpenGL ES 3: {0}\n"
                   "To draw without the graphics chip, set LIBGL_ALWAYS_SOFTWARE=1.",
                   reason));
    }
    if (!isHidden) FitToScreen(m_window);
    SDL_GL_SetSwapInterval(isHidden ? 0 : 1);
    m_backend = std::make_unique<GlBackend>();
    World::Instance().drawBackend = m_backend.get();
    FollowSize();
}

Window::~Window() {
    if (World* const world = World::Existing(); world && world->drawBackend == m_backend.get())
        world->drawBackend = nullptr;
    m_backend.reset();
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_Quit();
}

void Window::set_icon(Picture icon) {
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                                    icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return;
    SDL_SetWindowIcon(m_window, surface);
    SDL_FreeSurface(surface);
}

bool Window::IsFullScreen() const {
    return !m_staysFull && (SDL_GetWindowFlags(m_window) & SDL_WINDOW_FULLSCREEN || CoversScreen(m_window));
}

void Window::ToggleFullScreen() {
    const bool wasFull = IsFullScreen();
    if (!wasFull) RememberPlace();
    m_staysFull = false;
    // SDL ends only a full screen that it has begun itself. So this first begins one.
    if (wasFull) {
        SDL_SetWindowFullscreen(m_window, SDL_WINDOW_FULLSCREEN_DESKTOP);
        // SDL or the window manager may have forgotten the window's place.
        SDL_SetWindowPosition(m_window, m_left, m_top);
        if (m_wasMaximised) SDL_MaximizeWindow(m_window);
    }
    // Keeps the desktop's resolution: changing that would move all other windows.
    SDL_SetWindowFullscreen(m_window, wasFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // A desktop that gives the window no title bar may choose its size and position itself.
    if (!wasFull || m_wasMaximised || m_titleBar == 0) return;
    // On a small screen, some desktops also maximise the window, and it becomes smaller when SDL undoes that. So this
    // requests the old size, before SDL learns the new one. If it did so later, and a tiling desktop refused, SDL would
    // still assume the old size, and the image would be cut off.
    SDL_SetWindowSize(m_window, m_width, m_height);
    // Some versions of SDL forget the title bar in full screen, and then restore the window too low. So this waits
    // until SDL knows the title bar again, and then corrects the position.
    for (int wait = 0; wait < 30 && TitleBarOf(m_window) != m_titleBar; ++wait) SDL_Delay(10);
    SDL_SetWindowPosition(m_window, m_left, m_top);
}

void Window::FollowPlace(bool hasNewSize) {
    const bool isMaximised = SDL_GetWindowFlags(m_window) & SDL_WINDOW_MAXIMIZED;
    const bool isFull = IsFullScreen();
    // If the desktop makes a maximised window full screen, SDL first reports that it isn't maximised any more, and then
    // the new size.
    if (isMaximised || (hasNewSize && !isFull)) m_wasMaximised = isMaximised;
    // Just after an event, the desktop may be about to make the window full screen.
    if (!isFull && m_imagesDue == 0) RememberPlace();
}

void Window::RememberPlace() {
    SDL_GetWindowPosition(m_window, &m_left, &m_top);
    SDL_GetWindowSize(m_window, &m_width, &m_height);
    SDL_GetWindowBordersSize(m_window, &m_titleBar, nullptr, nullptr, nullptr);
}

void Window::FollowSize() {
    int width = 0, height = 0;
    SDL_GetWindowSize(m_window, &width, &height);
    const Vector2 size = {static_cast<float>(width), static_cast<float>(height)};
    const bool hasNewSize = std::exchange(m_size, size) != size;
    if (hasNewSize) m_staysFull = false;
    FollowPlace(hasNewSize);
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    m_backend->windowSize = {static_cast<float>(width), static_cast<float>(height)};
    // At least one pixel: if the image had no height, widgets would get invalid positions, and keep them.
    const int tallest = minAspect > 0 ? std::max(static_cast<int>(static_cast<float>(width) / minAspect), 1) : height;
    const int widest = static_cast<int>(static_cast<float>(height) * maxAspect);
    m_backend->letterbox = {static_cast<float>(std::max(width - widest, 0) / 2),
                            static_cast<float>(std::max(height - tallest, 0) / 2)};
    World& world = World::Instance();
    const bool isOwn = world.resolution.x < 1 || world.resolution.y < 1;
    world.screenSize = isOwn ? m_backend->windowSize - 2 * m_backend->letterbox : world.resolution;
}

bool Window::BeginFrame() {
    TouchInput& input = TouchInput::Instance();
    World& world = World::Instance();
    input.BeginFrame();
    FollowTextInput();
    bool isOpen = !world.wantsToQuit;
    for (const SDL_Event& event : std::exchange(m_events, {})) isOpen &= Handle(event);
    SDL_Event event;
    while (SDL_PollEvent(&event)) isOpen &= Handle(event);
    if (SDL_IsTextInputActive()) {
        m_isComposing = !input.compositionText.empty();
    } else {
        input.compositionText.clear();  // arrived after text input had ended
    }
    // Some window managers report a maximised window as hidden when it is minimised.
    world.isMinimised = SDL_GetWindowFlags(m_window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
    PhoneBridge::Instance().Deliver();
    FollowSize();
    const uint64_t now = SDL_GetPerformanceCounter(), second = SDL_GetPerformanceFrequency();
    const bool isTooSoon = world.isUncapped && now - m_lastPicture < second / kPicturesPerSecond;
    world.skipsDrawing = world.isMinimised || isTooSoon;
    // An image that doesn't change is drawn once a second, in case the window has lost it.
    m_backend->skipsRepeats = !world.isUncapped && m_imagesDue == 0 && now - m_lastPicture < second;
    return isOpen;
}

// Starts or stops text input, and with it a phone's keyboard, as TouchInput::wantsText demands.
void Window::FollowTextInput() {
    TouchInput& input = TouchInput::Instance();
    const bool isTaken = m_isComposing && input.compositionText.empty();
    if (SDL_IsTextInputActive() && (!input.wantsText || isTaken)) {
        // If text input must start again, it does so in the next frame. Until then, the input method may still send its
        // unfinished word, which is ignored.
        SDL_StopTextInput();
        return;
    }
    if (!input.wantsText) return;
    const Vector2 head = PlaceOf(input.caretHead), foot = PlaceOf(input.caretFoot);
    if (foot != m_caretFoot) {
        m_caretFoot = foot;
        const SDL_Rect caret = {static_cast<int>(head.x), static_cast<int>(head.y), 1,
                                static_cast<int>(foot.y - head.y)};
        SDL_SetTextInputRect(&caret);
    }
    if (SDL_IsTextInputActive()) return;
    SDL_StartTextInput();
    if (!m_isComposing) return;
    // The text field has already inserted the unfinished word. If the input method has also sent it since, this drops
    // the second copy.
    SDL_PumpEvents();
    SDL_FlushEvent(SDL_TEXTINPUT);
}

bool Window::Handle(const SDL_Event& event) {
    TouchInput& input = TouchInput::Instance();
    const bool wasShortcut = std::exchange(m_isShortcut, false);
    switch (event.type) {
        case SDL_QUIT:
            return false;
        case SDL_APP_WILLENTERBACKGROUND:
            World::Instance().paused(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            World::Instance().paused(false);
            break;
        case SDL_WINDOWEVENT:
            m_imagesDue = kImagesAfterEvent;
            if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) break;
            input.FocusLost();
            m_keys.clear();
            input.TouchUp(kMouse, true);  // cancels the touch, since we might miss the button's release
            break;
        case SDL_TEXTINPUT:
            // In some layouts, such as the Russian one, Ctrl+A also types a letter. It would replace the selected text.
            if (!wasShortcut) input.TextTyped(event.text.text);
            break;
        case SDL_TEXTEDITING:
            input.compositionText = event.edit.text;
            break;
        case SDL_TEXTEDITING_EXT:
            input.compositionText = event.editExt.text;
            SDL_free(event.editExt.text);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            m_isShortcut = event.type == SDL_KEYDOWN && IsShortcut(event.key.keysym);
            HandleKey(event);
            break;
        default:
            HandleTouch(event);
            break;
    }
    return true;
}

Vector2 Window::PointAt(float fromLeft, float fromTop) const {
    const Vector2 size = World::Instance().screenSize;
    const Vector2& window = m_backend->windowSize;
    const Vector2 edge = {m_backend->letterbox.x / window.x, m_backend->letterbox.y / window.y};
    return {(fromLeft - edge.x) / (1 - 2 * edge.x) * size.x, (1 - edge.y - fromTop) / (1 - 2 * edge.y) * size.y};
}

Vector2 Window::PlaceOf(Vector2 point) const {
    const Vector2 size = World::Instance().screenSize;
    const Vector2 &window = m_backend->windowSize, &edge = m_backend->letterbox;
    const float fromLeft = edge.x + point.x / size.x * (window.x - 2 * edge.x);
    const float fromBottom = edge.y + point.y / size.y * (window.y - 2 * edge.y);
    return {fromLeft / window.x * m_size.x, (1 - fromBottom / window.y) * m_size.y};
}

void Window::HandleTouch(const SDL_Event& event) {
    TouchInput& input = TouchInput::Instance();
    const auto mouseAt = [&](int x, int y) {
        return PointAt(static_cast<float>(x) / m_size.x, static_cast<float>(y) / m_size.y);
    };
    if (!IsFingerDown()) SDL_SetHint(SDL_HINT_MOUSE_AUTO_CAPTURE, "1");  // ends what KeepMouseFree has begun
    const SDL_TouchFingerEvent& finger = event.tfinger;
    switch (event.type) {
        case SDL_FINGERDOWN:
            input.TouchDown(finger.fingerId, PointAt(finger.x, finger.y), finger.pressure);
            break;
        case SDL_FINGERMOTION:
            input.TouchMoved(finger.fingerId, PointAt(finger.x, finger.y), finger.pressure);
            break;
        case SDL_FINGERUP:
            input.TouchUp(finger.fingerId);
            break;
        case SDL_MOUSEWHEEL:
            input.WheelTurned(static_cast<float>(event.wheel.y));
            break;
        case SDL_MOUSEMOTION:
            input.PointerMoved(mouseAt(event.motion.x, event.motion.y));
            if (event.motion.state & SDL_BUTTON_LMASK)
                input.TouchMoved(kMouse, mouseAt(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
            if (event.button.button == SDL_BUTTON_RIGHT) input.KeyChanged(Key::MouseRight, isDown);
            if (event.button.button == SDL_BUTTON_MIDDLE) input.KeyChanged(Key::MouseMiddle, isDown);
            if (event.button.button != SDL_BUTTON_LEFT) break;
            input.KeyChanged(Key::MouseLeft, isDown);
            if (isDown) {
                input.TouchDown(kMouse, mouseAt(event.button.x, event.button.y));
            } else {
                input.TouchUp(kMouse);
            }
            break;
        }
        default:
            break;
    }
}

void Window::HandleKey(const SDL_Event& event) {
    TouchInput& input = TouchInput::Instance();
    const SDL_Keysym& pressed = event.key.keysym;
    const int place = pressed.scancode;
    if (event.type == SDL_KEYDOWN) {
        // Escape only ends the full-screen mode. The game doesn't receive this press, because two presses quit it.
        const bool endsFullScreen = pressed.sym == SDLK_ESCAPE && IsFullScreen();
        const Key key = m_keys.try_emplace(place, endsFullScreen ? Key::None : KeyOf(pressed)).first->second;
        if (key != Key::None) input.KeyChanged(key, true);
        return;
    }
    // Looks up which Key was reported when this key went down, because the keyboard layout may have changed since. That
    // Key stays down while another held key counts as the same one.
    const auto released = m_keys.extract(place);
    if (released.empty()) return;
    if (released.mapped() == Key::None) {
        // Toggles full screen when the key is released: some window managers take the keyboard focus away during the
        // change, and a key that is still down would then be pressed again.
        if (pressed.sym == SDLK_F11) ToggleFullScreen();
        if (pressed.sym == SDLK_ESCAPE && IsFullScreen()) {
            ToggleFullScreen();
            FollowSize();
            m_staysFull = CoversScreen(m_window);
        }
        return;
    }
    const auto isSame = [&released](const auto& held) { return held.second == released.mapped(); };
    if (std::ranges::none_of(m_keys, isSame)) input.KeyChanged(released.mapped(), false);
}

double Window::SecondsSinceLastFrame() {
    const uint64_t now = SDL_GetPerformanceCounter();
    const uint64_t ticks = m_lastFrame ? now - m_lastFrame : 0;
    m_lastFrame = now;
    return static_cast<double>(ticks) / static_cast<double>(SDL_GetPerformanceFrequency());
}

void Window::Present() {
    const World& world = World::Instance();
    const bool hasNewImage = !world.skipsDrawing && m_backend->imageCount() != m_shownImage;
    if (hasNewImage) {
        SDL_GL_SwapWindow(m_window);
        m_shownImage = m_backend->imageCount();
        m_lastPicture = SDL_GetPerformanceCounter();
        m_imagesDue = std::max(m_imagesDue - 1, 0);
    }
    int most = world.framesPerSecond;
    if (most <= 0 && !hasNewImage) most = kFramesWithoutImage;
    if (most <= 0 || world.isUncapped) return;
    const uint64_t second = SDL_GetPerformanceFrequency();
    const uint64_t next = m_pace.NextFrame(SDL_GetPerformanceCounter(), second / most);
    for (uint64_t now = 0; (now = SDL_GetPerformanceCounter()) < next;) {
        SDL_Event event;
        if (!SDL_WaitEventTimeout(&event, static_cast<int>((next - now) * 1000 / second))) return;
        m_events.push_back(event);
        if (IsPressOrRelease(event)) return m_pace.BeginEarly();
    }
}

}  // namespace hc
