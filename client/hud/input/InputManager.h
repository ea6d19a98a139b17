// The raw input of a match, collected once a frame: where the stick points, which of the five buttons are held, and
// what fingers do on the screen. It decides nothing: InputReader makes commands of it, and shows listen for a tap.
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

    // Positions are pixels of the screen. Whoever clears `pass` keeps the event from those after him.
    class IListener : public Listener {
    public:
        virtual void OnPress(int touchId, Vector2 position, bool isDown, bool& pass) {}
        virtual void OnClick(int touchId, Vector2 position, bool& pass) {}
        virtual void OnDrag(int touchId, Vector2 position, Vector2 delta, bool& pass) {}
        virtual void OnDragEnd(int touchId) {}
    };

    // Without a controller, stick and buttons stay as they were.
    void Update(UController* controller);
    // Lets go of stick and buttons.
    void Reset();
    // After a match: also forgets the listeners and the stick.
    void Clear();

    void AddListener(IListener* listener);
    void RemoveListener(IListener* listener);
    void RemoveAllListener() { mLstListener.clear(); }

    // A touch screen has nothing to shake.
    void SetGamepadShake() {}

    Vector2 HvDirection;  // at most 1 long; zero for none
    Ref<UIJoystick> UiJoystick;
    ButtonStates CmdBtnClicked{};

private:
    struct InputTouchStatus {
        Vector2 Touchbegin;
        Vector2 Lasttouch;  // of the last drag event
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
    std::array<InputTouchStatus, PROC_TOUCH_COUNT> mArTouchBegin;  // by finger
};

}  // namespace hc
