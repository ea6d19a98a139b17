/*
 * Answers questions about a player from the match, the config tables and his clips: who guards
 * him, what he wears, what his skills are worth and where parts of his body are. Lookups of a
 * skill, clip or key frame that find nothing return nullptr, std::nullopt, false or zero, so
 * callers must be ready for that. The talent methods share one piece of state,
 * `m_talentSkillSpecs`: EnableTalent() sets it, DisableTalent() clears it, and ApplyTalent()
 * changes values only while it is set.
 */
#include <algorithm>

#include "base/Debug.h"
#include "base/ProfileTool.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/Debugger.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Vector3;

// ----------------------------------------------------------------------------------------------------------- opponents

Team* Player::rivalTeam() const {
    return m_team->m_side == TeamSide::eHome ? match->m_awayTeam.get() : match->m_homeTeam.get();
}

// Returns the first rival, in his team's order, whose zone in `m_AOD` isn't eInvalid. He needn't
// be the nearest; GetNearestDefender() finds that one. The rivals are reached through
// `m_defenseTarget`, so without a target there is no defender.
Player* Player::GetDefender(Number devAngle, Number devDist) const {
    if (!m_defenseTarget) return nullptr;
    for (Player* rival : *m_defenseTarget->m_team) {
        if (m_AOD->GetStateByPlayer(rival) != AOD::Zone::eInvalid) return rival;
    }
    return nullptr;
}

Player* Player::GetNearestDefender() const {
    const ProfileTool section("GetNearestDefender");
    if (!m_defenseTarget) return nullptr;
    Player* nearest = nullptr;
    Number least = Number::max;
    for (Player* rival : *m_defenseTarget->m_team) {
        // Of two rivals at the same distance, the first in the team's order wins.
        if (GetDistToOther(rival) >= least) continue;
        least = GetDistToOther(rival);
        nearest = rival;
    }
    return nearest;
}

// ---------------------------------------------------------------------------------------------------------- attributes

Number Player::m_fightingCapacity() const {
    return m_attrData ? m_attrData->fightingCapacity : Number::zero;
}
uint32_t Player::GetAttr(Name symbol) const {
    return m_finalAttrs().Get(symbol);
}

std::vector<uint32_t> Player::GetFashionIds() const {
    std::vector<uint32_t> ids;
    for (const auto& slot : m_roleInfo.fashion_slot_info) {
        // An id of 0 marks a slot with nothing in it.
        if (slot.goods_id != 0) ids.push_back(slot.goods_id);
    }
    return ids;
}

// Returns the id of the first fashion item that the player wears and that has a goal celebration, or 0.
uint32_t Player::GetFashionId() const {
    const FashionConfig& fashion = *ConfigManager::GetConfig<FashionConfig>();
    for (const uint32_t id : GetFashionIds()) {
        const FashionItem* item = fashion.GetConfig(id);
        // The celebration is looked up by gender, so an item may count for one player and be
        // passed over for another.
        if (item && item->GetGoalFashionAnimation(static_cast<int32_t>(m_gender))) return id;
    }
    return 0;
}

// -------------------------------------------------------------------------------------------------------------- skills

bool Player::HasSkill(uint32_t id) const {
    return std::any_of(m_roleInfo.skill_slot_info.begin(), m_roleInfo.skill_slot_info.end(),
                       [=](const auto& slot) { return slot.skill_id == id; });
}

bool Player::CanAttack(Command command) {
    // Answers false, without asking the skill system, until the scene and its basket exist, and
    // while the ruler has `m_bToCheckBall` set.
    if (!match || !match->mCurScene || !match->mCurScene->mBasket || match->m_ruler->m_bToCheckBall) return false;
    return m_skillSystem->GetValidSkillInMatch(command, EDirection::eNone) != nullptr;
}

