#include "client/views/court/SmoothedPosition.h"

#include <algorithm>
#include <utility>

namespace hc {

void SmoothedPosition::StopAt(const Vector3& place) {
    m_place = place;
    m_velocity = {};
    m_hasTargetChanged = true;
}

Vector3 SmoothedPosition::Follow(const Vector3& target, float seconds) {
    const bool hasTargetChanged = std::exchange(m_hasTargetChanged, false);
    if (!m_place) {
        m_velocity = {};
        m_left = 0;
    } else if (hasTargetChanged) {
        BeginTransition(*m_place, target, seconds);
    } else {
        m_left = std::max(m_left - seconds, 0.0f);
    }
    const float share = m_left > 0 ? m_left / m_length : 0;
    const Vector3 place = target + m_behind * (share * share);
    if (m_place && seconds > 0) m_velocity = (place - *m_place) / seconds;
    m_place = place;
    return place;
}

// Begins the transition to a new target. In this frame the object keeps its velocity, but doesn't overshoot the target.
// After that it slows down so that it arrives in time.
void SmoothedPosition::BeginTransition(const Vector3& from, const Vector3& target, float seconds) {
    constexpr float kUsual = 0.2f, kFrame = 1.0f / 30;
    constexpr float kFastest = 20;  // highest speed over a long distance, in metres a second
    const Vector3 step = m_velocity * std::min(seconds, kFrame);
    const float stepSquared = Dot(step, step);
    const float share = stepSquared > 0 ? Clamp01(Dot(target - from, step) / stepSquared) : 0;
    m_behind = from + step * share - target;

    const float speed = Length(m_velocity), way = 2 * Length(m_behind);
    const float longest = std::max(kUsual, way / kFastest);
    m_length = speed > 0 ? std::min(way / speed, longest) : longest;
    // A frame longer than kFrame already uses up part of the transition's time.
    m_left = std::max(m_length - std::max(seconds - kFrame, 0.0f), 0.0f);
}

}  // namespace hc
