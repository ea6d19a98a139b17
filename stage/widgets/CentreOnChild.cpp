/*
 * Listens to the scroll view above it and springs to a child when a drag ends. OnStarted finds the
 * view and subscribes; before that, CentreOn does nothing. CentreOnNearest chooses the child and
 * CentreOn starts the movement.
 */
#include "stage/widgets/CentreOnChild.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Bounds.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

namespace {

// After a drag, the list centres the child that would be nearest if it moved on for this long. So a flick reaches the
// next page.
constexpr float kFlickSeconds = 0.2f;

}  // namespace

void CentreOnChild::OnStarted() {
    m_view = object().GetComponentAbove<ScrollView>();
    if (!m_view) throw MissingError(Format("{0} needs a scroll view above it.", *this));
    m_dragFinished = m_view->onDragFinished.Add([this] { CentreOnNearest(); });
    m_stopped = m_view->onStoppedMoving.Add([this] {
        // Cleared before the call, so a handler can start another movement. Stops that CentreOn
        // didn't cause raise no event.
        if (std::exchange(m_isOnItsWay, false)) onFinished();
    });
    CentreOnNearest();
}

Vector2 CentreOnChild::WayTo(const SceneObject& child) const {
    const Panel& panel = m_view->panel();
    const std::optional<Rect> bounds = BoundsBelow(child, panel.transform());
    const Vector3 place = panel.transform().ToLocal(child.transform.position());
    // A child without widgets counts as a point at its position.
    return panel.rect().centre() - (bounds ? bounds->centre() : Vector2{place.x, place.y});
}

void CentreOnChild::CentreOnNearest() {
    SceneObject* nearest = nullptr;
    float shortest = 0;
    for (SceneObject* child : object().children()) {
        if (!child->activeSelf()) continue;
        // With momentum -1000, the list would move another -200. A child that needs -300 is then
        // 100 away and beats the centred one, which is 200 away.
        const float distance = Length(WayTo(*child) - m_view->momentum * kFlickSeconds);
        if (nearest && distance >= shortest) continue;
        nearest = child;
        shortest = distance;
    }
    if (nearest) CentreOn(*nearest);
}

void CentreOnChild::CentreOn(SceneObject& child) {
    if (!m_view) return;
    const Vector3& at = m_view->transform().localPosition();
    const Vector2 way = WayTo(child);
    m_view->SpringTo(
        {at.x + (m_view->canMoveHorizontally() ? way.x : 0), at.y + (m_view->canMoveVertically() ? way.y : 0)});
    m_isOnItsWay = true;
    // The same child still springs back and raises onFinished, but not onCentre.
    if (m_centred.get() == &child) return;
    m_centred = child;
    onCentre(child);
}

}  // namespace hc
