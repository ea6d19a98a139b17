// A one-on-one match that guides a beginner through the game: tip-off, shot, defence, loose ball, clearing the ball,
// and another shot. This class counts the steps, and decides whether shots, blocks, steals and crossovers succeed, so
// that each step can be completed. MatchView_Guide1On1 shows the explanations. From account level 2 on, there are no
// steps. But there is still no overtime, and the opponent never steals or dives for the ball.
#pragma once

#include "matchcore/engine/GameMatch.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

enum class GuideStep1ON1 : uint32_t {
    None,
    TipOff,
    Jump,
    ShotClock,
    FirstShot,
    FirstGoal,
    Defend,
    LooseBall,
    ClearBall,
    SecondShot,
    Done,
    Over,  // reported when the match is over; mGuideStep() then returns Done
};

class GameMatch_Guide1ON1 : public GameMatch,
                            public IMatchStateListener,
                            public IPlayerStateListener,
                            public IActionEventListener {
public:
    using Step = GuideStep1ON1;
    using GameMatch::GameMatch;

    Step mGuideStep() const { return _guideStep; }
    void set_mGuideStep(Step step);
    Player* homePlayer() const;
    Player* awayPlayer() const;

    std::function<void(Step)> onStepForward;
    bool enableGuide = true;
    bool waitingStep4 = false;  // the player has read about the shot clock, so FirstShot (step 4) can begin

    bool OffersOnlyRealRebounds() const override { return true; }
    void CheckLineUp() const override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void OnReady() override;
    void GameUpdate(IM::Number dt) override;
    void OnRebound(UBasketball* ball) override;
    void InitBallHolder() override;
    void MatchTimeUp() override { GameOver(); }
    bool IsCommandValid(Command command) override;
    IM::PrecNumber AdjustShootRate(Player* shooter, IM::PrecNumber rate) override;
    IM::Number AdjustBlockRate(Player* shooter, Player* blocker, IM::Number rate) override;
    IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) override;
    IM::Number AdjustStealRate(Player* stealer, Player* target, IM::Number rate) override;
    const ShootSolution* GetShootSolution(UBasket* basket, core::Area area, Player* shooter, IM::PrecNumber rate,
                                          ShootSolutionType type) override;

    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnExitState(MatchState* state) override {}
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnExitState(PlayerState* state) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

private:
    bool IsAt(Step step) const { return enableGuide && _guideStep == step; }
    void WaitForTipOffBall();
    void KeepShotClockFromRunningOut() const;
    void RestartClocks() const;

    Step _guideStep = Step::None;
    Subscription m_grab;
};

}  // namespace hc
