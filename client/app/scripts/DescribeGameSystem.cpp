/*
 * Registers GameSystem for scripts, as the central object from which they reach the client, the
 * network, the clock and the configuration tables. Most of its properties are forwarded to
 * singletons that hold the data, so they ignore the GameSystem on which they are read. The tables
 * come from the list kGetters: at compile time each entry becomes a property of its own, and when
 * a script reads it, the entry's name is turned into a class name, looked up in ClassInfo and
 * passed to ConfigManager.
 */
#include <utility>

#include "base/ClassInfo.h"
#include "client/app/EngineFramework.h"
#include "client/app/GameSystem.h"
#include "client/app/scripts/DescribeForScripts.h"
#include "client/common/ClientStatus.h"
#include "client/common/ServerTime.h"
#include "client/halltables/ActiveConfig.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/views/MatchView.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

// The script names of the getters for tables. They also determine the name of the table's class: "Data" at the end is
// removed, and the first letter becomes a capital. See kNamedOtherwise for exceptions.
constexpr const char* kGetters[] = {"AnnouncementConfigData",
                                    "BadgeAttrConfigData",
                                    "LanguageConfigData",
                                    "CommonConfig",
                                    "AttrNameConfigData",
                                    "RoleBaseConfigData2",
                                    "AttrDataConfigData",
                                    "ReboundAttrConfigData",
                                    "TeamLevelConfigData",
                                    "RoleLevelConfigData",
                                    "RoleAddAttriConfigData",
                                    "NPCConfigData",
                                    "CareerConfigData",
                                    "SkillConfig",
                                    "GoodsConfigData",
                                    "StoreGoodsConfigData",
                                    "BaseDataBuyConfigData",
                                    "TaskConfigData",
                                    "AwardPackConfigData",
                                    "ArticleStrengthConfig",
                                    "PhRegainConfig",
                                    "PractiseConfig",
                                    "PracticePveConfig",
                                    "PractiseStepConfig",
                                    "GameModeConfig",
                                    "GuideConfig",
                                    "FunctionConditionConfig",
                                    "MatchAchievementConfig",
                                    "BadgeSlotsConfig",
                                    "badgeRecommendConfig",
                                    "GoodsComposeNewConfigData",
                                    "SceneConfig",
                                    "BodyInfoListConfig",
                                    "RoleShapeConfig",
                                    "FashionConfig",
                                    "FashionMakerConfig",
                                    "FashionShopConfig",
                                    "SpecialActionConfig",
                                    "StealConfig",
                                    "DunkRateConfig",
                                    "AIConfig",
                                    "AttrReduceConfig",
                                    "VipPrivilegeConfig",
                                    "pushConfig",
                                    "qualifyingConfig",
                                    "qualifyingNewConfig",
                                    "qualifyingNewerConfig",
                                    "LotteryConfig",
                                    "starAttrConfig",
                                    "BuffOutFightConfig",
                                    "qualityAttrCorConfig",
                                    "skillUpConfig",
                                    "RankConfig",
                                    "signConfig",
                                    "HedgingConfig",
                                    "roleGiftConfig",
                                    "NewComerSignConfig",
                                    "FightingCapacityConfig",
                                    "DebugConfig",
                                    "MapConfig",
                                    "activityConfig",
                                    "trialConfig",
                                    "gameMatchConfig",
                                    "talentConfig",
                                    "ladderConfig",
                                    "matchSoundConfig",
                                    "matchMsgConfig",
                                    "MatchPointsConfig",
                                    "BGMConfig",
                                    "shootSolutionManager",
                                    "SceneInfoConfig",
                                    "ShareConfig",
                                    "entertianmentConfig",
                                    "CorpsIconInfoConfig",
                                    "CorpsGradeConfig",
                                    "PlatformPrivilegeConfig",
                                    "AnimationBlendConfig",
                                    "MsgCouplingConfig",
                                    "LoginPushPopConfig",
                                    "AppStoreCmtConfig",
                                    "FirstBoxWinConfig",
                                    "RoleShopConfig",
                                    "HeadIconConfig",
                                    "goalShowConfig",
                                    "SceneDynamicADConfig",
                                    "FreeLimitTimeCfgs",
                                    "nameConfig",
                                    "PassConfigData",
                                    "playerIconConfig",
                                    "WeekAwardConfigData",
                                    "AdConfigData"};
// Exceptions from the naming rule of kGetters: pairs of a getter and the class of its table.
constexpr std::pair<std::string_view, const char*> kNamedOtherwise[] = {
    {"RoleBaseConfigData2", "BaseDataConfig"},   {"NPCConfigData", "NPCDataConfig"},
    {"TaskConfigData", "TaskDataConfig"},        {"AwardPackConfigData", "AwardPackDataConfig"},
    {"BadgeSlotsConfig", "BadgeSlotConfig"},     {"entertianmentConfig", "EntertainmentCConfig"},
    {"FreeLimitTimeCfgs", "FreeLimitTimeConfig"}};

