/*
 * Forwards animation events to stored callbacks, and switches animators or changes their
 * parameters. AnimationResp keeps its callbacks in the order in which they were added, and finds
 * the one to remove by a number stored under its key. AnimatorAutoDisable works in a cycle:
 * OnFinish() starts a routine that disables the animator at the end of the frame, and the next
 * OnEnabled() undoes this.
 */
#include "client/views/effects/AnimationEvents.h"

#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"

namespace hc {

// The functions below call a copy of each callback, because a callback may replace itself.

void UIFinishEvent::OnFinish() {
    if (const auto call = onFinish) call();
}

void AnimationResp::_OnResp() {
    if (const auto call = onFinished) call();
}

void AnimationResp::AddResp(RespDel response, SceneObject* key) {
    // A std::function can't be compared with another, so a unique number identifies each callback.
    respDel.push_back({++m_lastNumber, std::move(response)});
    cache[key] = m_lastNumber;
}

void AnimationResp::RemoveResp(SceneObject* key) {
    const auto known = cache.find(key);
    if (known == cache.end()) return;
    // The key stays in `cache`. A second removal finds the old number there but erases nothing,
    // because numbers aren't reused.
    std::erase_if(respDel, [&](const Response& response) { return response.number == known->second; });
}

void AnimationResp::OnResp(const std::string& text) {
    // Iterates over a copy of the list, so a callback may add or remove others. One that is
    // removed during the loop is still called this time.
    for (const Response& response : std::vector(respDel)) {
        if (response.call) response.call(text);
    }
}

void AnimatorAutoDisable::OnCreated() {
    animator = object().GetComponent<Animator>();
    initialEnabled = animator && animator->enabled();
}

void AnimatorAutoDisable::OnEnabled() {
    // Leaves an animator alone that was disabled from the start, or that something other than
    // OnFinish() has disabled.
    if (animator && initialEnabled && std::exchange(animatorDisabledByFinish, false)) animator->set_enabled(true);
}

void AnimatorAutoDisable::OnFinish() {
    // During a transition the event is ignored, so the animator can go on into its next state.
    if (animator && !animator->isInTransition()) StartRoutine(DisableAtEndOfFrame());
}

Routine AnimatorAutoDisable::DisableAtEndOfFrame() {
    co_await EndOfFrame();
    if (animator) animator->set_enabled(false);
    animatorDisabledByFinish = true;
}

// mAnimator must be set. The animator is enabled first, even if the parameter then keeps its
// value.
void AnimatorContrl::Operate() {
    using enum AnimatorContrlType;
    Animator& animator = *mAnimator;
    animator.set_enabled(true);
    switch (mType) {
        case Switch_Bool:
            return animator.SetBool(mParamName, !animator.GetBool(mParamName));
        case Open_Bool:
            return animator.SetBool(mParamName, true);
        case Close_Bool:
            return animator.SetBool(mParamName, false);
        case Setting_Int:
            return animator.SetInt(mParamName, iValue);
        // Adds iValue to the current value: 3 becomes 2 if iValue is -1.
        case Def_Int:
            return animator.SetInt(mParamName, animator.GetInt(mParamName) + iValue);
        case Trigger:
            return animator.SetTrigger(mParamName);
    }
}

}  // namespace hc
