/*
 * Shows presses on a widget by shade, sprite and scale, and plays click sounds. Touch events and
 * switching on or off lead to SetState, which swaps the sprite at once and starts a fade that
 * OnUpdate carries on. No event tells a button that the finger has slid away or begun a drag, so
 * OnUpdate asks the current UICamera in every call. PressScale does the same.
 */
#include "stage/widgets/Button.h"

#include "stage/objects/World.h"
#include "stage/sound/AudioSource.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// A button stays dark while a copy of it is dragged. Otherwise, it would be seen twice.
bool HasFingerLeft(const SceneObject& button) {
    const UICamera* const camera = UICamera::Current();
    return camera && camera->IsHolding(button) && !camera->IsTapping(button) && !camera->IsDraggingCopyOf(button);
}

}  // namespace

Widget* Button::Target() const {
    return target ? target.get() : object().GetComponent<Widget>();
}

const Colour& Button::ShadeOf(ButtonState state) const {
    static const Colour none;
    return state == ButtonState::Pressed ? pressedShade : state == ButtonState::Disabled ? disabledShade : none;
}

void Button::set_isPressed(bool isPressed) {
    // Stored even while the button is off, so that OnEnabled can restore the press.
    m_isPressed = isPressed;
    if (isOn()) SetState(StateOfPress());
}

ButtonState Button::StateOfPress() const {
    return m_isPressed && !m_isLeft ? ButtonState::Pressed : ButtonState::Normal;
}

void Button::SetState(ButtonState state, bool atOnce) {
    Widget* const widget = Target();
    if (!widget) return;
    if (auto* const sprite = dynamic_cast<Sprite*>(widget)) {
        // Read again whenever the button leaves or renews the normal state, so a sprite that other
        // code has set in the meantime is the one restored later.
        if (m_state == ButtonState::Normal) m_normalSprite = sprite->spriteName();
        const std::string& special = state == ButtonState::Pressed    ? pressedSprite
                                     : state == ButtonState::Disabled ? disabledSprite
                                                                      : m_normalSprite;
        if (state != m_state) sprite->set_spriteName(special.empty() ? m_normalSprite : special);
    }
    m_state = state;
    // Starts from the shade shown now, so a fade that is interrupted continues without a jump.
    m_from = widget->shade();
    m_progress = atOnce || fadeSeconds <= 0 ? 1 : 0;
    if (m_progress == 1) widget->set_shade(ShadeOf(state));
}

void Button::OnCreated() {
    if (!enabled()) SetState(ButtonState::Disabled, true);
}

// Checks whether the finger is still down, because a button that is off gets no event when the finger is lifted.
void Button::OnEnabled() {
    const UICamera* const camera = UICamera::Current();
    m_isPressed = m_isPressed && camera && camera->IsHolding(object());
    m_isLeft = HasFingerLeft(object());
    SetState(StateOfPress(), true);
}

void Button::OnDisabled() {
    // If enabled() still holds, the component itself wasn't switched off, so the button doesn't
    // take on the disabled look.
    SetState(enabled() ? ButtonState::Normal : ButtonState::Disabled, true);
}

void Button::OnClick() {
    onClick(object());
    clickCalls();
}

void Button::OnUpdate(const StageTime& time) {
    const bool isLeft = HasFingerLeft(object());
    // The exchange stores the new value first, because StateOfPress reads m_isLeft.
    if (std::exchange(m_isLeft, isLeft) != isLeft && m_isPressed) SetState(StateOfPress());
    if (m_progress == 1) return;
    // With 0.08 seconds, a frame of 0.02 adds 0.25, so the fade takes four frames. The limit makes
    // it end at exactly 1, which the check above needs.
    m_progress = std::min(m_progress + time.realSeconds() / fadeSeconds, 1.0f);
    if (Widget* const widget = Target()) widget->set_shade(Lerp(m_from, ShadeOf(m_state), m_progress));
}

void PressScale::OnUpdate(const StageTime& time) {
    const UICamera* const camera = UICamera::Current();
    const float wanted = camera && camera->IsTapping(object()) ? pressedScale : 1;
    if (m_scale == wanted) return;
    // Covers the whole way in `seconds`: 0.08 * 0.02 / 0.1 is 0.016 a frame, thus five frames.
    const float step = (1 - pressedScale) * time.realSeconds() / std::max(seconds, 0.001f);
    Apply(MoveTowards(m_scale, wanted, std::abs(step)));
}

// Applies the scale on top of the object's own.
void PressScale::Apply(float scale) {
    if (scale == m_scale) return;
    // Replaces only this component's share: a scale of 2 becomes 1.84 at 0.92, and returns to 2 at
    // 1.
    transform().set_localScale(transform().localScale() * (scale / m_scale));
    m_scale = scale;
}

void ClickSound::OnClick() {
    const Button* const button = object().GetComponent<Button>();
    if (button && !button->enabled()) return;
    // All buttons share one AudioSource, which isn't destroyed with a screen.
    SceneObject& systemRoot = World::Instance().systemRoot();
    SceneObject* const known = systemRoot.Find("Clicks");
    SceneObject& place = known ? *known : SceneObject::Create("Clicks", &systemRoot);
    AudioSource& speaker = place.GetOrAdd<AudioSource>();
    speaker.set_clip(clip);
    speaker.set_volume(volume);
    speaker.Play();
}

}  // namespace hc
