#include "client/script/qx/QXBehaviour.h"

#include <algorithm>

#include "client/script/qx/QXConfig.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/TouchTarget.h"
#include "stage/touch/UICamera.h"

namespace hc {

namespace {

// Reports the touches of a trigger to behaviours. It doesn't use the events of the trigger's EventListener, because the
// script may set its own handlers there, for example in "Awake".
class TriggerReport : public Component, public TouchTarget {
public:
    Ref<QXBehaviour> ofPresses;
    Ref<QXBehaviour> ofClicks;

    static TriggerReport& On(SceneObject& trigger) {
        TriggerReport* const known = trigger.GetComponent<TriggerReport>();
        return known ? *known : trigger.AddComponent<TriggerReport>();
    }

protected:
    void OnPress(bool isDown) override {
        if (isDown && ofPresses) ofPresses->onColiders();
    }
    void OnClick() override {
        if (ofClicks) ofClicks->onColiders();
    }
};

}  // namespace

void QXBehaviour::initContainer() {
    const size_t clone = object().name.find("(Clone)");
    initContainer(QXChunk::sGetChunk<QXContainer>(object().name.substr(0, clone == 0 ? std::string::npos : clone)));
}

void QXBehaviour::initContainer(std::shared_ptr<QXContainer> container) {
    if (!container) return;
    mContainerSys = std::move(container);
    mUpdateFunction = mContainerSys->getScriptFunction(QXConfig::_onBehaviourUpdate_ref_);
    mContainerSys->onInit(*this);
    Tell(QXConfig::_awake_ref_);
}

SceneObject* QXBehaviour::getObject(std::string_view path) const {
    return object().Find(path);
}

Transform* QXBehaviour::getTransform(std::string_view path) const {
    SceneObject* const found = getObject(path);
    return found ? &found->transform : nullptr;
}

Component* QXBehaviour::EngineComponent(std::string_view path, std::string_view className) const {
    const SceneObject* const found = getObject(path);
    return found ? found->GetComponent(className) : nullptr;
}

void QXBehaviour::setColliderEnable(bool enable) {
    for (const Ref<BoxCollider>& collider : mColliders) {
        if (collider) collider->set_enabled(enable);
    }
}

void QXBehaviour::setActive(bool active) {
    object().SetActive(active);
}

void QXBehaviour::onAttachToContainer(QXBehaviour* parent) {
    Tell(QXConfig::_onAttachToContainer_ref_, parent);
}

// --- touches

SceneObject* QXBehaviour::LastHit() {
    return UICamera::Current() ? UICamera::Current()->lastHit() : nullptr;
}

void QXBehaviour::onColiders() {
    Tell(QXConfig::_onColliders_ref_, LastHit());
}

// If several behaviours have the same trigger, only the last one reports it.
void QXBehaviour::Wire(SceneObject& trigger) {
    const std::vector<std::string_view> parts = Split(trigger.name, '.');
    if (parts.size() == 1) {
        TriggerReport::On(trigger).ofPresses = this;
    } else if (std::ranges::count(Split(parts.back(), '|'), "click") > 0) {
        WireClick(trigger);
    }
}

void QXBehaviour::WireClick(SceneObject& trigger) {
    TriggerReport::On(trigger).ofClicks = this;
}

// --- life cycle

void QXBehaviour::OnCreated() {
    for (const BoxCollider* collider : object().GetComponentsBelow<BoxCollider>(Inactive::Include))
        mColliders.emplace_back(collider);
    for (EventListener* trigger : object().GetComponentsBelow<EventListener>(Inactive::Include))
        Wire(trigger->object());
}

void QXBehaviour::OnStarted() {
    Tell(QXConfig::_start_ref_);
}

void QXBehaviour::OnDestroyed() {
    Tell(QXConfig::_onDestroy_ref_);
    if (mContainerSys) mContainerSys->onRemove(*this);
}

void QXBehaviour::OnEnabled() {
    Tell(QXConfig::_onEnable_ref_);
}

void QXBehaviour::OnDisabled() {
    Tell(QXConfig::_onDisable_ref_);
}

void QXBehaviour::OnUpdate(const StageTime& time) {
    if (mUpdateFunction) mContainerSys->callMethod(mUpdateFunction.get(), {mContainerSys->getTableData(), time.delta});
}

void QXEventBehaviour::OnCreated() {
    for (EventListener* trigger : object().GetComponentsBelow<EventListener>(Inactive::Include))
        WireClick(trigger->object());
}

}  // namespace hc
