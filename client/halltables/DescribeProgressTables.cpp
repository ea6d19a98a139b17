// Registers the tables of the career, ranked play, tasks and their awards for reflection, so that scripts can use them.
#include "client/halltables/ActiveConfig.h"
#include "client/halltables/ActivityConfig.h"
#include "client/halltables/CareerConfig.h"
#include "client/halltables/DescribeTable.h"
#include "client/halltables/EntertainmentCConfig.h"
#include "client/halltables/FirstBoxWinConfig.h"
#include "client/halltables/LadderConfig.h"
#include "client/halltables/NewComerSignConfig.h"
#include "client/halltables/PassConfig.h"
#include "client/halltables/QualifyingNewConfig.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/halltables/RankConfig.h"
#include "client/halltables/SignConfig.h"
#include "client/halltables/TaskDataConfig.h"
#include "client/halltables/TrialConfig.h"
#include "client/halltables/WeekAwardConfig.h"

namespace hc {

namespace {

void DescribeCareer() {
    // The lists repeat the public maps and lookups of CareerConfig by hand, so a map or lookup
    // that is added to the class has to be added here as well before scripts can use it.
    // GetStarConditionString returns an optional and the other lookups return pointers, so scripts
    // must expect a missing value for an unknown id. The times argument of GetGoodsList counts
    // from 1, so a script passes 1, not 0, for the first win.
    DescribeTable<CareerConfig>("CareerConfig")
        .HC_MEMBERS(CareerConfig, awardPackConfig, chapterConfig, sectionConfig, careerAwardLibConfig, plotConfig,
                    dialogConfig, starConditionConfig, assistConfig, sectionResetConfig, sectionAwardsConfig)
        .Function<&CareerConfig::GetChapterData>("GetChapterData", {"chapterID"})
        .Function<&CareerConfig::GetSectionData>("GetSectionData", {"sectionID"})
        .Function<&CareerConfig::GetAwardPackConfig>("GetAwardPackConfig", {"packID"})
        .Function<&CareerConfig::GetGoodsList>("GetGoodsList", {"libID", "times"})
        .Function<&CareerConfig::GetAwardList>("GetAwardList", {"libID"})
        .Function<&CareerConfig::GetSectionAllGoodsList>("GetSectionAllGoodsList", {"section_id"})
        .Function<&CareerConfig::GetStarConditionString>("GetStarConditionString", {"id", "value"});
}

void DescribeRankedPlay() {
    DescribeRow<ScreamScore>("ScreamScore").HC_MEMBERS(ScreamScore, score_protect, score_addStar, stageshare);
    // The lookups differ in the kind of number that they expect, and the argument names tell
    // which: GetGrade takes a score, GetGradeBySubSection a subSection, GetFirstGrade a section
    // and GetInviteLimit a grade. In GetGradeBetweenScores, pre comes before last. MaxScore and
    // the other names in HC_GETTERS are registered as getters, apart from the stored members.
    DescribeTable<QualifyingNewerConfig>("QualifyingNewerConfig")
        .HC_MEMBERS(QualifyingNewerConfig, grades, seasons, maxStarNum, inviteRange, screamScores)
        .HC_GETTERS(QualifyingNewerConfig, MaxScore, MinBloodBronzeScore, MaxSubSection, MinSubSection)
        .Function<&QualifyingNewerConfig::GetGrade>("GetGrade", {"score"})
        .Function<&QualifyingNewerConfig::GetPrevGrade>("GetPrevGrade", {"score"})
        .Function<&QualifyingNewerConfig::GetNextGrade>("GetNextGrade", {"score"})
        .Function<&QualifyingNewerConfig::GetNextSubSection>("GetNextSubSection", {"score"})
        .Function<&QualifyingNewerConfig::GetGradeBetweenScores>("GetGradeBetweenScores", {"pre", "last"})
        .Function<&QualifyingNewerConfig::GetGradeBySubSection>("GetGradeBySubSection", {"subSection"})
        .Function<&QualifyingNewerConfig::GetAwardIdBySubSec>("GetAwardIdBySubSec", {"id"})
        .Function<&QualifyingNewerConfig::GetFirstGrade>("GetFirstGrade", {"section"})
        .Function<&QualifyingNewerConfig::GetFirstSubGrade>("GetFirstSubGrade", {"subSection"})
        .Function<&QualifyingNewerConfig::GetMaxStarNum>("GetMaxStarNum", {"section"})
        .Function<&QualifyingNewerConfig::GetSeason>("GetSeason", {"ID"})
        .Function<&QualifyingNewerConfig::GetInviteLimit>("GetInviteLimit", {"grade"})
        .Function<&QualifyingNewerConfig::GetProtectScreamScore>("GetProtectScreamScore", {"grade"})
        .Function<&QualifyingNewerConfig::GetAddStarScreamScore>("GetAddStarScreamScore", {"grade"})
        .Function<&QualifyingNewerConfig::GetShareBg>("GetShareBg", {"grade"})
        .HC_FUNCTIONS(QualifyingNewerConfig, GetMRTGrade);
    // The name of this class differs from QualifyingNewerConfig by two letters, and both have
    // lookups such as GetGrade and GetSeason. A script that picks the wrong class therefore gets
    // no hint from the method names. Scripts must write getGradeConfigByGrade with a small first
    // letter, unlike the other lookups.
    DescribeTable<QualifyingNewConfig>("QualifyingNewConfig")
        .HC_MEMBERS(QualifyingNewConfig, grades, seasons, maxStarNum)
        .Function<&QualifyingNewConfig::GetGrade>("GetGrade", {"score"})
        .Function<&QualifyingNewConfig::GetPrevGrade>("GetPrevGrade", {"score"})
        .Function<&QualifyingNewConfig::GetNextGrade>("GetNextGrade", {"score"})
        .Function<&QualifyingNewConfig::GetMaxStarNum>("GetMaxStarNum", {"section"})
        .Function<&QualifyingNewConfig::GetSeason>("GetSeason", {"ID"})
        .Function<&QualifyingNewConfig::getGradeConfigByGrade>("getGradeConfigByGrade", {"idx"});
    // A level is described by the scores where it starts and ends, and GetLevelByScore below
    // accordingly takes a score and not the number of a level.
    DescribeRow<LadderLevel>("LadderLevel")
        .HC_MEMBERS(LadderLevel, level, name, score_start, score_end, icon, iconSmall);
    // The start and the end are each split into a year, a month and a day, so a script has to put
    // a date together itself.
    DescribeRow<LadderSeason>("LadderSeason")
        .HC_MEMBERS(LadderSeason, season, startYear, startMonth, startDay, endYear, endMonth, endDay);
    DescribeRow<LadderReward>("LadderReward").HC_MEMBERS(LadderReward, win_times, rewards, extra_score);
    // GetReward names its argument winTimes, whereas the member of LadderReward is win_times.
    DescribeTable<LadderConfig>("LadderConfig")
        .HC_MEMBERS(LadderConfig, levels, seasons, rewards)
        .Function<&LadderConfig::GetLevelByScore>("GetLevelByScore", {"score"})
        .Function<&LadderConfig::GetSeason>("GetSeason", {"season"})
        .Function<&LadderConfig::GetReward>("GetReward", {"winTimes"});
    // The type and the sub-type are both needed, in this order. No member is listed, so scripts
    // cannot browse the table through this registration.
    DescribeTable<RankConfig>("RankConfig")
        .Function<&RankConfig::GetConfig>("GetConfig", {"rank_type", "rank_sub_type"});
}

void DescribeTasks() {
    // The listed members cover the main, daily, link and season tables. Level tasks have no member
    // in the list, so scripts reach them through GetTaskLevelInfoByID, GetTaskLevelListByLevel and
    // GetTaskLevelAwardID. GetLinkUIName starts from a uiid and GetTaskLinkUIName from a taskID,
    // so the two are not interchangeable although their names are close.
    DescribeTable<TaskDataConfig>("TaskDataConfig")
        .HC_MEMBERS(TaskDataConfig, taskMainConfig, taskDailyConfig, taskLinkConfig, taskSeasonConfig)
        .Function<&TaskDataConfig::GetTypeById>("GetTypeById", {"id"})
        .Function<&TaskDataConfig::GetTaskMainInfoByID>("GetTaskMainInfoByID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskDailyInfoByID>("GetTaskDailyInfoByID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskSeasonInfoByID>("GetTaskSeasonInfoByID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskLevelInfoByID>("GetTaskLevelInfoByID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskLevelListByLevel>("GetTaskLevelListByLevel", {"level"})
        .Function<&TaskDataConfig::GetTaskMainAwardID>("GetTaskMainAwardID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskDailyAwardID>("GetTaskDailyAwardID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskLevelAwardID>("GetTaskLevelAwardID", {"taskID"})
        .Function<&TaskDataConfig::GetTaskPreConditionValueById>("GetTaskPreConditionValueById", {"taskID"})
        .Function<&TaskDataConfig::GetConditionValue>("GetConditionValue", {"taskID", "conditionId"})
        .Function<&TaskDataConfig::GetLinkUIName>("GetLinkUIName", {"uiid"})
        .Function<&TaskDataConfig::GetTaskLinkUIName>("GetTaskLinkUIName", {"taskID"})
        .Function<&TaskDataConfig::GetTaskLinkSubID>("GetTaskLinkSubID", {"taskID"});
    DescribeRow<TrialData>("TrialData")
        .HC_MEMBERS(TrialData, index, id, icon, activity, title, score, showProgress, award_id, link);
    // GetTrialDataByIndex takes the day first and then the index. The row's id is not an argument
    // of either lookup.
    DescribeTable<TrialConfig>("TrialConfig")
        .HC_MEMBERS(TrialConfig, trialConfig)
        .Function<&TrialConfig::GetTrialListByDay>("GetTrialListByDay", {"day"})
        .Function<&TrialConfig::GetTrialDataByIndex>("GetTrialDataByIndex", {"day", "index"})
        .HC_FUNCTIONS(TrialConfig, GetTotalScore);
    DescribeRow<ActivityData>("ActivityData").HC_MEMBERS(ActivityData, type, id, activity, level, awards, icon);
    // GetActivityData wants the type as well as the id, so a script that stores an activity for
    // later has to keep both.
    DescribeTable<ActivityConfig>("ActivityConfig")
        .HC_MEMBERS(ActivityConfig, activityConfig)
        .Function<&ActivityConfig::GetActivityData>("GetActivityData", {"type", "id"});
}

void DescribeRecurringAwards() {
    DescribeRow<DaySignData>("DaySignData").HC_MEMBERS(DaySignData, sign_award, award_count, vip_level, vip_award);
    // The three awards are numbered members and not a list, each with a count of the same number,
    // such as sign_award2 with award_count2. A script that goes through them must build the names.
    DescribeRow<MonthSignData>("MonthSignData")
        .HC_MEMBERS(MonthSignData, sign_times, sign_award1, award_count1, sign_award2, award_count2, sign_award3,
                    award_count3);
    // The argument names keep their leading underscore. GetSignDays and GetCurrentMonth are in
    // HC_FUNCTIONS and so are registered without argument names.
    DescribeTable<SignConfig>("SignConfig")
        .HC_MEMBERS(SignConfig, allDaySignData, msigndataLists)
        .Function<&SignConfig::GetDaySignData>("GetDaySignData", {"_signtimes"})
        .Function<&SignConfig::GetMonthSignData>("GetMonthSignData", {"_gettimes"})
        .HC_FUNCTIONS(SignConfig, GetSignDays, GetCurrentMonth);
    DescribeRow<NewComerSignData>("NewComerSignData")
        .HC_MEMBERS(NewComerSignData, awardType, awardNum, consumeType, consumeNum, descript);
    DescribeRow<NewComerTotalData>("NewComerTotalData").HC_MEMBERS(NewComerTotalData, totalAwards, descript);
    // These lookups take a day, but GetDayDesc takes a type before it. A script that passes the
    // day first would put it in the place of the type.
    DescribeTable<NewComerSignConfig>("NewComerSignConfig")
        .HC_MEMBERS(NewComerSignConfig, configData, totalConfigData)
        .Function<&NewComerSignConfig::GetDayAwardType>("GetDayAwardType", {"day"})
        .Function<&NewComerSignConfig::GetDayAwardNum>("GetDayAwardNum", {"day"})
        .Function<&NewComerSignConfig::GetConsumeType>("GetConsumeType", {"day"})
        .Function<&NewComerSignConfig::GetConsumeNum>("GetConsumeNum", {"day"})
        .Function<&NewComerSignConfig::GetTotalAward>("GetTotalAward", {"day"})
        .Function<&NewComerSignConfig::GetDayDesc>("GetDayDesc", {"type", "day"});
    DescribeRow<PassData>("PassData")
        .HC_MEMBERS(PassData, pass_id, QualifyingNewerSeason, pass_awardgroup, show_image, final_award);
    // The member pass_awardgroup occurs here and in PassData, so an award row can be matched with
    // its pass by the group.
    DescribeRow<PassAwardData>("PassAwardData")
        .HC_MEMBERS(PassAwardData, pass_level, pass_awardgroup, pass_award, super_award, is_keyaward);
    DescribeRow<PassLevelData>("PassLevelData").HC_MEMBERS(PassLevelData, pass_level, pass_exp);
    // A script gets from a season to its awards in two steps: GetGroupBySeason gives the group,
    // and GetPassAwardListByGroup takes it. GetPassLevelExp is separate and takes a level.
    DescribeTable<PassConfig>("PassConfig")
        .HC_MEMBERS(PassConfig, passLists, passLevelLists, passAwardLists)
        .Function<&PassConfig::GetPassAwardListByGroup>("GetPassAwardListByGroup", {"group"})
        .Function<&PassConfig::GetPassLevelExp>("GetPassLevelExp", {"level"})
        .Function<&PassConfig::GetGroupBySeason>("GetGroupBySeason", {"season"});
    DescribeRow<WeekAwardDetail>("WeekAwardDetail")
        .HC_MEMBERS(WeekAwardDetail, id, type, addition, grade, get_num, desc);
    DescribeRow<WeekAwardLevel>("WeekAwardLevel").HC_MEMBERS(WeekAwardLevel, level, need_num, award, background);
    DescribeRow<WeekAwardTime>("WeekAwardTime").HC_MEMBERS(WeekAwardTime, section, award_box, award_index, award_show);
    // The members are named like the row types with Config at the end, so WeekAwardLevelConfig is
    // a member of this table and not a class. Scripts must write getWeekAwardLevelCfg with a small
    // first letter.
    DescribeTable<WeekAwardConfig>("WeekAwardConfig")
        .HC_MEMBERS(WeekAwardConfig, WeekAwardDetailConfig, WeekAwardLevelConfig, WeekAwardTimeConfig)
        .Function<&WeekAwardConfig::GetWeekAwardLevelByID>("GetWeekAwardLevelByID", {"level"})
        .HC_FUNCTIONS(WeekAwardConfig, getWeekAwardLevelCfg);
    // The order of the words differs between the row, FirstWinBoxData, and the table,
    // FirstBoxWinConfig. Scripts need each name exactly as it is registered here.
    DescribeRow<FirstWinBoxData>("FirstWinBoxData")
        .HC_MEMBERS(FirstWinBoxData, id, win_count, award_pack_id, preview_goods_id, preview_text);
    DescribeRow<FirstWinEffectLevelInfo>("FirstWinEffectLevelInfo")
        .HC_MEMBERS(FirstWinEffectLevelInfo, id, level, min, max);
    // The first lookup goes by a number of wins, the second by a goods id together with a number.
    // With no member listed, these two are the way to the data.
    DescribeTable<FirstBoxWinConfig>("FirstBoxWinConfig")
        .Function<&FirstBoxWinConfig::GetFirstBoxWinDataConfig>("GetFirstBoxWinDataConfig", {"win_count"})
        .Function<&FirstBoxWinConfig::GetFirstWinEffectConfig>("GetFirstWinEffectConfig", {"goodsid", "num"});
}

void DescribePlatformLists() {
    // This class is registered step by step through ClassInfo and not through DescribeTable. Its
    // "New" builds nothing: it hands out the address of the object that ActiveConfig::Instance()
    // returns, so a change that one script makes through it is seen by others that call "New". The
    // two Init methods are open to scripts along with the lookups.
    ClassInfo::Describe<ActiveConfig>("ActiveConfig")
        .ForScripts()
        .Function("New", [] { return &ActiveConfig::Instance(); })
        .HC_FUNCTIONS(ActiveConfig, InitActivesConfig, InitActivesScriptConfig, GetConfig, GetInfoById, GetConfigSub,
                      GetConfigById);
    // InitConfig is registered with its configs argument, so scripts can pass data into this table
    // and not just read from it.
    DescribeTable<EntertainmentCConfig>("EntertainmentCConfig")
        .Function<&EntertainmentCConfig::InitConfig>("InitConfig", {"configs"})
        .HC_FUNCTIONS(EntertainmentCConfig, GetAllConfig);
}

}  // namespace

// The five groups register different classes. A group that is defined above but not called here
// would leave its classes unknown to scripts.
void DescribeProgressTables() {
    DescribeCareer();
    DescribeRankedPlay();
    DescribeTasks();
    DescribeRecurringAwards();
    DescribePlatformLists();
}

}  // namespace hc
