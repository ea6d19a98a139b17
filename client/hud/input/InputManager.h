// The raw input of a match, collected once a frame: where the stick points, which of the five buttons are held, and
// what fingers do on the screen. InputReader turns stick and buttons into commands. Cutscenes (see CutsceneViews.h)
// listen for taps.
#pragma once

#include <array>
#include <vector>

#include "base/ListenerList.h"
#include "base/Singleton.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Ref.h"

namespace hc {

class UController;
class UIJoystick;
struct Touch;

class InputManager : public Singleton<InputManager> {
public:
    static constexpr size_t kButtons = 5;
    static constexpr float MIN_DRAG_PIX_OFFSET = 10;
    static constexpr size_t PROC_TOUCH_COUNT = 4;
    using ButtonStates = std::array<bool, kButtons>;

    // Positions are in pixels of the screen. A listener that sets `pass` to false keeps the event from the listeners
    // after it.
    class IListener : public Listener {
    public:
        virtual void OnPress(int touchId, Vector2 position, bool isDown, bool& pass) {}
        virtual void OnClick(int touchId, Vector2 position, bool& pass) {}
        virtual void OnDrag(int touchId, Vector2 position, Vector2 delta, bool& pass) {}
        virtual void OnDragEnd(int touchId) {}
    };

    // Reads the current input. If `controller` is nullptr, stick and buttons keep their values.
    void Update(UController* controller);
    // Releases stick and buttons.
    void Reset();
    // Call this after a match. Like Reset(), but also removes all listeners and the reference to the stick.
    void Clear();

    void AddListener(IListener* listener);
    void RemoveListener(IListener* listener);
    void RemoveAllListener() { mLstListener.clear(); }

    // Does nothing: a touch screen has no gamepad to shake.
    void SetGamepadShake() {}

    Vector2 HvDirection;  // the stick's direction, at most 1 long; zero at rest
    Ref<UIJoystick> UiJoystick;
    ButtonStates CmdBtnClicked{};

private:
    struct InputTouchStatus {
        Vector2 Touchbegin;
        Vector2 Lasttouch;  // position at the last press or drag event
        bool Dragging = false;
    };
    struct Entry {
        IListener* listener;
        std::weak_ptr<const void> life;
    };

    void Follow(const Touch& touch);
    template <class Call>
    void Raise(Call call);

    std::vector<Entry> mLstListener;
    std::array<InputTouchStatus, PROC_TOUCH_COUNT> mArTouchBegin;  // each finger's current or last touch
};

}  // namespace hc
