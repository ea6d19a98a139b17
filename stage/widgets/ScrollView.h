// Lets a finger move what a clipping panel shows. It stands beside that panel, and moves it while its clipped region
// stays where it is; so nothing is built anew while a list scrolls. A list that is flung runs on, and one that was
// pulled too far springs back.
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

    // To the content's beginning: its upper left corner.
    void ResetPosition();
    void MoveRelative(Vector2 units);
    // 0, 0 is the upper left corner of the content, 1, 1 the lower right one.
    void MoveToPart(Vector2 part);
    // Moves softly until the panel stands there; a touch ends it.
    void SpringTo(Vector2 panelPosition);
    void DisableSpring() { m_springTarget.reset(); }

    // What it can scroll over, in the panel's space. Ask for it anew after the content has changed.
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

// Hands the drags on its object to the scroll view above: what stands in a list needs it. Switched off, that one can't
// be used to scroll.
class DragToScroll : public Component, public TouchTarget {
public:
    Ref<ScrollView> scrollView;  // none: the nearest above

protected:
    void OnPress(bool isDown) override;
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;

    // What it has begun ends with it: a list may be filled anew under the finger.
    void OnDisabled() override;

private:
    ScrollView* Find() const;

    Ref<ScrollView> m_held;
};

}  // namespace hc
