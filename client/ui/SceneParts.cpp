/*
 * Runs a callback when something enters a trigger box and records its answer in a flag; a later
 * OnUpdate() destroys the object, and entries in between are ignored.
 */
#include "client/ui/SceneParts.h"

#include "stage/effects/TriggerBox.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/BoxCollider.h"

namespace hc {

void SceneTrigger::OnCreated() {
    m_entered = object().GetOrAdd<TriggerBox>().onEntered.Add([this](BoxCollider& entering) {
        if (!onTrigger || (oneShot && triggered) || destroyed) return;
        destroyed = onTrigger(object(), entering.object());
        triggered = true;
    });
}

void SceneTrigger::OnUpdate(const StageTime& time) {
    if (destroyed) object().Destroy();
}

void DontDestory::OnStarted() {
    object().staysAcrossScenes = true;
}

}  // namespace hc
