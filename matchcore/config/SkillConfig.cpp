/*
 * Loads skills and what belongs to them from five files, and finds them by id. Small readers turn
 * compact cells, with separators such as "/", "&" and ":", into records. Skills point to the
 * actions read before them, and levels are appended to the skill they name. The lists of basic
 * skills and of skill groups hold pointers to stored skills as well, so the records must stay at
 * their addresses while these lists are in use. Slots and effects stand alone.
 */
#include "matchcore/config/SkillConfig.h"

#include <algorithm>
#include <optional>
#include <tuple>
#include <utility>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/ActionEventHandler.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

constexpr char kListSeparator = '&';

// Reads two numbers such as "3:7". Throws FormatError if either is invalid.
template <class T>
std::pair<T, T> StrictPair(std::string_view text) {
    // Parts after the second are ignored: "3:7:9" gives 3 and 7.
    const auto parts = Split(text, ':');
    if (parts.size() < 2) throw FormatError(Format("Two numbers with a colon between them are needed: {0}", text));
    return {ParseStrict<T>(parts[0]), ParseStrict<T>(parts[1])};
}

// Returns whether a cell is empty or 0, which means "none" in the columns for groups.
bool IsNone(std::string_view cell) {
    // The check has to come before strict parsing. "0" has no colon, so StrictPair would reject
    // it, and in a list of neighbours it would count as a skill with id 0.
    return cell.empty() || cell == "0";
}

// Makes the reader for either list of neighbours; the pointer to member selects the list. "12:15"
// replaces the list with 12 and 15, while a cell that means "none" leaves it as it is.
CellReader<SkillAttr> NeighbourSkills(std::vector<uint32_t> SkillGroupInfo::*member) {
    return [member](SkillAttr& row, std::string_view cell) {
        if (IsNone(cell)) return;
        auto& ids = row.groupInfo.*member;
        ids.clear();
        for (const std::string_view id : Split(cell, ':')) ids.push_back(ParseStrict<uint32_t>(id));
    };
}

//
// Clips
//

// Reads one clip for both hands, or one for each: "L:hookL&R:hookR".
SkillClip ReadClip(std::string_view alternative) {
    // Without "&" the whole text is the clip for both hands, even if it starts with "L:". With
    // "&", a part without a prefix is skipped here without a message; ParseActionByConfig logs it
    // when it reads the same cell.
    const auto clips = Split(alternative, '&');
    if (clips.size() < 2) return {.clip = Name(alternative), .left = {}, .right = {}};
    SkillClip byHand;
    for (const std::string_view clip : clips) {
        if (clip.starts_with("L:")) byHand.left = Name(clip.substr(2));
        if (clip.starts_with("R:")) byHand.right = Name(clip.substr(2));
    }
    return byHand;
}

// Stores the cell in three forms: as raw text, as one SkillClip per alternative, and as a flat
// list of clip names. "layup/L:hookL&R:hookR" gives two clips but three names. The order of the
// alternatives matters, because ClipFor selects one by index.
void ReadClips(SkillAction& action, std::string_view cell) {
    action.action_id = cell;
    action.clips.clear();
    for (const std::string_view alternative : Split(cell, '/')) action.clips.push_back(ReadClip(alternative));
    SkillConfig::ParseActionByConfig(cell, action.clipNames);
}

//
// Buttons, stick directions and sound events
//

EDirection _GetMoveDir(std::string_view word) {
    if (word == "forward") return EDirection::eForward;
    if (word == "back") return EDirection::eBack;
    if (word == "left") return EDirection::eLeft;
    if (word == "right") return EDirection::eRight;
    // An unknown word doesn't stop the reading: the input is kept with eNone as its direction.
    Debug::LogError("invalid move dir type");
    return EDirection::eNone;
}

InputDirType _GetInputDirType(std::string_view word) {
    // Any word other than "world" counts as relative to the basket, without an error.
    return word == "world" ? InputDirType::eJoyStick : InputDirType::eBasket;
}

