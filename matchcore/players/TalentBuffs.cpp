/*
 * Turns a player's talents into changes of numbers and into buffs on other players.
 * MakeTalentBuff() creates the talent; the kinds that affect others also hand a feedback buff to
 * each member of a team, which finds the talent's specs through resourceTalentName. Both sides
 * change a value through Apply(), and only while their state is Active, so the updates, events and
 * state exits here mainly decide when that is. As the feedback buffs are handed out at creation,
 * the teams must have their members by then.
 */
#include "matchcore/players/TalentBuffs.h"

#include <algorithm>
#include <type_traits>

#include "base/Debug.h"
#include "matchcore/actions/CrossOver.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillBuffSystem.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;

namespace {

constexpr Number USUAL_WORK_DISTANCE = Number::two;

const TalentConfig& Talents(const Player& player) {
    return player.match->tables->talents;
}

// `buff` is only for the log; `talent` selects the specs. A change of 0.5 on a value of 3 gives
// 1.5 with eMulti and 3.5 with another operation. Without a spec for `param` the value passes
// through unlogged.
PrecNumber Apply(const Player& player, BuffName buff, BuffName talent, SkillSpecParam param, PrecNumber value,
                 std::string_view message) {
    const SkillSpecs* specs = Talents(player).GetTalentSpecialAttr(static_cast<uint32_t>(talent));
    const SkillSpec* spec = specs ? specs->Find(param) : nullptr;
    if (!spec) return value;
    const PrecNumber change = spec->value;
    const PrecNumber result = spec->paramOp == SkillSpecParamOp::eMulti ? value * change : value + change;
    Debug::LogFormat(message, buff, param, spec->paramOp, spec->value, value, result);
    player.match->tracer->Log(TraceType::ApplyTalent, player.index, param, spec->paramOp, spec->value, value, result);
    return result;
}

template <class FeedBack>
void GiveEach(const Team& team, Number threshold) {
    for (Player* member : team) member->m_buffSystem->AddBuff(std::make_unique<FeedBack>(*member, threshold));
}

template <class Talent>
std::unique_ptr<TalentBuff> Make(Player& player) {
    auto talent = std::make_unique<Talent>(player);
    // Called after construction because AddFeedBackBuff() reads conditions that the TalentBuff
    // constructor looks up.
    if constexpr (std::is_base_of_v<AffectTalentBuff, Talent>) talent->AddFeedBackBuff();
    return talent;
}

}  // namespace

// ------------------------------------------------------------------------------------------------------------- talents

TalentBuff::TalentBuff(Player& player, BuffName name, BState created)
    : SkillBuff(player, Type::Permanent, name)
    , m_conditions(Talents(player).GetTalentConditionParams(static_cast<uint32_t>(name))) {
    m_buffState = created;
}

PrecNumber TalentBuff::ApplyTalent(SkillSpecParam param, PrecNumber value) const {
    if (m_buffState != BState::Active) return value;
    return Apply(m_player, m_name, m_name, param, value, "Apply talent Buff, {0} {1} spec:{2},{3} value:{4} -> {5}");
}

// Answers yes or no for a talent whose effect needs no spec.
bool TalentBuff::ApplyTalent() const {
    if (m_buffState != BState::Active) return false;
    Debug::LogFormat("Apply talent Buff, The Name:{0}", m_name);
    return true;
}

Number TalentBuff::Condition(TalentConditionParamID id, Number fallback) const {
    // A talent without a condition table and a table without this id both lead to the fallback.
    const TalentCondtionParam* condition = m_conditions ? m_conditions->Find(static_cast<uint32_t>(id)) : nullptr;
    return condition ? condition->value : fallback;
}

void TalentBuff_CrossOver::GameUpdate(Number fdeltaTime) {
    TalentBuff::GameUpdate(fdeltaTime);
    if (m_buffState != BState::Active) return;
    const UBasketball* ball = m_player.match->mCurScene->mBall();
    // A successful crossover stays in effect only until the ball is gone or leaves eUseBall.
    if (!ball || ball->m_ballState() != BallState::eUseBall) SetState(BState::None);
}

void TalentBuff_CrossOver::OnExitState(PlayerState* state) {
    // Leaving another kind of state changes nothing, while a failed crossover also ends the effect
    // of an earlier successful one.
    if (const auto* crossOver = dynamic_cast<PlayerState_CrossOver*>(state)) {
        SetState(crossOver->crossSucess ? BState::Active : BState::None);
    }
}

void TalentBuff_AddBallOwnerSpeed::GameUpdate(Number fdeltaTime) {
    TalentBuff::GameUpdate(fdeltaTime);
    SetState(m_player.m_bWithBall() ? BState::Active : BState::InActive);
}

void TalentBuff_ReduceBallOwnerSpeed::AddFeedBackBuff() {
    const Number workDistance = Condition(TalentConditionParamID::DistToBallOwner, USUAL_WORK_DISTANCE);
    GiveEach<FeedBackBuff_ReduceBallOwnerSpeed>(*m_player.rivalTeam(), workDistance);
}

