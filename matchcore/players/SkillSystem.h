// A player's skills, and the choice among them: a command and a stick direction call for some, the situation leaves
// fewer, and one draw by weight decides. The number of draws is part of the match: one for each candidate that has an
// action for the input, and one more when two or more are left.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "matchcore/config/SkillConfig.h"

namespace hc {

class Player;

// One skill of one player. There is one object for each, and every choice writes its action into it.
class SkillInstance {
public:
    SkillInstance(const SkillAttr& skill_, uint32_t level_) : skill(&skill_), level(level_) {}

    // The action that was chosen last, else the skill's first; none for a skill without actions.
    const SkillAction* curAction() const;
    void set_curAction(const SkillAction* action) { m_curAction = action; }
    uint32_t curActionId() const;
    void set_curActionId(uint32_t id);
    // None, with a line in the log, when the skill has no such level.
    const SkillLevel* levelData() const { return skill->GetSkillLevel(level); }

    const SkillAttr* skill;
    uint32_t level;
    int32_t matchedKeyIdx = 0;  // which input of an action matched
    SkillInput curInput;        // that called for it
    IM::Number raisedWeight;    // a lesson's: it counts instead of the level's, in this match alone. 0 for none

private:
    const SkillAction* m_curAction = nullptr;
};

class SkillSystem {
public:
    using Filter = std::function<bool(const SkillInstance&)>;
    using SkillList = std::vector<SkillInstance*>;

    explicit SkillSystem(Player& player);
    ~SkillSystem();

    // ---- choosing; none when nothing fits
    SkillInstance* GetValidSkillInMatch(Command command, EDirection direction, const Filter& filter = {});
    SkillInstance* GetVaildSkillInMatchSpecForRebound(EDirection direction);
    SkillInstance* GetVaildFreeDunkSkill();
    SkillList GetVaildFreeDunkSkills();

    // ---- what there is
    // Of every direction, so the same one may stand there more than once.
    const SkillList& GetSkillList(Command command) const;
    const SkillList* GetSkillList(Command command, EDirection direction) const;
    const SkillList* GetBasicSkillsByCommand(Command command) const;
    SkillInstance* GetFirstBasicSkill(Command command) const;  // none when he has none
    // All that he has, each once.
    const std::vector<std::unique_ptr<SkillInstance>>& instances() const { return m_instances; }

    // ---- what was done last
    void AddSkillInstance(SkillInstance* instance);
    SkillInstance* GetLastSkill() const { return m_skillQueue[1] ? m_skillQueue[0] : nullptr; }
    SkillInstance* GetCurSkill() const { return m_skillQueue[1] ? m_skillQueue[1] : m_skillQueue[0]; }

    // ---- contests: what the skill that is being carried out adds to an attribute. Unchanged when there is none.
    void HegdingToValue(Name attrName, uint32_t& value) const;
    void GetAttrValueByName(Name attrName, uint32_t& value, const SkillInstance* skill) const;

    Player& player;
    IM::Number m_startRushStamina;  // needed to start a sprint, and paid for it
    IM::Number m_rushStamina;       // paid for each second
    SkillList matchedSkills;        // what was left in the last choice

private:
    struct Choice;

    void AddInstance(const SkillAttr& skill, uint32_t level);
    void Merge(const std::vector<uint32_t>& ids, const std::vector<uint32_t>& hidden);
    void FileByInput();
    const SkillList& Choosable(const SkillList& list, Command command);

    std::vector<std::unique_ptr<SkillInstance>> m_instances;
    std::array<SkillInstance*, 2> m_skillQueue{};  // oldest first
    // Filed by input, in the order in which the inputs came up, and by command.
    OrderedMap<SkillInput, SkillList> m_cachedSkillList;
    std::unordered_map<Command, SkillList> m_skillsByCommand;
    std::unordered_map<Command, SkillList> m_basicMatchedSkills;
    // Of the current choice; kept to save allocations.
    SkillList m_choosable;
    std::vector<const SkillAction*> m_actionCandidates;
};

}  // namespace hc
