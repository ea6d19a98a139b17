// The component that connects a scene object to a container (QXContainer.h). It calls the container's script during the
// object's life, and when one of its triggers is touched. A trigger is an EventListener on the object or below it. The
// name of the trigger's object determines what is reported: presses for "Ok", clicks for "Ok.click".
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "client/script/qx/QXContainer.h"
#include "stage/objects/Component.h"

namespace hc {

class BoxCollider;
class EventListener;

class QXComponentBehaviour : public Component {};

class QXBehaviour : public QXComponentBehaviour {
public:
    // These bind a container and then call the script's "Awake". Without an argument, binds the container that has the
    // object's name, and creates it if it doesn't exist.
    virtual void initContainer();
    virtual void initContainer(std::shared_ptr<QXContainer> container);
    QXContainer* getContainer() const { return mContainerSys.get(); }

    // --- objects and components at a path below this object; nullptr if there are none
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
    // Calls the script's "onButtons" with the object that was touched last.
    virtual void onColiders();

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate(const StageTime& time) override;

protected:
    void WireClick(EventListener& trigger);

    // Calls a function of the script, if a container is bound.
    template <class... Args>
    void Tell(std::string_view name, const Args&... arguments) const {
        if (const auto container = mContainerSys) container->Tell(name, arguments...);
    }
    // Returns the object that the last touch has hit, or nullptr.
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
};

// A behaviour that reports the clicks of all its triggers, whatever their names are.
class QXEventBehaviour : public QXBehaviour {
public:
    void OnCreated() override;
};

}  // namespace hc
