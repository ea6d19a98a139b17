// Shakes a camera while this component is enabled. The shake fades, and then the component disables itself. It only
// adds an offset to the camera's position, so other code may move the camera meanwhile.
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

    Ref<SceneObject> camTransform;  // nullptr: this component's object
    Vector3 direction = Vector3::up;
    float amplitude = 0.5f;  // metres
    int frequency = 50;      // radians a second
    AttenuationMode attenuationMode = AttenuationMode::Linear;
    float attenuationFactor = 0.5f;
    float threshold = 0.005f;  // the shake ends at this amplitude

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
