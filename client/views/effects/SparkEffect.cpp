/*
 * Flips a target between two materials from the callback of a timer, with _orig as the record of
 * which one is shown. The timer stands still until EnableSpark(true), and only runs on through
 * Update().
 */
#include "client/views/effects/SparkEffect.h"

#include <utility>

#include "client/common/Timer4View.h"

namespace hc {

SparkEffect::SparkEffect(std::shared_ptr<Material> material, ISparkTarget& target, float interval, int count)
    : m_target(target)
    , m_matSpark(std::move(material))
    , m_sparkTimer(std::make_unique<GameUtils::Timer4View>(
          interval, [this] { Show(!_orig); }, count)) {
    m_sparkTimer->stop = true;
}

// Defined here because Timer4View is an incomplete type in the header, and std::unique_ptr needs
// the full type to delete it.
SparkEffect::~SparkEffect() = default;

void SparkEffect::EnableSpark(bool isOn) {
    // Changes the material at once instead of after the first interval.
    Show(!isOn);
    m_sparkTimer->Reset();
    m_sparkTimer->stop = !isOn;
}

void SparkEffect::EnableFreqSpark(bool isOn) {
    // The mark records only calls of this function. A direct call of EnableSpark() doesn't change
    // it.
    if (std::exchange(m_freqSparkMark, isOn) != isOn) EnableSpark(isOn);
}

void SparkEffect::Update(float deltaTime) {
    m_sparkTimer->Update(deltaTime);
}

void SparkEffect::OnDestroy() {
    m_sparkTimer->stop = true;
    m_sparkTimer->Reset();
    m_matSpark.reset();
}

void SparkEffect::Show(bool isOriginal) {
    _orig = isOriginal;
    isOriginal ? m_target.RestoreMaterial() : m_target.SetSparkMaterial(m_matSpark);
}

}  // namespace hc
