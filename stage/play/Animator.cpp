/*
 * Runs a state machine over a shared, constant plan. What changes at run time is kept here: one
 * value per parameter, the index of the current state, and a pointer to its ClipState in the
 * object's ClipPlayer. Each change of state goes through Enter(), which starts the new clip and
 * sets that pointer. OnUpdate() tests the transitions against the values and takes at most one per
 * call.
 */
#include "stage/play/Animator.h"

#include <algorithm>

#include "base/Errors.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/AnimatorPlan.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

void Animator::set_plan(const std::shared_ptr<const AnimatorPlan>& plan) {
    m_plan = plan;
    // While this is null, OnUpdate() does nothing. If the component is off now, OnEnabled() enters
    // the first state later.
    m_state = nullptr;
    m_values.clear();
    if (!plan) return;
    for (const AnimatorPlan::Parameter& parameter : plan->parameters) m_values.push_back(parameter.value);
    if (isOn()) Enter(plan->first, 0);
}

size_t Animator::IndexOf(std::string_view name) const {
    // There is one value per parameter, in the plan's order. Without a plan the list is empty, so
    // m_plan isn't touched and the name counts as unknown.
    for (size_t i = 0; i < m_values.size(); ++i) {
        if (m_plan->parameters[i].name == name) return i;
    }
    throw MissingError(Format("{0} has no parameter \"{1}\".", *this, name));
}

std::string_view Animator::stateName() const {
    return m_state ? std::string_view(m_plan->states[m_index].name) : std::string_view();
}

void Animator::Play(std::string_view wanted, float fade) {
    for (size_t i = 0; m_plan && i < m_plan->states.size(); ++i) {
        if (m_plan->states[i].name == wanted) return Enter(i, fade);
    }
    throw MissingError(Format("{0} has no state \"{1}\".", *this, wanted));
}

ClipPlayer& Animator::Player() {
    return object().GetOrAdd<ClipPlayer>();
}

// Enters a state. Its clip is added to the ClipPlayer under the state's name, not the clip's own, because several
// states may play the same clip.
void Animator::Enter(size_t wanted, float fade) {
    const AnimatorPlan::State& next = m_plan->states[wanted];
    ClipPlayer& player = Player();
    if (!player.HasClip(next.name)) player.AddClip(next.clip, next.name);
    // If a state follows itself, its clip may still be playing. Without Stop(), it wouldn't start from the beginning.
    player.Stop(next.name);
    player.CrossFade(next.name, fade);
    m_state = player.Find(next.name);
    m_state->speed = next.speed * speed;
    m_index = wanted;
    m_fadeLeft = fade;
}

void Animator::OnEnabled() {
    Player().set_enabled(true);
    if (m_plan && !m_state) Enter(m_plan->first, 0);
}

void Animator::OnDisabled() {
    if (ClipPlayer* const player = object().GetComponent<ClipPlayer>()) player->set_enabled(false);
}

void Animator::OnUpdate(const StageTime& time) {
    if (!m_state) return;
    m_fadeLeft = std::max(0.0f, m_fadeLeft - time.seconds());
    m_state->speed = m_plan->states[m_index].speed * speed;
    const auto isOpen = [this](const AnimatorPlan::Transition& transition) {
        // all_of() is true for an empty list, so without this line such a transition would be
        // taken at once.
        if (transition.conditions.empty() && !transition.after) return false;
        if (transition.after && m_state->normalisedTime() < *transition.after) return false;
        return std::all_of(
            transition.conditions.begin(), transition.conditions.end(),
            [this](const AnimatorPlan::Condition& wanted) { return wanted.Holds(m_values[wanted.parameter]); });
    };
    // Transitions from any state come first and win over the current state's own. Within a list,
    // the first open one wins.
    for (const auto* transitions : {&m_plan->transitionsFromAny, &m_plan->states[m_index].transitions}) {
        const auto transition = std::find_if(transitions->begin(), transitions->end(), isOpen);
        if (transition == transitions->end()) continue;
        for (const AnimatorPlan::Condition& used : transition->conditions) {
            // Otherwise the trigger would still be set in the next update. Triggers that this
            // transition doesn't name stay set.
            if (m_plan->parameters[used.parameter].type == ParameterType::Trigger) m_values[used.parameter] = 0;
        }
        Enter(transition->state, transition->fade);
        return;
    }
}

}  // namespace hc
