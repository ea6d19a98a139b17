/*
 * Hands the manager a list of table classes, each with its load group. The function keeps no state
 * of its own, so what it leaves behind is in the manager that the caller passed in. Parsing goes
 * on in later frames: EngineFramework::OnUpdate calls ConfigManager::Update and lets frames run
 * uncapped while IsParsing holds. A table is given as a template argument, so its class must be
 * declared by one of the includes. To add a table, include its header and put its line in the
 * right group, below the tables whose rows it needs.
 */
#include "client/app/ClientTables.h"

#include "client/account/BaseDataBuyConfig.h"
#include "client/account/FashionShopConfig.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/common/LanguageConfig.h"
#include "client/common/MaskWordConfig.h"
#include "client/halltables/ActivityConfig.h"
#include "client/halltables/AdConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/BadgeRecommendConfig.h"
#include "client/halltables/BadgeSlotConfig.h"
#include "client/halltables/BuffOutFightConfig.h"
#include "client/halltables/CareerConfig.h"
#include "client/halltables/CorpsGradeConfig.h"
#include "client/halltables/CorpsIconInfoConfig.h"
#include "client/halltables/EntertainmentCConfig.h"
#include "client/halltables/ExperienceRoleConfig.h"
#include "client/halltables/FashionMakerConfig.h"
#include "client/halltables/FirstBoxWinConfig.h"
#include "client/halltables/FreeLimitTimeConfig.h"
#include "client/halltables/FunctionConditionConfig.h"
#include "client/halltables/GoodsComposeNewConfig.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/HeadIconConfig.h"
#include "client/halltables/LadderConfig.h"
#include "client/halltables/LotteryConfig.h"
#include "client/halltables/NameConfig.h"
#include "client/halltables/NewComerSignConfig.h"
#include "client/halltables/PassConfig.h"
#include "client/halltables/PlayerIconConfig.h"
#include "client/halltables/PractiseConfig.h"
#include "client/halltables/QualifyingNewConfig.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/halltables/RankConfig.h"
#include "client/halltables/RoleAddAttriConfig.h"
#include "client/halltables/RoleGradeConfig.h"
#include "client/halltables/RoleLevelConfig.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/RoleTaskConfig.h"
#include "client/halltables/SignConfig.h"
#include "client/halltables/SkillUpConfig.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "client/halltables/TaskDataConfig.h"
#include "client/halltables/TeamLevelConfig.h"
#include "client/halltables/TrialConfig.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/halltables/WeekAwardConfig.h"
#include "client/hallui/login/AnnouncementConfig.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/platform/PushConfig.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/reports/AppStoreCmtConfig.h"
#include "client/platform/share/ShareConfig.h"
#include "client/practice/guide/GuideConfig.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "client/ui/audio/MatchSoundConfig.h"
#include "client/views/court/SceneDynamicAD.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrDataConfig.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/DebugConfig.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/KeySettingConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/MsgCouplingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/config/SceneInfoConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/flights/ShootSolutionManager.h"