IM::Vector2 _GetMoveAngleRange(std::string_view text) {
    // The separator is "~" because the bounds can be negative: "-45~45" becomes the vector (-45,
    // 45). The code doesn't check that the first bound is the smaller one.
    const auto bounds = Split(text, '~');
    if (bounds.size() < 2) throw FormatError(Format("An angle range needs a \"~\": {0}", text));
    return {IM::Number::Parse(bounds[0]), IM::Number::Parse(bounds[1])};
}

// Reads a stick direction such as "basket&forward". A range of angles in degrees may follow: "world&left&-45~45".
void ReadStick(SkillInput& input, std::string_view text) {
    const auto words = Split(text, '&');
    if (words.size() < 2) throw FormatError(Format("A stick direction needs its frame and its word: {0}", text));
    input.inputType = _GetInputDirType(words[0]);
    input.moveDir = _GetMoveDir(words[1]);
    if (words.size() > 2) input.moveAngleRange = _GetMoveAngleRange(words[2]);
}

// Returns nothing if the text isn't a number, which is how ParseKey tells a button from a stick
// direction. The number itself isn't checked against the values of Command.
std::optional<Command> ReadCommand(std::string_view text) {
    const auto number = ParseNumber<int32_t>(text);
    return number ? std::optional(static_cast<Command>(*number)) : std::nullopt;
}

// Reads an event's name or number.
std::optional<AnimEvent> ReadAnimEvent(std::string_view text) {
    if (const auto event = EnumValue<AnimEvent>(text)) return event;
    const auto number = ParseNumber<int32_t>(text);
    return number ? std::optional(static_cast<AnimEvent>(*number)) : std::nullopt;
}

bool ReadSoundEvent(SkillAttr& skill, std::string_view pair) {
    std::string_view eventText, soundText;
    if (!SplitPair(pair, ':', eventText, soundText)) return false;
    const auto event = ReadAnimEvent(eventText);
    const auto sound = ParseNumber<int32_t>(soundText);
    // The order of the conditions matters: the sound is stored if both numbers could be read. A
    // second sound for the same event isn't stored and returns false, so the caller logs it.
    return event && sound && skill.sound_evts.InsertIfAbsent(*event, *sound).isNew;
}

//
// Cells of several tables
//

void ReadSideEffects(SkillAttr& skill, std::string_view cell) {
    for (const std::string_view pair : Split(cell, kListSeparator)) {
        // Allows a stray separator, as in "3:0.5&", which would otherwise throw below.
        if (pair.empty()) continue;
        std::string_view type, value;
        if (!SplitPair(pair, ':', type, value)) throw FormatError(Format("Not a side effect: {0}", pair));
        const SkillSideEffect effect = {ParseStrict<int32_t>(type), IM::Number::Parse(value)};
        skill.side_effects.InsertUnique(effect.type, effect);
    }
}

// Adds a price for every part between the separators. If a part isn't a pair, its id and its quantity are both 0. In a
// pair, a number that can't be read becomes 0.
void ReadConsumables(SkillLevel& level, std::string_view cell) {
    for (const std::string_view pair : Split(cell, kListSeparator)) {
        // The entry is added before the pair is checked, so the prices keep the positions of their
        // parts: "5:10&x&7:y" gives {5, 10}, {0, 0} and {7, 0}.
        SkillConsumable& price = level.consumables.emplace_back();
        std::string_view id, quantity;
        if (!SplitPair(pair, ':', id, quantity)) continue;
        price = {ParseOr<uint32_t>(id), ParseOr<uint32_t>(quantity)};
    }
}

void ReadAdditionalAttrs(SkillLevel& level, std::string_view cell) {
    // The ids are translated into attribute symbols by another table. If that table isn't
    // available, the level is still read, but without additional attributes.
    const auto* names = ConfigManager::GetConfig<AttrNameConfig>();
    if (!names) return;
    ForEachPair(cell, kListSeparator, [&](std::string_view id, std::string_view value) {
        // If an attribute occurs twice in the cell, its first value stays.
        level.additional_attrs.InsertIfAbsent(names->GetAttrSymbol(ParseOr<uint32_t>(id)), ParseOr<uint32_t>(value));
    });
}

