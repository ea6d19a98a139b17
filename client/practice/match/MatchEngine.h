// Includes the parts of the match engine that nearly every lesson uses, and adds a few helper functions. For source
// files only.
#pragma once

#include "client/hud/input/InputReader.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "matchcore/actions/ShootStrength.h"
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

// Returns the point on the floor below the centre of the ring.
inline IM::Vector3 BasketPoint(const GameMatch& match) {
    return MatchUtils::Horizontal(match.mCurScene->mBasket->m_vShootTarget());
}

// Returns a random direction within the half circle that faces away from the baseline.
inline IM::Vector3 RandomDirectionIntoCourt(const GameMatch& match) {
    const IM::Number angle = match.m_random->Range(IM::Number::FromInt(90), IM::Number::FromInt(270));
    return IM::Quaternion::AngleAxis(angle, IM::Vector3::up) * IM::Vector3::forward;
}

inline bool IsIn(const Player& player, PlayerStateType state) {
    return player.m_StateMachine->IsIn(state);
}

// Returns whether the player holds the ball after a dribble, so that he may not dribble again.
inline bool MayNoLongerDribble(const Player& player) {
    return player.m_bMovedWithBall && IsIn(player, PlayerStateType::eHold);
}

// If the player is about to begin a jump shot, makes him begin `move` instead. This helps people who play with one
// finger, because some moves need the stick and a button at the same time.
inline void ReplaceJumpShot(Player& player, SkillInstance* move) {
    SkillInstance*& next = player.m_toSkillInstance;
    if (move && next && next->skill->command() == Command::Shoot) next = move;
}

// Stops the timing bar if the button was released during the wind-up. Call this when the shot begins.
inline void StopBarIfReleased(Player& shooter) {
    if (InputReader::Instance().curCmd != Command::Shoot) shooter.shootStrength->Stop();
}

// Makes a tap on Shoot a shot that is released too early, not a feint. Otherwise, beginners who tap would never shoot.
// Call this whenever a player enters a state. Does nothing for players whom the computer controls.
inline void ShootWhenTapped(const PlayerState& entered) {
    Player& player = entered.m_player;
    if (player.operMode() != PlayerOperMode::Input) return;
    if (entered.m_eState == PlayerStateType::ePrepareToShoot) player.m_bForceShoot = true;
    if (entered.m_eState == PlayerStateType::eShoot) StopBarIfReleased(player);
}

// Gives the ball to a player, and takes it from its holder.
inline void GiveBall(UBasketball& ball, Player& player) {
    if (ball.m_owner() == &player) return;
    if (ball.m_owner()) ball.m_owner()->DropBall();
    player.GrabBall(&ball, false);
}

}  // namespace hc