namespace hc {

// Within a group, tables are parsed in the order below, since some need the rows of earlier ones. A match's trace lists
// the digests of the table files in the same order.
void RegisterClientTables(ConfigManager& manager) {
    using enum EnumConfigGroup;
    // The group is an argument of the call and doesn't follow from where the line stands. A line
    // moved to another block keeps its old group until its argument is changed too.
    manager.RegisterConfig<CommonConfig>(Pre);
    manager.RegisterConfig<LanguageConfig>(Pre);
    // A table's directory doesn't tell its group. In this block CommonConfig and MsgCouplingConfig
    // come from matchcore, the other three from client modules.
    manager.RegisterConfig<MsgCouplingConfig>(Pre);
    manager.RegisterConfig<AnnouncementConfig>(Pre);
    manager.RegisterConfig<PlatformPrivilegeConfig>(Pre);

    // Moving a line within a block changes the order of parsing and with it the order of the
    // digests in a match's trace. Traces from before and after such a move can therefore differ
    // even if the table files are the same.
    manager.RegisterConfig<RoleShapeConfig>(Common);
    manager.RegisterConfig<NPCDataConfig>(Common);
    manager.RegisterConfig<AttrNameConfig>(Common);
    manager.RegisterConfig<SkillConfig>(Common);
    // PractiseConfig here, PracticePveConfig in Hall and PractiseStepConfig in Match are three
    // separate classes in three groups. Search for the exact name, since the spelling varies
    // between "s" and "c".
    manager.RegisterConfig<PractiseConfig>(Common);
    manager.RegisterConfig<FashionConfig>(Common);
    manager.RegisterConfig<GameModeConfig>(Common);
    manager.RegisterConfig<BaseDataConfig>(Common);
    manager.RegisterConfig<RoleAddAttriConfig>(Common);
    manager.RegisterConfig<CareerConfig>(Common);
    manager.RegisterConfig<MaskWordConfig>(Common);
    manager.RegisterConfig<AppStoreCmtConfig>(Common);
    manager.RegisterConfig<RoleShopConfig>(Common);
    manager.RegisterConfig<NameConfig>(Common);
    manager.RegisterConfig<PassConfig>(Common);
    manager.RegisterConfig<PlayerIconConfig>(Common);
    manager.RegisterConfig<WeekAwardConfig>(Common);
    manager.RegisterConfig<AdConfig>(Common);

    // The order of parsing stated above holds within one group. If a table here needs rows of a
    // table in another group, the position of the blocks in this function doesn't settle which is
    // parsed first; that is up to ConfigManager and to whoever asks it for a group.
    manager.RegisterConfig<ActivityConfig>(Hall);
    manager.RegisterConfig<SkillUpConfig>(Hall);
    manager.RegisterConfig<PushConfig>(Hall);
    manager.RegisterConfig<RoleLevelConfig>(Hall);
    manager.RegisterConfig<TalentConfig>(Hall);
    manager.RegisterConfig<VipPrivilegeConfig>(Hall);
    manager.RegisterConfig<TeamLevelConfig>(Hall);
    manager.RegisterConfig<TaskDataConfig>(Hall);
    manager.RegisterConfig<StoreGoodsConfig>(Hall);
    manager.RegisterConfig<LoginPushPopConfig>(Hall);
    manager.RegisterConfig<RankConfig>(Hall);
    manager.RegisterConfig<NewComerSignConfig>(Hall);
    manager.RegisterConfig<BadgeAttrConfig>(Hall);
    manager.RegisterConfig<BadgeSlotConfig>(Hall);
    manager.RegisterConfig<BadgeRecommendConfig>(Hall);
    // GoodsConfig is parsed before GoodsComposeNewConfig, FashionShopConfig and
    // FashionMakerConfig, so they can look up its rows while they are parsed. If it stood below
    // them, its rows wouldn't be there yet.
    manager.RegisterConfig<GoodsConfig>(Hall);
    manager.RegisterConfig<GoodsComposeNewConfig>(Hall);
    manager.RegisterConfig<FashionShopConfig>(Hall);
    manager.RegisterConfig<FashionMakerConfig>(Hall);
    manager.RegisterConfig<GoalShowConfig>(Hall);
    manager.RegisterConfig<SceneInfoConfig>(Hall);
    manager.RegisterConfig<AwardPackDataConfig>(Hall);
    manager.RegisterConfig<BaseDataBuyConfig>(Hall);
    manager.RegisterConfig<FunctionConditionConfig>(Hall);
    manager.RegisterConfig<GuideConfig>(Hall);
    manager.RegisterConfig<LadderConfig>(Hall);
    manager.RegisterConfig<LotteryConfig>(Hall);
    manager.RegisterConfig<TrialConfig>(Hall);
    manager.RegisterConfig<SignConfig>(Hall);
    // Not a duplicate of the next line: QualifyingNewerConfig and QualifyingNewConfig are two
    // classes with a header each, and the "Newer" one is parsed first.
    manager.RegisterConfig<QualifyingNewerConfig>(Hall);
    manager.RegisterConfig<QualifyingNewConfig>(Hall);
    // No include is named after this class; its declaration comes in through a header with another
    // name. The same holds for ShareActivityConfig below and for some tables of the Match group,
    // such as StealConfig and ReboundAttrConfig. So an include that seems to match no line here,
    // such as ActionTuningConfigs.h, may still be needed.
    manager.RegisterConfig<PracticePveConfig>(Hall);
    manager.RegisterConfig<BuffOutFightConfig>(Hall);
    manager.RegisterConfig<BGMConfig>(Hall);
    manager.RegisterConfig<EntertainmentCConfig>(Hall);
    manager.RegisterConfig<CorpsIconInfoConfig>(Hall);
    manager.RegisterConfig<CorpsGradeConfig>(Hall);
    manager.RegisterConfig<RoleTaskConfig>(Hall);
    manager.RegisterConfig<RoleGradeConfig>(Hall);
    manager.RegisterConfig<ExperienceRoleConfig>(Hall);
    manager.RegisterConfig<FirstBoxWinConfig>(Hall);
    manager.RegisterConfig<ShareActivityConfig>(Hall);
    manager.RegisterConfig<HeadIconConfig>(Hall);
    manager.RegisterConfig<FreeLimitTimeConfig>(Hall);

    // A match keeps pointers to rows of the tables. That is why EngineFramework::OnDestroyed
    // destroys the game system first and ConfigManager after it.
    manager.RegisterConfig<SceneConfig>(Match);
    manager.RegisterConfig<PhRegainConfig>(Match);
    manager.RegisterConfig<AttrDataConfig>(Match);
    manager.RegisterConfig<PractiseStepConfig>(Match);
    manager.RegisterConfig<AIConfig>(Match);
    manager.RegisterConfig<StealConfig>(Match);
    manager.RegisterConfig<SpecialActionConfig>(Match);
    manager.RegisterConfig<MatchSoundConfig>(Match);
    manager.RegisterConfig<ArticleStrengthConfig>(Match);
    manager.RegisterConfig<ReboundAttrConfig>(Match);
    manager.RegisterConfig<BodyInfoListConfig>(Match);
    manager.RegisterConfig<DebugConfig>(Match);
    manager.RegisterConfig<FightingCapacityConfig>(Match);
    manager.RegisterConfig<GameMatchConfig>(Match);
    manager.RegisterConfig<HedgingConfig>(Match);
    manager.RegisterConfig<MatchAchievementConfig>(Match);
    manager.RegisterConfig<MatchMsgConfig>(Match);
    manager.RegisterConfig<MatchPointsConfig>(Match);
    // This class and the next are called managers, but they are registered like the tables around
    // them and take their turn in the same order: after MatchPointsConfig and before
    // KeySettingConfig.
    manager.RegisterConfig<ShootSolutionManager>(Match);
    manager.RegisterConfig<AnimationSampleManager>(Match);
    manager.RegisterConfig<KeySettingConfig>(Match);
    manager.RegisterConfig<MassBallRefreshConfig>(Match);
    manager.RegisterConfig<AnimationBlendConfig>(Match);
    // The include for this one is SceneDynamicAD.h, which lies with the views of the court and not
    // with the tables.
    manager.RegisterConfig<SceneDynamicADConfig>(Match);

    // The only table in its group, so loading Hall doesn't cover it. ShareActivityConfig, in Hall,
    // is a different class.
    manager.RegisterConfig<ShareConfig>(Tavik);
}

}  // namespace hc
