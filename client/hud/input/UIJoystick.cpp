#include "client/hud/input/UIJoystick.h"

#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "stage/objects/World.h"
#include "stage/touch/KeyStick.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr int kSectors = 24;  // as in InputReader::ConvertToDirection()

}  // namespace

void UIJoystick::OnStarted() {
    dragDirEffect = object().Find("joystickDir");
    m_followsKeys = GlobalConst::GIS_RECORD_VEDIO_HIDE_PART();
    if (m_followsKeys && target && target->childCount() > 0) target->child(0).SetActive(true);
    ShowDeflection();
    // Other teams' templates have no part for the keyboard.
    if (object().GetComponent<KeyStick>()) return;
    auto& keys = object().AddComponent<KeyStick>();
    keys.reach = radius;
    keys.sectors = kSectors;
}

void UIJoystick::OnUpdate(const StageTime& time) {
    if (m_followsKeys && target) FollowKeys();
    // The match has read this frame's input by now, so a stick that was pushed and released can return to its centre.
    if (std::exchange(m_isUnread, false) && !mPressed) ResetJoystick();
    ShowDeflection();
}

// Releases the stick, because a disabled component isn't notified when the finger is lifted. If the finger stays, its
// next movement after that pushes the stick again.
void UIJoystick::OnDisabled() {
    mPressed = false;
    ResetJoystick();
}

void UIJoystick::OnPress(bool isDown) {
    const int finger = UICamera::Current()->touch().finger;
    if (m_followsKeys || !target || isDown == mPressed || (mPressed && finger != m_finger)) return;
    if (!isDown) {
        mPressed = false;
        // If the match hasn't read the stick yet, leaves the reset to OnUpdate(). Otherwise a short push within one
        // slow frame would be lost.
        if (!m_isUnread) ResetJoystick();
        return;
    }
    m_finger = finger;
    CountTap();
    userInitTouchPos =
        centerOnPress ? MoveTowards(transform().position(), TouchPoint(), range) : target->transform.position();
    Grip();
    OnDrag({});
}

// Moves the stick to where the finger has landed.
void UIJoystick::Grip() {
    mPressed = true;
    if (!centerOnPress) return;
    m_home = transform().localPosition();
    MoveWidgetsTo(userInitTouchPos);
}

void UIJoystick::OnDrag(Vector2 delta) {
    if (m_followsKeys || !target || UICamera::Current()->touch().finger != m_finger) return;
    // The stick was disabled for a while, as in a dialogue, and the finger has stayed on it.
    if (!mPressed) Grip();
    const bool wasAtRest = position == Vector2();
    PlaceThumb(TouchPoint() - userInitTouchPos);
    m_isUnread |= wasAtRest && position != Vector2();
}

void UIJoystick::CountTap() {
    const double now = World::Instance().time().now;
    if (now >= lastTapTime + doubleTapTimeWindow) {
        tapCount = 1;
    } else if (doubleTapMessageTarget && !doubleTabMethodeName.empty()) {
        doubleTapMessageTarget->CallAll(doubleTabMethodeName);
        ++tapCount;
    } else {
        Debug::LogWarning("Double Tab on Joystick but no Receiver or MethodName available");
    }
    lastTapTime = now;
}

Vector3 UIJoystick::TouchPoint() const {
    const UICamera& camera = *UICamera::Current();
    return camera.PointOnPlane(camera.lastTouchPosition(), transform().position());
}

void UIJoystick::PlaceThumb(Vector3 offset) {
    Transform& thumb = target->transform;
    const Quaternion turn = thumb.rotation();
    thumb.set_position(userInitTouchPos + turn * Scale(turn.Inverse() * offset, scale));
    const Vector2 wanted = {thumb.localPosition().x, thumb.localPosition().y};
    position = Length(wanted) < deadZone ? Vector2() : MoveTowards(Vector2(), wanted, radius);
    thumb.set_localPosition({position.x, position.y, 0});
    if (normalize) position = position / radius * Clamp01((1 - radius) / (deadZone - radius));
}

void UIJoystick::ResetJoystick() {
    tapCount = 0;
    position = {};
    if (target) target->transform.set_localPosition({});
    if (m_home) transform().set_localPosition(*std::exchange(m_home, {}));
    if (centerOnPress) MoveWidgetsTo(transform().position());
}

void UIJoystick::MoveWidgetsTo(const Vector3& place) const {
    for (const Ref<SceneObject>& widget : widgetsToCenter) {
        if (widget) widget->transform.set_position(place);
    }
}

// If two opposite keys are held, the later one counts.
void UIJoystick::FollowKeys() {
    const TouchInput& input = TouchInput::Instance();
    const auto follow = [&input](Key key, float& axis, float way) {
        if (input.WasPressed(key)) axis = way;
        if (input.WentUp(key) && axis == way) axis = 0;
    };
    follow(Key::W, dragDelta.y, 1);
    follow(Key::S, dragDelta.y, -1);
    follow(Key::A, dragDelta.x, -1);
    follow(Key::D, dragDelta.x, 1);
    mPressed = dragDelta != Vector2();
    if (!mPressed) return ResetJoystick();
    userInitTouchPos = transform().position();
    PlaceThumb({dragDelta.x, dragDelta.y, 0});
}

void UIJoystick::ShowDeflection() {
    if (circleSpeedUp) {
        circleSpeedUp->set_colour(Length(position) / radius > GlobalConst::CONTROLLER_RAD ? colSpeedHighlight
                                                                                          : colWhite);
    }
    if (!dragDirEffect) return;
    const bool isPushed = mPressed && position != Vector2();
    dragDirEffect->SetActive(isPushed);
    if (isPushed) dragDirEffect->transform.set_localEulerAngles({0, 0, std::atan2(position.y, position.x) * kRadToDeg});
}

}  // namespace hc
