// Dispatches touches and keys to the widgets; it stands beside their camera. A hit test finds the uppermost collider
// under a touch, by the order in which widgets are drawn, and leaves out what a panel clips. The object that was
// pressed receives that finger's events until the finger is lifted.
//
// A tap must not hit a button that has only just appeared, since people tap faster than they read:
//  - If another button has replaced the one that was tapped last, taps at that position don't click it until the player
//    has paused long enough to read it. Buttons are told apart by name and words.
//  - What is no button, such as a speech, can always be tapped on.
//  - The second tap of a double click doesn't count if the first has covered the button, as a wait screen does.
// All other taps count, however quick they are. A press is always reported at once.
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

// A finger on the widgets.
struct UITouch {
    int finger = 0;
    Vector2 position;
    Vector2 delta;  // since the last frame
    Vector2 way;    // since it came
    bool isDragging = false;
    double beganAt = 0;
    bool isBlind = false;      // he can't have seen what he pressed
    Ref<SceneObject> pressed;  // where it came down
    Ref<SceneObject> dragged;  // what it drags; whoever hears of the drag's start may put another object there
    Ref<SceneObject> current;  // what lies under it now
    Ref<SceneObject> last;     // and in the frame before
};

class UICamera : public Component {
public:
    // The one that dispatched last; none before there is one.
    static UICamera* Current() { return s_current.get(); }

    bool multiTouch = false;  // off: a second finger goes unheard while the first is down
    float dragDistance = 12;  // pixels of a screen 1080 high, until a press becomes a drag

    // Tells of this frame's touches and keys, once. Its update does that; whoever updates earlier and can't wait a
    // frame for his buttons calls it first.
    void Dispatch();
    // A finger that came down on the object is still on the screen.
    bool IsHolding(const SceneObject& object) const;

    // The touch that is being told of, or the last one.
    UITouch& touch() { return m_touch; }
    Vector2 lastTouchPosition() const { return m_touch.position; }
    SceneObject* lastHit() const { return m_lastHit.get(); }

    struct Hit {
        BoxCollider* collider;
        DrawOrder order;
        Vector3 point;  // in the world
    };
    std::optional<Hit> Pick(Vector2 screenPosition) const;
    // A tap there would click nothing yet.
    bool IsUnseen(Vector2 screenPosition) const;
    // Where a screen position comes to lie on the plane that faces the camera and holds this point of the world.
    Vector3 PointOnPlane(Vector2 screenPosition, const Vector3& point) const;

    // Gets the keys. None lets go.
    SceneObject* selected() const { return m_selected.get(); }
    void Select(SceneObject* object);

protected:
    void OnCreated() override { s_current = this; }
    void OnUpdate(const StageTime& time) override { Dispatch(); }
    void OnDisabled() override;

private:
    // What tells a button from another: its name and the words on it. A number beside them may change, as a price does, or
    // what is left. Without words it is all that tells a seat from the next.
    struct Look {
        std::string name, words, numbers;
    };

    static Look LookOf(const SceneObject& object);
    SceneObject* ObjectAt(Vector2 screenPosition) const;
    void ReleaseLost();
    void Follow(const Touch& touch);
    void PlaceAt(Vector2 position);
    void Press();
    void Drag();
    void Release(bool isCancelled);
    void Click(const UITouch& touch);
    bool IsCovered(const SceneObject& target) const;
    void TellKeys();

    static inline Ref<UICamera> s_current;

    std::vector<UITouch> m_touches;  // those that are down
    UITouch m_touch;
    struct SeenThing {
        Vector2 position;
        Ref<SceneObject> object;
        Look look;
        bool wasCovered = false;  // by its click
        double clickedAt = 0;
        double tappedAt = 0;  // there, whatever came of it
    };
    std::optional<SeenThing> m_seen;  // what has heard his last click
    Ref<SceneObject> m_lastHit;
    Ref<SceneObject> m_selected;
    std::optional<uint64_t> m_dispatchedFrame;
};

}  // namespace hc
