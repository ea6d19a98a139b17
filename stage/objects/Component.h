// What a scene object can do: a component hangs on one object, hears of its life, and takes part in each frame.
//
// Its life, in this order (README.md tells more):
//     OnCreated       once, as soon as its object is active; the setup is finished when its maker goes on
//     OnEnabled       each time when it is switched on and its object is active
//     OnStarted       once, before it is first drawn
//     ...             the steps of each frame, while it is on
//     OnDisabled      each time when that ends
//     OnDestroyed     once, if it was ever created
//
// An exception that leaves one of these functions is logged with the object's path; everything else goes on.
// Constructors only set fields: the object isn't there yet.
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

    // The steps of a frame, in their order. Within a step the components go in order of their creation. A newcomer
    // takes part once it has started: in its first frame from the pose, or at least from the layout on.
    virtual void OnFixedStep(const StageTime& time) {}   // none or several times a frame, at a steady pace
    virtual void OnUpdate(const StageTime& time) {}      // after it the routines go on
    virtual void OnPose(const StageTime& time) {}        // clips move their objects
    virtual void OnLateUpdate(const StageTime& time) {}  // follows what has moved, corrects what was posed
    virtual void OnLayout() {}                           // widgets find their rectangles
    virtual void OnDraw(DrawList& list) {}               // adds what is to be seen

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    // While it is on: its object, or one above, got another parent or another place among its siblings.
    virtual void OnMovedInTree() {}

    SceneObject& object() const { return *m_object; }
    Transform& transform() const;

    // Its own switch; isOn() also asks whether its object is active.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);
    bool isOn() const { return m_isOn; }

    // A routine ends with its component, or when the object goes inactive, but not when the component is
    // switched off. It runs to its first wait at once.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    // At the frame's end, or at once. The object stays.
    void Destroy();
    void DestroyNow();

    const ComponentClass& componentClass() const { return *m_class; }
    // None while the class isn't described.
    const ClassInfo* classInfo() const;
    // This component as the functions of its description take it.
    void* self() { return dynamic_cast<void*>(this); }
    // The described name, else that of the C++ class.
    std::string className() const;
    // Where it is and what, for logs: "Hall/Door (Lamp)".
    std::string ToString() const;

private:
    friend class SceneObject;
    friend class World;

    // The fence around each callback.
    template <class... Params, class... Args>
    void Call(const char* name, void (Component::*callback)(Params...), Args&&... args) {
        try {
            (this->*callback)(args...);
        } catch (const std::exception& exception) {
            LogError(name, exception);
        }
    }
    void LogError(std::string_view where, const std::exception& exception) const;

    // Calls what its switch and its object's state now ask for.
    void CreateIfActive();
    void RefreshIsOn();
    // Runs the last callbacks. Handles stay filled until all that die together have run theirs.
    void End();

    const ComponentClass* m_class = nullptr;
    SceneObject* m_object = nullptr;
    uint32_t m_creation = 0;  // counts all components as they are created; 0 before
    bool m_isEnabled = true;
    bool m_isOn = false;
    bool m_isStarted = false;
    bool m_isDead = false;
    bool m_hasRoutines = false;
};

}  // namespace hc
