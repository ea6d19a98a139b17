// Singletons that are components in the scene. They are destroyed with their object, not by DestroySingletons().
#pragma once

#include "base/Debug.h"
#include "base/TypeName.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"

namespace hc {

template <class T>
class ComponentSingleton : public Component {
public:
    // Returns the instance in the scene, or else creates one on a new object that is named after the class.
    static T& Instance() {
        if (T* const held = m_Instance.get()) return *held;
        T* found = World::Instance().FindComponent<T>();
        if (!found) found = &SceneObject::Create(BareTypeName(typeid(T))).template AddComponent<T>();
        // Init() has already run if somebody called Instance() while the component was being created.
        if (!m_Instance) {
            m_Instance = found;
            found->Init();
        }
        return *found;
    }
    static T* Existing() { return m_Instance.get(); }
    static bool IsHasInstance() { return Existing() != nullptr; }

    // Disables the object immediately, and destroys it before the frame is drawn. Existing() then returns nullptr.
    virtual void Destroy() {
        object().SetActive(false);
        object().Destroy();
        m_Instance = nullptr;
    }
    // Called once, by the first call of Instance().
    virtual void Init() {}

private:
    static inline Ref<T> m_Instance;
};

// A singleton that the scene must contain, since Instance() never creates it.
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
