/*
 * Builds the set of skills that one player has in a match and answers look-ups by command, stick
 * direction and attribute. The constructor gathers instances from the basic skills, the player's
 * slots and the role or NPC data, Merge() replaces and hides some of them, and IndexByInput() then
 * files raw pointers to the rest. Those pointers hold because m_instances owns each object through
 * a unique_ptr, so growth of the vector doesn't move it; removing an instance after indexing would
 * leave them dangling.
 */
#include "matchcore/players/SkillSystem.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"

// This file creates a player's skills and implements queries about them. SkillChoice.cpp implements the choice.

namespace hc {

// ----------------------------------------------------------------------------------------------------- skill instances

const SkillAction* SkillInstance::curAction() const {
    if (m_curAction) return m_curAction;
    return skill->actions.empty() ? nullptr : skill->actions[0];
}

// The result 0 means that the skill has no actions; a skill without a choice yet gives the id of
// its first action.
uint32_t SkillInstance::curActionId() const {
    const SkillAction* action = curAction();
    return action ? action->id : 0;
}

void SkillInstance::set_curActionId(uint32_t id) {
    // An id that isn't among the skill's actions clears the choice, so curAction() falls back to
    // the first action.
    const auto at =
        std::find_if(skill->actions.begin(), skill->actions.end(), [=](const auto* a) { return a->id == id; });
    m_curAction = at == skill->actions.end() ? nullptr : *at;
}

// ------------------------------------------------------------------------------------------------------------ creation

SkillSystem::SkillSystem(Player& player_) : player(player_) {
    // Basic skills go in first, so that Merge() finds them when a special skill has to take the
    // place of one.
    const MatchTables& tables = *player.match->tables;
    for (const SkillAttr* skill : tables.skills.basic_skills) AddInstance(*skill, 1);
    for (const auto& slot : player.m_roleInfo.skill_slot_info) {
        if (slot.skill_uuid.empty() || slot.skill_uuid == "0") continue;
        const SkillAttr* skill = tables.skills.GetSkill(slot.skill_id);
        // Only slot skills carry a level of their own; what Merge() adds starts at level 1.
        if (skill && skill->type == SkillType::ACTIVE) AddInstance(*skill, slot.skill_level);
    }
    Debug::LogFormat("Merge skill for {0}", player);
    if (player.isNPCDataSource()) {
        if (const auto* npc = tables.npcs.GetConfigData(player.m_id())) Merge(npc->skills, {});
    } else if (const auto* role = tables.roles.GetConfigData(player.m_id())) {
        Merge(role->training_skill_all, role->hiding_skills);
    }
    // Must follow Merge(), which destroys replaced and hidden instances: the tables built here
    // keep plain pointers to them.
    IndexByInput();
    matchedSkills.reserve(m_instances.size());
    m_choosable.reserve(m_instances.size());
    m_startRushStamina = tables.common.GetNumber("gStart_Sprint");
    m_rushStamina = tables.common.GetNumber("gSprint");
}

SkillSystem::~SkillSystem() = default;

void SkillSystem::AddInstance(const SkillAttr& skill, uint32_t level) {
    m_instances.push_back(std::make_unique<SkillInstance>(skill, level));
}

// Adds the skills with these ids, and removes the hidden ones. A special skill replaces the basic skill that has the
// same command, inputs and areas.
void SkillSystem::Merge(const std::vector<uint32_t>& ids, const std::vector<uint32_t>& hidden) {
    const SkillConfig& table = player.match->tables->skills;
    for (const uint32_t id : ids) {
        const SkillAttr* skill = table.GetSkill(id);
        if (!skill || skill->type != SkillType::ACTIVE) continue;
        if (skill->subtype == SkillSubType::SPEC) {
            // The counterpart is sought in the config table, not among the instances, and decides
            // only what is removed. A special skill without one is still added below.
            const auto basic = std::find_if(table.basic_skills.begin(), table.basic_skills.end(), [&](const auto* b) {
                return b->area == skill->area && b->action_type == skill->action_type && b->SameAction(skill);
            });
            if (basic == table.basic_skills.end()) {
                Debug::LogFormat("There is no basic skill to be replaced by skill: {0}", id);
            } else {
                // Two special skills can match the same basic one: the first removes it, the
                // second finds nothing left to remove, and the player ends up with both.
                const auto replaced = std::find_if(m_instances.begin(), m_instances.end(),
                                                   [&](const auto& i) { return i->skill->id == (*basic)->id; });
                if (replaced != m_instances.end()) {
                    m_instances.erase(replaced);
                    Debug::LogFormat("special skill: {0} {1} replace skill: {2} {3}", id, skill->nameKey(),
                                     (*basic)->id, (*basic)->nameKey());
                }
            }
        }
        AddInstance(*skill, 1);
    }
    // Hiding comes last, so it also reaches basic and slot skills and those just added from `ids`.
    for (const uint32_t id : hidden) {
        std::erase_if(m_instances, [=](const auto& instance) { return instance->skill->id == id; });
        Debug::LogFormat("Hide skill: {0}", id);
    }
}

void SkillSystem::IndexByInput() {
    core::MatchTraceSkillInfo trace;
    trace.index = player.index;
    for (const auto& instance : m_instances) {
        const SkillAttr& skill = *instance->skill;
        for (const SkillAction* action : skill.actions) {
            for (const SkillInput& input : action->inputs) {
                SkillList& list = m_cachedSkillList.GetOrAdd(input);
                // Several actions of a skill may share an input, but the list for that input holds
                // the skill once.
                const bool isIndexed =
                    std::any_of(list.begin(), list.end(), [&](const auto* i) { return i->skill == &skill; });
                if (isIndexed) continue;
                list.push_back(instance.get());
                trace.entries.push_back(
                    {static_cast<int32_t>(input.moveDir), static_cast<int32_t>(input.cmd), skill.id});
            }
        }
        // Filed once under the skill's own command, whatever its inputs are. Any subtype but
        // NORMAL qualifies, so a SPEC skill is listed here too.
        if (skill.subtype != SkillSubType::NORMAL) m_basicMatchedSkills[skill.command()].push_back(instance.get());
    }
    // The lists by command alone are used when no skill fits the direction. They contain a skill once for each
    // direction that triggers it.
    for (const auto& [input, list] : m_cachedSkillList) {
        // The outer map is walked in the order in which its inputs were found, so these lists
        // don't depend on the arbitrary order of a hash map.
        SkillList& all = m_skillsByCommand[input.cmd];
        all.insert(all.end(), list.begin(), list.end());
    }
    player.match->tracer->AddSkillTrace(std::move(trace));
}

// ------------------------------------------------------------------------------------------------------------- queries

const SkillSystem::SkillList& SkillSystem::GetSkillList(Command command) const {
    static const SkillList kNone;
    Debug::Assert(command != Command::None);
    const auto at = m_skillsByCommand.find(command);
    return at == m_skillsByCommand.end() ? kNone : at->second;
}

const SkillSystem::SkillList* SkillSystem::GetSkillList(Command command, EDirection direction) const {
    Debug::Assert(command != Command::None);
    SkillInput input;
    input.moveDir = direction;
    input.cmd = command;
    return m_cachedSkillList.Find(input);
}

const SkillSystem::SkillList* SkillSystem::GetBasicSkillsByCommand(Command command) const {
    const auto at = m_basicMatchedSkills.find(command);
    if (at != m_basicMatchedSkills.end()) return &at->second;
    Debug::LogFormat("Could not find command: {0} in basic skills buffer.", command);
    return nullptr;
}

SkillInstance* SkillSystem::GetFirstBasicSkill(Command command) const {
    const SkillList* skills = GetBasicSkillsByCommand(command);
    return skills && !skills->empty() ? skills->front() : nullptr;
}

// Fills the pair, then shifts it: after A the array is {A, null}, after B {A, B}, after C {B, C}.
void SkillSystem::AddSkillInstance(SkillInstance* instance) {
    if (m_recentSkills[1]) m_recentSkills[0] = m_recentSkills[1];
    m_recentSkills[m_recentSkills[0] ? 1 : 0] = instance;
}

// ---------------------------------------------------------------------------------------------- attributes in contests

void SkillSystem::GetAttrValueByName(Name attrName, uint32_t& value, const SkillInstance* skill) const {
    const NameMap<uint32_t>* attributes = player.GetSkillAttribute(skill);
    const uint32_t* added = attributes ? attributes->Find(attrName) : nullptr;
    if (added) value = *added;
}

void SkillSystem::HegdingToValue(Name attrName, uint32_t& value) const {
    const auto* state =
        dynamic_cast<const PlayerState_Skill*>(player.m_StateMachine->GetCurState(ParallalLayer::eAction));
    // Outside a skill state on the action layer there is no current skill, and `value` stays as
    // the caller set it.
    if (!state || !state->m_curExecSkill) return;
    GetAttrValueByName(attrName, value, state->m_curExecSkill);
    const MatchTables& tables = *player.match->tables;
    const AttrNameData* attribute = tables.attrNames.GetAttrData(attrName);
    if (!attribute) return;
    Debug::LogFormat("Player id: {0} attrName: {1} , attrValue0: {2}", player.m_id(), attrName, value);
    if (attribute->type != AttributeType::HEDGINGLEVEL) return;
    const HedgingConfig::hedgeLevelData* level = tables.hedging.GetHedgeLevelFactor(attribute->id);
    // The opposite attribute comes from this player's own data. If it can't be found, `value`
    // isn't scaled; if it is 0, the result is 0.
    const uint32_t* opposite = level && player.m_attrData ? player.m_attrData->attrs.Find(level->oppositeID) : nullptr;
    if (opposite) {
        Debug::LogFormat("Attr data: {0} factor: {1}", *opposite, level->factor);
        // With 9 for the opposite attribute, 3 for `value` and a factor of 0.25 this gives 9 *
        // 0.75 = 6.75, rounded to 7. The shift then drops the fraction bits to leave a plain
        // integer.
        const IM::PrecNumber raised =
            IM::PrecNumber::FromInt(*opposite) * (IM::PrecNumber::FromInt(value) * level->factor);
        value = static_cast<uint32_t>(raised.round().raw >> IM::PrecNumber::FRACTION_BITS);
    }
    Debug::LogFormat("Player id: {0} attrName: {1} attrValue1: {2}", player.m_id(), attrName, value);
}

}  // namespace hc
