/*
 * Calculates a dunk's success rate and checks whether a player stands within a skill's dunking
 * range. The rate passes through three stages: the ShotRate parts, the skill's own special
 * attribute, and the match's adjustment. Both functions work on the player's current position, so
 * their results hold for the moment of the call.
 */
#include "matchcore/actions/DunkHelper.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/flights/ShootSolution.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;

PrecNumber DunkHelper::CalcDunkRate(Player& player) {
    GameMatch& match = *player.match;
    const SkillInstance* skill = player.m_toSkillInstance;
    const ShotRate shot(player, skill, ShootSolutionType::Dunk, player.area, "扣篮");
    PrecNumber rate = shot.Disturbed() + shot.side;
    Debug::LogFormat("dunkHelper tempRate:{0}", shot.base);
    Debug::LogFormat("dunkHelper fDisturb:{0}", shot.disturb);
    Debug::LogFormat("dunkHelper fSideEffect:{0}", shot.side);
    Debug::LogFormat("dunkHelper:{0}", rate);
    if (skill) {
        rate = ApplySpec(player.GetSkillSpecialAttribute(SkillSpecParam::eDunk_rate, skill), rate);
        Debug::LogFormat("dunkHelper2:{0}", rate);
    }
    // Side effects or the skill's attribute may push the rate below zero, so it is cut off here,
    // before the match adjusts it.
    rate = IM::Math::Max(rate, PrecNumber::zero);
    const PrecNumber adjusted = match.AdjustShootRate(&player, rate);
    Debug::LogFormat("dunkHelper3:{0}", adjusted);
    match.tracer->Log(TraceType::DunkRate1, player.index, player.area, shot.base, PrecNumber(shot.scale),
                      PrecNumber(shot.disturb), PrecNumber(shot.side), rate, adjusted);
    return adjusted;
}

// `skill` must not be null. Both limits are inclusive: a player exactly at the minimum or maximum
// distance is in range.
bool DunkHelper::InDunkRange(const Player& player, const SkillInstance* skill) {
    const UBasket& basket = *player.match->mCurScene->mBasket;
    const Number distance = MatchUtils::HorizonalDistance(basket.m_vShootTarget(), player.position());
    if (distance < player.GetSkillSpecValue(SkillSpecParam::eDunk_dist_min, skill)) return false;
    Number most = player.GetSkillSpecValue(SkillSpecParam::eDunk_dist_max, skill);
    const std::vector<uint32_t>& areas = skill->skill->area;
    // Skills that list the middle area get a maximum that also depends on the player's dunk and
    // jump attributes. With a table maximum of 3 and a bonus of 0.5, a distance of 3.4 is in
    // range.
    if (std::find(areas.begin(), areas.end(), static_cast<uint32_t>(core::Area::eMiddle)) != areas.end()) {
        most += player.match->tables->hedge.dunkDistance.Calc(AttrOf(player, AttrSymbol::dunk),
                                                              AttrOf(player, AttrSymbol::jump));
        Debug::LogFormat("dunk_dist_max:{0}", most);
    }
    return distance <= most;
}

}  // namespace hc