// Returns a pointer into the skill's level data, which the caller doesn't own. It is nullptr if
// there is no skill or if its level has no data; only the second case is logged as an error.
const NameMap<uint32_t>* Player::GetSkillAttribute(const SkillInstance* skill) const {
    const ProfileTool section("GetSkillAttribute");
    if (!skill) return nullptr;
    const SkillLevel* level = skill->levelData();
    if (!level) {
        Debug::LogErrorFormat("Can not build player:{0},can not fight skill data by skill id:{1}", m_name,
                              skill->skill->id);
        return nullptr;
    }
    Debug::LogFormat("Skill attr, ID:{0}", skill->skill->id);
    Debugger& debugger = Debugger::Instance();
    // This block only produces output; the result is the same with and without it.
    if (debugger.EnableDebugMsg) {
        debugger.AppendMessage("Skill attr,ID:{0}", skill->skill->id);
        for (const auto& [name, value] : level->additional_attrs) {
            Debug::LogFormat("{0}:{1}", name, value);
            debugger.AppendMessage("{0}: {1}", name, value);
        }
    }
    return &level->additional_attrs;
}

// Looks the parameter up in the skill that the current state is carrying out, so it works only
// during a PlayerState_Skill. In other states, pass the skill to the other overload.
std::optional<SkillSpec> Player::GetSkillSpecialAttribute(SkillSpecParam param) const {
    const auto* state = dynamic_cast<const PlayerState_Skill*>(m_StateMachine->m_curState());
    if (state) return GetSkillSpecialAttribute(param, state->m_curExecSkill);
    Debug::LogErrorFormat("GetSkillSpecialAttribute, not in skill state. {0}", *this);
    return std::nullopt;
}

std::optional<SkillSpec> Player::GetSkillSpecialAttribute(SkillSpecParam param, const SkillInstance* skill) const {
    Debug::Assert(skill != nullptr);
    if (!skill) return std::nullopt;
    const SkillLevel* level = skill->levelData();
    if (!level) {
        Debug::LogErrorFormat("SkillLevel 配置文件中没有 level={0}", skill->level);
        return std::nullopt;
    }
    const SkillSpec* configured = level->parameters.Find(param);
    if (!configured) return std::nullopt;
    // Works on a copy, so the player's own addition doesn't get into the configured data. With 10
    // configured and 2 added, `value` stays 10 and `dynamicValue` becomes 12.
    SkillSpec spec = *configured;
    spec.dynamicValue = spec.value + m_skillSpecAdd[static_cast<size_t>(param)];
    return spec;
}

Number Player::GetSkillSpecValue(SkillSpecParam param, const SkillInstance* skill, Number fallback) const {
    // The other method asserts that the skill isn't null, so that is tested here first. The
    // fallback serves for a missing skill, a missing level and a missing parameter alike.
    const auto spec = skill ? GetSkillSpecialAttribute(param, skill) : std::nullopt;
    return spec ? spec->dynamicValue : fallback;
}

// --------------------------------------------------------------------------------------------------------------- clips

Number Player::GetAnimKeyFrameTime(PlayerStateType state, Name clip, Name keyFrame) const {
    // A result of zero can mean that the clip or the key frame is missing, or that the frame lies
    // at the very start; only the log tells these apart.
    const AnimAttr* attr = m_animAttributes.GetAnimAttrById(state, clip);
    if (!attr) {
        Debug::LogFormat("Unable to get anim:{0}", clip);
        return Number::zero;
    }
    const KeyFrame* frame = attr->GetKeyFrame(keyFrame);
    if (!frame) {
        Debug::LogFormat("Unable to get anim key:{0} in anim:{1}", keyFrame, clip);
        return Number::zero;
    }
    return IM::Math::LeastMultiple(frame->TimeAt(animMgr->GetFrameRate(clip)), match->deltaTime);
}

bool Player::GetNodePosition(SampleNode node, Name clip, Number time, Vector3& position) const {
    Vector3 local;
    const bool isFound = animMgr->GetNodePosition(m_bodyType, node, animMgr->GetSpecialAction(clip), time, local);
    // `position` is written in both cases. Zero is also a possible place on the court, so callers
    // must go by the returned bool.
    position = isFound ? TransformNodePosition(node, local) : Vector3::zero;
    return isFound;
}

