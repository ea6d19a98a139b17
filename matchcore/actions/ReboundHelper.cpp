/*
 * Works out whether a jump made now would meet the ball, from the player's attributes, his skill
 * and the timing of his clip. InReboundRange combines the other methods: GetEventTime says when
 * the hands are up, GetHeightRange which heights they cover, and GetMaxDist how far away the ball
 * may be. The variants with a default look up a basic skill and serve callers that have no skill
 * at hand. Nothing is changed here, so claiming the ball is left to the states that ask.
 */
#include "matchcore/actions/ReboundHelper.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/KeyFrameNames.h"

namespace hc {

using IM::Number;

namespace {

const SkillInstance* BasicSkill(const Player& player, PlayerStateType state) {
    return player.m_skillSystem->GetFirstBasicSkill(state == PlayerStateType::eRebound ? Command::Rebound
                                                                                       : Command::ReboundingBall);
}

// Height and distance use the same two attributes, rebound and jump, but each has its own formula
// in the tables.
Number Reach(const Player& player, const HedgingValues::Reach& reach) {
    return reach.Calc(AttrOf(player, AttrSymbol::rebound), AttrOf(player, AttrSymbol::jump));
}

}  // namespace

// The lower limit is the same for all players. Attributes and skill raise only the upper one.
RangeValue ReboundHelper::GetHeightRange(const Player& player, const SkillInstance* skill) {
    const HedgingValues& hedge = player.match->tables->hedge;
    const Number most =
        Reach(player, hedge.reboundHeight) + player.GetSkillSpecValue(SkillSpecParam::eRebound_height, skill);
    Debug::LogFormat("篮板高度:{0}", most);
    return {hedge.reboundMin, most};
}

RangeValue ReboundHelper::GetDefaultHeightRange(const Player& player, PlayerStateType state) {
    return GetHeightRange(player, BasicSkill(player, state));
}

Number ReboundHelper::GetMaxDist(const Player& player, const SkillInstance* skill) {
    const Number most = Reach(player, player.match->tables->hedge.reboundDistance) +
                        player.GetSkillSpecValue(SkillSpecParam::eRebound_dist, skill);
    Debug::LogFormat("篮板距离:{0}", most);
    return most;
}

Number ReboundHelper::GetDefaultMaxDist(const Player& player) {
    return GetMaxDist(player, BasicSkill(player, PlayerStateType::eRebound));
}

// Tipping chooses its clip by the player's position, without a state object. For catching, the
// clip comes from the player's own state, and the name is empty if he has no such state.
Name ReboundHelper::ParseReboundAction(const Player& player, const SkillInstance& skill, PlayerStateType state) {
    if (state == PlayerStateType::eReboundingBall) return PlayerState_ReboundingBall::ParseAction(player, skill);
    const auto* rebound = player.m_StateMachine->GetState<PlayerState_Rebound>(state);
    return rebound ? rebound->ParseAction(skill) : Name();
}

Number ReboundHelper::GetEventTime(const Player& player, const SkillInstance* skill, PlayerStateType state) {
    if (!skill) return GetDefalutEventTime(player, state);
    return player.GetAnimKeyFrameTime(state, ParseReboundAction(player, *skill, state), kOnRebound);
}

Number ReboundHelper::GetDefalutEventTime(const Player& player, PlayerStateType state) {
    const SkillInstance* skill = BasicSkill(player, state);
    // Without a basic skill or a clip the time is zero, so InReboundRange judges the ball by its
    // present height.
    if (!skill || skill->skill->actions.empty()) return Number::zero;
    return player.GetAnimKeyFrameTime(state, skill->skill->actions.front()->ClipFor(0).For(true), kOnRebound);
}

bool ReboundHelper::InReboundRange(const Player& player, const SkillInstance* skill, PlayerStateType state) {
    const UBasketball* ball = player.match->mCurScene->mBall();
    // A rebound can be reached once the ball has stopped rising. At the very top of its flight,
    // with a vertical speed of zero, it already counts.
    if (!ball || ball->m_ballState() != BallState::eRebound || ball->m_picker || ball->curVel.y > Number::zero) {
        return false;
    }
    // The height is predicted, but the distance below is the present one. With a range from 1 to
    // 3.2, a ball now at 3.6 that will be at 2.9 at the key frame passes.
    const Number height = ball->GetPositionInAir(ball->m_fTime + GetEventTime(player, skill, state)).y;
    const RangeValue range = skill ? GetHeightRange(player, skill) : GetDefaultHeightRange(player, state);
    const Number reach = skill ? GetMaxDist(player, skill) : GetDefaultMaxDist(player);
    // Both limits are exclusive. A ball exactly at the minimum fails, which agrees with
    // PlayerState_Rebound calling it too late.
    return range.min < height && height < range.max &&
           MatchUtils::HorizonalDistance(player.position(), ball->position()) < reach;
}

}  // namespace hc
