// What the stage knows of each class of components: how to make one, and in which steps of a frame it takes part,
// so that a step costs nothing to the others. Nobody writes these down: the first use of a class makes its own.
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
    uint32_t steps;                   // one bit for each FrameStep
    const ClassInfo* info = nullptr;  // none while it isn't described

    bool TakesPartIn(FrameStep step) const { return steps >> static_cast<int>(step) & 1; }

    // A described class.
    static const ComponentClass* Find(std::string_view name);
    static void Register(ComponentClass& described);
};

namespace detail {

// True for a function that still is Component's own. One that can't be named from here was overridden.
template <class M>
struct IsOfComponent : std::false_type {};
template <class... Params>
struct IsOfComponent<void (Component::*)(Params...)> : std::true_type {};

// Not make_unique: a unique_ptr<T> of its own for every class costs more to compile than most classes do.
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
