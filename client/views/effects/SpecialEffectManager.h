// Effects that no pool keeps: made where they are wanted, and destroyed by whoever asked, or after a while.
#pragma once

#include <string_view>

#include "base/Singleton.h"
#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

class SpecialEffectManager : public Singleton<SpecialEffectManager> {
public:
    // By its name below "Prefabs_Effects/". None, with an error in the log, when there is no such template.
    SceneObject* ShowSpecialEffect(std::string_view name, SceneObject* parent, const Vector3& position = {},
                                   const Quaternion& rotation = {});
    SceneObject& ShowSpecialEffect(const SceneObject& original, SceneObject* parent, const Vector3& position = {},
                                   const Quaternion& rotation = {});
    void CloseSpecialEffect(SceneObject* effect);
};

class AutoDel : public Component {
public:
    float m_fDelDelay = 1;  // seconds that its object has left

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
