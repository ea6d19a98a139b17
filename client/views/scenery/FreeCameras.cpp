/*
 * Places two kinds of camera at each late update, and leaves them where they are while they have
 * no target. In UCamCtrl_Max, input changes only the desired angles and distance, and the camera
 * then covers a part of the remaining way per update. SmoothFollowTarget takes no input and
 * derives its place from the target's position and direction.
 */
#include "client/views/scenery/FreeCameras.h"

#include <cmath>

#include "stage/objects/SceneObject.h"
#include "stage/touch/TouchInput.h"

namespace hc {

void UCamCtrl_Max::Init() {
    const Transform& place = transform();
    if (!target) {
        target = SceneObject::Create("Cam Target");
        target->transform.set_position(place.position() + place.forward() * distance);
    }
    // Measured from the real positions, which replaces the configured distance, so that the camera
    // doesn't jump when it is enabled.
    distance = currentDistance = desiredDistance = Distance(place.position(), target->transform.position());
    xDeg = place.eulerAngles().y;
    // Makes the angle signed. For example, 350 becomes -10, which fits limits such as -80 and 80.
    yDeg = DeltaAngle(0, place.eulerAngles().x);
    m_pointer = TouchInput::Instance().pointer();
}

float UCamCtrl_Max::ClampAngle(float angle, float min, float max) {
    // Whole turns are dropped before the limits apply: 370 counts as 10, and isn't cut to the
    // maximum.
    return std::clamp(std::fmod(angle, 360.0f), min, max);
}

void UCamCtrl_Max::OnLateUpdate(const StageTime& time) {
    constexpr float kPerPixel = 0.1f, kPerNotch = 0.1f;
    if (!target) return;
    const TouchInput& input = TouchInput::Instance();
    // The pointer is stored at each update, even if no key is held. Otherwise, a new drag would
    // begin with all the movement since the last one.
    const Vector2 moved = (input.pointer() - std::exchange(m_pointer, input.pointer())) * kPerPixel;
    // Proportional to the distance, so zooming gets finer near the target. With 0.02 seconds,
    // zoomRate 40 and distance 5, the step is 4, and one unit of the wheel moves 0.4.
    const float zoomStep = time.seconds() * static_cast<float>(zoomRate) * std::abs(desiredDistance);
    const float follow = time.seconds() * zoomDampening;

    if (input.IsHeld(Key::Alt) && input.IsHeld(Key::Control) && input.IsHeld(Key::MouseMiddle)) {
        desiredDistance -= moved.y * zoomStep / 8;
    } else if (input.IsHeld(Key::Alt) && input.IsHeld(Key::MouseLeft)) {
        xDeg += moved.x * xSpeed * 0.02f;
        yDeg =
            ClampAngle(yDeg - moved.y * ySpeed * 0.02f, static_cast<float>(yMinLimit), static_cast<float>(yMaxLimit));
    }
    desiredDistance = std::clamp(desiredDistance - input.wheel() * kPerNotch * zoomStep, minDistance, maxDistance);
    currentDistance = Lerp(currentDistance, desiredDistance, follow);

    Transform& place = transform();
    place.set_rotation(Slerp(place.rotation(), Quaternion::Euler(yDeg, xDeg, 0), follow));
    // Uses the direction that the line above has just set, so the rotation has to come first.
    place.set_position(target->transform.position() - place.forward() * currentDistance - targetOffset);
}

void SmoothFollowTarget::OnLateUpdate(const StageTime& time) {
    if (!target) return;
    Transform& place = transform();
    const Vector3 goal = target->transform.position();
    if (canFollow != 1) return place.set_position(goal + move);

    float yaw = place.eulerAngles().y;
    // DeltaAngle takes the shorter way round: from 350 to 10 it is 20, not -340. Clamp01 prevents
    // overshooting the goal in a long frame.
    yaw += DeltaAngle(yaw, target->transform.eulerAngles().y + followAngle) * Clamp01(rotationDamping * time.seconds());
    Vector3 position = goal - Quaternion::Euler(0, yaw, 0) * Vector3::forward * distance;
    position.y = Lerp(place.position().y, goal.y + height, heightDamping * time.seconds());
    place.set_position(position);
    place.set_forward(goal - position);
}

}  // namespace hc
