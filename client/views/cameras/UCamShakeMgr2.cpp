/*
 * In each frame, derives a sine offset from the time since enabling and then computes the
 * amplitude for the next frame, so the first one uses the full `amplitude`. At the threshold the
 * component disables itself.
 */
#include "client/views/cameras/UCamShakeMgr2.h"

#include <cmath>

#include "stage/objects/SceneObject.h"

namespace hc {

void UCamShakeMgr2::OnEnabled() {
    m_time = 0;
    curAmplitude = amplitude;
}

void UCamShakeMgr2::OnUpdate(const StageTime& time) {
    m_time += time.seconds();
    Offset(direction * (std::sin(m_time * static_cast<float>(frequency)) * curAmplitude));
    curAmplitude = attenuationMode == AttenuationMode::Linear ? amplitude - attenuationFactor * m_time
                                                              : amplitude * std::exp(-attenuationFactor * m_time);
    if (curAmplitude <= threshold) set_enabled(false);
}

void UCamShakeMgr2::Offset(const Vector3& offset) {
    Transform& place = camTransform ? camTransform->transform : transform();
    // Takes back the previous offset before adding the new one, so a zero offset removes the
    // shake.
    place.set_localPosition(place.localPosition() + offset - m_offset);
    m_offset = offset;
}

}  // namespace hc
