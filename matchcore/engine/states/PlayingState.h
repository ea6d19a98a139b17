// Live play: decides who must first take the ball beyond the three-point line, whom a person controls, and what happens
// when a clock runs out. If a shot is in the air at that moment, play continues until the shot is over.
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

    // OnMatchTimeUp() is called when the match clock has run out, and OnAttackTimeUp() when the shot clock has. Both
    // may be called while another state is current.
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
