// What nearly every lesson drives of the match engine, in one include, and a few things that they all ask of it.
// For source files only.
#pragma once

#include "client/practice/match/GameMatch_Practise.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

// On the floor, below the middle of the ring.
inline IM::Vector3 BasketPoint(const GameMatch& match) {
    return MatchUtils::Horizontal(match.mCurScene->mBasket->m_vShootTarget());
}

// Drawn from the half circle that looks away from the baseline.
inline IM::Vector3 RandomDirectionIntoCourt(const GameMatch& match) {
    const IM::Number angle = match.m_random->Range(IM::Number::FromInt(90), IM::Number::FromInt(270));
    return IM::Quaternion::AngleAxis(angle, IM::Vector3::up) * IM::Vector3::forward;
}

inline bool IsIn(const Player& player, PlayerStateType state) {
    return player.m_StateMachine->IsIn(state);
}

// After a feint from a standstill, say: he can't run on.
inline bool MayNoLongerDribble(const Player& player) {
    return player.m_bMovedWithBall && IsIn(player, PlayerStateType::eHold);
}

// Some moves want the stick pushed while the button is tapped, which nobody can do with one finger. For him the lesson
// turns the jump shot that he is about to begin into that move.
inline void ReplaceJumpShot(Player& player, SkillInstance* move) {
    SkillInstance*& next = player.m_toSkillInstance;
    if (move && next && next->skill->command() == Command::Shoot) next = move;
}

// From whoever has it.
inline void GiveBall(UBasketball& ball, Player& player) {
    if (ball.m_owner() == &player) return;
    if (ball.m_owner()) ball.m_owner()->DropBall();
    player.GrabBall(&ball, false);
}

}  // namespace hc
