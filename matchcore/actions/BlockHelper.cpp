/*
 * Judges whether a blocker can reach a shot from his present spot, by his angle to the shooter's
 * line to the basket and his distance from the shooter. CheckArea() decides for one skill, and
 * CanBlockInAreaWithCurrentSkills() repeats it over the player's block skills until one passes.
 * Both depend on ShooterOf(), so without a shooter no skill passes.
 */
#include "matchcore/actions/BlockHelper.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/terms/AttrSymbol.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Vector3;

Player* BlockHelper::ShooterOf(const UBasketball* ball) {
    if (!ball) return nullptr;
    return ball->m_actor ? ball->m_actor : ball->m_owner();
}

BlockFailReason BlockHelper::CheckArea(const UBasketball* ball, const Player& blocker, const SkillInstance* skill) {
    const Player* attacker = ShooterOf(ball);
    if (!attacker) return BlockFailReason::NoShooter;
    // With unit vectors this is the cosine of the angle between the way to the basket and the way
    // to the blocker. Only positions within 60 degrees of that line, in front or behind, pass: a
    // blocker straight beside the shooter gives 0 and fails with InvalidAngle.
    const Number side = Vector3::Dot(attacker->dirToBasket, attacker->GetDirToOther(&blocker));
    Number reach;
    if (side < Number::zero) {
        if (side > -Number::half) return BlockFailReason::InvalidAngle;
        reach = blocker.GetSkillSpecValue(SkillSpecParam::eBlock_back_dist, skill);
        Debug::LogFormat("背身盖帽距离:{0}", reach);
    } else {
        if (side < Number::half) return BlockFailReason::InvalidAngle;
        // The block and jump attributes extend the reach only in front; from behind, the skill's
        // value stands alone.
        reach = blocker.GetSkillSpecValue(SkillSpecParam::eBlock_front_dist, skill) +
                blocker.match->tables->hedge.blockDistance.Calc(AttrOf(blocker, AttrSymbol::block),
                                                                AttrOf(blocker, AttrSymbol::jump));
        Debug::LogFormat("正面盖帽距离:{0}", reach);
    }
    return attacker->GetDistToOther(&blocker) > reach ? BlockFailReason::InvalidDist : BlockFailReason::None;
}

SkillInstance* BlockHelper::CanBlockInAreaWithCurrentSkills(const Player& player, const UBasketball* ball) {
    const auto* skills = player.m_skillSystem->GetBasicSkillsByCommand(Command::Block);
    if (!skills) return nullptr;
    for (SkillInstance* skill : *skills) {
        if (BlockAreaFiltering(ball, player, skill)) return skill;
    }
    return nullptr;
}

}  // namespace hc
