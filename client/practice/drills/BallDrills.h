// The three drills without an opponent: moving, passing and shooting. Tips are those of the practice's row, by number.
#pragma once

#include "client/practice/match/PractiseBehaviour.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

// To the ball, and with it to a mark. It has no objectives, and always explains itself.
class PractiseBehaviourMove : public PractiseBehaviour {
public:
    enum class Step { None, GrabBall, Move1, Complete };

    void GameUpdate(IM::Number deltaTime) override;
    bool IsCommandValid(Command command) const override { return false; }

protected:
    void OnFirstStart() override;
    void OnStart() override;

private:
    void PointAt(const IM::Vector3& place, size_t tip);
    void Complete();
    Routine OnStickTouched();
    Routine LeaveSoon();

    Step _step = Step::None;
    Ref<SceneObject> m_mark, _tip_on_scene;
};

// A pass to the partner, and a call for the ball. Each pass counts; a shot is a failure.
class PractiseBehaviourPass : public PractiseBehaviour, public IActionEventListener {
public:
    enum class Step { TipPassIntro, TipPass, TipWellDone, TipRequireIntro, TipRequire, TipRepractise };

    void GameUpdate(IM::Number deltaTime) override;
    TeamSide GetNPCSide() const override { return TeamSide::eHome; }
    AIStateType GetInitialAIState() const override { return AIStateType::ePractisePass_Positioning; }
    bool ResetPlayerPos() override;
    bool IsCommandValid(Command command) const override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

    Event<> onTutorialOver;  // as its last tip is shown

protected:
    void OnFirstStart() override;
    void OnStart() override;

private:
    void Enter(Step next, size_t tip, bool hasArrow, bool mayAct);
    void OnTipClick();
    void OnPassed(const Player& from);
    Routine AskForBallSoon();

    Step step = Step::TipPassIntro;
    const Player* passer = nullptr;  // of the pass that is in the air
};

// A shot that is let go on time goes in, any other misses. The partner brings the ball back.
class PractiseBehaviourShoot : public PractiseBehaviour, public IActionEventListener {
public:
    enum class Step { Tip0, Tip1, Tip2, Tip3, TipEnd };

    void GameUpdate(IM::Number deltaTime) override;
    TeamSide GetNPCSide() const override { return TeamSide::eHome; }
    AIStateType GetInitialAIState() const override { return AIStateType::ePractiseShoot_Idle; }
    bool ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override;
    bool IsCommandValid(Command command) const override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

    Event<> onTutorialOver;  // as its last tip is shown

protected:
    void OnMatchSetted() override;
    void OnStart() override;

private:
    void Reset();
    void ShowPartner(bool isShown);
    void Enter(Step next, bool waitsForTap);
    void OnTipClick();
    void OnBasketResult(bool isGoal);
    Routine ResetAfterBounce();

    Step step = Step::Tip0;
    bool shooting = false;  // his shot has not come down yet
    int m_misses = 0;       // while the drill explains itself
};

}  // namespace hc
