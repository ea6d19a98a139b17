/*
 * Makes up the success rate of a shot and handles the moment of release. The constructor picks the
 * attribute and curves with FactorsFor(), gets the defender's share from DisturbFactor(), and
 * fills the parts that Disturbed() later combines; `side` stays apart from that product. Release()
 * hands the ball to its flight or lets it fall. ShootHitCheck() goes through the rivals and knocks
 * down those that MatchConditon() accepts, which can use up random numbers of the match.
 */
#include "matchcore/actions/ShotRate.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolution.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/TalentBuffs.h"
#include "matchcore/terms/AttrSymbol.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Returns the share by which the defender lowers the rate: the curve weighs his disturb value
// against the shooter's anti-disturb value, and the result is multiplied by a factor for the zone
// he is in. Without a defender it is zero, and Disturbed() then leaves the rate as it is.
Number DisturbFactor(const Player& shooter, const HedgingHelper* curve, std::string_view name,
                     std::string_view prefix) {
    const Player* const disturber = shooter.GetDefender();
    if (!disturber) return Number::zero;
    const GameMatch& match = *shooter.match;
    const HedgingValues& hedge = match.tables->hedge;
    const auto valueOf = [](const HedgingValues::Mix& mix, const Player& player, Name attribute, Name addition) {
        const Number mixed = mix.Calc(AttrOf(player, attribute), AttrOf(player, AttrSymbol::strength));
        // The mix loses its fraction before the addition: 57.8 with an addition of 5 gives 62.
        return Number::FromInt(static_cast<uint32_t>(mixed.truncate()) + AdditionOf(player, addition));
    };
    const Number disturb = valueOf(hedge.disturb, *disturber, AttrSymbol::disturb, SkillAddition::disturb);
    Debug::LogFormat("{0}干扰值：{1}", name, disturb);
    const Number anti = valueOf(hedge.antiDisturb, shooter, AttrSymbol::anti_disturb, SkillAddition::anti_disturb);
    Debug::LogFormat("{0}抗干扰值：{1}", name, anti);
    Number factor = curve ? curve->Calc(disturb, anti) : Number::zero;
    match.tracer->Log(TraceType::HedgingCalc, shooter.index, shooter.m_StateMachine->curStateType(), disturb, anti,
                      factor);
    const bool isBest = shooter.m_AOD->GetStateByPlayer(disturber) == AOD::Zone::eBest;
    const Number zoneFactor = isBest ? hedge.greenDisturbFactor : hedge.yellowDisturbFactor;
    Debug::LogFormat("{0}原始值：{1},干扰系数：{2}", prefix, factor, zoneFactor);
    factor *= zoneFactor;
    Debug::LogFormat("{0}乘了系数的干扰值:{1}", prefix, factor);
    return factor;
}

}  // namespace

ShotRate::Factors ShotRate::FactorsFor(ShootSolutionType kind, core::Area area, const SkillAttr* skill,
                                       const HedgingValues& hedge) {
    using enum core::Area;
    if (kind == ShootSolutionType::Shoot) {
        if (area == eFar) return {AttrSymbol::shoot_far, &hedge.shootFar, &hedge.shootFarRatio};
        if (area == eMiddle) return {AttrSymbol::shoot_middle, &hedge.shootMiddle, &hedge.shootMiddleRatio};
        // If the skill is meant for shots from under the rim, no attribute affects the success rate. Otherwise, a shot
        // from there counts as one from near the basket.
        const bool isForRim = skill && !skill->area.empty() && skill->area.front() == static_cast<uint32_t>(eSpecial);
        return isForRim ? Factors() : Factors{AttrSymbol::shoot_near, &hedge.shootNear, &hedge.shootNearRatio};
    }
    if (kind == ShootSolutionType::Layup) {
        if (area == eSpecial) return {AttrSymbol::layup, &hedge.layupNear, &hedge.layupNearRatio};
        if (area == eNear || area == eMiddle) return {AttrSymbol::layup, &hedge.layupMiddle, &hedge.layupMiddleRatio};
        return {};
    }
    if (area == eSpecial || area == eNear) return {AttrSymbol::dunk, &hedge.dunkNear, &hedge.dunkNearRatio};
    if (area == eMiddle) return {AttrSymbol::dunk, &hedge.dunkMiddle, &hedge.dunkMiddleRatio};
    return {};
}

