/*
 * Turns held keys into touches by sending TouchInput the events that a real finger would cause.
 * MoveAll lets the enabled objects in s_all follow their keys, and they call Land, MoveTo and Lift
 * in answer. m_isDown remembers a touch that has begun and isn't lifted yet.
 */
#include "stage/touch/SimulatedTouch.h"

#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/TouchInput.h"
#include "stage/touch/UICamera.h"

namespace hc {

void SimulatedTouch::MoveAll(const UICamera& camera) {
    const TouchInput& input = TouchInput::Instance();
    // OnScreen uses the Camera without a check, so FollowKeys must not run without one.
    const bool mayTouch = input.enabled() && !input.wantsText && camera.object().GetComponent<Camera>();
    for (SimulatedTouch* hand : s_all) mayTouch ? hand->FollowKeys(input, camera) : hand->Lift(true);
}

void SimulatedTouch::OnDisabled() {
    std::erase(s_all, this);
    Lift(true);
}

void SimulatedTouch::Land(const UICamera& camera) {
    const Vector2 middle = OnScreen({}, camera);
    const std::optional<UICamera::Hit> hit = camera.Pick(middle);
    // After a miss, m_isDown stays false, so a key that is still held tries again in the next
    // frame.
    if (!hit || !hit->collider->object().IsBelow(object())) return;
    TouchInput::Instance().TouchDown(device(), middle);
    m_isDown = true;
}

void SimulatedTouch::MoveTo(Vector2 localPoint, const UICamera& camera) {
    TouchInput::Instance().TouchMoved(device(), OnScreen(localPoint, camera));
}

void SimulatedTouch::Lift(bool isCancelled) {
    TouchInput* const input = TouchInput::Existing();
    // Clears the flag even if there is no TouchInput. A second Lift does nothing.
    if (std::exchange(m_isDown, false) && input) input->TouchUp(device(), isCancelled);
}

Vector2 SimulatedTouch::OnScreen(Vector2 localPoint, const UICamera& camera) const {
    const Vector3 inWorld = transform().ToWorld({localPoint.x, localPoint.y, 0});
    const Vector3 place = camera.object().GetComponent<Camera>()->WorldToScreen(inWorld);
    return {place.x, place.y};
}

// Returns a number that no real device uses: touch screens count up from 0, and the mouse is -1.
int64_t SimulatedTouch::device() const {
    return -2 - int64_t{refId().slot};
}

}  // namespace hc
