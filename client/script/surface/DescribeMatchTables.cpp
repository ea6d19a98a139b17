// Registers the tables for the rules of the match, its skills and its modes, and the few values of a running match that
// scripts may read.
#include "base/ClassInfo.h"
#include "client/common/ISessionControl.h"
#include "client/script/DescribeScript.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/QualifyingConfig.h"
#include "matchcore/config/SceneInfoConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

namespace {

using IM::Number;

// Builds a new map whose keys are the texts of the symbols, so that scripts can index it with
// plain strings. If two symbols have the same text, the later value replaces the earlier one.
OrderedMap<std::string, uint32_t> AdditionalAttrsOf(const SkillLevel& level) {
    OrderedMap<std::string, uint32_t> attrs;
    for (const auto& [symbol, value] : level.additional_attrs) attrs.InsertOrAssign(symbol.text(), value);
    return attrs;
}

// Returns a map from parameters to values, or nullopt if `specs` is nullptr.
std::optional<OrderedMap<SkillSpecParam, Number>> ValuesOf(const SkillSpecs* specs) {
    // Keeps "no specs" apart from "specs without entries": the first gives nullopt, the second an
    // empty map.
    if (!specs) return std::nullopt;
    OrderedMap<SkillSpecParam, Number> values;
    // A parameter that occurs twice keeps its last value: the entries (p, 1) and (p, 2) give 2 for
    // p.
    for (const SkillSpec& spec : *specs) values.InsertOrAssign(spec.paramId, spec.value);
    return values;
}

// Arithmetic operators also accept a plain Lua number on either side. Comparisons don't, because Lua only compares
// values of the same type.
void DescribeNumber() {
    // "New" with one integer takes the raw fixed-point value, as Raw does, so New(1) is the
    // smallest step and not the number one. With 10 fraction bits, for example, New(1024) would be
    // one and IntegerBits 22, including the sign. ToNumber loses nothing, because a double holds
    // every 32-bit fixed-point value exactly. Lua passes the operand of a unary minus twice, hence
    // the unused second parameter of "__unm". It derives ~=, > and >= from "__eq", "__lt" and
    // "__le", so these need no entries.
    ClassInfo::Describe<Number>("IM.Number")
        .HC_MEMBERS(Number, raw, max, min, zero, one, minus_one, epsilon, two, half, deviation)
        .HC_GETTERS(Number, floor, ceiling, round, truncate)
        .HC_FUNCTIONS(Number, Raw, Parse)
        .Function<&Number::TryParse>("TryParse", {"text", "out result"})
        .Function<&Number::Approximately>("Approximately")
        .Function("New", [](int32_t raw) { return Number::Raw(raw); })
        .Function<&Number::Parts>("New")
        .Property("FractionBits", [] { return Number::FRACTION_BITS; })
        .Property("IntegerBits", [] { return 32 - Number::FRACTION_BITS; })
        .Property("FractionMask", [] { return Number::FRACTION_MASK; })
        .Property("IntegerMask", [] { return ~Number::FRACTION_MASK; })
        .Property("FractionRange", [] { return Number::FRACTION_RANGE; })
        .Property("MinInteger", [] { return Number::MIN_INTEGER; })
        .Property("MaxInteger", [] { return Number::MAX_INTEGER; })
        .Function("ToNumber", [](const Number& number) { return static_cast<double>(number); })
        .Function("ToString", [](const Number& number) { return number.ToString(); })
        .Function("ToString", [](const Number& number, std::string_view how) { return number.ToString(how); })
        .Function("__tostring", [](Number a) { return a.ToString(); })
        .Function("__unm", [](Number a, Number) { return -a; })
        .Function("__add", [](Number a, Number b) { return a + b; })
        .Function("__sub", [](Number a, Number b) { return a - b; })
        .Function("__mul", [](Number a, Number b) { return a * b; })
        .Function("__div", [](Number a, Number b) { return a / b; })
        .Function("__eq", [](Number a, Number b) { return a == b; })
        .Function("__lt", [](Number a, Number b) { return a < b; })
        .Function("__le", [](Number a, Number b) { return a <= b; });
}

// Makes CheckState accessible under a public name, so that its address can be taken below. The
// using-declaration doesn't create a new function: the pointer still has the type of a member of
// ConfigBase and works on every table. No object of this type is needed.
struct AnyTable : ConfigBase {
    using ConfigBase::CheckState;
};

void DescribeBasics() {
    ClassInfo::Describe<core::FileMD5>("zarn.proto.msg.core.FileMD5").HC_MEMBERS(core::FileMD5, file, md5);
    // The config tables further down name ConfigBase as their base, so it is described before
    // them. CheckState is registered through AnyTable.
    ClassInfo::Describe<ConfigBase>("ConfigBase")
        .HC_GETTERS(ConfigBase, isReady, state, typeName, fileNames, memorySize)
        .HC_FUNCTIONS(ConfigBase, GetMD5Map)
        .Function<&AnyTable::CheckState>("CheckState");
    // IsValidID rejects a missing text, an empty one and exactly "0". It doesn't parse the text,
    // so "00" and "abc" are valid. IsCommented needs both an exact column name and an exact cell:
    // "switch" with "#" is true, but "switch" with "#1" is false.
    ClassInfo::DescribeNamespace("Utils")
        .Function("IsValidID",
                  [](std::optional<std::string_view> text) { return text && !text->empty() && *text != "0"; })
        .Function("IsCommented",
                  [](std::string_view name, std::string_view cell) { return name == "switch" && cell == "#"; });
    // The two properties are functions and not members of CoreConst. IS_READ_TXT_CONFIG is true in
    // every case, while IS_SYNC_CHECK depends on the match that is running when a script reads it.
    ClassInfo::Describe<CoreConst>("CoreConst")
        .HC_MEMBERS(CoreConst, PT_2, PT_3, OPEN_SHOOT_CYCLE_RADIUS, OPEN_SHOOT_FAN_RADIUS, OPEN_SHOOT_FAN_ANGLE,
                    BACK_TO_BACK_FAN_ANGLE, BACK_TO_BACK_FAN_RADIUS, CHARACTER_SKIN_WIDTH, ANGLE_PER_DIR,
                    CROSS_FADE_LENGTH, MIXING_TAG, IsAppraisalServer, OUTLINE_WIDTH, OUTLINE_THRESHOLD, ALL_HEDGING_ID,
                    MATCHED_KEY_BLOCK_RATE_ADJUST)
        .Property("IS_READ_TXT_CONFIG", [] { return true; })
        .Property("IS_SYNC_CHECK", [] {
            // Looks up the session and its match at each read, because a pointer kept from the
            // registration would not follow a change of match. Without a session or a match the
            // answer is false, so scripts can read it outside a match too.
            const ISessionControl* const session = ISessionControl::Current();
            const GameMatch* const match = session ? session->currentMatch() : nullptr;
            return match && match->isSyncCheck;
        });
    // The getters take the key of a setting and differ in the type of their result. The lambda for
    // "GetFloat" fixes the call to a single argument, the key.
    ClassInfo::Describe<CommonConfig, ConfigBase>("CommonConfig")
        .HC_MEMBERS(CommonConfig, configs)
        .Function<&CommonConfig::GetString>("GetString", {"key"})
        .Function<&CommonConfig::GetUInt>("GetUInt", {"key"})
        .Function("GetFloat", [](const CommonConfig& table, std::string_view key) { return table.GetFloat(key); },
                  {"key"})
        .Function<&CommonConfig::GetNumber>("GetNumber", {"key"})
        .Function("GetPrecNumber",
                  [](const CommonConfig& table, std::string_view key) {
                      // Converts the fixed-point number to a double, so a script gets a plain Lua
                      // number that it can compare with other Lua numbers. An IM.Number couldn't
                      // be compared like that. Arithmetic on the result is floating-point
                      // arithmetic from then on.
                      return static_cast<double>(table.GetPrecNumber(key));
                  },
                  {"key"});
}

// The classes with a constructor can also be created by scripts. SkillAction, TalentCondtionParam
// and the two config tables have none, so scripts only get the objects that the game hands out.
void DescribeSkills() {
    ClassInfo::DescribeEnum<SkillType>("SkillType");
    ClassInfo::Describe<SkillAction>("SkillAction")
        .HC_MEMBERS(SkillAction, id, action_id, skillEffects, camera_animation);
    ClassInfo::Describe<SkillConsumable>("SkillConsumable")
        .Constructor<>()
        .HC_MEMBERS(SkillConsumable, consumable_id, consumable_quantity);
    // "additional_attrs" and "parameters" are built anew at each read. A script that changes the
    // map it got doesn't change the level, and a loop should read the property once and keep the
    // result. "parameters" passes the address of a member, which is never null, so it gives a map
    // even if that is empty.
    ClassInfo::Describe<SkillLevel>("SkillLevel")
        .Constructor<>()
        .HC_MEMBERS(SkillLevel, level, consumables, stama, weight)
        .HC_FUNCTIONS(SkillLevel, GetConsumables)
        .Property("additional_attrs", [](const SkillLevel& level) { return AdditionalAttrsOf(level); })
        .Property("parameters", [](const SkillLevel& level) { return ValuesOf(&level.parameters); });
    ClassInfo::Describe<SkillGroupInfo>("SkillGroupInfo")
        .Constructor<>()
        .HC_MEMBERS(SkillGroupInfo, skillId, groupId, order, frontInfo, postInfo);
    // The name, intro, cast and command come from getter functions, the rest of the data straight
    // from the fields. A field that becomes a function in C++ must move from one list to the
    // other, but scripts keep reading it in the same way.
    ClassInfo::Describe<SkillAttr>("SkillAttr")
        .Constructor<>()
        .HC_MEMBERS(SkillAttr, id, sort, icon, type, subtype, action_type, positions, roles, area, condition, attrange,
                    video, sound_evts, levels, actions, equip_conditions, side_effects, groupInfo, maxLevel)
        .HC_GETTERS(SkillAttr, name, intro, cast, command)
        .HC_FUNCTIONS(SkillAttr, GetSkillLevel, SameAction);
    ClassInfo::Describe<SkillSlot>("SkillSlot")
        .Constructor<>()
        .HC_MEMBERS(SkillSlot, id, level_required, nType, consumables);
    // The lookups by ID are registered directly. The number of slots goes through a lambda that
    // narrows it to int32_t, as "ballCount" does for the balls of a match.
    ClassInfo::Describe<SkillConfig, ConfigBase>("SkillConfig")
        .HC_MEMBERS(SkillConfig, skills, slots, basic_skills, actions, skillEffectItems, skillGroupInfos)
        .Function<&SkillConfig::GetSkill>("GetSkill", {"skillId"})
        .Function<&SkillConfig::GetSlot>("GetSlot", {"slotId"})
        .Function<&SkillConfig::GetSkillGroupInfo>("GetSkillGroupInfo", {"groupId"})
        .Function("getSlotCount", [](const SkillConfig& table) { return static_cast<int32_t>(table.getSlotCount()); });
    // Scripts look a class up by the registered text and not by its C++ name. If the C++ type is
    // renamed, this text must stay as it is, or the scripts that use it stop working.
    ClassInfo::Describe<TalentCondtionParam>("TalentCondtionParam").HC_MEMBERS(TalentCondtionParam, paramID, value);
    ClassInfo::Describe<ItemBase>("ItemBase").Constructor<>().HC_MEMBERS(ItemBase, ID);
    // ItemBase is described just before, because TalentItem names it as its base and inherits its
    // ID. "specs" turns the optional value into a pointer for ValuesOf(), so an item without specs
    // gives no map at all, unlike "parameters" of SkillLevel. Scripts must check for this before
    // they index the result.
    ClassInfo::Describe<TalentItem, ItemBase>("TalentItem")
        .Constructor<>()
        .HC_MEMBERS(TalentItem, nameKey, descKey, attrDescKey, useDescKey, icon, special_parameter, condition_parameter,
                    disableCondition, effects_id, conditions)
        .HC_GETTERS(TalentItem, name, desc, attr_desc, use_desc)
        .Property("specs", [](const TalentItem& item) { return ValuesOf(item.specs ? &*item.specs : nullptr); });
    // "GetTalentSpecialAttr" converts the list of specs into a map from parameter to value, the
    // same form as "specs" of TalentItem. If the table returns nullptr for an ID, the script gets
    // no map. Each call builds the map again.
    ClassInfo::Describe<TalentConfig, ConfigBase>("TalentConfig")
        .HC_MEMBERS(TalentConfig, TalentItems)
        .Function<&TalentConfig::GetConfigData>("GetConfigData", {"id"})
        .Function<&TalentConfig::GetTalentConditionParams>("GetTalentConditionParams", {"id"})
        .Function("GetTalentSpecialAttr",
                  [](const TalentConfig& table, uint32_t id) { return ValuesOf(table.GetTalentSpecialAttr(id)); },
                  {"id"});
}

void DescribeModes() {
    // A script can create a GameMode of its own as well as read one from GameModeConfig.
    // GetMappedNPC and GetNpcNum are methods of the mode itself and need no config table.
    ClassInfo::Describe<GameMode>("GameMode")
        .Constructor<>()
        .HC_MEMBERS(GameMode, ID, level, matchType, leagueType, time, scene, mappedNPC, unmappedNPC, additionalInfo,
                    extraLevelInfo, AIDelay, rushStamina, repositionDist, skillProbs)
        .HC_FUNCTIONS(GameMode, GetMappedNPC, GetNpcNum);
    // GetComboBonus needs two keys, the type and the combo, whereas a mode is found by its ID
    // alone.
    ClassInfo::Describe<GameModeConfig, ConfigBase>("GameModeConfig")
        .HC_MEMBERS(GameModeConfig, modes, comboBonus)
        .Function<&GameModeConfig::GetGameMode>("GetGameMode", {"id"})
        .Function<&GameModeConfig::GetComboBonus>("GetComboBonus", {"type", "combo"});
    // The type is nested in AIConfig, so its registered name has a dot, as "IM.Number" has.
    // Scripts can read these entries but not create them, since no constructor is registered.
    ClassInfo::Describe<AIConfig::AI>("AIConfig.AI")
        .HC_MEMBERS(AIConfig::AI, ID, delay, devTime, devBallHeight, devAngleAttacker, devDistAOD, devDistFront,
                    devDistBall, devDistBlock, devTimeBlock, devFavArea, devAngleDefender, devRateDefCross);
    ClassInfo::Describe<AIConfig, ConfigBase>("AIConfig")
        .HC_MEMBERS(AIConfig, configs, names)
        .Function<&AIConfig::GetConfig>("GetConfig", {"id"});
    ClassInfo::Describe<SceneData>("SceneData").Constructor<>().HC_MEMBERS(SceneData, id, name, icon, shadowDir);
    // SceneData has a constructor and SceneInfoConfig has none: scripts can make a single entry,
    // but they can't make a second table.
    ClassInfo::Describe<SceneInfoConfig, ConfigBase>("SceneInfoConfig")
        .HC_MEMBERS(SceneInfoConfig, SceneInfos)
        .Function<&SceneInfoConfig::GetSceneByID>("GetSceneByID", {"id"});
    ClassInfo::Describe<GoalShowData>("GoalShowData")
        .HC_MEMBERS(GoalShowData, id, show_name, time_limit, league_type, position, belong_role, action, video);
    ClassInfo::Describe<GoalShowExCard>("GoalShowExCard").HC_MEMBERS(GoalShowExCard, id, name, show_id);
    ClassInfo::Describe<GShowAnimData>("GShowAnimData").HC_MEMBERS(GShowAnimData, id, anims, duration, type);
    ClassInfo::Describe<TriggerCondition>("TriggerCondition").HC_MEMBERS(TriggerCondition, type, value, isOpen);
    // The member goalShowDatas is registered twice, also as "GoalShowDatas". Lua distinguishes the
    // two spellings, so both entries are needed for scripts to use either, and both lead to the
    // same data.
    ClassInfo::Describe<GoalShowConfig, ConfigBase>("GoalShowConfig")
        .HC_MEMBERS(GoalShowConfig, goalShowDatas, goalShowExCards, gShowAnimDatas, triggerDatas)
        .Member<&GoalShowConfig::goalShowDatas>("GoalShowDatas")
        .HC_FUNCTIONS(GoalShowConfig, GetTriggerCondition)
        .Function<&GoalShowConfig::GetAnimDataByID>("GetAnimDataByID", {"showId"})
        .Function<&GoalShowConfig::GetLeagueTypeList>("GetLeagueTypeList", {"showId"});
}

void DescribeLadder() {
    // Like the other data classes here that have a constructor, this one can be filled by a script
    // as well as read from the table.
    ClassInfo::Describe<QualifyingAwardsData>("QualifyingAwardsData")
        .Constructor<>()
        .HC_MEMBERS(QualifyingAwardsData, id, value, type_count);
    ClassInfo::Describe<DataById>("DataById").Constructor<>().HC_MEMBERS(DataById, rank_min, rank_max, databyid);
    ClassInfo::Describe<QualifyingConsume>("QualifyingConsume")
        .HC_MEMBERS(QualifyingConsume, buy_times, consume_type, consume_value);
    ClassInfo::Describe<RobotPlayer>("RobotPlayer").Constructor<>().HC_MEMBERS(RobotPlayer, star);
    // Holds a range of ranks, rank_min to rank_max, instead of a single rank. It has no
    // constructor, unlike RobotPlayer.
    ClassInfo::Describe<RobotTeam>("RobotTeam")
        .HC_MEMBERS(RobotTeam, rank_min, rank_max, AI_id, level, basic, hedging, robotTeam);
    // The keys of the lookups differ: awards and the AI of robot teams go by rank, robot players
    // and their attributes by level, and the consumption by the number of times. All of them are
    // plain numbers, so a mix-up of rank and level causes no type error.
    ClassInfo::Describe<QualifyingConfig, ConfigBase>("QualifyingConfig")
        .HC_MEMBERS(QualifyingConfig, DayAwardsData, RobotPlayerData, qualifyingConsumes)
        .Function<&QualifyingConfig::GetAwardsData>("GetAwardsData", {"rank"})
        .Function<&QualifyingConfig::GetRobotPlayerAttr>("GetRobotPlayerAttr", {"level"})
        .Function<&QualifyingConfig::GetQualifyingConsume>("GetQualifyingConsume", {"times"})
        .Function<&QualifyingConfig::GetRobotPlayer>("GetRobotPlayer", {"level"})
        .Function<&QualifyingConfig::RobotTeamAI>("RobotTeamAI", {"rank"});
}

// Registers what scripts may read of a running match. They can't change anything, because that would cause a desync.
void DescribeRunningMatch() {
    // Registers getters only, with neither a constructor nor a function, which keeps the access
    // read-only.
    ClassInfo::Describe<Blockable>("Blockable").HC_GETTERS(Blockable, blockable, tooEarly, tooLate);
    // Gives the number of balls and not the container, so a script gets no reference to an object
    // of the match through this property. The value is read from the scene at each access.
    ClassInfo::Describe<GameScene>("GameScene").Property("ballCount", [](const GameScene& scene) {
        return static_cast<int32_t>(scene.balls.size());
    });
}

}  // namespace

// DescribeBasics() must stay before the steps for skills, modes and the ladder, whose tables name
// ConfigBase as their base. The number type comes first because values of that type occur in the
// later tables, for example in the maps that ValuesOf() builds.
void DescribeMatchTables() {
    DescribeNumber();
    DescribeBasics();
    DescribeSkills();
    DescribeModes();
    DescribeLadder();
    DescribeRunningMatch();
}

}  // namespace hc