void ReadTagPoints(SkillEffectData& effect, std::string_view cell) {
    // In "1:handL&handR" the owner is 1 and there are two bones. The colon is split first, then
    // the bones in the second part.
    const auto parts = Split(cell, ':');
    if (parts.size() < 2) throw FormatError(Format("An owner and his bones are needed: {0}", cell));
    effect.tagPointOwner = ParseStrict<uint32_t>(parts[0]);
    for (const std::string_view bone : Split(parts[1], kListSeparator)) effect.tagPoints.emplace_back(bone);
}

}  // namespace

//
// The records
//

const SkillClip& SkillAction::ClipFor(int32_t matchedKeyIdx) const {
    // The cast turns a negative index into a huge one: -1 becomes 4294967295. One comparison thus
    // catches indices that are negative or too large, and both fall back to the first clip.
    // `clips` must not be empty.
    const auto place = static_cast<uint32_t>(matchedKeyIdx);
    return clips[place < clips.size() ? place : 0];
}

bool SkillAction::SameInput(const SkillAction* other) const {
    // Compares what the player has to press, not the clips or ids, so two different actions can
    // have the same input.
    return other && inputs == other->inputs;
}

std::string SkillAttr::name() const {
    // The stored text goes through ActionEventHandler at each call and the result isn't kept here;
    // intro() and cast() work in the same way.
    return ActionEventHandler::GetConstString(m_name);
}
std::string SkillAttr::intro() const {
    return ActionEventHandler::GetConstString(m_intro);
}
std::string SkillAttr::cast() const {
    return ActionEventHandler::GetConstString(m_cast);
}

// For level 3, index 2 is tried first, then all rows are searched. For level 0, the subtraction
// wraps around to 4294967295, which fails the bounds check, so the search decides that case as
// well.
const SkillLevel* SkillAttr::GetSkillLevel(uint32_t level) const {
    // The levels are usually in order, starting at 1. So the row is usually at the index level - 1.
    if (level - 1 < levels.size() && levels[level - 1].level == level) return &levels[level - 1];
    for (const SkillLevel& row : levels) {
        if (row.level == level) return &row;
    }
    Debug::LogErrorFormat("【配置有问题】找不到该等级:{0}，对应的技能:{1}", level, id);
    return nullptr;
}

bool SkillAttr::SameAction(const SkillAttr* other) const {
    // Passing both ends makes lists of different length unequal. The order counts too: the first
    // action is compared with the first, the second with the second.
    return other && std::equal(actions.begin(), actions.end(), other->actions.begin(), other->actions.end(),
                               [](const SkillAction* a, const SkillAction* b) { return a->SameInput(b); });
}

//
// The table
//

SkillConfig::SkillConfig() {
    // The order matters: skills refer to the actions in the first file, and levels to the skills in the second.
    RegisterFile("SkillAction", [this](std::string_view text) { ReadActions(text); });
    RegisterFile("SkillAttr", [this](std::string_view text) { ReadSkills(text); });
    RegisterFile("SkillLevel", [this](std::string_view text) { ReadLevels(text); });
    RegisterFile("SkillSlot", [this](std::string_view text) { ReadSlots(text); });
    RegisterFile("SkillEffects", [this](std::string_view text) { ReadEffects(text); });
}

