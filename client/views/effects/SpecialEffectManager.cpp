/*
 * Copies effect templates into the scene and places them relative to their parent. The overload
 * that takes a name loads the template, and leaves the copying to the overload that takes an
 * object. AutoDel counts down in its updates and then destroys its own object.
 */
#include "client/views/effects/SpecialEffectManager.h"

#include "client/common/GlobalConst.h"
#include "client/resources/ResourceLoadManager.h"
#include "stage/objects/Instantiate.h"

namespace hc {

SceneObject* SpecialEffectManager::ShowSpecialEffect(std::string_view name, SceneObject* parent,
                                                     const Vector3& position, const Quaternion& rotation) {
    // The name is appended without a separator, so DIR_EFFECT has to end with a slash.
    const std::string path = std::string(GlobalConst::DIR_EFFECT).append(name);
    const SceneObject* const original = ResourceLoadManager::Instance().GetResources(path).As<SceneObject>();
    return original ? &ShowSpecialEffect(*original, parent, position, rotation) : nullptr;
}

SceneObject& SpecialEffectManager::ShowSpecialEffect(const SceneObject& original, SceneObject* parent,
                                                     const Vector3& position, const Quaternion& rotation) {
    SceneObject& effect = Instantiate(original, parent);
    // Sets the scale to one, whatever scale the template has.
    effect.transform.set_local(position, rotation, Vector3::one);
    return effect;
}

void SpecialEffectManager::CloseSpecialEffect(SceneObject* effect) {
    if (effect) effect->Destroy();
}

void AutoDel::OnUpdate(const StageTime& time) {
    m_fDelDelay -= time.seconds();
    // Exactly 0 isn't enough: with a delay of 1 and frames of 0.5 seconds, the third update
    // destroys the object.
    if (m_fDelDelay < 0) object().Destroy();
}

}  // namespace hc