// Uses the clip that is playing and its current time. If no clip is playing, the result is the
// same as for a missing sample: false, and a zero position.
bool Player::GetNodeCurWorldPos(SampleNode node, Vector3& position) const {
    const AnimationManager::PlayInfo* clip = animMgr->curPlayInfo();
    if (clip) return GetNodePosition(node, clip->clipName, clip->realTime(), position);
    position = Vector3::zero;
    return false;
}

Vector3 Player::TransformNodePosition(SampleNode node, const Vector3& localPosition) const {
    // Samples of the root are used as they are; those of other nodes must first be turned by
    // `rootLocalRotation`, which ResetRoot() sets to its preset.
    const Vector3 upright = node == SampleNode::Root ? localPosition : rootLocalRotation * localPosition;
    return m_pos + m_rot * upright * m_scaling;
}

// -------------------------------------------------------------------------------------------------------------- talent

void Player::EnableTalent(TalentType talentType) {
    const auto id = static_cast<uint32_t>(talentType);
    // The enum's value serves as the id in the tables. A call has no effect if a talent is already
    // on, or if the tables give this player another talent than the one asked for.
    if (m_talentSkillSpecs || id != match->tables->roles.GetPlayerSpecilTalnetAttr(m_id())) return;
    m_talentSkillSpecs = match->tables->talents.GetTalentSpecialAttr(id);
    // Without attributes for this id, the talent stays off and nothing is logged or traced.
    if (!m_talentSkillSpecs) return;
    Debug::LogFormat("Talent enabled. {0} {1}", *this, talentType);
    match->tracer->Log(TraceType::EnableTalent, index, talentType);
}

void Player::DisableTalent(TalentCondition condition) {
    if (!m_talentSkillSpecs) return;
    const uint32_t id = match->tables->roles.GetPlayerSpecilTalnetAttr(m_id());
    const TalentItem* talent = id == 0 ? nullptr : match->tables->talents.GetConfigData(id);
    // `disableCondition` is a set of bits, so several conditions can end one talent. A value of 5
    // ends it on condition 1 or 4, but not on 2.
    if (!talent || (talent->disableCondition & static_cast<int32_t>(condition)) == 0) return;
    m_talentSkillSpecs = nullptr;
    Debug::LogFormat("Talent disabled. {0} {1} Cond:{2}", *this, id, condition);
    match->tracer->Log(TraceType::DisableTalent, index, id, condition);
}

// Does the work for both overloads of ApplyTalent(), which differ in precision and in the type of
// their trace entry. The value comes back unchanged, with no entry in the trace, if no talent is
// on or the talent doesn't have this parameter.
template <class T>
T Player::ApplyTalentTo(SkillSpecParam param, T value, TraceType trace) const {
    const SkillSpec* spec = m_talentSkillSpecs ? m_talentSkillSpecs->Find(param) : nullptr;
    if (!spec) return value;
    // Converted before the arithmetic, so that the sum or product is computed in the precision of
    // T.
    const T change = spec->value;
    // Every operation other than eMulti adds. A value of 50 and a change of 2 give 100 with eMulti
    // and 52 otherwise.
    const T result = spec->paramOp == SkillSpecParamOp::eMulti ? value * change : value + change;
    Debug::LogFormat("Apply talent, {0} {1} spec:{2},{3} value:{4} -> {5}", *this, param, spec->paramOp, spec->value,
                     value, result);
    match->tracer->Log(trace, index, param, spec->paramOp, spec->value, PrecNumber(value), result);
    return result;
}

PrecNumber Player::ApplyTalent(SkillSpecParam param, PrecNumber value) const {
    return ApplyTalentTo(param, value, TraceType::ApplyTalentPrec);
}

Number Player::ApplyTalent(SkillSpecParam param, Number value) const {
    return ApplyTalentTo(param, value, TraceType::ApplyTalent);
}

}  // namespace hc
