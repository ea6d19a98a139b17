// Registers the tables about the progress of roles and of the account for reflection, so that scripts can use them.
#include "client/halltables/BadgeRecommendConfig.h"
#include "client/halltables/BadgeSlotConfig.h"
#include "client/halltables/CorpsGradeConfig.h"
#include "client/halltables/CorpsIconInfoConfig.h"
#include "client/halltables/DescribeTable.h"
#include "client/halltables/ExperienceRoleConfig.h"
#include "client/halltables/FreeLimitTimeConfig.h"
#include "client/halltables/HeadIconConfig.h"
#include "client/halltables/MapConfig.h"
#include "client/halltables/NameConfig.h"
#include "client/halltables/PlayerIconConfig.h"
#include "client/halltables/QualityAttrCorConfig.h"
#include "client/halltables/RoleAddAttriConfig.h"
#include "client/halltables/RoleGiftConfig.h"
#include "client/halltables/RoleGradeConfig.h"
#include "client/halltables/RoleLevelConfig.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/RoleTaskConfig.h"
#include "client/halltables/SkillUpConfig.h"
#include "client/halltables/StarAttrConfig.h"
#include "client/halltables/TeamLevelConfig.h"
#include "client/script/LuaTool.h"

namespace hc {

namespace {

void DescribeRoles() {
    // HC_MEMBERS takes the C++ member names themselves, so scripts see heighLevel in this
    // spelling. Renaming such a member changes what scripts have to write.
    DescribeRow<levelInterval>("levelInterval").HC_MEMBERS(levelInterval, lowLevel, heighLevel);
    // HC_FUNCTIONS takes method names alone and has no place for argument names. Where the
    // arguments should be named, use Function, as for GetConfigData below.
    DescribeRow<RoleAddAttri>("RoleAddAttri")
        .HC_MEMBERS(RoleAddAttri, id, name, m_levelInterval, m_weightInterval, m_pointInterval, bgColor)
        .HC_FUNCTIONS(RoleAddAttri, GetIndexByLevel, GetWeightDicByIndex, GetPointsAttrByIndex);
    DescribeTable<RoleAddAttriConfig>("RoleAddAttriConfig")
        .HC_MEMBERS(RoleAddAttriConfig, configs)
        .Function<&RoleAddAttriConfig::GetConfigData>("GetConfigData", {"id"});
    DescribeRow<RoleLevelItem>("RoleLevelItem").HC_MEMBERS(RoleLevelItem, goodId, count);
    DescribeRow<RoleLevel>("RoleLevel")
        .HC_MEMBERS(RoleLevel, level, exp, factor, skill_limit, listItem, role_quality_limit);
    // The lookups spare scripts the step of finding the row for a level. For the other fields of a
    // row, such as skill_limit, a script goes through configs.
    DescribeTable<RoleLevelConfig>("RoleLevelConfig")
        .HC_MEMBERS(RoleLevelConfig, configs)
        .Function<&RoleLevelConfig::GetFactor>("GetFactor", {"level"})
        .Function<&RoleLevelConfig::GetMaxExp>("GetMaxExp", {"level"})
        .Function<&RoleLevelConfig::GetItem>("GetItem", {"level"});
    DescribeRow<RoleGradeData>("RoleGradeData")
        .HC_MEMBERS(RoleGradeData, id, grade, name, icon, proficiency, awardpack_id);
    // No data member is listed here, so scripts get at the grades through GetConfig and
    // GetMaxGrade.
    DescribeTable<RoleGradeConfig>("RoleGradeConfig")
        .Function<&RoleGradeConfig::GetConfig>("GetConfig", {"idx"})
        .HC_FUNCTIONS(RoleGradeConfig, GetMaxGrade);
    // A task has two pairs of members of the same shape, precondition_id with precondition_value
    // and condition_id with condition_value, which are easy to confuse.
    DescribeRow<RoleTaskData>("RoleTaskData")
        .HC_MEMBERS(RoleTaskData, id, sequence, name, is_Recommend, role_id, precondition_id, precondition_value,
                    condition_id, condition_value, proficiency, progress, is_jump, icon);
    DescribeTable<RoleTaskConfig>("RoleTaskConfig").Function<&RoleTaskConfig::GetConfig>("GetConfig", {"task_id"});
    // Both lookups need the role first and then the quality.
    DescribeTable<QualityAttrCorConfig>("QualityAttrCorConfig")
        .Function<&QualityAttrCorConfig::GetConsume>("GetConsume", {"roleId", "quality"})
        .Function<&QualityAttrCorConfig::GetFactor>("GetFactor", {"roleId", "quality"});
    // GetAttrValue belongs to the row and not to the table, so a script needs a StarAttr before it
    // can call it.
    DescribeRow<StarAttr>("StarAttr")
        .HC_MEMBERS(StarAttr, id, star, consume, attrs)
        .HC_FUNCTIONS(StarAttr, GetAttrValue);
    DescribeTable<StarAttrConfig>("StarAttrConfig")
        .Function<&StarAttrConfig::GetStarAttr>("GetStarAttr", {"id", "star"})
        .Function<&StarAttrConfig::GetAttr>("GetAttr", {"id", "star"});
    // The three lookups share the argument order id, level. No member is listed, so this
    // registration gives scripts no way to walk through the rows.
    DescribeTable<SkillUpConfig>("SkillUpConfig")
        .Function<&SkillUpConfig::GetSkillConsume>("GetSkillConsume", {"id", "level"})
        .Function<&SkillUpConfig::GetSkillAttr>("GetSkillAttr", {"id", "level"})
        .Function<&SkillUpConfig::GetSkillAttrSymbol>("GetSkillAttrSymbol", {"id", "level"});
}

void DescribeRecruiting() {
    DescribeRow<RoleShopData>("RoleShopData")
        .HC_MEMBERS(RoleShopData, role_id, start_time, discount_start, discount_end, discount_price, recruit_consume,
                    recruit_output, isCreateRole, mapCanChoose)
        .HC_FUNCTIONS(RoleShopData, GetPosRoleID);
    DescribeTable<RoleShopConfig>("RoleShopConfig")
        .HC_MEMBERS(RoleShopConfig, configs)
        .Function<&RoleShopConfig::GetConfig>("GetConfig", {"role_id"});
    // GetRoleGiftList is all that is registered for this table, and this group registers no row
    // class for it.
    DescribeTable<RoleGiftConfig>("RoleGiftConfig")
        .Function<&RoleGiftConfig::GetRoleGiftList>("GetRoleGiftList", {"id"});
    DescribeRow<ExperienceRoleData>("ExperienceRoleData")
        .HC_MEMBERS(ExperienceRoleData, id, experience_card_name, role_id, days_count, money_type, money_count);
    // A script has to know the id of a card, because the table's contents are not listed as a
    // member.
    DescribeTable<ExperienceRoleConfig>("ExperienceRoleConfig")
        .Function<&ExperienceRoleConfig::GetConfig>("GetConfig", {"id"});
    DescribeRow<FreeLimitTimeData>("FreeLimitTimeData")
        .HC_MEMBERS(FreeLimitTimeData, id, leagueTypes, minLimit, maxLimit);
    DescribeTable<FreeLimitTimeConfig>("FreeLimitTimeConfig")
        .HC_MEMBERS(FreeLimitTimeConfig, cfgDict)
        .Function<&FreeLimitTimeConfig::GetCfg>("GetCfg", {"id"});
    DescribeRow<MapGroupData>("MapGroupData")
        .HC_MEMBERS(MapGroupData, id, groupName, groupIDs, describe, attrID, attrNum);
    // SortMapList sorts the list that it is given and its own result is not used, so a lambda
    // wraps it and hands the sorted list back as a return value.
    DescribeTable<MapConfig>("MapConfig")
        .HC_MEMBERS(MapConfig, mapConfig, mapConfigList)
        .Function<&MapConfig::GetMapGroupDataByID>("GetMapGroupDataByID", {"id"})
        .Function("SortMapList",
                  [](const MapConfig& table, std::vector<uint32_t> list) {
                      // The parameter is taken by value, so the sorting works on the lambda's own
                      // copy. The vector that was passed in keeps its order, and a script must use
                      // the returned list.
                      table.SortMapList(list);
                      // Returning the parameter by name moves it, so the list is not copied again
                      // here.
                      return list;
                  },
                  {"list"});
}

void DescribeBadges() {
    // GetGoodsId, GetDebrisNum and GetTotalDebrisNum belong to a single slot, so a script calls
    // them on the row and not on BadgeSlotConfig.
    DescribeRow<BadgeSlotBaseConfig>("BadgeSlotBaseConfig")
        .HC_MEMBERS(BadgeSlotBaseConfig, id, name, category, requireLevel, layoutPosx, layoutPosy, unlockCostGoodsId,
                    unlockCostGoodsNum, levelGoodsId, levelDebris)
        .HC_FUNCTIONS(BadgeSlotBaseConfig, GetGoodsId, GetDebrisNum, GetTotalDebrisNum);
    DescribeTable<BadgeSlotConfig>("BadgeSlotConfig")
        .HC_MEMBERS(BadgeSlotConfig, configs)
        .Function<&BadgeSlotConfig::GetConfig>("GetConfig", {"slotId"})
        .HC_FUNCTIONS(BadgeSlotConfig, GetAllConfigs);
    // The recommendations are five numbered members and not a list, so a script that has the level
    // as a number must build the member name from it.
    DescribeRow<BadgeRecommendBaseConfig>("BadgeRecommendBaseConfig")
        .HC_MEMBERS(BadgeRecommendBaseConfig, playerId, level1, level2, level3, level4, level5);
    // The argument is registered as player_id while the row's member is playerId, so scripts that
    // read the member need the second spelling.
    DescribeTable<BadgeRecommendConfig>("BadgeRecommendConfig")
        .HC_MEMBERS(BadgeRecommendConfig, configs)
        .Function<&BadgeRecommendConfig::GetConfig>("GetConfig", {"player_id"})
        .HC_FUNCTIONS(BadgeRecommendConfig, GetAllConfigs);
}

void DescribeProfile() {
    // The level itself is not among the listed members, so a script that holds a row has to
    // remember the level for which it asked.
    DescribeRow<TeamLevelData>("TeamLevelData")
        .HC_MEMBERS(TeamLevelData, exp, max_hp, add_hp, max_role_quality, max_tattoo, max_train, max_passive_skill,
                    award_id, flag, unlock_icon, unlock_describe, link, subId);
    // The lookups start from a level, except GetQualityLimitLevel, which takes a quality. Scripts
    // have to write GetUnLockdata with exactly these capitals.
    DescribeTable<TeamLevelConfig>("TeamLevelConfig")
        .HC_MEMBERS(TeamLevelConfig, TeamLevelDatas)
        .Function<&TeamLevelConfig::GetMaxExp>("GetMaxExp", {"level"})
        .Function<&TeamLevelConfig::GetMaxHP>("GetMaxHP", {"level"})
        .Function<&TeamLevelConfig::GetAddHp>("GetAddHp", {"level"})
        .Function<&TeamLevelConfig::GetMaxRoleQuality>("GetMaxRoleQuality", {"level"})
        .Function<&TeamLevelConfig::GetMaxTattoo>("GetMaxTattoo", {"level"})
        .Function<&TeamLevelConfig::GetMaxTrain>("GetMaxTrain", {"level"})
        .Function<&TeamLevelConfig::GetMaxPassiveSkill>("GetMaxPassiveSkill", {"level"})
        .Function<&TeamLevelConfig::GetQualityLimitLevel>("GetQualityLimitLevel", {"quality"})
        .Function<&TeamLevelConfig::GetUnLockdata>("GetUnLockdata", {"level"})
        .Function<&TeamLevelConfig::GetTeamLevelDataWithReward>("GetTeamLevelDataWithReward", {"level"});
    DescribeRow<HeadIconData>("HeadIconData")
        .HC_MEMBERS(HeadIconData, ID, Weight, GoodsID, Type, ShowCondition, OpenAppraisal, canused);
    // GetHeadIconConfig needs nothing but the table, so no argument names follow the lambda.
    DescribeTable<HeadIconConfig>("HeadIconConfig")
        .HC_MEMBERS(HeadIconConfig, HeadIconDatas)
        .Function("GetHeadIconConfig", [](const HeadIconConfig& table) {
            const auto icons = table.GetHeadIconConfig();
            // The test keeps an absent result from being dereferenced. Scripts get a list of Lua
            // tables or no value at all, so an empty list remains distinct from a missing one.
            return icons ? std::optional(LuaTool::ObjectsToLuaTables(*icons)) : std::nullopt;
        });
    DescribeTable<PlayerIconConfig>("PlayerIconConfig").Function<&PlayerIconConfig::GetIconByID>("GetIconByID", {"id"});
    DescribeTable<NameConfig>("NameConfig").HC_FUNCTIONS(NameConfig, GetName);
    DescribeRow<CorpsIconInfo>("CorpsIconInfo").HC_MEMBERS(CorpsIconInfo, id, icon);
    // A script that reads CorpsIconInfos directly bypasses the CheckState call with which
    // GetCorpsIconInfoByID begins.
    DescribeTable<CorpsIconInfoConfig>("CorpsIconInfoConfig")
        .HC_MEMBERS(CorpsIconInfoConfig, CorpsIconInfos)
        .Function<&CorpsIconInfoConfig::GetCorpsIconInfoByID>("GetCorpsIconInfoByID", {"id"});
    DescribeRow<CorpsGrade>("CorpsGrade")
        .HC_MEMBERS(CorpsGrade, grade, party_awards_num, task_awards_num, sign_awards_num);
    // The three lookups give the awards of one grade, or a null pointer after a warning if the
    // grade has no row. A script that searches CorpsGradeInfos itself gets neither that warning
    // nor the CheckState call.
    DescribeTable<CorpsGradeConfig>("CorpsGradeConfig")
        .HC_MEMBERS(CorpsGradeConfig, CorpsGradeInfos)
        .Function<&CorpsGradeConfig::GetCorpsPartyAwardsByGrade>("GetCorpsPartyAwardsByGrade", {"grade"})
        .Function<&CorpsGradeConfig::GetCorpsTaskAwardsByGrade>("GetCorpsTaskAwardsByGrade", {"grade"})
        .Function<&CorpsGradeConfig::GetCorpsSignAwardsByGrade>("GetCorpsSignAwardsByGrade", {"grade"});
}

}  // namespace

// Each call covers classes of its own. A further group has to be called here too, or its classes
// stay unknown to scripts.
void DescribeGrowthTables() {
    DescribeRoles();
    DescribeRecruiting();
    DescribeBadges();
    DescribeProfile();
}

}  // namespace hc
