// Creates effects without a pool. The caller destroys them, or their AutoDel component does so after a while.
#pragma once

#include <string_view>

#include "base/Singleton.h"
#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

class SpecialEffectManager : public Singleton<SpecialEffectManager> {
public:
    // Creates an effect from the XML template `name` in "Prefabs_Effects/". If the template is missing, logs an error
    // and returns `nullptr`.
    SceneObject* ShowSpecialEffect(std::string_view name, SceneObject* parent, const Vector3& position = {},
                                   const Quaternion& rotation = {});
    // Creates an effect as a copy of `original`.
    SceneObject& ShowSpecialEffect(const SceneObject& original, SceneObject* parent, const Vector3& position = {},
                                   const Quaternion& rotation = {});
    void CloseSpecialEffect(SceneObject* effect);
};

class AutoDel : public Component {
public:
    float m_fDelDelay = 1;  // seconds until the object is destroyed

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
