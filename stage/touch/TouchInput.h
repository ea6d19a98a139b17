// What fingers and keys do, frame by frame. The window reports each event; everybody else reads how things stand in
// this frame. Positions are in pixels of the screen, from its lower left corner. A mouse is a finger, too, while its
// left button is down.
//
//     input.BeginFrame();         then the events, then World::Frame
//
// Nothing gets lost: a finger that comes and goes between two frames begins in the first and ends in the second.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Singleton.h"
#include "stage/maths/Vector.h"

namespace hc {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
HC_ENUM_NAMES(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

// The keys that the game asks for, and those that edit a text.
enum class Key {
    None,
    A,
    C,
    D,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    S,
    U,
    V,
    W,
    X,
    Space,
    Return,
    Escape,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    Shift,
    Control,
    MouseLeft,
    MouseRight,
    MouseMiddle,
    Alt
};
HC_ENUM_NAMES(Key, None, A, C, D, G, H, I, J, K, L, M, N, O, P, S, U, V, W, X, Space, Return, Escape, Backspace, Delete,
              Left, Right, Up, Down, Home, End, Tab, Shift, Control, MouseLeft, MouseRight, MouseMiddle, Alt)

struct Touch {
    int finger = 0;  // the lowest number that was free when it came
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
    Vector2 delta;  // since the last frame, or since it came
    float pressure = 1;
};

class TouchInput : public Singleton<TouchInput> {
public:
    // --- for the window. `device` is whatever number the device gives a finger.
    void BeginFrame();
    void TouchDown(int64_t device, Vector2 position, float pressure = 1);
    void TouchMoved(int64_t device, Vector2 position, float pressure = 1);
    void TouchUp(int64_t device, bool isCancelled = false);
    void PointerMoved(Vector2 position) { m_pointer = position; }
    void WheelTurned(float notches) { m_wheel += notches; }
    void KeyChanged(Key key, bool isDown);  // a held key that repeats goes down again
    void FocusLost();                       // all keys go up
    void TextTyped(std::string_view text) { m_strokes.push_back({Key::None, std::string(text)}); }

    // --- for everybody, in order of coming
    const std::vector<Touch>& touches() const { return m_touches; }
    Vector2 pointer() const { return m_pointer; }  // the mouse, or the last finger
    float wheel() const { return m_wheel; }        // notches in this frame, away from the hand
    bool IsHeld(Key key) const { return Contains(m_held, key); }
    bool WentDown(Key key) const { return Contains(m_down, key); }
    bool WentUp(Key key) const { return Contains(m_up, key); }
    bool WasPressed(Key key) const { return Contains(m_pressed, key); }  // went down, and not as a repeat
    // What a field hears, as it came: a key that went down, or else a text.
    struct Stroke {
        Key key = Key::None;
        std::string text;  // UTF-8
    };
    const std::vector<Stroke>& strokes() const { return m_strokes; }

    // Somebody waits for text: a phone shows its keyboard.
    bool wantsText = false;
    // UTF-8: the word on which an input method is still at work. When somebody takes it away, the method begins anew.
    std::string unfinishedText;
    Vector2 caretHead, caretFoot;  // on the screen: the method opens its choice of words there

    // While it is off, no touches come through; those that were there are cancelled.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);

private:
    struct Finger {
        int64_t device;
        int number;
        bool isNew;     // nobody has seen it begin yet
        bool hasEnded;  // and what follows waits for the next frame
        bool isCancelled;
    };

    static bool Contains(const std::vector<Key>& keys, Key key);
    Finger* Find(int64_t device);
    Touch& TouchOf(const Finger& finger);

    std::vector<Finger> m_fingers;  // beside m_touches, in the same order
    std::vector<Touch> m_touches;
    Vector2 m_pointer;
    float m_wheel = 0;
    std::vector<Key> m_held, m_down, m_pressed, m_up;
    std::vector<Stroke> m_strokes;
    bool m_isEnabled = true;
};

}  // namespace hc
