/*
 * Polls stick, buttons and touches, and turns the touches into press, click and drag events for
 * the listeners. Follow() tracks a finger's state from frame to frame, and Raise() passes an event
 * along the list until a listener stops it. Touches are handled even without a controller.
 */
#include "client/hud/input/InputManager.h"

#include <algorithm>

#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "stage/touch/TouchInput.h"

namespace hc {

void InputManager::Update(UController* controller) {
    if (controller) {
        HvDirection = UiJoystick ? UiJoystick->position / UiJoystick->radius : Vector2();
        controller->FetchBtnState(CmdBtnClicked);
    }
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    const size_t count = std::min(touches.size(), PROC_TOUCH_COUNT);
    // Follow() uses the finger number as an index into mArTouchBegin. As count is at most the
    // array's size, the check on the finger keeps that index in range.
    for (size_t i = 0; i < count && static_cast<size_t>(touches[i].finger) < count; ++i) Follow(touches[i]);
}

void InputManager::Reset() {
    HvDirection = {};
    CmdBtnClicked = {};
}

void InputManager::Clear() {
    RemoveAllListener();
    UiJoystick = nullptr;
    Reset();
}

void InputManager::AddListener(IListener* listener) {
    // Dead entries must go first. A new listener can have the address of a destroyed one, and
    // would otherwise be taken for a duplicate and not added.
    std::erase_if(mLstListener, [](const Entry& entry) { return entry.life.expired(); });
    if (std::ranges::count(mLstListener, listener, &Entry::listener) == 0) {
        mLstListener.push_back({listener, listener->life()});
    }
}

void InputManager::RemoveListener(IListener* listener) {
    std::erase_if(mLstListener, [listener](const Entry& entry) { return entry.listener == listener; });
}

// Iterates over a copy of the list, since a listener may remove itself.
template <class Call>
void InputManager::Raise(Call call) {
    bool pass = true;
    for (const Entry& entry : std::vector(mLstListener)) {
        // Checks the life right before the call, as an earlier listener may have destroyed this
        // one.
        if (pass && !entry.life.expired()) call(*entry.listener, pass);
    }
}

void InputManager::Follow(const Touch& touch) {
    InputTouchStatus& status = mArTouchBegin[static_cast<size_t>(touch.finger)];
    const int finger = touch.finger;
    const Vector2 place = touch.position;
    if (touch.phase == TouchPhase::Began) {
        Raise([&](IListener& listener, bool& pass) { listener.OnPress(finger, place, true, pass); });
        status = {.Touchbegin = place, .Lasttouch = place};
    }
    if (touch.phase == TouchPhase::Ended) {
        if (std::exchange(status.Dragging, false)) {
            Raise([&](IListener& listener, bool&) { listener.OnDragEnd(finger); });
        } else {
            Raise([&](IListener& listener, bool& pass) { listener.OnClick(finger, place, pass); });
        }
        return;
    }
    if (Distance(status.Touchbegin, place) > MIN_DRAG_PIX_OFFSET) status.Dragging = true;
    if (!status.Dragging) return;
    // A finger that moves from x = 100 to 106 raises nothing. At 112 it is more than 10 pixels
    // from its start, and the first delta is the full 12, since Lasttouch was still the start.
    const Vector2 delta = place - std::exchange(status.Lasttouch, place);
    Raise([&](IListener& listener, bool& pass) { listener.OnDrag(finger, place, delta, pass); });
}

}  // namespace hc
