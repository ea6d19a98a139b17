// The state of fingers, mouse and keys in the current frame. The window reports each event, and all other code reads
// the state. Positions are in pixels from the lower left corner of the screen. The mouse counts as a finger while its
// left button is down.
//
//     input.BeginFrame();         then the events, then World::Frame
//
// No touch gets lost: a finger that comes and goes between two frames begins in the next frame and ends in the one
// after.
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

// The keys that the game uses, and those that edit a text.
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
    Alt,
    SelectAll  // only in strokes: A, pressed while Control was held
};
HC_ENUM_NAMES(Key, None, A, C, D, G, H, I, J, K, L, M, N, O, P, S, U, V, W, X, Space, Return, Escape, Backspace, Delete,
              Left, Right, Up, Down, Home, End, Tab, Shift, Control, MouseLeft, MouseRight, MouseMiddle, Alt, SelectAll)

struct Touch {
    int finger = 0;  // lowest number that was free when the finger touched down
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
    Vector2 delta;  // movement since the last frame; in the touch's first frame, since the finger touched down
    float pressure = 1;
};

class TouchInput : public Singleton<TouchInput> {
public:
    // --- for the window. `device` identifies what touches: a finger, the mouse or a simulated finger.
    void BeginFrame();
    void TouchDown(int64_t device, Vector2 position, float pressure = 1);
    void TouchMoved(int64_t device, Vector2 position, float pressure = 1);
    void TouchUp(int64_t device, bool isCancelled = false);
    void PointerMoved(Vector2 position) { m_pointer = position; }
    void WheelTurned(float notches) { m_wheel += notches; }
    void KeyChanged(Key key, bool isDown);  // a held key that repeats is reported as down again
    void FocusLost();                       // all keys go up
    void TextTyped(std::string_view text) { m_strokes.push_back({Key::None, std::string(text)}); }

    // --- for all other code; lists are in the order of the events
    const std::vector<Touch>& touches() const { return m_touches; }
    Vector2 pointer() const { return m_pointer; }  // position of the mouse or the last finger
    float wheel() const { return m_wheel; }        // notches in this frame, positive: turned away from the user
    bool IsHeld(Key key) const { return Contains(m_held, key); }
    bool WentDown(Key key) const { return Contains(m_down, key); }
    bool WentUp(Key key) const { return Contains(m_up, key); }
    bool WasPressed(Key key) const { return Contains(m_pressed, key); }  // went down, not counting repeats
    // Input for a text field, in order: each stroke is a key that went down, or else a text.
    struct Stroke {
        Key key = Key::None;
        std::string text;  // UTF-8
    };
    const std::vector<Stroke>& strokes() const { return m_strokes; }

    // Set while a text field is selected. A phone then shows its keyboard.
    bool wantsText = false;
    // The word that an input method is still composing, in UTF-8. Clearing it restarts the input method.
    std::string compositionText;
    Vector2 caretHead, caretFoot;  // ends of the text cursor on the screen, for the input method's word list

    // While touches are disabled, none are reported. Disabling them cancels those that are down.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);

private:
    struct Finger {
        int64_t device;
        int number;
        bool isNew;     // has touched down in this frame
        bool hasEnded;  // was lifted; reported one frame later if isNew
        bool isCancelled;
    };

    static bool Contains(const std::vector<Key>& keys, Key key);
    Finger* Find(int64_t device);
    Touch& TouchOf(const Finger& finger);

    std::vector<Finger> m_fingers;  // parallel to m_touches
    std::vector<Touch> m_touches;
    Vector2 m_pointer;
    float m_wheel = 0;
    std::vector<Key> m_held, m_down, m_pressed, m_up;
    std::vector<Stroke> m_strokes;
    bool m_isEnabled = true;
};

}  // namespace hc
