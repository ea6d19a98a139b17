/*
 * Turns the general tutorial guide into a scored match: it sets the clocks when the match is
 * ready, adds points for goals unless the step leaves that to the match, and takes its steps from
 * the rule table. Clocks, score and steps live in the match and the config, so the class has no
 * fields of its own.
 */
#include "client/practice/tutorial/PractiseBehaviourRuleGuide.h"

#include "client/hud/IMatchUI.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

void PractiseBehaviourRuleGuide::OnMatchSetted() {
    constexpr IM::Number kLength = IM::Number::FromInt(120);
    PractiseBehaviourGuide::OnMatchSetted();
    ListenToGoals([this](const UBasketball& shot) { Score(shot); });
    GameTime& time = *match->m_gameTime;
    // The length goes into both the config and the running clock; otherwise remainingTime would
    // keep its earlier value.
    match->config().set_MatchTime(kLength);
    time.remainingTime = kLength;
    time.set_m_count24Time(time.MAX_COUNT24_TIME);
}

void PractiseBehaviourRuleGuide::OnCreateUIMatch() {
    if (IMatchUI* const hud = matchView().m_uiMatch) hud->set_enableBack(false);
}

// Adds a goal's points to the score. If the step enables the match's goal phase, the match itself does that.
void PractiseBehaviourRuleGuide::Score(const UBasketball& shot) const {
    // Without m_actor there is no team to credit.
    if (EnableGoalState() || !shot.m_actor) return;
    const int32_t points = shot.m_shootArea == core::Area::eFar ? 3 : 2;
    if (shot.m_actor->m_team->m_side == TeamSide::eHome) {
        match->set_m_homeScore(match->m_homeScore() + points);
    } else {
        match->set_m_awayScore(match->m_awayScore() + points);
    }
}

const PractiseStep* PractiseBehaviourRuleGuide::GetFirstStep() const {
    return ConfigManager::GetConfig<PractiseStepConfig>()->GetRuleFirstStep();
}

const PractiseStep* PractiseBehaviourRuleGuide::GetStep(uint32_t id) const {
    return ConfigManager::GetConfig<PractiseStepConfig>()->GetRuleStep(id);
}

Routine PractiseBehaviourRuleGuide::Step_Over() {
    RequestCreateStep();
    onOver();
    co_await Step_Complete();
}

}  // namespace hc
