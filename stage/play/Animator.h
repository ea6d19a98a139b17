// Plays clips as its state machine says (AnimatorPlan.h), while other code only sets parameters and triggers. The clips
// run on the object's ClipPlayer, which is added if there is none. Disabling the animator pauses the motion.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class AnimatorPlan;
class ClipPlayer;
class ClipState;

class Animator : public Component {
public:
    float speed = 1;

    const std::shared_ptr<const AnimatorPlan>& plan() const { return m_plan; }
    void set_plan(const std::shared_ptr<const AnimatorPlan>& plan);

    // --- parameters; an unknown name throws MissingError
    float GetFloat(std::string_view name) const { return m_values[IndexOf(name)]; }
    int GetInt(std::string_view name) const { return static_cast<int>(GetFloat(name)); }
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    void SetFloat(const std::string& name, float value) { m_values[IndexOf(name)] = value; }
    void SetInt(const std::string& name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(const std::string& name, bool value) { SetFloat(name, value); }
    // Sets a trigger, which stays set until a transition uses it.
    void SetTrigger(const std::string& name) { SetFloat(name, 1); }

    // --- the current state
    std::string_view stateName() const;
    // Returns the clip that is playing, with its time and wrap, or nullptr before the first state.
    const ClipState* state() const { return m_state; }
    // True while one clip fades into the next.
    bool isInTransition() const { return m_fadeLeft > 0; }
    // Enters a state immediately, even if no transition leads to it. The clips cross-fade for `fade` seconds.
    void Play(std::string_view wanted, float fade = 0);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate(const StageTime& time) override;

private:
    size_t IndexOf(std::string_view name) const;
    ClipPlayer& Player();
    void Enter(size_t wanted, float fade);

    std::shared_ptr<const AnimatorPlan> m_plan;
    std::vector<float> m_values;
    size_t m_index = 0;
    ClipState* m_state = nullptr;
    float m_fadeLeft = 0;
};

}  // namespace hc
