// Plays one clip after the other as its plan says (AnimatorPlan.h): whoever has it only sets parameters and fires
// triggers. Its clips run on the object's ClipPlayer, which it adds if there is none. While it is off, all stands
// still.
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
    // Stays set until a way asks for it.
    void SetTrigger(const std::string& name) { SetFloat(name, 1); }

    // --- where it is
    std::string_view stateName() const;
    // The clip being played, with its time, length and wrap; none before it has begun.
    const ClipState* state() const { return m_state; }
    // While one clip fades into the next.
    bool isInTransition() const { return m_fadeLeft > 0; }
    // Goes there at once.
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
