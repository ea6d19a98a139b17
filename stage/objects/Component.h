// The base class of components, which give a scene object its behaviour. A component belongs to one object, and
// overrides the callbacks that it needs.
//
// The callbacks come in this order (more in stage/README.md):
//     OnCreated       once, as soon as its object is active: before AddComponent or Instantiate returns
//     OnEnabled       each time the component is switched on: when it is enabled, and its object is active
//     OnStarted       once, before the first step of a frame in which it takes part; only OnDraw may come earlier
//     ...             the steps of each frame, while it is on
//     OnDisabled      each time it is switched off
//     OnDestroyed     once, if OnCreated was called
//
// An exception that leaves a callback is logged with the object's path, and everything else continues. Constructors
// only set fields, because object() can't be used yet.
#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "base/Ref.h"
#include "base/Routine.h"
#include "stage/objects/StageTime.h"

namespace hc {

class ClassInfo;
class DrawList;
class SceneObject;
class Transform;
struct ComponentClass;

class Component : public Referable {
public:
    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    // The steps of a frame, in order. Within a step, components are called in order of their creation. A component that
    // is enabled for the first time in OnUpdate starts in the same frame, and is called from OnPose on. If it is first
    // enabled in OnPose or OnLateUpdate, it is called from OnLayout on.
    virtual void OnFixedStep(const StageTime& time) {}   // any number of times a frame, at a steady pace
    virtual void OnUpdate(const StageTime& time) {}      // afterwards the frame resumes coroutines
    virtual void OnPose(const StageTime& time) {}        // clips move their objects
    virtual void OnLateUpdate(const StageTime& time) {}  // for cameras that follow, and corrections of a pose
    virtual void OnLayout() {}                           // widgets compute their rectangles
    virtual void OnDraw(DrawList& list) {}               // renderers and panels add draw calls to the list

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    // Called while the component is on, when SetParent() or SetSiblingIndex() moves its object or an object above it.
    virtual void OnMovedInTree() {}

    SceneObject& object() const { return *m_object; }
    Transform& transform() const;

    // enabled() is the component's own switch. isOn() also requires that its object is active.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);
    bool isOn() const { return m_isOn; }

    // Starts a coroutine, which immediately runs to its first wait. It ends when the component is destroyed or the
    // object becomes inactive, but not when only the component is disabled.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    // Destroy() destroys the component before the frame is drawn, DestroyNow() immediately. The object remains.
    void Destroy();
    void DestroyNow();

    const ComponentClass& componentClass() const { return *m_class; }
    // Returns nullptr if the class isn't registered for reflection.
    const ClassInfo* classInfo() const;
    // Returns this component's address in the form that the functions of ClassInfo take.
    void* self() { return dynamic_cast<void*>(this); }
    // Returns the name under which the class is registered for reflection, else its name in C++.
    std::string className() const;
    // Returns the object's path and the class, for logs: "Hall/Door (Lamp)".
    std::string ToString() const;

private:
    friend class SceneObject;
    friend class World;

    // Runs a callback, and logs an exception that leaves it.
    template <class... Params, class... Args>
    void Call(const char* name, void (Component::*callback)(Params...), Args&&... args) {
        try {
            (this->*callback)(args...);
        } catch (const std::exception& exception) {
            LogError(name, exception);
        }
    }
    void LogError(std::string_view where, const std::exception& exception) const;

    // These two call OnCreated, OnEnabled or OnDisabled if the state of the component and its object now requires it.
    void CreateIfActive();
    void RefreshIsOn();
    // Disables the component, and calls OnDestroyed. Doesn't empty the handles to it. If other components are destroyed
    // together with it, their callbacks can still use these handles, and the caller empties them afterwards.
    void End();

    const ComponentClass* m_class = nullptr;
    SceneObject* m_object = nullptr;
    uint32_t m_creation = 0;  // ascending in order of creation; 0 before OnCreated
    bool m_isEnabled = true;
    bool m_isOn = false;
    bool m_isStarted = false;
    bool m_isDead = false;
    bool m_hasRoutines = false;
};

}  // namespace hc
