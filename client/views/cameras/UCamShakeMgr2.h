// Shakes a camera from when it is switched on, less and less, and then switches itself off. The shake comes on top of
// wherever others move the camera meanwhile.
#pragma once

#include "base/EnumNames.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

enum class ShakeAttenuation { Linear, Damping };
HC_ENUM_NAMES(ShakeAttenuation, Linear, Damping)

class UCamShakeMgr2 : public Component {
public:
    using AttenuationMode = ShakeAttenuation;

    Ref<SceneObject> camTransform;  // none: its own object
    Vector3 direction = Vector3::up;
    float amplitude = 0.5f;  // metres
    int frequency = 50;      // radians a second
    AttenuationMode attenuationMode = AttenuationMode::Linear;
    float attenuationFactor = 0.5f;
    float threshold = 0.005f;  // it is over at this amplitude

protected:
    void OnEnabled() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override { Offset({}); }

private:
    void Offset(const Vector3& offset);

    float curAmplitude = 0;
    float m_time = 0;
    Vector3 m_offset;
};

}  // namespace hc
