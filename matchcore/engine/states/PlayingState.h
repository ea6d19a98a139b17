// Live play: who must check the ball, whom a person controls, and what happens when a clock runs out. A shot that is in
// the air by then is played out first.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"
#include "matchcore/engine/MatchState.h"

namespace hc {

class UBasketball;

class MatchStatePlaying : public MatchState {
public:
    explicit MatchStatePlaying(MatchStateMachine& owner);

    void OnEnter(MatchState* lastState) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void GameUpdate(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Of the clocks; they call whatever the current state is.
    void OnMatchTimeUp();
    void OnAttackTimeUp();
    bool IsFinalHitOver() const;

protected:
    virtual void _OnTimeUp();

private:
    void UpdateCheckBall(const UBasketball& ball);
    void UpdateMainRole(const UBasketball& ball);
    void OnBallWon(Player& winner);
    void ListFinalHitBalls();

    std::vector<std::shared_ptr<UBasketball>> m_finalHitBalls;
    Subscription m_matchTimeUp;
    Subscription m_attackTimeUp;
};

}  // namespace hc
