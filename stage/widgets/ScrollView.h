// Scrolls the content of the clipping panel on the same object. It moves the panel but keeps the clip region where it
// is, so scrolling rebuilds no mesh. A list that is flung keeps moving, and one that is pulled past its end springs
// back.
#pragma once

#include <optional>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"
#include "stage/widgets/Rect.h"

namespace hc {

class Panel;
class ScrollBar;

enum class ScrollMovement { Horizontal, Vertical, Both };
HC_ENUM_NAMES(ScrollMovement, Horizontal, Vertical, Both)
enum class DragEffect { None, Momentum, MomentumAndSpring };
HC_ENUM_NAMES(DragEffect, None, Momentum, MomentumAndSpring)

class ScrollView : public Component, public TouchTarget {
public:
    Event<> onDragStarted;
    Event<> onDragFinished;
    Event<> onStoppedMoving;

    ScrollMovement movement = ScrollMovement::Vertical;
    DragEffect dragEffect = DragEffect::MomentumAndSpring;
    bool restrictsWithinPanel = true;
    Ref<ScrollBar> horizontalBar, verticalBar;

    // Scrolls to the upper left corner of the content.
    void ResetPosition();
    void MoveRelative(Vector2 units);
    // Scrolls to a part of the content, from 0, 0 (its upper left corner) to 1, 1 (its lower right corner).
    void MoveToPart(Vector2 part);
    // Moves the panel smoothly to this position in its parent's space. A touch stops it.
    void SpringTo(Vector2 panelPosition);
    void DisableSpring() { m_springTarget.reset(); }

    // The rectangle around the content, in the panel's space. It is cached: call InvalidateBounds() after changing the
    // content.
    const Rect& bounds();
    void InvalidateBounds() { m_bounds.reset(); }
    void UpdateBars();

    bool isDragging() const { return m_isDragging; }
    Vector2 momentum;  // units a second

    Panel& panel() const;
    bool canMoveHorizontally() const { return movement != ScrollMovement::Vertical; }
    bool canMoveVertically() const { return movement != ScrollMovement::Horizontal; }

protected:
    void OnStarted() override;
    void OnEnabled() override { InvalidateBounds(); }
    void OnDisabled() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnPress(bool isDown) override;
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;
    bool usesDrags() const override { return true; }

private:
    friend class DragToScroll;

    Vector2 Allowed(Vector2 way) const;
    Vector2 Overshoot();  // how far the content must move back
    void Glide(float seconds);
    void FollowBars();

    std::optional<Rect> m_bounds;
    std::optional<Vector2> m_springTarget;
    bool m_isPressed = false;
    bool m_isDragging = false;
    bool m_isMoving = false;
    Vector2 m_dragged;  // since the last frame
    Subscription m_horizontalChange, m_verticalChange;
    bool m_isShowingBars = false;
};

// Passes drags on its object to the scroll view above. Each touchable object in a list needs this component, or
// dragging it doesn't scroll the list.
class DragToScroll : public Component, public TouchTarget {
public:
    Ref<ScrollView> scrollView;  // nullptr: the nearest above

protected:
    void OnPress(bool isDown) override;
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;
    bool usesDrags() const override { return Find(); }

    // Ends the scroll view's drag if this component started it. Otherwise the drag would never end if the list is
    // refilled under the finger.
    void OnDisabled() override;

private:
    ScrollView* Find() const;

    Ref<ScrollView> m_held;
};

}  // namespace hc
