#include "matchcore/players/TalentBuffs.h"

#include <algorithm>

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

const TalentConfig& Talents(const Player& player) {
    return player.match->tables->talents;
}

// Thresholds that a talent's row may set.
enum class Threshold : uint32_t { DistToBallOwner = 1, ValidTime = 2, DistToPlayer = 3, DistToPlayer_2 = 6 };

Number ThresholdOf(const Player& player, BuffName talent, Threshold which, Number fallback) {
    const TalentCondtionParams* all = Talents(player).GetTalentConditionParams(static_cast<uint32_t>(talent));
    const TalentCondtionParam* one = all ? all->Find(static_cast<uint32_t>(which)) : nullptr;
    return one ? one->value : fallback;
}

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

}  // namespace

// ------------------------------------------------------------------------------------------------------------- talents

TalentBuff::TalentBuff(Player& player, BuffName name, BState created) : SkillBuff(player, Type::Permanent, name) {
    m_buffState = created;
}

PrecNumber TalentBuff::ApplyTalent(SkillSpecParam param, PrecNumber value) const {
    if (m_buffState != BState::Active) return value;
    return Apply(m_player, m_name, m_name, param, value, "Apply talent Buff, {0} {1} spec:{2},{3} value:{4} -> {5}");
}

bool TalentBuff::ApplyTalent() const {
    if (m_buffState != BState::Active) return false;
    Debug::LogFormat("Apply talent Buff, The Name:{0}", m_name);
    return true;
}

// Most talents are always there; only these three come and go.
void TalentBuff::Reset() {
    if (m_name == BuffName::CrossOver || m_name == BuffName::AddBallOwnerSpeed ||
        m_name == BuffName::ShootHitFallDown) {
        SkillBuff::Reset();
    }
}

void TalentBuff::GameUpdate(Number fdeltaTime) {
    SkillBuff::GameUpdate(fdeltaTime);
    if (m_name == BuffName::AddBallOwnerSpeed) {
        SetState(m_player.m_bWithBall() ? BState::Active : BState::InActive);
    } else if (m_name == BuffName::CrossOver && m_buffState == BState::Active) {
        const UBasketball* ball = m_player.match->mCurScene->mBall();
        if (!ball || ball->m_ballState() != BallState::eUseBall) SetState(BState::None);
    }
}

void TalentBuff::OnExitState(PlayerState* state) {
    if (m_name != BuffName::CrossOver) return;
    if (const auto* crossOver = dynamic_cast<PlayerState_CrossOver*>(state)) {
        SetState(crossOver->crossSucess ? BState::Active : BState::None);
    }
}

// ---------------------------------------------------------------------------------------------- what they do to others

FeedBackTalentBuff::FeedBackTalentBuff(Player& player, BuffName name, BuffName talent)
    : SkillBuff(player, name == BuffName::FeedBack_AddShootRateByPass ? Type::TimeLimit : Type::Permanent, name)
    , m_talent(talent) {}

PrecNumber FeedBackTalentBuff::ApplyFeedBackTalent(SkillSpecParam param, PrecNumber value) {
    if (m_buffState != BState::Active) return value;
    const PrecNumber result = Apply(m_player, m_name, m_talent, param, value,
                                    "Apply Feedback talent Buff, {0} {1} spec:{2},{3} value:{4} -> {5}");
    if (m_name == BuffName::FeedBack_AddShootRateByPass) SetState(BState::InActive);  // for one shot
    return result;
}

bool FeedBackTalentBuff::IsRivalNear(Number distance) const {
    const Team& rivals = *m_player.rivalTeam();
    return std::any_of(rivals.begin(), rivals.end(), [&](const Player* rival) {
        return rival->m_buffSystem->GetSkillBuff(m_talent) && m_player.GetDistToOther(rival) < distance;
    });
}

void FeedBackTalentBuff::GameUpdate(Number fdeltaTime) {
    SkillBuff::GameUpdate(fdeltaTime);
    const auto switchBy = [&](bool isOn) { SetState(isOn ? BState::Active : BState::InActive); };
    const auto isNear = [&](Threshold threshold) {
        return IsRivalNear(ThresholdOf(m_player, m_talent, threshold, Number::two));
    };
    switch (m_name) {
        case BuffName::FeedBack_ReduceBallOwnerSpeed:
            switchBy(m_player.m_bWithBall() && isNear(Threshold::DistToBallOwner));
            break;
        case BuffName::FeedBack_ReducePlayerSpeed:
            switchBy(isNear(Threshold::DistToPlayer));
            break;
        case BuffName::FeedBack_ShootHitFallDown:
            switchBy(isNear(Threshold::DistToPlayer_2));
            break;
        default:
            break;
    }
}

void FeedBackTalentBuff::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (m_name != BuffName::FeedBack_AddShootRateByPass || animEvent != AnimEvent::eCatch) return;
    const UBasketball* ball = m_player.match->mCurScene->mBall();
    if (!ball || ball->m_catcher != &m_player || !ball->m_passer || !ball->m_passer->m_buffSystem->IsActive(m_talent))
        return;
    SetState(BState::Active, ThresholdOf(m_player, m_talent, Threshold::ValidTime, Number::zero));
}

std::unique_ptr<SkillBuff> MakeTalentBuff(Player& player, BuffName talent) {
    const auto give = [&](Team& team, BuffName feedBack) {
        for (Player* other : team) {
            other->m_buffSystem->AddBuff(std::make_unique<FeedBackTalentBuff>(*other, feedBack, talent));
        }
    };
    BuffState created = BuffState::Active;
    switch (talent) {
        case BuffName::CrossOver:
            created = BuffState::None;
            break;
        case BuffName::AddBallOwnerSpeed:
            created = BuffState::InActive;
            break;
        case BuffName::ReduceBallOwnerSpeed:
            give(*player.rivalTeam(), BuffName::FeedBack_ReduceBallOwnerSpeed);
            break;
        case BuffName::AddShootRateByPass:
            give(*player.m_team, BuffName::FeedBack_AddShootRateByPass);
            break;
        case BuffName::ReducePlayerSpeed:
            give(*player.rivalTeam(), BuffName::FeedBack_ReducePlayerSpeed);
            break;
        case BuffName::ShootHitFallDown:
            give(*player.rivalTeam(), BuffName::FeedBack_ShootHitFallDown);
            break;
        default:
            break;
    }
    return std::make_unique<TalentBuff>(player, talent, created);
}

}  // namespace hc