void SkillConfig::ReadActions(std::string_view text) {
    static const TableReader<SkillAction> kColumns = {
        {"id", &SkillAction::id},
        {"action_id", ReadClips},
        {"play_key", [](SkillAction& row, std::string_view cell) { row.inputs = ParseKey(cell); }},
        {"interrupt", SkipEmptyReader<SkillAction>([](SkillAction& row, std::string_view cell) {
             // For "1:5&2:8" this adds two interrupts. An empty cell has to be skipped beforehand,
             // because StrictPair would throw for it.
             for (const std::string_view pair : Split(cell, kListSeparator)) {
                 const auto [type, id] = StrictPair<int32_t>(pair);
                 row.interrupts.push_back({type, id});
             }
         })},
        {"Effects_id", SkipEmpty(StrictList(&SkillAction::skillEffects, ':'))},
        {"basket_animation",
         [](SkillAction& row, std::string_view cell) {
             const auto parts = Split(cell, '&');
             // The first clip is for a goal and the second for a miss. Without "&",
             // basketAnimNoGoal keeps its default.
             row.basketAnimGoal = parts[0];
             if (parts.size() > 1) row.basketAnimNoGoal = parts[1];
         }},
        {"camera_animation", &SkillAction::camera_animation},
        {"block_key",
         [](SkillAction& row, std::string_view cell) {
             const auto inputs = ParseKey(cell);
             // The field holds one input, so alternatives after the first "/" are dropped.
             if (!inputs.empty()) row.block_key = inputs.front();
         }},
    };
    // Reading the file again replaces the actions. Among rows with the same id, the first is kept.
    actions.Clear();
    kColumns.Read(text, [this](SkillAction& row) { actions.InsertIfAbsent(row.id, row); });
}

void SkillConfig::ReadSkills(std::string_view text) {
    // Built at each call and not static as in the other readers, because the "actions" column
    // captures `this`.
    const TableReader<SkillAttr> columns = {
        {"id", &SkillAttr::id},
        {"sort", &SkillAttr::sort},
        {"name", [](SkillAttr& row, std::string_view cell) { row.set_name(cell); }},
        {"icon", &SkillAttr::icon},
        {"intro", [](SkillAttr& row, std::string_view cell) { row.set_intro(cell); }},
        {"cast", [](SkillAttr& row, std::string_view cell) { row.set_cast(cell); }},
        {"video", &SkillAttr::video},
        {"actions",
         [this](SkillAttr& row, std::string_view cell) {
             for (const std::string_view id : Split(cell, '/')) {
                 const auto number = ParseNumber<uint32_t>(id);
                 const SkillAction* action = number ? actions.Find(*number) : nullptr;
                 // Ids that are unreadable or unknown are dropped without a message, so the list
                 // can be shorter than the cell. The remaining actions keep the cell's order.
                 if (action) row.actions.push_back(action);
             }
         }},
        {"type", &SkillAttr::type},
        {"subtype", &SkillAttr::subtype},
        {"actiontype", &SkillAttr::action_type},
        {"sideeffect", ReadSideEffects},
        {"position", ValidList(&SkillAttr::positions, kListSeparator)},
        {"role", ValidList(&SkillAttr::roles, kListSeparator)},
        {"use_area", ValidList(&SkillAttr::area, kListSeparator)},
        {"condition", ValidList(&SkillAttr::condition, kListSeparator)},
        {"attrange", OrDefault(&SkillAttr::attrange)},
        {"sound_evt", ParseSoundEvents},
        {"group",
         [](SkillAttr& row, std::string_view cell) {
             // "12:3" makes the skill number 3 in the order of group 12. For "none", groupId keeps
             // its default, and the code below takes 0 to mean no group.
             if (!IsNone(cell)) std::tie(row.groupInfo.groupId, row.groupInfo.order) = StrictPair<uint32_t>(cell);
         }},
        {"front", NeighbourSkills(&SkillGroupInfo::frontInfo)},
        {"post", NeighbourSkills(&SkillGroupInfo::postInfo)},
        {"maxLevel", &SkillAttr::maxLevel},
    };
    columns.Read(text, [this](SkillAttr& read) {
        // Passes a copy, because `read` is still needed if the id is already taken. A repeated row
        // then moves to m_repeatedRows: lookups by id find the first row, but the repeated one
        // still enters the lists below. Those lists store addresses, so `row` must refer to the
        // stored record and not to `read`.
        const auto stored = skills.InsertIfAbsent(read.id, read);
        SkillAttr& row = stored.isNew ? stored.value : m_repeatedRows.emplace_back(std::move(read));
        if (row.type == SkillType::ACTIVE && row.subtype == SkillSubType::BASIC) basic_skills.push_back(&row);
        if (row.groupInfo.groupId == 0) return;
        row.groupInfo.skillId = row.id;
        auto& group = skillGroupInfos.GetOrAdd(row.groupInfo.groupId);
        const auto byOrder = [](const SkillGroupInfo* a, const SkillGroupInfo* b) { return a->order < b->order; };
        // Keeps the group sorted while it grows: order 2 goes between 1 and 3. upper_bound places
        // a skill after those of equal order, so ties stay in table order.
        group.insert(std::upper_bound(group.begin(), group.end(), &row.groupInfo, byOrder), &row.groupInfo);
    });
}

