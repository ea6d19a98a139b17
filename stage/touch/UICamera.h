// Dispatches touches and keys to the widgets. It belongs on the object of the camera that draws them. A hit test finds
// the uppermost collider under a touch, by the order in which widgets are drawn, and ignores what a panel clips. The
// object that was pressed receives that finger's events until the finger is lifted.
//
// A finger moves a little while it taps. So on a button, a press remains a tap for longer than elsewhere. If the button
// can be dragged or scrolls a list, the press becomes a drag after 22 pixels, on a screen 1080 pixels high. Otherwise
// it always remains a tap, and clicks if the finger is lifted on the same button. This doesn't apply to a button that
// fills the screen, since a finger may cross it for another purpose, such as to push a stick.
//
// A tap must not hit a button that has only just appeared, since people tap faster than they read:
//  - If another button has replaced the one that was tapped last, taps at that position don't click it until the player
//    has paused long enough to read it. Buttons are told apart by name and words. But if a button in the same window
//    says exactly the same as the one before, like "Claim" in the next row of a list, he has read it.
//  - This doesn't apply to other objects than buttons, such as a dialogue that is tapped to continue.
//  - The second tap of a double click doesn't count if the first one has brought another object to that position, such
//    as a wait screen that covers the button.
// All other taps count, however quick they are. OnPress is always called immediately.
//
// Screen positions are in pixels from the lower left corner.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "stage/draw/DrawList.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/TouchInput.h"

namespace hc {

class BoxCollider;

// The state of a finger that touches the widgets.
struct UITouch {
    int finger = 0;
    Vector2 position;
    Vector2 delta;  // movement since the last frame
    Vector2 way;    // movement since the finger touched down
    bool isDragging = false;
    double beganAt = 0;
    bool isBlind = false;      // the player can't have seen yet what he pressed
    Ref<SceneObject> pressed;  // object on which the finger touched down
    Ref<SceneObject> dragged;  // object that receives the drag; an OnDragStart may replace it
    Ref<SceneObject> current;  // object under the finger now
    Ref<SceneObject> last;     // object under the finger in the last frame
};

class UICamera : public Component {
public:
    // The UICamera that was the last to be created or to dispatch touches. nullptr if there is none.
    static UICamera* Current() { return s_current.get(); }

    bool multiTouch = false;  // false: a second finger is ignored while the first is down
    float dragDistance = 12;  // a press becomes a drag after so many pixels, on a screen 1080 pixels high; see above

    // Dispatches this frame's touches and keys. Further calls in the same frame do nothing. OnUpdate calls it; code
    // that runs earlier in the frame and already needs the state of its buttons can call it first.
    void Dispatch();
    // Returns whether a finger that pressed the object is still down.
    bool IsHolding(const SceneObject& object) const;
    // Returns whether a finger that pressed the object is still on it, and hasn't begun a drag.
    bool IsTapping(const SceneObject& object) const;
    // Returns whether a finger drags a copy of the object, or something else in its place.
    bool IsDraggingCopyOf(const SceneObject& object) const;
    // Prevents this finger's touch from clicking anything. For code that has recognised the touch as a gesture.
    void CancelTap(int finger);

    // The touch that is being dispatched, or the last one.
    UITouch& touch() { return m_touch; }
    Vector2 lastTouchPosition() const { return m_touch.position; }
    SceneObject* lastHit() const { return m_lastHit.get(); }  // object under that touch

    struct Hit {
        BoxCollider* collider;
        DrawOrder order;
        Vector3 point;  // in the world
    };
    std::optional<Hit> Pick(Vector2 screenPosition) const;
    // Returns whether a tap at this position would be ignored for now, because the player can't have seen yet what is
    // there.
    bool IsUnseen(Vector2 screenPosition) const;
    // Projects a screen position onto the plane that faces the camera and contains `point`. Both `point` and the result
    // are in the world.
    Vector3 PointOnPlane(Vector2 screenPosition, const Vector3& point) const;

    // The object with the keyboard focus. Select(nullptr) clears it.
    SceneObject* selected() const { return m_selected.get(); }
    void Select(SceneObject* object);

protected:
    void OnCreated() override { s_current = this; }
    void OnUpdate(const StageTime& time) override { Dispatch(); }
    void OnDisabled() override;

private:
    // Tells buttons apart by the object's name and the words on the button. Numbers count only on buttons without
    // words, such as those for seats. A number beside words may change, as a price does.
    struct Look {
        std::string name, words, numbers;
    };

    static Look LookOf(const SceneObject& object);
    SceneObject* ObjectAt(Vector2 screenPosition) const;
    void ReleaseLost();
    void Follow(const Touch& touch);
    void PlaceAt(Vector2 position);
    bool IsStillTap() const;
    void Press();
    void Drag();
    void Release(bool isCancelled);
    void Click(const UITouch& touch);
    bool IsCovered(const SceneObject& target) const;
    void TellKeys();

    static inline Ref<UICamera> s_current;

    std::vector<UITouch> m_touches;  // one for each finger that is down
    UITouch m_touch;
    struct LastClick {
        Vector2 position;
        Ref<SceneObject> object;
        Ref<const SceneObject> window;  // the screen or popup that contains it
        Look look;
        bool wasCovered = false;  // something covered the object after the click
        double clickedAt = 0;
        double tappedAt = 0;  // last tap at this position, whether it clicked or not
    };
    std::optional<LastClick> m_lastClick;  // the object that was clicked last
    Ref<SceneObject> m_lastHit;
    Ref<SceneObject> m_selected;
    std::optional<uint64_t> m_dispatchedFrame;
};

}  // namespace hc
