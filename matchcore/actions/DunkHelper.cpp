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
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;

PrecNumber DunkHelper::CalcDunkRate(Player& player) {
    GameMatch& match = *player.match;
    const HedgingValues& hedge = match.tables->hedge;
    const SkillInstance* skill = player.m_toSkillInstance;
    const HedgingHelper* curve = nullptr;
    const HedgingValues::Ratio* ratio = nullptr;
    if (player.area == core::Area::eNear || player.area == core::Area::eSpecial) {
        curve = &hedge.dunkNear;
        ratio = &hedge.dunkNearRatio;
    } else if (player.area == core::Area::eMiddle) {
        curve = &hedge.dunkMiddle;
        ratio = &hedge.dunkMiddleRatio;
    }
    const Number side = ShotRate::SideEffect(skill, 1).value_or(Number::zero);
    static constexpr ShotRate::LogTexts kTexts{"扣篮干扰值：{0}", "扣篮抗干扰值：{0}", "原始值：{0},干扰系数：{1}",
                                               "乘了系数的干扰值:{0}"};
    const Number disturb = ShotRate::DisturbFactor(player, ShotRate::FindDisturber(player), curve, kTexts);

    PrecNumber base;
    Number scale = Number::one;
    if (ratio) {
        const uint32_t value = player.GetAttr(AttrSymbol::dunk) + AdditionOf(player, AttrSymbol::dunk);
        base = PrecNumber::FromInt(value) * ratio->multiply + ratio->add;
        scale = match.GetAttrReduceScale(AttrSymbol::dunk, &player);
    }
    PrecNumber rate = base * scale * (Number::one - disturb) + side;
    Debug::LogFormat("dunkHelper tempRate:{0}", base);
    Debug::LogFormat("dunkHelper fDisturb:{0}", disturb);
    Debug::LogFormat("dunkHelper fSideEffect:{0}", side);
    Debug::LogFormat("dunkHelper:{0}", rate);
    if (skill) {
        rate = ApplySpec(player.GetSkillSpecialAttribute(SkillSpecParam::eDunk_rate, skill), rate);
        Debug::LogFormat("dunkHelper2:{0}", rate);
    }
    rate = IM::Math::Max(rate, PrecNumber::zero);
    const PrecNumber adjusted = match.AdjustShootRate(&player, rate);
    Debug::LogFormat("dunkHelper3:{0}", adjusted);
    match.tracer->Log(TraceType::DunkRate1, player.index, player.area, base, PrecNumber(scale), PrecNumber(disturb),
                      PrecNumber(side), rate, adjusted);
    return adjusted;
}

bool DunkHelper::InDunkRange(const Player& player, const SkillInstance* skill) {
    const UBasket& basket = *player.match->mCurScene->mBasket;
    const Number distance = MatchUtils::HorizonalDistance(basket.m_vShootTarget(), player.position());
    if (distance < player.GetSkillSpecValue(SkillSpecParam::eDunk_dist_min, skill)) return false;
    Number most = player.GetSkillSpecValue(SkillSpecParam::eDunk_dist_max, skill);
    const std::vector<uint32_t>& areas = skill->skill->area;
    if (std::find(areas.begin(), areas.end(), static_cast<uint32_t>(core::Area::eMiddle)) != areas.end()) {
        most += player.match->tables->hedge.dunkDistance.Calc(AttrOf(player, AttrSymbol::dunk),
                                                              AttrOf(player, AttrSymbol::jump));
        Debug::LogFormat("dunk_dist_max:{0}", most);
    }
    return distance <= most;
}

}  // namespace hc
