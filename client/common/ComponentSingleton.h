// Single instances that live in the scene as components. They end with their object, so they need not enlist anywhere.
#pragma once

#include "base/Debug.h"
#include "base/TypeName.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"

namespace hc {

template <class T>
class ComponentSingleton : public Component {
public:
    // The one that stands in the scene, else a new one on an object named after the class.
    static T& Instance() {
        if (T* const held = m_Instance.get()) return *held;
        T* found = World::Instance().FindComponent<T>();
        if (!found) found = &SceneObject::Create(BareTypeName(typeid(T))).template AddComponent<T>();
        // Whoever asked for it while it was being created has already called its Init.
        if (!m_Instance) {
            m_Instance = found;
            found->Init();
        }
        return *found;
    }
    static T* Existing() { return m_Instance.get(); }
    static bool IsHasInstance() { return Existing() != nullptr; }

    // Ends the whole object, at the end of the frame. It is forgotten at once, and off, so that nobody finds it.
    virtual void Destroy() {
        object().SetActive(false);
        object().Destroy();
        m_Instance = nullptr;
    }
    // Once, when it is first asked for.
    virtual void Init() {}

private:
    static inline Ref<T> m_Instance;
};

// The same for one that a scene must bring along: it is never made.
template <class T>
class SceneObjectSingleton : public Component {
public:
    static T* Instance() {
        if (!instance) instance = World::Instance().FindComponent<T>();
        if (!instance) {
            Debug::LogErrorFormat("An instance of {0} is needed in the scene, but there is none.",
                                  BareTypeName(typeid(T)));
        }
        return instance.get();
    }

private:
    static inline Ref<T> instance;
};

}  // namespace hc
