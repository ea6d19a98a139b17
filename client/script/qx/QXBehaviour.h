// The scene's half of a scripted object: a component that is bound to a container, and tells that one's script of the
// object's life and of touches on its triggers. A trigger is an EventListener on the object or below it; its object's
// name says what it reports: "Ok" its presses, "Ok.click" its clicks.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "client/script/qx/QXContainer.h"
#include "stage/objects/Component.h"

namespace hc {

class BoxCollider;
class EventListener;

class QXComponentBehaviour : public Component {};

class QXBehaviour : public QXComponentBehaviour {
public:
    // Binds the container that is named like the object, made if there is none; or the given one. Both end with "Awake".
    virtual void initContainer();
    virtual void initContainer(std::shared_ptr<QXContainer> container);
    QXContainer* getContainer() const { return mContainerSys.get(); }

    // --- what stands at a path below the object; none when nothing does
    SceneObject* getObject(std::string_view path) const;
    Transform* getTransform(std::string_view path) const;
    Component* EngineComponent(std::string_view path, std::string_view className) const;
    template <class T>
    T* getComponent(std::string_view path) const {
        return ComponentOf<T>(getObject(path));
    }
    SceneObject& getResObject() const { return object(); }

    void setColliderEnable(bool enable);
    void setActive(bool active);

    virtual void onAttachToContainer(QXBehaviour* parent);
    virtual void onContainerFocus() {}
    virtual void onContainerLoseFocus() {}
    // Tells the script "onButtons", with what was touched last.
    virtual void onColiders();

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate(const StageTime& time) override;

protected:
    void WireClick(EventListener& trigger);

    // A callback of the script, while a container is bound.
    template <class... Args>
    void Tell(std::string_view name, const Args&... arguments) const {
        if (const auto container = mContainerSys) container->Tell(name, arguments...);
    }
    // What the last finger has hit; none when it hit nothing.
    static SceneObject* LastHit();

    std::shared_ptr<QXContainer> mContainerSys;

private:
    template <class T, class Object>
    static T* ComponentOf(Object* found) {
        return found ? found->template GetComponent<T>() : nullptr;
    }
    void Wire(EventListener& trigger);

    std::vector<Ref<BoxCollider>> mColliders;
    std::shared_ptr<QXFunction> mUpdateFunction;
    std::vector<Subscription> m_wires;
};

// Reports the clicks of all its triggers, whatever their names are.
class QXEventBehaviour : public QXBehaviour {
public:
    void OnCreated() override;
};

}  // namespace hc
