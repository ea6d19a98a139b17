// All skills: their purpose, where they can be used, their levels, their clips, and the button and stick direction that
// trigger them. The table consists of five files. All players and matches share its records, which never change. A
// player's own bonuses to a skill's parameters (SkillSpecs) are stored in Player.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "base/NameMap.h"
#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/SkillSpecs.h"
#include "matchcore/terms/AnimEvent.h"
#include "matchcore/terms/SkillInput.h"

namespace hc {

struct SkillConsumable {
    uint32_t consumable_id = 0;
    uint32_t consumable_quantity = 0;
};

struct SkillLevel {
    uint32_t level = 0;
    std::vector<SkillConsumable> consumables;  // price of the upgrade
    NameMap<uint32_t> additional_attrs;        // added to attributes, by symbol; active skills: only while they execute
    uint32_t stama = 0;                        // stamina that the skill needs and costs
    IM::Number weight;                         // weight in the random choice among suitable skills
    SkillSpecs parameters;

    std::vector<SkillConsumable> GetConsumables() const { return consumables; }
};

// When an action may interrupt another. `type` 3: always. Other types: only in an open combo window with this id.
struct SkillInterrupt {
    int32_t type = 0;
    int32_t id = 0;
};

// One alternative of a skill's clips: one clip for both hands, or one for each.
struct SkillClip {
    Name clip;         // for both hands; empty if there is one for each
    Name left, right;  // may be empty

    Name For(bool rightHand) const { return !clip.empty() ? clip : rightHand ? right : left; }
};

struct SkillAction {
    uint32_t id = 0;
    std::vector<SkillInterrupt> interrupts;
    std::vector<SkillInput> inputs;
    std::string action_id;            // the clips as written in the table
    std::vector<SkillClip> clips{1};  // the clips parsed from action_id: at least one alternative
    std::vector<Name> clipNames;      // every clip in action_id, once
    std::vector<uint32_t> skillEffects;
    std::string camera_animation;
    std::string basketAnimGoal, basketAnimNoGoal;
    SkillInput block_key{.moveDir = EDirection::eNull};  // a blocker with the same stick direction has a better chance

    // Returns the clips for the input with that index, or the first ones if it has none of its own.
    const SkillClip& ClipFor(int32_t matchedKeyIdx) const;
    bool SameInput(const SkillAction* other) const;
};

struct SkillSideEffect {
    int32_t type = 0;  // 1: changes the success rate of a shot with this skill; 2: of a block with it
    IM::Number value;
};

// A skill's position in a group of skills that are learned one after the other.
struct SkillGroupInfo {
    uint32_t skillId = 0;
    uint32_t groupId = 0;  // 0: no group
    uint32_t order = 0;
    std::vector<uint32_t> frontInfo, postInfo;
};

struct SkillAttr {
    uint32_t id = 0;
    uint32_t sort = 0;
    std::string icon;  // a sprite's name; only for scripts
    SkillType type{};
    SkillSubType subtype{};
    uint32_t action_type = 0;        // the Command that triggers the skill
    std::vector<int32_t> positions;  // only for scripts, like `roles`; neither limits who has the skill
    std::vector<uint32_t> roles;
    std::vector<uint32_t> area;  // core::Area; empty for anywhere
    // When the skill can be used. 1: with the ball, 2: without the ball, 4: not after a dribble. 3 has no effect at
    // present, because Player::IsDribbleMove() is always false.
    std::vector<int32_t> condition;
    IM::Number attrange;  // least distance from defenders for a layup or a dunk
    std::string video;
    OrderedMap<AnimEvent, int32_t> sound_evts;
    std::vector<SkillLevel> levels;
    std::vector<const SkillAction*> actions;
    OrderedMap<uint32_t, uint32_t> equip_conditions;  // always empty: no file sets it
    OrderedMap<int32_t, SkillSideEffect> side_effects;
    SkillGroupInfo groupInfo;
    uint32_t maxLevel = 0;

    // Texts to show, translated from the keys in the table.
    std::string name() const;
    std::string intro() const;
    std::string cast() const;
    const std::string& nameKey() const { return m_name; }
    void set_name(std::string_view key) { m_name = key; }
    void set_intro(std::string_view key) { m_intro = key; }
    void set_cast(std::string_view key) { m_cast = key; }

    Command command() const { return static_cast<Command>(action_type); }
    // Returns nullptr, and logs an error, for an unknown level.
    const SkillLevel* GetSkillLevel(uint32_t level) const;
    // Returns whether both skills have the same inputs, action by action.
    bool SameAction(const SkillAttr* other) const;

private:
    std::string m_name, m_intro, m_cast;
};

// What a role needs to open one of its skill slots.
struct SkillSlot {
    uint32_t id = 0;
    uint32_t level_required = 0;
    uint32_t nType = 0;
    std::vector<SkillConsumable> consumables;
};

struct SkillEffectData {
    uint32_t id = 0;
    std::string effectRes;
    uint32_t playBackType = 0;
    uint32_t tagPointOwner = 0;
    std::vector<std::string> tagPoints;
    uint32_t moveWithTagPoint = 0;
    uint32_t startFrame = 0;
    uint32_t endFrame = 0;
};

class SkillConfig : public ConfigBase {
public:
    SkillConfig();

    const SkillAttr* GetSkill(uint32_t skillId) const;
    const SkillSlot* GetSlot(uint32_t slotId) const;
    size_t getSlotCount() const { return slots.size(); }
    // Returns a group's skills by ascending `order`. Returns nullptr, and logs an error, for an unknown group.
    const std::vector<const SkillGroupInfo*>* GetSkillGroupInfo(uint32_t groupId) const;

    // Parses the inputs of an action. "basket&forward+1/7" means command 1 with the stick towards the basket, or
    // command 7 alone.
    static std::vector<SkillInput> ParseKey(std::string_view cell);
    static void ParseSoundEvents(SkillAttr& skill, std::string_view cell);
    // Parses an action's `action_id`, and adds its clips to `clips`. Skips clips that `clips` already contains.
    static void ParseActionByConfig(std::string_view actionConfig, std::vector<Name>& clips);

    OrderedMap<uint32_t, SkillAttr> skills;
    OrderedMap<uint32_t, SkillSlot> slots;
    std::vector<const SkillAttr*> basic_skills;  // everybody has them
    OrderedMap<uint32_t, SkillAction> actions;
    OrderedMap<uint32_t, SkillEffectData> skillEffectItems;
    OrderedMap<uint32_t, std::vector<const SkillGroupInfo*>> skillGroupInfos;

private:
    void ReadActions(std::string_view text);
    void ReadSkills(std::string_view text);
    void ReadLevels(std::string_view text);
    void ReadSlots(std::string_view text);
    void ReadEffects(std::string_view text);

    std::deque<SkillAttr> m_repeatedRows;  // rows with repeated ids; basic_skills and skillGroupInfos may point to them
};

}  // namespace hc
