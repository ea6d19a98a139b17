/*
 * Advances a clock by the frame's time, reads curves at that moment and applies them to the
 * number's object. The beat variant changes only the scale; the spring variant also moves the
 * number and tints it through its UIPopupElement. When the clock has reached the end of the
 * curves, Update() calls the listener. It does not call it once the object is gone, so a listener
 * may dereference GetEffectNumber().
 */
#include "client/hud/numbers/UINumberEffector.h"

#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/hud/HudParts.h"
#include "client/hud/numbers/UIPopupElement.h"
#include "stage/objects/SceneObject.h"

namespace hc {

UINumberEffector::UINumberEffector(SceneObject* target, EffectDoneListener listener)
    : m_listener(std::move(listener)), m_effectNumber(target) {}

SceneObject* UINumberEffector::GetEffectNumber() const {
    return m_effectNumber.get();
}

UINumberBeatEffector::UINumberBeatEffector(SceneObject* target, EffectDoneListener listener, Curve scale)
    : UINumberEffector(target, std::move(listener)), m_Curve(std::move(scale)) {
    if (!target) Debug::LogError("GUINumberBeatEffector: target is null ");
}

void UINumberBeatEffector::Update(float deltaTime) {
    m_time += deltaTime;
    if (m_Curve.keys().empty() || !m_effectNumber) return;
    if (m_time >= m_Curve.length()) return m_listener(*this);
    const float size = m_Curve.At(m_time) * m_sizeMultiplier;
    m_effectNumber->transform.set_localScale({size, size, 1});
}

UINumberSpringEffector::UINumberSpringEffector(SceneObject* target, EffectDoneListener listener, Vector2 spawnOffset,
                                               float randomRange, int direction)
    : UINumberEffector(target, std::move(listener)), m_iDirection(direction) {
    // The random part is drawn once and added only for display, so it shifts the whole path
    // without making the number jitter.
    m_spawnOffset.x = spawnOffset.x + CosmeticRandom::Instance().Range(0.0f, randomRange);
    m_spawnOffset.y = spawnOffset.y + CosmeticRandom::Instance().Range(0.0f, randomRange);
}

void UINumberSpringEffector::Update(float deltaTime) {
    constexpr float kUsualFrame = 0.033f;
    auto* const element = m_effectNumber ? m_effectNumber->GetComponent<UIPopupElement>() : nullptr;
    if (!element) return;
    m_time += deltaTime;
    const Vector3 drift = {curves.offsetX.At(m_time) * static_cast<float>(m_iDirection), curves.offsetY.At(m_time), 0};
    // The curve values are steps per usual frame, so they are scaled by the real frame time: with
    // a value of 2, a frame of 0.0165 s moves the number by 1.
    m_numberWorldPos += drift * (deltaTime / kUsualFrame);
    PlaceOverCourt(*m_effectNumber, m_numberWorldPos + m_spawnOffset, 0);
    m_effectNumber->transform.set_localScale(Vector3::one * (curves.scale.At(m_time) * m_globalNumberSizeAdjust));
    element->SetColor(
        {curves.red.At(m_time), curves.green.At(m_time), curves.blue.At(m_time), curves.alpha.At(m_time)});
    // Has to stay the last statement: the listener can destroy the number, which owns this
    // effector through m_effector.
    if (m_time > lifeTime()) m_listener(*this);
}

float UINumberSpringEffector::lifeTime() const {
    // With UIMatchNumber's default curves, the scale ends at 0.25 s and the others at 3 s, so the
    // number lives for 3 s.
    return std::max({curves.offsetX.length(), curves.offsetY.length(), curves.scale.length(), curves.red.length(),
                     curves.green.length(), curves.blue.length(), curves.alpha.length()});
}

}  // namespace hc
