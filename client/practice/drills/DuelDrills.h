// The three drills against one opponent: finishing at the ring, blocking and rebounding. Every try begins with the
// match's phase for a new attack, which places both players. The tutorial part is the same in all three:
//
//     Tip0 (until a tap) -> Run (the computer acts) -> Tip1 (the pupil acts) -> Tip2 (until a tap) -> TipEnd
//
// After that the objectives count.
#pragma once

#include "client/practice/match/MatchPause.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/practice/widgets/Hints.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class DuelDrill : public PractiseBehaviour {
public:
    enum class Step { Tip0, Run, Tip1, Tip2, TipEnd };

    Step step() const { return m_step; }
    bool IsCommandValid(Command command) const override;
    void GameUpdate(IM::Number deltaTime) override;

protected:
    DuelDrill(Command taught, MatchRole pupilsRole) : m_taught(taught), m_pupilsRole(pupilsRole) {}

    void OnMatchSetted() override;
    void OnStart() override;
    // Called when a step begins. Drills override it for actions of their own.
    virtual void OnStep(Step entered) {}
    // Begins a new try.
    virtual void Reset();

    Player& rival() const;
    void Enter(Step next);
    // Pauses the match until the pupil presses the button for the command that the drill teaches.
    void PauseUntilPressed();
    // Call this when the pupil has done what the drill teaches. In the tutorial part, this function enters Tip2. After
    // the tutorial part, it completes an objective.
    void Succeed();
    // Calls Reset() after a delay, unless such a call is already pending.
    void ResetAfter(double seconds);
    virtual void OnTipClick();

private:
    Routine WaitAndReset(double seconds);

    const Command m_taught;
    const MatchRole m_pupilsRole;
    Step m_step = Step::Tip0;
    RoutineHandle m_delayedReset;
    MatchPause m_pause;
};

class PractiseBehaviourLayupDunk : public DuelDrill, public IActionEventListener {
public:
    PractiseBehaviourLayupDunk() : DuelDrill(Command::Shoot, MatchRole::eOffense) {}

    void GameUpdate(IM::Number deltaTime) override;
    AIStateType GetInitialAIState() const override { return AIStateType::ePractiseLayupDunk_Defense; }
    bool ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override;
    bool IsCommandValid(Command command) const override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

protected:
    void OnMatchSetted() override;
    void OnStep(Step entered) override;
    void Reset() override;
    void OnTipClick() override;

private:
    void UpdateAllowedShots() const;
    void Correct();
    void WalkToLayupArea();
    void HideLayupArea();

    Player* defenser = nullptr;  // the opponent; nullptr if the drill is played without one
    // Set when the pupil has stopped dribbling or taken a jump shot. From then on, a layup replaces each jump shot that
    // he is about to begin near the basket. He may also dribble on after a feint, as long as he pushes the stick.
    bool m_isHelped = false;
    bool m_isCorrecting = false;  // whether the tip with the correction is shown
    Ref<SceneObject> layupArea;
};

class PractiseBehaviourBlock : public DuelDrill, public IActionEventListener {
public:
    PractiseBehaviourBlock() : DuelDrill(Command::Block, MatchRole::eDefense) {}

    void GameUpdate(IM::Number deltaTime) override;
    AIStateType GetInitialAIState() const override { return AIStateType::ePractiseBlock_Idle; }
    bool ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override {
        return blocked ? rate : IM::PrecNumber::one;
    }
    IM::Number AdjustBlockRate(Player& shooter, Player& blocker, IM::Number rate) const override {
        return IM::Number::one;
    }
    void OnCreateUIController(UController& controller) override { Hints::SkipEntryAnimation(controller); }
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

protected:
    void OnMatchSetted() override;
    void OnStep(Step entered) override;
    void Reset() override;

private:
    bool IsTimeToBlock() const;

    bool blocked = false;  // whether the pupil has blocked in this try
    bool m_isTryOver = false;
};

class PractiseBehaviourRebound : public DuelDrill {
public:
    PractiseBehaviourRebound() : DuelDrill(Command::Rebound, MatchRole::eOffense) {}

    void GameUpdate(IM::Number deltaTime) override;
    AIStateType GetInitialAIState() const override { return AIStateType::ePractiseRebound_Idle; }
    bool ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override;
    const ShootSolution* GetShootSolution(Player& shooter) const override;

protected:
    void OnMatchSetted() override;
    void OnStep(Step entered) override;
    void OnStepComplete() override;
    void Reset() override;

private:
    void Fail();

    bool ball_rebounding = false;    // the missed shot has come off the ring
    bool player_rebounding = false;  // the pupil is jumping for the rebound
    bool m_hasFailed = false;        // whether the pupil has failed in this try
    bool m_isTryOver = false;
};

}  // namespace hc