// Turns the script name of a getter into the name of its table's class. "AnnouncementConfigData"
// gives "AnnouncementConfig", "pushConfig" gives "PushConfig", and "SkillConfig" stays as it is.
std::string ClassNameOf(std::string_view getter) {
    // The exceptions must come first, because the rule below would give a wrong name without any
    // complaint: "NPCConfigData" would become "NPCConfig", but the class is NPCDataConfig.
    for (const auto& [odd, className] : kNamedOtherwise) {
        if (odd == getter) return className;
    }
    // Removes the four letters of "Data" only at the very end. "RoleBaseConfigData2" ends with a
    // digit, so the rule wouldn't shorten it, which is one reason why it is listed as an
    // exception.
    if (getter.ends_with("Data")) getter.remove_suffix(4);
    // Only the first letter changes and the rest keeps its case, so "qualifyingNewerConfig"
    // becomes "QualifyingNewerConfig".
    return ToUpper(getter.substr(0, 1)).append(getter.substr(1));
}

// Returns the table of the getter with the index `place` in kGetters. Finds it by its class name, so that this file
// needs no table's header.
template <size_t place>
ConfigBase* TableAt() {
    // The index is a template parameter, so each getter is a separate function without captured
    // state, as Property needs it for its template argument. The name is worked out again on each
    // read, so nothing is cached here, and the class needs to be registered only by the time a
    // script reads the property.
    const std::string className = ClassNameOf(kGetters[place]);
    const ClassInfo* const info = ClassInfo::Find(className);
    // ConfigManager is asked by the type's id, not by the name. The name serves only to find the
    // ClassInfo, which knows the type.
    if (info) return ConfigManager::Instance().GetConfigByType(*info->type()->id);
    // Reached when a name in kGetters leads to no registered class. This shows only when a script
    // reads that property, not at start-up, so try a new entry from a script. If the assertion
    // lets the program go on, the script gets nil.
    Debug::AssertFormat(false, "No config module:{0}", className);
    return nullptr;
}

// The fold expands to one Property call per index, in the order of kGetters. The sequence 0, 1, 2
// registers TableAt<0> as "AnnouncementConfigData", TableAt<1> as "BadgeAttrConfigData" and
// TableAt<2> as "LanguageConfigData".
template <size_t... places>
void DescribeTableGetters(std::index_sequence<places...>) {
    (ClassInfo::Extend<GameSystem>().Property<&TableAt<places>>(kGetters[places]), ...);
}

}  // namespace

// Only GameState-like values with a setter can be changed by scripts; here that is mTime, whose
// setter goes through ServerTime. The other lambdas with a single function only read.
void DescribeGameSystem() {
    // GameSystem has to be described before DescribeTableGetters extends it. The singletons are
    // read inside the lambdas, at the time of the script's access, so a client or network manager
    // that is created or replaced later is still found.
    ClassInfo::Describe<GameSystem>("GameSystem")
        .HC_MEMBERS(GameSystem, mEngineFramework)
        .Property("mClient", [] { return Client::Current(); })
        .Property("mNetworkManager", [] { return NetworkManager::Current(); })
        .Property("ActiveConfig", [] { return &ActiveConfig::Instance(); })
        .Property(
            "mTime", [] { return ServerTime::Instance().mTime(); },
            [](int64_t seconds) { ServerTime::Instance().set_mTime(seconds); })
        .Property("mTimeHasInit", [] { return ServerTime::Instance().mTimeHasInit(); })
        .Property("appPaused", [] { return ClientStatus::Instance().appPaused.load(); })
        .Property("AppPauseTime", [] { return ClientStatus::Instance().AppPauseTime.load(); })
        // Ends the program when a script calls Destroy(), since GameSystem can't be destroyed within its own frame.
        .Function("Destroy", [](GameSystem&) { World::Instance().wantsToQuit = true; })
        .Function("FixedUpdate", [](GameSystem& system) { system.FixedUpdate(World::Instance().time()); });
    // The match view isn't a part of Client: the getter ignores the client it is called on and
    // returns the current view.
    ClassInfo::Extend<Client>().Property("mCurMatchView", [](const Client&) { return MatchView::Current(); });
    // The number of indices is taken from the array, so a new table needs only its name in
    // kGetters, and a pair in kNamedOtherwise if the rule doesn't give its class name.
    DescribeTableGetters(std::make_index_sequence<std::size(kGetters)>());
}

}  // namespace hc
