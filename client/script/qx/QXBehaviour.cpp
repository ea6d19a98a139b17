/*
 * Passes a scene object's life cycle and touches on to the functions of a container's script.
 * OnCreated() finds the colliders and triggers below the object and subscribes to the triggers'
 * events, while initContainer() binds the container. Until a container is bound, Tell() does
 * nothing, so earlier events are dropped. Afterwards, events call script functions by name, except
 * the update, whose function is looked up once when binding.
 */
#include "client/script/qx/QXBehaviour.h"

#include <algorithm>

#include "base/Event.h"
#include "client/script/qx/QXConfig.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"

namespace hc {

namespace {

// Has the subscriptions through which behaviours learn of a trigger's touches. If several behaviours have the same
// trigger, only the last one learns of them.
class TriggerReport : public Component {
public:
    // Separate from the clicks, so that wiring one kind of touch to a trigger keeps the
    // subscription to the other.
    Subscription ofPresses;
    Subscription ofClicks;

    static TriggerReport& On(SceneObject& trigger) { return trigger.GetOrAdd<TriggerReport>(); }
};

}  // namespace

void QXBehaviour::initContainer() {
    // "Bag(Clone)" gives position 3 and so "Bag". A name without the suffix is used whole, as is
    // one that begins with it, which would otherwise leave nothing.
    const size_t clone = object().name.find("(Clone)");
    initContainer(QXChunk::sGetChunk<QXContainer>(object().name.substr(0, clone == 0 ? std::string::npos : clone)));
}

void QXBehaviour::initContainer(std::shared_ptr<QXContainer> container) {
    if (!container) return;
    mContainerSys = std::move(container);
    mUpdateFunction = mContainerSys->getScriptFunction(QXConfig::_onBehaviourUpdate_ref_);
    mContainerSys->onInit(*this);
    // Runs after the container is stored, since Tell() calls nothing without one.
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
        // The collider may have been destroyed since OnCreated() collected it.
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

// Adds the reports to the trigger's events, so that handlers which the script has set in "Awake" stay. A handler that it
// sets later replaces them.
void QXBehaviour::Wire(EventListener& trigger) {
    // "Ok.drag|click" splits into "Ok" and "drag|click", whose options include "click", so clicks
    // are reported. "Ok.drag" has no such option and gets no report.
    const std::vector<std::string_view> parts = Split(trigger.object().name, '.');
    if (parts.size() == 1) {
        // The trigger can outlive this behaviour, so the handler checks the reference before the
        // call. Releases arrive with isDown false and aren't reported.
        const auto report = [self = Ref<QXBehaviour>(this)](SceneObject&, bool isDown) {
            if (isDown && self) self->onColiders();
        };
        TriggerReport::On(trigger.object()).ofPresses = trigger.onPress.Add(report);
    } else if (std::ranges::count(Split(parts.back(), '|'), "click") > 0) {
        WireClick(trigger);
    }
}

void QXBehaviour::WireClick(EventListener& trigger) {
    const auto report = [self = Ref<QXBehaviour>(this)](SceneObject&) {
        if (self) self->onColiders();
    };
    TriggerReport::On(trigger.object()).ofClicks = trigger.onClick.Add(report);
}

// --- life cycle

void QXBehaviour::OnCreated() {
    // Includes inactive objects, so that those shown later are covered too.
    for (const BoxCollider* collider : object().GetComponentsBelow<BoxCollider>(Inactive::Include))
        mColliders.emplace_back(collider);
    for (EventListener* trigger : object().GetComponentsBelow<EventListener>(Inactive::Include)) Wire(*trigger);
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
    // An update function is set only together with a container, so mContainerSys needs no check of
    // its own.
    if (mUpdateFunction) mContainerSys->callMethod(mUpdateFunction.get(), {mContainerSys->getTableData(), time.delta});
}

// Doesn't run the base version, so triggers get no press reports and mColliders stays empty.
void QXEventBehaviour::OnCreated() {
    for (EventListener* trigger : object().GetComponentsBelow<EventListener>(Inactive::Include)) WireClick(*trigger);
}

}  // namespace hc