ShotRate::ShotRate(const Player& shooter, const SkillInstance* skill, ShootSolutionType kind, core::Area area,
                   std::string_view name, std::string_view prefix, uint32_t addition)
    : side(SkillBonus(skill, 1).value_or(Number::zero)) {
    const Factors factors = FactorsFor(kind, area, skill ? skill->skill : nullptr, shooter.match->tables->hedge);
    disturb = DisturbFactor(shooter, factors.disturbance, name, prefix);
    // Without a ratio, `base` isn't computed and `scale` stays one, so the shooter's attribute
    // plays no part in the rate.
    if (!factors.ratio) return;
    const uint32_t value = addition + shooter.GetAttr(factors.attribute) + AdditionOf(shooter, factors.attribute);
    // For example, a value of 400 with multiply 0.001 and add 0.1 gives 0.5. With a timing of 0.1,
    // a scale of 1 and a disturb of 0.2, Disturbed() returns 0.6 * 0.8 = 0.48.
    base = IM::PrecNumber::FromInt(value) * factors.ratio->multiply + factors.ratio->add;
    scale = shooter.match->GetAttrReduceScale(factors.attribute, &shooter);
}

std::optional<Number> ShotRate::SkillBonus(const SkillInstance* skill, int32_t type) {
    const SkillSideEffect* effect = skill ? skill->skill->side_effects.Find(type) : nullptr;
    // nullopt lets a caller tell a missing effect from one whose value is zero; the constructor
    // treats both as zero.
    return effect ? std::optional(effect->value) : std::nullopt;
}

void ShotRate::Release(Player& shooter, core::Area area, bool isLayup, const ShootSolution* flight,
                       SkillInstance* skill) {
    // The shooter must still hold the ball here. The pointer and the hand's position are taken
    // before DropBall() ends his hold, because they are used afterwards.
    UBasketball* ball = shooter.m_ball();
    Vector3 hand;
    if (!shooter.GetNodeCurWorldPos(SampleNode::Ball, hand)) hand = shooter.position();
    shooter.DropBall();
    if (flight) {
        ball->OnShoot(&shooter, area, isLayup, flight, skill);
        return;
    }
    ball->set_initPos(hand);
    ball->set_initVel(Vector3::down);
    ball->NotifyOnLoseBall();
}

void ShootHitFallDownHelper::ShootHitCheck(Player& player) {
    // Only eNear counts, so a release from eSpecial, under the rim, knocks nobody down.
    if (player.area != core::Area::eNear) return;
    for (Player* rival : *player.rivalTeam()) {
        if (MatchConditon(&player, rival)) rival->m_StateMachine->SetState(PlayerStateType::eFallGround);
    }
}

bool ShootHitFallDownHelper::MatchConditon(const Player* player, const Player* oppo) {
    if (!player || !oppo) {
        Debug::LogFormat("player : {0} => oppo : {1}", player ? player->ToString() : "", oppo ? oppo->ToString() : "");
        return false;
    }
    const auto* talent =
        dynamic_cast<const TalentBuff*>(player->m_buffSystem->GetSkillBuff(BuffName::ShootHitFallDown));
    if (!talent || oppo->m_StateMachine->IsIn(PlayerStateType::eFallGround)) return false;
    // Returns before the draws below, so a talent without conditions leaves the match's random
    // sequence untouched.
    if (!talent->HasConditions()) return true;
    using enum TalentConditionParamID;
    const Number angle = Vector3::Angle(player->dirToBasket, player->GetDirToOther(oppo));
    // A condition absent from the row falls back to the largest or smallest number and so sets no
    // limit. The angle is 0 for an opponent exactly in the direction of the basket.
    if (player->GetDistToOther(oppo) > talent->Condition(DistToPlayer, Number::max) ||
        angle < talent->Condition(MinAngle, Number::min) || angle > talent->Condition(MaxAngle, Number::max)) {
        return false;
    }
    GameMatch& match = *player->match;
    const Number rate = match.tables->hedge.shootHitFallDown.Calc(AttrOf(*player, AttrSymbol::strength),
                                                                  AttrOf(*oppo, AttrSymbol::strength));
    // Reached only by opponents who pass the checks above, so a change to those checks also shifts
    // the later random numbers.
    match.m_random->value();
    const Number value = match.m_random->value();
    return value <= rate;
}

}  // namespace hc
