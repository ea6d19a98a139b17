// A player's skills, and the choice among them. A command and a stick direction select the candidates, tests remove
// those that don't fit the situation, and a weighted random choice picks one of the rest. Every client must draw the
// same random numbers: one whenever an action is chosen for a candidate, and one more if two or more candidates are
// left.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "matchcore/config/SkillConfig.h"

namespace hc {

class Player;

// One skill of one player. Each choice of the skill stores the chosen action in this object.
class SkillInstance {
public:
    SkillInstance(const SkillAttr& skill_, uint32_t level_) : skill(&skill_), level(level_) {}

    // Returns the action that was chosen last, or else the skill's first one; nullptr for a skill without actions.
    const SkillAction* curAction() const;
    void set_curAction(const SkillAction* action) { m_curAction = action; }
    uint32_t curActionId() const;
    void set_curActionId(uint32_t id);
    // Returns nullptr, and logs an error, if the skill has no such level.
    const SkillLevel* levelData() const { return skill->GetSkillLevel(level); }

    const SkillAttr* skill;
    uint32_t level;
    int32_t matchedKeyIdx = 0;  // index of the action's input that matched
    SkillInput curInput;        // the input that triggered the skill
    IM::Number raisedWeight;    // replaces the level's weight in a tutorial; 0: not set

private:
    const SkillAction* m_curAction = nullptr;
};

class SkillSystem {
public:
    using Filter = std::function<bool(const SkillInstance&)>;
    using SkillList = std::vector<SkillInstance*>;

    explicit SkillSystem(Player& player);
    ~SkillSystem();

    // ---- choosing a skill: nullptr or an empty list if nothing fits
    SkillInstance* GetValidSkillInMatch(Command command, EDirection direction, const Filter& filter = {});
    SkillInstance* GetVaildSkillInMatchSpecForRebound(EDirection direction);
    SkillInstance* GetVaildFreeDunkSkill();
    SkillList GetVaildFreeDunkSkills();

    // ---- queries
    // Returns all skills for a command. A skill occurs once for each direction of the stick that triggers it.
    const SkillList& GetSkillList(Command command) const;
    // These two functions return nullptr if there are no such skills.
    const SkillList* GetSkillList(Command command, EDirection direction) const;
    const SkillList* GetBasicSkillsByCommand(Command command) const;
    SkillInstance* GetFirstBasicSkill(Command command) const;  // nullptr if the player has none
    // Returns all skills of the player, each once.
    const std::vector<std::unique_ptr<SkillInstance>>& instances() const { return m_instances; }

    // ---- the last two skills carried out
    void AddSkillInstance(SkillInstance* instance);
    SkillInstance* GetLastSkill() const { return m_recentSkills[1] ? m_recentSkills[0] : nullptr; }
    SkillInstance* GetCurSkill() const { return m_recentSkills[1] ? m_recentSkills[1] : m_recentSkills[0]; }

    // ---- attributes in contests
    // Sets `value` to what the player's current skill adds to an attribute, if it adds anything.
    void HegdingToValue(Name attrName, uint32_t& value) const;
    void GetAttrValueByName(Name attrName, uint32_t& value, const SkillInstance* skill) const;

    Player& player;
    IM::Number m_startRushStamina;  // stamina that the start of a sprint needs and costs
    IM::Number m_rushStamina;       // stamina that a sprint costs per second
    SkillList matchedSkills;        // the skills that passed all tests in the last GetValidSkillInMatch()

private:
    struct Choice;

    void AddInstance(const SkillAttr& skill, uint32_t level);
    void Merge(const std::vector<uint32_t>& ids, const std::vector<uint32_t>& hidden);
    void IndexByInput();
    const SkillList& Choosable(const SkillList& list, Command command);

    std::vector<std::unique_ptr<SkillInstance>> m_instances;
    std::array<SkillInstance*, 2> m_recentSkills{};  // the last two skills carried out, oldest first
    // Three look-up tables for the player's skills: by input (in the order in which the inputs were found), by command,
    // and the basic skills by command.
    OrderedMap<SkillInput, SkillList> m_cachedSkillList;
    std::unordered_map<Command, SkillList> m_skillsByCommand;
    std::unordered_map<Command, SkillList> m_basicMatchedSkills;
    // Buffers for the current choice. They are members only to avoid allocations.
    SkillList m_choosable;
    std::vector<const SkillAction*> m_actionCandidates;
};

}  // namespace hc
