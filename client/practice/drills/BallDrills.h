// The three drills without an opponent: moving, passing and shooting. Each drill's tips are in its row of the table
// Practice.txt, and are selected by index.
#pragma once

#include "client/practice/match/PractiseBehaviour.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

// The player runs to the ball, and then with the ball to a mark. This drill has no objectives, and always shows its
// explanations.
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

// The player passes to his partner, and calls for the ball. Each pass completes an objective; a shot fails one.
class PractiseBehaviourPass : public PractiseBehaviour, public IActionEventListener {
public:
    enum class Step { TipPassIntro, TipPass, TipWellDone, TipRequireIntro, TipRequire, TipRepractise };

    void GameUpdate(IM::Number deltaTime) override;
    TeamSide GetNPCSide() const override { return TeamSide::eHome; }
    AIStateType GetInitialAIState() const override { return AIStateType::ePractisePass_Positioning; }
    bool ResetPlayerPos() override;
    bool IsCommandValid(Command command) const override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

    Event<> onTutorialOver;  // raised when the last tip is shown

protected:
    void OnFirstStart() override;
    void OnStart() override;

private:
    void Enter(Step next, size_t tip, bool hasArrow, bool mayAct);
    void OnTipClick();
    void OnPassed(const Player& from);
    Routine AskForBallSoon();

    Step step = Step::TipPassIntro;
    const Player* passer = nullptr;  // the player whose pass is in the air
};

// A shot that is released on time goes in; any other shot misses. The partner brings the ball back.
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

    Event<> onTutorialOver;  // raised when the last tip is shown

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
    bool shooting = false;  // whether a shot of the pupil is on its way
    int m_misses = 0;       // misses in the tutorial part
};

}  // namespace hc