void TalentBuff_AddShootRateByPass::AddFeedBackBuff() {
    const Number validTime = Condition(TalentConditionParamID::ValidTime, Number::zero);
    // This goes to the player's own team, not to the rivals, because the effect is on whoever
    // catches the pass.
    GiveEach<FeedBackBuff_AddShootRateByPass>(*m_player.m_team, validTime);
}

void TalentBuff_ReducePlayerSpeed::AddFeedBackBuff() {
    const Number workDistance = Condition(TalentConditionParamID::DistToPlayer, USUAL_WORK_DISTANCE);
    GiveEach<FeedBackBuff_ReducePlayerSpeed>(*m_player.rivalTeam(), workDistance);
}

void TalentBuff_ShootHitFallDown::AddFeedBackBuff() {
    const Number workDistance = Condition(TalentConditionParamID::DistToPlayer_2, USUAL_WORK_DISTANCE);
    GiveEach<FeedBackBuff_ShootHitFallDown>(*m_player.rivalTeam(), workDistance);
}

// Creating a talent that affects others also adds buffs to a whole team, so a second call for the
// same player hands them out again. Names without a case give nullptr.
std::unique_ptr<TalentBuff> MakeTalentBuff(Player& player, BuffName talent) {
    switch (talent) {
        case BuffName::BoxoutFallDown:
            return Make<TalentBuff_BoxoutFallDown>(player);
        case BuffName::CrossOver:
            return Make<TalentBuff_CrossOver>(player);
        case BuffName::NoDisturbOnShoot:
            return Make<TalentBuff_NoDisturbOnShoot>(player);
        case BuffName::EnlargeReboundArea:
            return Make<TalentBuff_EnlargeReboundArea>(player);
        case BuffName::ReduceBallOwnerSpeed:
            return Make<TalentBuff_ReduceBallOwnerSpeed>(player);
        case BuffName::AddBallOwnerSpeed:
            return Make<TalentBuff_AddBallOwnerSpeed>(player);
        case BuffName::AddShootRateByPass:
            return Make<TalentBuff_AddShootRateByPass>(player);
        case BuffName::EnlargeDunkArea:
            return Make<TalentBuff_EnlargeDunkArea>(player);
        case BuffName::ReducePlayerSpeed:
            return Make<TalentBuff_ReducePlayerSpeed>(player);
        case BuffName::EnlargeReboundingArea:
            return Make<TalentBuff_EnlargeReboundingArea>(player);
        case BuffName::ShootHitFallDown:
            return Make<TalentBuff_ShootHitFallDown>(player);
        default:
            return nullptr;
    }
}

// ------------------------------------------------------------------------------------------- effects on other players

PrecNumber FeedBackTalentBuff::ApplyFeedBackTalent(SkillSpecParam param, PrecNumber value) {
    if (m_buffState != BState::Active) return value;
    // m_name is this buff's own name and serves the log; the specs are those of the talent that
    // caused it.
    return Apply(m_player, m_name, resourceTalentName, param, value,
                 "Apply Feedback talent Buff, {0} {1} spec:{2},{3} value:{4} -> {5}");
}

void NearRivalFeedBackBuff::GameUpdate(Number fdeltaTime) {
    FeedBackTalentBuff::GameUpdate(fdeltaTime);
    SetState(IsAffected() ? BState::Active : BState::InActive);
}

bool NearRivalFeedBackBuff::IsAffected() const {
    const Team& rivals = *m_player.rivalTeam();
    return std::any_of(rivals.begin(), rivals.end(), [this](const Player* rival) {
        // The distance must be strictly below the limit: with 2, a rival at 1.9 counts and one at
        // 2 doesn't. Holding the talent is enough, it needn't be Active, and any rival with it
        // counts, not just the one who gave this buff.
        return m_player.GetDistToOther(rival) < m_workDistance && rival->m_buffSystem->GetSkillBuff(resourceTalentName);
    });
}

bool FeedBackBuff_ReduceBallOwnerSpeed::IsAffected() const {
    return m_player.m_bWithBall() && NearRivalFeedBackBuff::IsAffected();
}

PrecNumber FeedBackBuff_AddShootRateByPass::ApplyFeedBackTalent(SkillSpecParam param, PrecNumber value) {
    const PrecNumber result = FeedBackTalentBuff::ApplyFeedBackTalent(param, value);
    // One use ends the effect. The value is computed first, since after SetState() the base
    // function would return it unchanged.
    if (m_buffState == BState::Active) SetState(BState::InActive);
    return result;
}

void FeedBackBuff_AddShootRateByPass::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    const UBasketball* ball = m_player.match->mCurScene->mBall();
    // The ball must name this player as catcher and have a passer, so a teammate's catch doesn't
    // activate this buff.
    if (animEvent != AnimEvent::eCatch || !ball || ball->m_catcher != &m_player || !ball->m_passer) return;
    // Here the passer's talent must be Active, unlike in NearRivalFeedBackBuff, where holding it
    // is enough.
    if (ball->m_passer->m_buffSystem->IsActive(resourceTalentName)) SetState(BState::Active, m_validTime);
}

}  // namespace hc
