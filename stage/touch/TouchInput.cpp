/*
 * Collects the events between two calls of BeginFrame into the state that a frame's readers see.
 * m_fingers and m_touches are parallel: entry i of both describes one finger, so they must grow
 * and shrink together. A touch stays listed after TouchUp until a later BeginFrame removes it.
 */
#include "stage/touch/TouchInput.h"

#include <algorithm>

namespace hc {

void TouchInput::BeginFrame() {
    m_wheel = 0;
    // Runs backwards, so that erasing entry i doesn't shift those still to be visited.
    for (size_t i = m_touches.size(); i-- > 0;) {
        Finger& finger = m_fingers[i];
        Touch& touch = m_touches[i];
        touch.delta = {};
        finger.isNew = false;
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            m_touches.erase(m_touches.begin() + static_cast<std::ptrdiff_t>(i));
            m_fingers.erase(m_fingers.begin() + static_cast<std::ptrdiff_t>(i));
        } else if (finger.hasEnded) {
            // TouchUp left a tap within one frame at Began. It ends here, and the next BeginFrame
            // removes it.
            touch.phase = finger.isCancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
        } else {
            touch.phase = TouchPhase::Stationary;
        }
    }
    m_down.clear();
    m_pressed.clear();
    m_up.clear();
    m_strokes.clear();
}

void TouchInput::TouchDown(int64_t device, Vector2 position, float pressure) {
    m_pointer = position;
    // Find skips lifted fingers, so a device can land again while its last touch is still listed.
    if (!m_isEnabled || Find(device)) return;
    // If 0 and 2 are taken, the new finger gets 1.
    int number = 0;
    const auto isTaken = [&number](const Finger& finger) { return finger.number == number; };
    while (std::any_of(m_fingers.begin(), m_fingers.end(), isTaken)) ++number;
    m_fingers.push_back({device, number, true, false, false});
    m_touches.push_back({number, TouchPhase::Began, position, {}, pressure});
}

void TouchInput::TouchMoved(int64_t device, Vector2 position, float pressure) {
    m_pointer = position;
    Finger* const finger = Find(device);
    if (!finger) return;
    Touch& touch = TouchOf(*finger);
    // Adds up the moves of a frame: x from 10 to 13 to 18 gives 8.
    touch.delta += position - touch.position;
    touch.position = position;
    touch.pressure = pressure;
    if (!finger->isNew) touch.phase = TouchPhase::Moved;
}

void TouchInput::TouchUp(int64_t device, bool isCancelled) {
    Finger* const finger = Find(device);
    if (!finger) return;
    finger->hasEnded = true;
    finger->isCancelled = isCancelled;
    if (!finger->isNew) TouchOf(*finger).phase = isCancelled ? TouchPhase::Cancelled : TouchPhase::Ended;
}

void TouchInput::KeyChanged(Key key, bool isDown) {
    // Removing the key first keeps it in m_held at most once, even when it repeats.
    const bool wasHeld = std::erase(m_held, key) > 0;
    if (isDown && !wasHeld) m_pressed.push_back(key);
    if (isDown) {
        m_held.push_back(key);
        // Decides this now, because Control may change again before the frame ends.
        m_strokes.push_back({key == Key::A && IsHeld(Key::Control) ? Key::SelectAll : key, {}});
    }
    (isDown ? m_down : m_up).push_back(key);
}

void TouchInput::FocusLost() {
    // Loops over a copy, because KeyChanged erases from m_held.
    for (const Key key : std::vector<Key>(m_held)) KeyChanged(key, false);
}

void TouchInput::set_enabled(bool enabled) {
    m_isEnabled = enabled;
    if (enabled) return;
    for (const Finger& finger : std::vector<Finger>(m_fingers)) TouchUp(finger.device, true);
}

bool TouchInput::Contains(const std::vector<Key>& keys, Key key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

TouchInput::Finger* TouchInput::Find(int64_t device) {
    for (Finger& finger : m_fingers) {
        if (finger.device == device && !finger.hasEnded) return &finger;
    }
    return nullptr;
}

Touch& TouchInput::TouchOf(const Finger& finger) {
    // The finger must be an element of m_fingers, not a copy, since its address gives the index.
    return m_touches[static_cast<size_t>(&finger - m_fingers.data())];
}

}  // namespace hc
