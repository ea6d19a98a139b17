/*
 * Turns touches, momentum, springs and scroll bars into movements of a panel, which all end in
 * MoveRelative(). While a finger is down, OnDrag() moves the list and OnLateUpdate() measures its
 * speed; after the release, OnLateUpdate() lets Glide() carry on until the list rests. The
 * content's bounds are cached and measured again after InvalidateBounds(). List and bars each
 * follow the other, and m_isShowingBars keeps that from going round in circles.
 */
#include "stage/widgets/ScrollView.h"

#include <cmath>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Bounds.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"

namespace hc {

namespace {

// Constants for the feel of scrolling. Half-lives are in seconds of real time, so that lists also move while the game
// is paused.
constexpr float kMomentumHalfLife = 0.25f;
constexpr float kSpringHalfLife = 0.05f;
constexpr float kStillSpeed = 12;     // units a second; a slower list stops
constexpr float kPullResistance = 3;  // how far a finger must move for each unit past the end

// Returns the fraction left after exponential decay: 0.5 after one half-life, 0.25 after two. Two
// short frames multiply to the same result as one long frame, so the feel doesn't depend on the
// frame rate.
float Remaining(float seconds, float halfLife) {
    return std::exp2(-seconds / halfLife);
}

}  // namespace

Panel& ScrollView::panel() const {
    Panel* const own = object().GetComponent<Panel>();
    if (!own) throw MissingError(Format("{0} needs a panel on the same object.", *this));
    return *own;
}

// --- scrolling

Vector2 ScrollView::Allowed(Vector2 way) const {
    return {canMoveHorizontally() ? way.x : 0, canMoveVertically() ? way.y : 0};
}

void ScrollView::MoveRelative(Vector2 units) {
    if (units == Vector2()) return;
    Panel& window = panel();
    transform().set_localPosition(transform().localPosition() + Vector3{units.x, units.y, 0});
    // The clip offset moves the opposite way by the same amount, which keeps the visible window in
    // place while the content passes behind it.
    window.set_clipOffset(window.clipOffset() - units);
    UpdateBars();
}

void ScrollView::ResetPosition() {
    InvalidateBounds();
    MoveToPart({0, 0});
}

void ScrollView::MoveToPart(Vector2 part) {
    DisableSpring();
    momentum = {};
    const Rect open = panel().rect();
    const Rect& all = bounds();
    // Content that fits into the view stays in the view's upper left corner, whatever `part` is.
    const float restX = std::max(all.width() - open.width(), 0.0f),
                restY = std::max(all.height() - open.height(), 0.0f);
    // With a view 400 high and content 1000 high, restY is 600, so part.y = 0.5 puts the content's
    // top 300 above the view's top.
    const Vector2 way = {open.left - all.left - restX * part.x, open.top - all.top + restY * part.y};
    MoveRelative(Allowed({std::round(way.x), std::round(way.y)}));
    // MoveRelative() returns early if there is nothing to move, but the bars may still have to
    // show new bounds.
    UpdateBars();
}

void ScrollView::SpringTo(Vector2 panelPosition) {
    momentum = {};
    m_springTarget = panelPosition;
    // OnLateUpdate() calls Glide() only while this is set, so a list at rest needs it to start
    // moving.
    m_isMoving = true;
}

const Rect& ScrollView::bounds() {
    if (m_bounds) return *m_bounds;
    // Inactive layouts count only if this view is inactive, too: a list may be filled while its screen is hidden.
    std::vector<ChildLayout*> layouts = object().GetComponentsBelow<ChildLayout>(Inactive::Include);
    std::erase_if(layouts, [isActive = object().activeInHierarchy()](const ChildLayout* layout) {
        return layout->object().activeInHierarchy() != isActive;
    });
    for (ChildLayout* layout : layouts) layout->Refresh();
    std::optional<Rect> all = BoundsBelow(object(), transform());
    for (const ChildLayout* layout : layouts) {
        const std::optional<Rect> reserved = layout->Reserved();
        if (!reserved) continue;
        const Rect rect = MapRect(*reserved, layout->transform(), &transform());
        // Starts from the first rectangle found, because a union with an empty Rect() would
        // stretch the bounds to 0, 0.
        all = all ? all->Union(rect) : rect;
    }
    // A view without content caches an empty rectangle, so the search isn't repeated on each call.
    return m_bounds.emplace(all.value_or(Rect()));
}

Vector2 ScrollView::Overshoot() {
    return Allowed(panel().ConstrainOffset(bounds()));
}

// --- touch

void ScrollView::OnPress(bool isDown) {
    m_isPressed = isDown;
    // A release keeps the momentum, which Glide() then uses up.
    if (!isDown) return;
    DisableSpring();
    momentum = m_dragged = {};
    InvalidateBounds();
}

void ScrollView::OnDisabled() {
    m_isPressed = m_isDragging = false;
}

void ScrollView::OnDragStart() {
    m_isDragging = m_isMoving = true;
    onDragStarted();
}

void ScrollView::OnDrag(Vector2 delta) {
    delta = Allowed(delta);
    if (restrictsWithinPanel) {
        const Vector2 over = Overshoot();
        const float held = dragEffect == DragEffect::MomentumAndSpring ? 1 / kPullResistance : 0;
        // `over` points back to the content's allowed place, so opposite signs mean that the
        // finger pulls further out. With over.y = -20, a delta.y of 9 shrinks to 3 if the list can
        // spring, or else to 0. Movement back is not slowed.
        if (over.x * delta.x < 0) delta.x *= held;
        if (over.y * delta.y < 0) delta.y *= held;
    }
    // Adds the slowed movement, so that the momentum matches the speed of the list and not that of
    // the finger.
    m_dragged += delta;
    MoveRelative(delta);
}

void ScrollView::OnDragEnd() {
    m_isDragging = false;
    onDragFinished();
}

void ScrollView::OnLateUpdate(const StageTime& time) {
    const float seconds = time.realSeconds();
    // The bounds have been discarded, so the bars may be out of date even if the list stands
    // still.
    if (!m_bounds) UpdateBars();
    // The speed below is divided by this time.
    if (seconds <= 0) return;
    if (m_isPressed) {
        // Averages the speed over the last few frames, since a finger often rests for one frame before it is lifted.
        momentum = dragEffect == DragEffect::None ? Vector2() : Lerp(momentum, m_dragged / seconds, 0.5f);
        m_dragged = {};
    } else if (m_isMoving) {
        Glide(seconds);
    }
}

void ScrollView::Glide(float seconds) {
    const float rest = Remaining(seconds, kSpringHalfLife);
    if (m_springTarget) {
        const Vector3& at = transform().localPosition();
        const Vector2 way = *m_springTarget - Vector2{at.x, at.y};
        // Each step covers only a fraction of the way left, half of it in 0.05 seconds, so the
        // list would only creep towards its target. The last half unit is therefore done in one
        // step.
        if (Length(way) > 0.5f) {
            MoveRelative(way * (1 - rest));
            return;
        }
        MoveRelative(way);
        m_springTarget.reset();
    } else {
        MoveRelative(momentum * seconds);
        const Vector2 over = restrictsWithinPanel ? Overshoot() : Vector2();
        const bool isBeyond = Length(over) > 0.5f;
        // A list that has moved past its end slows down quickly, and then turns back.
        momentum *= Remaining(seconds, isBeyond ? kSpringHalfLife : kMomentumHalfLife);
        if (isBeyond) {
            // Without the spring effect the list jumps straight back to its end.
            MoveRelative(dragEffect == DragEffect::MomentumAndSpring ? over * (1 - rest) : over);
            return;
        }
        if (Length(momentum) > kStillSpeed) return;
        momentum = {};
        // Stops at whole units, where texts are sharp.
        const Vector3& at = transform().localPosition();
        MoveRelative({std::round(at.x) - at.x, std::round(at.y) - at.y});
    }
    // Cleared before the event is raised, so that a handler can call SpringTo() and start the next
    // movement.
    m_isMoving = false;
    onStoppedMoving();
}

// --- scroll bars

void ScrollView::OnStarted() {
    const auto follow = [this](float) { FollowBars(); };
    if (horizontalBar) m_horizontalChange = horizontalBar->onChange.Add(follow);
    if (verticalBar) m_verticalChange = verticalBar->onChange.Add(follow);
    ResetPosition();
}

void ScrollView::UpdateBars() {
    if (m_isShowingBars || (!horizontalBar && !verticalBar)) return;
    // set_value() can raise onChange, which leads to FollowBars() and MoveToPart(). Without this
    // flag, showing a gliding list in its bars would end its momentum.
    m_isShowingBars = true;
    const Rect open = panel().rect();
    const Rect& all = bounds();
    const auto show = [](ScrollBar* bar, float seen, float whole, float passed) {
        if (!bar) return;
        bar->set_barSize(whole > 0 ? seen / whole : 1);
        // With 400 of 1000 units visible and 300 passed, the bar's size is 0.4 and its value 300 /
        // 600 = 0.5. Content that fits gives 0, which also avoids a division by zero.
        bar->set_value(whole > seen ? passed / (whole - seen) : 0);
    };
    show(horizontalBar.get(), open.width(), all.width(), open.left - all.left);
    show(verticalBar.get(), open.height(), all.height(), all.top - open.top);
    m_isShowingBars = false;
}

void ScrollView::FollowBars() {
    if (m_isShowingBars) return;
    // Keeps MoveToPart() from writing its rounded position back into the bar that is being
    // dragged.
    m_isShowingBars = true;
    MoveToPart({horizontalBar ? horizontalBar->value() : 0, verticalBar ? verticalBar->value() : 0});
    m_isShowingBars = false;
}

// --- DragToScroll

ScrollView* DragToScroll::Find() const {
    ScrollView* const found = scrollView ? scrollView.get() : object().GetComponentAbove<ScrollView>();
    // A view that is off counts as none, even if it was set explicitly; no other view is searched
    // for in that case.
    return found && found->isOn() ? found : nullptr;
}

void DragToScroll::OnPress(bool isDown) {
    ScrollView* const view = Find();
    // Remembered for OnDisabled(), which must release the view that was pressed, whatever Find()
    // would return by then.
    m_held = isDown ? view : nullptr;
    if (view) view->OnPress(isDown);
}
void DragToScroll::OnDisabled() {
    ScrollView* const view = m_held.get();
    m_held = nullptr;
    if (!view) return;
    view->m_isPressed = false;
    // The exchange raises the event only if a drag was under way, and clears the flag before the
    // handlers run.
    if (std::exchange(view->m_isDragging, false) && view->isOn()) view->onDragFinished();
}
void DragToScroll::OnDragStart() {
    if (ScrollView* const view = Find()) view->OnDragStart();
}
void DragToScroll::OnDrag(Vector2 delta) {
    if (ScrollView* const view = Find()) view->OnDrag(delta);
}
void DragToScroll::OnDragEnd() {
    if (ScrollView* const view = Find()) view->OnDragEnd();
}

}  // namespace hc
