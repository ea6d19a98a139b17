/*
 * Moves a component through its life. CreateIfActive gives it a creation number, without which
 * RefreshIsOn doesn't switch it on. Later changes of state go through RefreshIsOn, which compares
 * the wanted state with m_isOn. End finishes the component, and DestroyNow then hands its
 * ownership to World.
 */
#include "stage/objects/Component.h"

#include <algorithm>
#include <cstdlib>

#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "base/TypeName.h"
#include "stage/objects/World.h"

namespace hc {

Transform& Component::transform() const {
    return m_object->transform;
}

void Component::set_enabled(bool enabled) {
    m_isEnabled = enabled;
    RefreshIsOn();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (m_isDead || !m_object->activeInHierarchy()) {
        Debug::LogErrorFormat("{0}: A routine can't start on an object that is not active.", *this);
        return {};
    }
    m_hasRoutines = true;
    return World::Instance().m_routines.Start(std::move(routine), {}, this);
}

void Component::StopAllRoutines() {
    // The flag spares components that have started no routine the call into World.
    if (std::exchange(m_hasRoutines, false)) World::Instance().m_routines.StopAll(this);
}

void Component::Destroy() {
    World::Instance().m_doomedComponents.push_back(this);
}

void Component::DestroyNow() {
    if (m_isDead) return;
    auto& all = m_object->m_components;
    End();
    // Comes after End(), so that OnDisabled and OnDestroyed can still use handles to this
    // component.
    InvalidateRefs();
    // The callbacks may have changed the list of components.
    const auto place = std::find_if(all.begin(), all.end(), [this](const auto& one) { return one.get() == this; });
    if (place == all.end()) return;
    // World takes ownership instead of the component being deleted here, so `this` stays valid
    // when a callback destroys its own component.
    World::Instance().m_dead.push_back(std::move(*place));
    all.erase(place);
}

const ClassInfo* Component::classInfo() const {
    return m_class->info;
}

std::string Component::className() const {
    return m_class->info ? m_class->info->name() : BareTypeName(*m_class->type);
}

std::string Component::ToString() const {
    return Format("{0} ({1})", m_object->path(), className());
}

void Component::LogError(std::string_view where, const std::exception& exception) const {
    Debug::LogErrorFormat("{0}, {1}: {2}", *this, where, exception.what());
}

void Component::CreateIfActive() {
    if (m_creation != 0 || m_isDead || !m_object->activeInHierarchy()) return;
    World& world = World::Instance();
    // Set before OnCreated runs, so that a nested call returns at the top and OnCreated is called
    // only once.
    m_creation = ++world.m_creations;
    for (size_t step = 0; step < kFrameSteps; ++step) {
        if (m_class->TakesPartIn(static_cast<FrameStep>(step))) world.m_steps[step].push_back(this);
    }
    Call("OnCreated", &Component::OnCreated);
}

void Component::RefreshIsOn() {
    const bool isOn = m_creation != 0 && m_isEnabled && !m_isDead && m_object->activeInHierarchy();
    if (isOn == m_isOn) return;
    // Stored before the callback. If OnEnabled disables the component, the nested call sees that
    // it was on, and calls OnDisabled.
    m_isOn = isOn;
    if (isOn) {
        if (!m_isStarted) World::Instance().m_newComponents.push_back(this);
        Call("OnEnabled", &Component::OnEnabled);
    } else {
        Call("OnDisabled", &Component::OnDisabled);
    }
}

void Component::End() {
    if (m_isDead) return;
    // Must precede RefreshIsOn(), which then finds that the component can't be on and calls
    // OnDisabled if it was. It also makes a nested End() return.
    m_isDead = true;
    RefreshIsOn();
    StopAllRoutines();
    if (m_creation != 0) Call("OnDestroyed", &Component::OnDestroyed);
}

}  // namespace hc
