#include "matchcore/players/PlayerCollider.h"

#include "base/Debug.h"
#include "matchcore/actions/Screens.h"
#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/AttrSymbol.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

constexpr Number RADIUS = Number::Parts(0, 400) + CoreConst::CHARACTER_SKIN_WIDTH;

// Whether `runner` is running towards `screener`, who sets a screen.
bool IsRunningTowards(const Player& runner, const Player& screener) {
    constexpr Number kValidAngle = Number::FromInt(30);
    return runner.moveDirection != Vector3::zero &&
           Vector3::Angle(runner.GetDirToOther(&screener), runner.moveDirection) <= kValidAngle;
}

// Returns the current state of a player who is setting a screen, and nullptr for any other player.
PlayerState_PickAndRoll* ScreenOf(const Player& player) {
    const PlayerStateMachine& states = *player.m_StateMachine;
    return states.IsIn(PlayerStateType::ePickAndRoll) ? static_cast<PlayerState_PickAndRoll*>(states.m_curState())
                                                      : nullptr;
}

}  // namespace

PlayerCollider::PlayerCollider(Player& owner) : m_owner(owner), myRadius(RADIUS * owner.scale().z) {}

void PlayerCollider::Update(Number fDeltaTime) {
    for (Player* other : *m_owner.match->playerMgr) {
        if (other == &m_owner) continue;
        const Number distance = m_owner.GetDistToOther(other);
        if (distance < myRadius + RADIUS * other->scale().z) {
            Contest(*other);
        } else {
            m_isTouching[static_cast<size_t>(other->index)] = false;
        }

        if (other->m_team == m_owner.m_team) continue;
        PlayerState_PickAndRoll* own = ScreenOf(m_owner);
        PlayerState_PickAndRoll* his = ScreenOf(*other);
        if ((!own && !his) || distance > (own ? own : his)->m_fInfluRadius) continue;
        if (own && !other->m_bWithBall()) {
            if (IsRunningTowards(*other, m_owner)) own->OnCollided(*other);
        } else if (his && !m_owner.m_bWithBall() && his->m_bEnablePickAndRoll && IsRunningTowards(m_owner, *other)) {
            m_owner.m_StateMachine->SetState(PlayerStateType::eBePickAndRoll);
            if (auto* state = dynamic_cast<PlayerState_BePickedAndRolled*>(m_owner.m_StateMachine->m_curState())) {
                state->OnCollided(*other);
            }
            return;
        }
    }
}

// Handles contact with another player. If this player sprints or drives, and an opponent bumps into him from behind, he
// may stumble, or fall and lose the ball.
void PlayerCollider::Contest(Player& other) {
    const GameMatch& match = *m_owner.match;
    PlayerStateMachine& states = *m_owner.m_StateMachine;
    if (!match.LetsPlayersBump()) return;
    if (states.IsIn(PlayerStateType::eFallLostBall) || states.IsIn(PlayerStateType::eKnocked)) return;
    if (AIState* mind = m_owner.m_aiMgr ? m_owner.m_aiMgr->m_curState() : nullptr) mind->OnPlayerCollided(&other);
    bool& isTouching = m_isTouching[static_cast<size_t>(other.index)];
    if (std::exchange(isTouching, true)) return;

    const PlayerStateType state = states.curStateType();
    const bool isFromBehind = Vector3::Angle(m_owner.forward(), other.GetDirToOther(&m_owner)) < Number::FromInt(60);
    const bool isRisky =
        state == PlayerStateType::eRush || state == PlayerStateType::eBackTurnRun || state == PlayerStateType::eCutIn;
    if (!isFromBehind || other.m_team == m_owner.m_team || !isRisky) return;

    // Both calls of strengthOf() share `added`: if this player's skill adds no strength, he gets what the other
    // player's skill adds. Don't change this: other game clients do the same, and all must compute the same match.
    static const Name kAddedStrength{"addn_strength"};
    uint32_t added = 0;
    const auto strengthOf = [&](const Player& player) {
        player.m_skillSystem->HegdingToValue(kAddedStrength, added);
        return Number::FromInt(player.GetAttr(AttrSymbol::strength) + added) *
               match.GetAttrReduceScale(AttrSymbol::strength, &player);
    };
    const Number his = strengthOf(other);
    const Number own = strengthOf(m_owner);
    const Number lose = Number::one - match.tables->hedge.collide.Calc(own, his);
    const Number value = match.m_random->value();
    if (state == PlayerStateType::eRush) {
        const UBasketball* ball = match.mCurScene->mBall();
        if (!ball || !ball->m_owner() || m_owner.m_team->m_role != MatchRole::eOffense) return;
        const bool isFalling = value < lose * Number::Parts(0, 300);
        states.SetState(!isFalling              ? PlayerStateType::eKnocked
                        : m_owner.m_bWithBall() ? PlayerStateType::eFallLostBall
                                                : PlayerStateType::eFallGround);
    } else if (state == PlayerStateType::eCutIn) {
        const bool isFalling = value < lose * Number::half;
        states.SetState(isFalling ? PlayerStateType::eFallGround : PlayerStateType::eKnocked);
    }
}

Vector3 PlayerMoveCollider::AdjustDeltaMove(const Vector3& deltaMove) const {
    if (!enabled) return deltaMove;
    for (const Player* other : *m_owner.match->playerMgr) {
        if (other == &m_owner || !other->m_moveCollider || !other->m_moveCollider->enabled) continue;
        if (m_owner.GetDistToOther(other) >= MIN_DIST) continue;
        const Vector3& toOther = m_owner.GetDirToOther(other);
        const Number length = deltaMove.magnitude();
        const Vector3 moveDir = deltaMove.normalized();
        if (Vector3::Dot(moveDir, toOther) <= Number::zero) return deltaMove;
        Vector3 axis = Vector3::CrossAndNormalize(moveDir, toOther);
        const bool isHeadOn = Vector3::Approximately(axis, Vector3::zero);
        if (isHeadOn) axis = Vector3::up;
        const Vector3 slide = Vector3::CrossAndNormalize(toOther, axis);
        const Number cosine = Vector3::Dot(moveDir, slide);
        // The angle between `moveDir` and `slide` is never over 90 degrees, so a negative cosine is an error. Head-on
        // collisions are exempt from this check: their angle is about 90 degrees, and rounding may make it larger.
        if (cosine < -Number::deviation && !isHeadOn) {
            Debug::AssertFormat(
                false, "m_Owner:{0} collider:{1} moveDir:{2} targetDir:{3} tempDir:{4} finalMoveDir:{5} Cosine:{6}",
                m_owner, *other, moveDir, toOther, axis, slide, cosine);
        }
        Number step = length * cosine;
        if (Number::Approximately(step, Number::zero)) step = length * Number::Parts(0, 100);
        return slide * step;
    }
    return deltaMove;
}

}  // namespace hc
