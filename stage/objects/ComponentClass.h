// What the stage knows about each component class: how to create a component, and which steps of a frame it overrides.
// A step calls only the components that override it. ComponentClassOf<T>() creates the record when it is first used.
#pragma once

#include <memory>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "stage/objects/Component.h"

namespace hc {

enum class FrameStep { FixedStep, Update, Pose, LateUpdate, Layout, Draw };
inline constexpr size_t kFrameSteps = 6;

struct ComponentClass {
    std::unique_ptr<Component> (*make)();
    const std::type_info* type;
    uint32_t steps;                   // one bit for each FrameStep that the class overrides
    const ClassInfo* info = nullptr;  // nullptr if the class isn't registered for reflection

    bool TakesPartIn(FrameStep step) const { return steps >> static_cast<int>(step) & 1; }

    // Finds a class that is registered for reflection. Returns nullptr for an unknown name.
    static const ComponentClass* Find(std::string_view name);
    static void Register(ComponentClass& described);
};

namespace detail {

// Whether a member function pointer has the type that the functions of Component have. `&T::OnUpdate` has this type if
// T inherits OnUpdate from Component, but another type if T overrides it. If the override is protected, StepsOf can't
// access `&T::OnUpdate`. It then assumes that T overrides OnUpdate, which is true, since Component's own is public.
template <class M>
struct IsOfComponent : std::false_type {};
template <class... Params>
struct IsOfComponent<void (Component::*)(Params...)> : std::true_type {};

// Avoids make_unique, because a unique_ptr<T> for each class takes longer to compile than most of the classes.
template <class T>
std::unique_ptr<Component> MakeComponent() {
    Component* const made = new T();
    return std::unique_ptr<Component>(made);
}

template <class T>
constexpr uint32_t StepsOf() {
    const auto bit = [](FrameStep step, bool isDefault) { return isDefault ? 0u : 1u << static_cast<int>(step); };
    return bit(
               FrameStep::FixedStep, requires { requires IsOfComponent<decltype(&T::OnFixedStep)>::value; }) |
           bit(
               FrameStep::Update, requires { requires IsOfComponent<decltype(&T::OnUpdate)>::value; }) |
           bit(
               FrameStep::Pose, requires { requires IsOfComponent<decltype(&T::OnPose)>::value; }) |
           bit(
               FrameStep::LateUpdate, requires { requires IsOfComponent<decltype(&T::OnLateUpdate)>::value; }) |
           bit(
               FrameStep::Layout, requires { requires IsOfComponent<decltype(&T::OnLayout)>::value; }) |
           bit(
               FrameStep::Draw, requires { requires IsOfComponent<decltype(&T::OnDraw)>::value; });
}

}  // namespace detail

template <class T>
ComponentClass& ComponentClassOf() {
    static ComponentClass known = {&detail::MakeComponent<T>, &typeid(T), detail::StepsOf<T>()};
    return known;
}

}  // namespace hc
