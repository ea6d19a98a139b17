// Every skill of the game: what it is for and where it may be used, its levels, the clips that it plays, and the
// button and stick that call for it. Five files make one table. The records are shared by every player of every
// match and never change; a player's own additions to a special parameter are added by the player.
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
    std::vector<SkillConsumable> consumables;  // for the step up
    NameMap<uint32_t> additional_attrs;        // by attribute symbol, while the skill executes
    uint32_t stama = 0;                        // stamina that it needs and costs
    IM::Number weight;                         // in the draw between skills that all would do
    SkillSpecs parameters;

    std::vector<SkillConsumable> GetConsumables() const { return consumables; }
};

// Type 3 always allows the action; any other allows it in an open combo window with that id.
struct SkillInterrupt {
    int32_t type = 0;
    int32_t id = 0;
};

// One alternative of a skill's clips: the same clip for both hands, or one for each.
struct SkillClip {
    Name clip;         // empty when the hand decides
    Name left, right;  // may be empty

    Name For(bool rightHand) const { return !clip.empty() ? clip : rightHand ? right : left; }
};

struct SkillAction {
    uint32_t id = 0;
    std::vector<SkillInterrupt> interrupts;
    std::vector<SkillInput> inputs;
    std::string action_id;            // the clips, as written
    std::vector<SkillClip> clips{1};  // the same, read: at least one alternative
    std::vector<Name> clipNames;      // every clip among them, once
    std::vector<uint32_t> skillEffects;
    std::string camera_animation;
    std::string basketAnimGoal, basketAnimNoGoal;
    SkillInput block_key{.moveDir = EDirection::eNull};  // a blocker who presses it has a better chance

    // The alternative for a matched input; the first one when there is none of its own.
    const SkillClip& ClipFor(int32_t matchedKeyIdx) const;
    bool SameInput(const SkillAction* other) const;
};

struct SkillSideEffect {
    int32_t type = 0;  // 1 on the skill's own rate, 2 on the rate of whoever blocks it
    IM::Number value;
};

// A skill's place among skills that are learned one after the other.
struct SkillGroupInfo {
    uint32_t skillId = 0;
    uint32_t groupId = 0;  // 0 for none
    uint32_t order = 0;
    std::vector<uint32_t> frontInfo, postInfo;
};

struct SkillAttr {
    uint32_t id = 0;
    uint32_t sort = 0;
    std::string icon;
    SkillType type{};
    SkillSubType subtype{};
    uint32_t action_type = 0;  // the Command that it serves
    std::vector<int32_t> positions;
    std::vector<uint32_t> roles;
    std::vector<uint32_t> area;      // core::Area; empty for anywhere
    std::vector<int32_t> condition;  // 1 with the ball, 2 without; 3 and 4 see the dribble
    IM::Number attrange;             // a layup or dunk needs that much room
    std::string video;
    OrderedMap<AnimEvent, int32_t> sound_evts;
    std::vector<SkillLevel> levels;
    std::vector<const SkillAction*> actions;
    OrderedMap<uint32_t, uint32_t> equip_conditions;  // no file fills it
    OrderedMap<int32_t, SkillSideEffect> side_effects;
    SkillGroupInfo groupInfo;
    uint32_t maxLevel = 0;

    // Texts to show, translated from the keys that the table holds.
    std::string name() const;
    std::string intro() const;
    std::string cast() const;
    const std::string& nameKey() const { return m_name; }
    void set_name(std::string_view key) { m_name = key; }
    void set_intro(std::string_view key) { m_intro = key; }
    void set_cast(std::string_view key) { m_cast = key; }

    Command command() const { return static_cast<Command>(action_type); }
    // None, with a line in the log, for a level that is not there.
    const SkillLevel* GetSkillLevel(uint32_t level) const;
    // Whether both are called in the same way, action by action.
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
    // By ascending order; none for an unknown group.
    const std::vector<const SkillGroupInfo*>* GetSkillGroupInfo(uint32_t groupId) const;

    // "basket&forward+1/7": the stick and the button that call for an action.
    static std::vector<SkillInput> ParseKey(std::string_view cell);
    static void ParseSoundEvents(SkillAttr& skill, std::string_view cell);
    // Adds every clip that an `action_id` names and that the list doesn't hold yet.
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

    std::deque<SkillAttr> m_repeatedRows;  // after a first one with the same id; basic_skills may hold them
};

}  // namespace hc