void SkillConfig::ReadLevels(std::string_view text) {
    // Adds the skill's id to a level while its row is being read. The id serves to find the skill
    // and isn't stored with the level.
    struct Row : SkillLevel {
        uint32_t skillId = 0;
    };
    static const TableReader<Row> kColumns = {
        {"id", &Row::skillId},
        {"level", [](Row& row, std::string_view cell) { row.level = ParseOr<uint32_t>(cell); }},
        {"consume", ReadConsumables},
        {"addn_attr", ReadAdditionalAttrs},
        {"stama", [](Row& row, std::string_view cell) { row.stama = ParseOr<uint32_t>(cell); }},
        {"weight",
         [](Row& row, std::string_view cell) {
             // An empty cell counts as 0 and is never passed to Parse.
             row.weight = cell.empty() ? IM::Number::zero : IM::Number::Parse(cell);
         }},
        {"special_parameter", [](Row& row, std::string_view cell) { row.parameters = SkillSpecs::Parse(cell); }},
    };
    kColumns.Read(text, [this](Row& row) {
        SkillAttr* skill = skills.Find(row.skillId);
        // Levels of unknown skills are skipped without a message. The search covers `skills` but
        // not m_repeatedRows, so a repeated skill row gets no levels.
        if (!skill) return;
        auto& levels = skill->levels;
        const auto isSame = [&row](const SkillLevel& level) { return level.level == row.level; };
        // GetSkillLevel would never get past the first of two rows with the same level, so a
        // second one is treated as an error.
        if (std::any_of(levels.begin(), levels.end(), isSame)) {
            throw FormatError(Format("Level {0} of skill {1} occurs twice.", row.level, row.skillId));
        }
        // The vector holds plain SkillLevel objects, so this moves the base part of the row and
        // leaves skillId behind.
        levels.push_back(std::move(row));
    });
}

void SkillConfig::ReadSlots(std::string_view text) {
    static const TableReader<SkillSlot> kColumns = {
        {"id", &SkillSlot::id},
        {"need_level", &SkillSlot::level_required},
        {"type", &SkillSlot::nType},
        {"consume_id1",
         [](SkillSlot& row, std::string_view cell) {
             // One price is spread over two columns. This one adds it with quantity 0, and
             // consume_value1 fills in the quantity: 1001 and 50 become {1001, 50}.
             row.consumables.push_back({ParseOr<uint32_t>(cell), 0});
         }},
        {"consume_value1",
         [](SkillSlot& row, std::string_view cell) {
             // Calling front() on an empty vector is undefined, so a table with these columns in
             // the wrong order is rejected.
             if (row.consumables.empty()) throw FormatError("The column consume_value1 must come after consume_id1.");
             row.consumables.front().consumable_quantity = ParseOr<uint32_t>(cell);
         }},
    };
    kColumns.Read(text, [this](SkillSlot& row) { slots.InsertIfAbsent(row.id, row); });
}

void SkillConfig::ReadEffects(std::string_view text) {
    static const TableReader<SkillEffectData> kColumns = {
        {"Effects_id", &SkillEffectData::id},
        {"Effects_name", SkipEmpty(&SkillEffectData::effectRes)},
        {"Effects_type", SkipEmpty(Strict(&SkillEffectData::playBackType))},
        {"Effects_Skeleton", SkipEmptyReader<SkillEffectData>(ReadTagPoints)},
        {"Effects_MoveWithTagPoint", SkipEmpty(Strict(&SkillEffectData::moveWithTagPoint))},
        {"Effects_Frame", SkipEmptyReader<SkillEffectData>([](SkillEffectData& row, std::string_view cell) {
             // "0:30" sets startFrame to 0 and endFrame to 30. Both numbers are required, and
             // their order isn't checked.
             std::tie(row.startFrame, row.endFrame) = StrictPair<uint32_t>(cell);
         })},
    };
    skillEffectItems.Clear();
    kColumns.Read(text, [this](SkillEffectData& row) { skillEffectItems.InsertIfAbsent(row.id, row); });
}

