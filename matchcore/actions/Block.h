// A block. It is decided when the blocker jumps, by his timing, his position and one random number. A shot that he will
// block gets a flight that misses. When his hand reaches the ball, he knocks it away, or catches it.
#pragma once

#include "matchcore/actions/BlockHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/PseudoRandom.h"

namespace hc {

struct HedgingHelper;

class PlayerState_Block : public PlayerState_Skill {
public:
    using FailReason = BlockFailReason;

    PlayerState_Block(PlayerStateMachine& owner, GameMatch& match) : PlayerState_Skill(owner, match, State::eBlock) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    const IM::Vector3& ballPosOnBlock() const { return m_loseBallContext.vInitPos; }
    bool BlockAndGrabBall() const { return m_blockAndGrabBall; }

    bool m_success = false;
    FailReason m_failReason = FailReason::None;

    // Statistics of this match, for reports.
    int32_t count = 0;
    int32_t succCount = 0;
    IM::Number maxDist2TargetOnSucc;

private:
    struct Target;

    void Attempt(const Target& target);
    FailReason Judge(const Target& target, bool& isDrawn);
    FailReason CheckTiming(const Target& target) const;
    IM::Number CalcRate(const Target& target) const;
    IM::Vector3 PlanContact(const Target& target);
    IM::Vector3 GetBallVelocity(const IM::Vector3& ballPos, const Player& attacker);
    void ClaimBall(UBasketball& ball);
    void OnFailure(const UBasketball& ball, const Player* attacker);
    void AimBall();

    void _OnBlock();
    void HitBall(UBasketball& ball);
    void HitAttacker(Player& attacker);

    LostBallContext m_loseBallContext;  // position and velocity of the ball after the block
    bool m_bFailDown = false;           // he misses and falls
    bool m_blockAndGrabBall = false;
    IM::Number eventBlockTime;
    bool eventHandled = false;
    PseudoRandomGroup random;
};

}  // namespace hc
