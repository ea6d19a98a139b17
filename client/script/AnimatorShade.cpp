/*
 * Looks the shade up anew at each call, and does nothing while the base panel or the object is
 * missing.
 */
#include "client/script/AnimatorShade.h"

#include "client/resources/pools/ObjectPoolManager.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void CommonFunction::SetAnimatorShade(bool isOn) {
    const Ref<SceneObject> basePanel = UIRoots::Instance().basePanel;
    if (SceneObject* const shade = basePanel ? basePanel->Find("Mask/AnimatorShader") : nullptr) shade->SetActive(isOn);
}

}  // namespace hc