const SkillAttr* SkillConfig::GetSkill(uint32_t skillId) const {
    CheckState();
    // If the table repeats an id, this finds its first row. Callers have to handle nullptr,
    // because an unknown id is merely logged.
    const SkillAttr* skill = skills.Find(skillId);
    if (!skill) Debug::LogErrorFormat("【配置问题】[SkillAttr]配置文件错误, skill_id : {0} 不存在", skillId);
    return skill;
}

const SkillSlot* SkillConfig::GetSlot(uint32_t slotId) const {
    CheckState();
    const SkillSlot* slot = slots.Find(slotId);
    if (!slot) Debug::LogErrorFormat("【配置问题】[SkillSlot]配置文件错误, slot_index : {0} 不存在", slotId);
    return slot;
}

const std::vector<const SkillGroupInfo*>* SkillConfig::GetSkillGroupInfo(uint32_t groupId) const {
    // The skills in the list are in ascending order, because ReadSkills inserts each one at its
    // place. An unknown group is logged and gives nullptr.
    const auto* group = skillGroupInfos.Find(groupId);
    if (!group) Debug::LogErrorFormat("找不到对应的花式技能分组， groupId:{0}", groupId);
    return group;
}

// Reads alternatives separated by "/", each in one of three forms: "basket&forward+3" is a stick
// direction with button 3, "3" is the button alone, and "basket&forward" is the direction alone.
// The inputs keep the cell's order.
std::vector<SkillInput> SkillConfig::ParseKey(std::string_view cell) {
    std::vector<SkillInput> inputs;
    if (cell.empty()) return inputs;
    for (const std::string_view key : Split(cell, '/')) {
        SkillInput& input = inputs.emplace_back();
        const auto parts = Split(key, '+');
        if (parts.size() > 1) {
            ReadStick(input, parts[0]);
            // If the text after "+" isn't a number, the direction is kept with no button.
            input.cmd = ReadCommand(parts[1]).value_or(Command::None);
        } else if (const auto command = ReadCommand(key)) {
            input.cmd = *command;
        } else {
            // Whatever isn't a number ends up here, so a mistyped button without "&" throws as an
            // invalid stick direction.
            ReadStick(input, key);
        }
    }
    return inputs;
}

void SkillConfig::ParseSoundEvents(SkillAttr& skill, std::string_view cell) {
    for (const std::string_view pair : Split(cell, kListSeparator)) {
        // A bad pair is logged and the rest of the cell is still read.
        if (pair.empty() || ReadSoundEvent(skill, pair)) continue;
        Debug::LogErrorFormat("Illegal format for sound_evt, ID:{0}", skill.id);
    }
}

// Appends to `clips` without emptying it and leaves out names that are already there, so
// "dunk/L:hook&R:hook" adds "dunk" and one "hook".
void SkillConfig::ParseActionByConfig(std::string_view actionConfig, std::vector<Name>& clips) {
    if (actionConfig.empty()) return;
    const auto add = [&clips](std::string_view text) {
        const Name clip(text);
        if (std::find(clips.begin(), clips.end(), clip) == clips.end()) clips.push_back(clip);
    };
    for (const std::string_view alternative : Split(actionConfig, '/')) {
        const auto names = Split(alternative, '&');
        // A single name is taken whole, prefix included, just as ReadClip does.
        if (names.size() == 1) {
            add(alternative);
            continue;
        }
        for (const std::string_view name : names) {
            if (name.starts_with("L:") || name.starts_with("R:")) {
                add(name.substr(2));
            } else {
                // Affects this part alone; the names before and after it are still added.
                Debug::LogError("Unknown format.");
            }
        }
    }
}

}  // namespace hc
