// The tutorial of the rules. It has its own table of steps, and shows the HUD of a real match, with clocks and score.
#pragma once

#include "client/practice/tutorial/PractiseBehaviourGuide.h"

namespace hc {

class PractiseBehaviourRuleGuide : public PractiseBehaviourGuide {
public:
    bool EnableMatchUI() const override { return true; }
    bool EnablePractiseUI() const override { return false; }
    void OnCreateUIMatch() override;

protected:
    void OnMatchSetted() override;
    const PractiseStep* GetFirstStep() const override;
    const PractiseStep* GetStep(uint32_t id) const override;
    Routine Step_Over() override;

private:
    void Score(const UBasketball& shot) const;
};

}  // namespace hc
