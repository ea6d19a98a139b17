// Registers the tables with which a match is tuned. Scripts seldom need them, but can get each by name.
#include "base/ClassInfo.h"
#include "client/script/DescribeScript.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrDataConfig.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/DebugConfig.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/KeySettingConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/MsgCouplingConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/flights/ShootSolutionManager.h"

namespace hc {

namespace {

// Fixes ConfigBase as the base, so that a table can't be registered without it by oversight. The
// result of Describe is returned, which lets callers chain members and functions onto it just as
// they do after Describe itself.
template <class Table>
auto DescribeTable(std::string_view name) {
    return ClassInfo::Describe<Table, ConfigBase>(name);
}

// Copies the actions into a map of plain strings, from the usual clip's text to the special one's.
// A null pointer gives nullopt, so a script can tell a position or role that has no entry from one
// whose entry is empty, which gives an empty map. If two keys had the same text, the later would
// win. Since the map is a copy, a script that changes it doesn't change the table.
std::optional<OrderedMap<std::string, std::string>> ClipsOf(const SpecialActionConfig::Actions* actions) {
    if (!actions) return std::nullopt;
    OrderedMap<std::string, std::string> clips;
    for (const auto& [usual, special] : *actions) clips.InsertOrAssign(usual.text(), special.text());
    return clips;
}

void DescribeActions() {
    // A nested type is registered with a dot where C++ has colons, so ArticleStrength::Section is
    // "ArticleStrength.Section" to scripts. The other nested types in this file follow the same
    // pattern.
    ClassInfo::Describe<ArticleStrength::Section>("ArticleStrength.Section")
        .HC_MEMBERS(ArticleStrength::Section, end_time, section, value, tip_icon);
    ClassInfo::Describe<ArticleStrength>("ArticleStrength").HC_MEMBERS(ArticleStrength, position, sections);
    DescribeTable<ArticleStrengthConfig>("ArticleStrengthConfig")
        .HC_MEMBERS(ArticleStrengthConfig, configs)
        .Function<&ArticleStrengthConfig::GetConfig>("GetConfig", {"position"});
    using PhStage = PhRegainConfig::PhStage;
    ClassInfo::Describe<PhStage>("PhRegainConfig.PhStage").HC_MEMBERS(PhStage, stage, value1, value2, regain);
    DescribeTable<PhRegainConfig>("PhRegainConfig").Property("stages", [](const PhRegainConfig& table) {
        // The table keeps its stages in a map, and scripts get a list of the records without their
        // keys. The list's order is that in which the map is walked, and each record still has its
        // own stage member. The list is built afresh at each read, so a script that loops over it
        // should read the property once and keep the result.
        std::vector<PhStage> stages;
        for (const auto& [number, stage] : table.stages) stages.push_back(stage);
        return stages;
    });
    using ReboundAttr = ReboundAttrConfig::ReboundAttr;
    ClassInfo::Describe<ReboundAttr>("ReboundAttrConfig.ReboundAttr")
        .HC_MEMBERS(ReboundAttr, maxHeight, minHeight, reboundHeightScale, ballHeightScale);
    DescribeTable<ReboundAttrConfig>("ReboundAttrConfig")
        .HC_MEMBERS(ReboundAttrConfig, reboundAttrs)
        .Function<&ReboundAttrConfig::GetReboundAttr>("GetReboundAttr", {"position"});
    DescribeTable<StealConfig>("StealConfig")
        .HC_MEMBERS(StealConfig, ratios)
        .Function<&StealConfig::GetRatio>("GetRatio", {"state"});
    // The two lookups are independent: GetRoleActions doesn't turn to the position's actions when
    // a role has none. A script that wants such a fallback has to test for the missing result and
    // call GetPositionActions itself.
    DescribeTable<SpecialActionConfig>("SpecialActionConfig")
        .Function("GetPositionActions",
                  [](const SpecialActionConfig& table, core::PositionType position) {
                      return ClipsOf(table.GetPositionActions(position));
                  },
                  {"position"})
        .Function("GetRoleActions",
                  [](const SpecialActionConfig& table, uint32_t id) { return ClipsOf(table.GetRoleActions(id)); },
                  {"roleID"});
    // The order of the clips matters, as the first is the one being left and the second the one
    // being entered.
    DescribeTable<AnimationBlendConfig>("AnimationBlendConfig")
        .Function<&AnimationBlendConfig::GetLength>("GetLength", {"fromClip", "toClip"});
    ClassInfo::Describe<AnimData>("AnimData").HC_MEMBERS(AnimData, wrapMode, frameRate, duration);
    DescribeTable<AnimationSampleManager>("AnimationSampleManager")
        .Function<&AnimationSampleManager::GetAnimData>("GetAnimData", {"bodyType", "clip"});
}

void DescribeCapacities() {
    ClassInfo::Describe<RobotAttrData>("RobotAttrData")
        .HC_MEMBERS(RobotAttrData, min_level, max_level, winning_streak, position, attrData);
    DescribeTable<AttrDataConfig>("AttrDataConfig").HC_MEMBERS(AttrDataConfig, robotAttrDatas);
    DescribeTable<FightingCapacityConfig>("FightingCapacityConfig")
        .Function<&FightingCapacityConfig::GetExpectedScoreDiff>("GetExpectedScoreDiff", {"fcRatio"})
        .Function<&FightingCapacityConfig::GetEnhanceFactor>("GetEnhanceFactor", {"level"});
    using LevelData = HedgingConfig::hedgeLevelData;
    // factor is cast to double so that scripts get an ordinary number whatever type the table
    // stores. The property has no setter, so a script can't write the factor back through it.
    ClassInfo::Describe<LevelData>("HedgingConfig.hedgeLevelData")
        .HC_MEMBERS(LevelData, oppositeID)
        .Property("factor", [](const LevelData& data) { return static_cast<double>(data.factor); });
    // GetRatio needs a lambda for the same cast to double, while the functions registered by
    // address return their own types unchanged. GetAttribute and GetRatio both take attr before
    // func; as both arguments are text, swapping them raises no type error.
    DescribeTable<HedgingConfig>("HedgingConfig")
        .HC_MEMBERS(HedgingConfig, factorMin, factorMax)
        .Function<&HedgingConfig::GetAttribute>("GetAttribute", {"attr", "func"})
        .Function<&HedgingConfig::GetSkillNodeAttribute>("GetSkillNodeAttribute", {"skillNode", "attrNode", "attr"})
        .Function("GetRatio",
                  [](const HedgingConfig& table, std::string_view attr, std::string_view func) {
                      return static_cast<double>(table.GetRatio(attr, func));
                  },
                  {"attr", "func"})
        .Function<&HedgingConfig::GetHedgeLevelFactor>("GetHedgeLevelFactor", {"hedgeLevelID"})
        .Function<&HedgingConfig::GetMultHedgeDataById>("GetMultHedgeDataById", {"multHedgeID"});
}

void DescribeCourts() {
    // The registered name includes the package, so scripts must use it in full, unlike SceneConfig
    // below.
    ClassInfo::Describe<core::Scene>("zarn.proto.msg.core.Scene")
        .HC_MEMBERS(core::Scene, id, resourceId, resourceLoadingTex);
    DescribeTable<SceneConfig>("SceneConfig")
        .HC_MEMBERS(SceneConfig, configs)
        .Function<&SceneConfig::GetConfig>("GetConfig", {"sceneId"});
    ClassInfo::Describe<MassBallRefreshInfo>("MassBallRefreshInfo")
        .HC_MEMBERS(MassBallRefreshInfo, interval, special, normal);
    // GetRefreshInfoCount gives a script the number of entries, which it needs in order to keep
    // the index for GetRefreshInfo within range.
    DescribeTable<MassBallRefreshConfig>("MassBallRefreshConfig")
        .HC_MEMBERS(MassBallRefreshConfig, refresh_infos)
        .HC_FUNCTIONS(MassBallRefreshConfig, GetRefreshInfoCount)
        .Function<&MassBallRefreshConfig::GetRefreshInfo>("GetRefreshInfo", {"index"});
    DescribeTable<ShootSolutionManager>("ShootSolutionManager")
        .HC_GETTERS(ShootSolutionManager, sectorCount)
        .HC_FUNCTIONS(ShootSolutionManager, LoadShootSolutionSet);
    // This table and the next are registered with no members or functions of their own, so scripts
    // can get them by name but see only what ConfigBase offers. A field that scripts need must be
    // added here.
    DescribeTable<GameMatchConfig>("GameMatchConfig");
    DescribeTable<MatchPointsConfig>("MatchPointsConfig");
}

void DescribeTheRest() {
    ClassInfo::Describe<BGMData>("BGMData").HC_MEMBERS(BGMData, Id, Name, Path, PlayPosition);
    DescribeTable<BGMConfig>("BGMConfig").Function<&BGMConfig::GetBGMData>("GetBGMData", {"playPosition"});
    // desc and pop_text are getters, so they are worked out by a method when read, while the other
    // names are stored fields.
    ClassInfo::Describe<MatchMsg>("MatchMsg")
        .HC_MEMBERS(MatchMsg, playerId, id, conds, menu_type, cd, audio_src, recvType, action_type)
        .HC_GETTERS(MatchMsg, desc, pop_text);
    DescribeTable<MatchMsgConfig>("MatchMsgConfig").HC_MEMBERS(MatchMsgConfig, matchMsgs);
    ClassInfo::Describe<KeySetting>("KeySetting").HC_MEMBERS(KeySetting, cmds, filters);
    DescribeTable<KeySettingConfig>("KeySettingConfig").HC_MEMBERS(KeySettingConfig, KeySettings);
    ClassInfo::Describe<MsgCouplingConfig::Item>("MsgCouplingConfig.Item")
        .HC_MEMBERS(MsgCouplingConfig::Item, responses, resendOnReconn);
    // mapMsgs is registered whole and there is no lookup function, so scripts have to search the
    // map themselves. The same goes for KeySettings and matchMsgs above.
    DescribeTable<MsgCouplingConfig>("MsgCouplingConfig").HC_MEMBERS(MsgCouplingConfig, mapMsgs);
    DescribeTable<DebugConfig>("DebugConfig");
}

}  // namespace

// The order here matches that of the helpers above. Only this function is visible to other source
// files, so a table described in a new helper stays unregistered until the helper is called from
// here.
void DescribeTuningTables() {
    DescribeActions();
    DescribeCapacities();
    DescribeCourts();
    DescribeTheRest();
}

}  // namespace hc
