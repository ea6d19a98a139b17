/*
 * Attaches the tables of the match simulation to a ConfigManager, and later copies two loaded
 * values into CoreConst. Each registration names a table type and one of four load groups, Pre,
 * Common, Hall or Match, and the order of the calls within a group matters for parsing.
 * ApplyMatchSettings() depends on the first step: it looks up CommonConfig through ConfigManager,
 * so that table must be registered and read by then.
 */
#include "matchcore/engine/RegisterMatchConfigs.h"

#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrDataConfig.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/DebugConfig.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/flights/ShootSolutionManager.h"

namespace hc {

// Tables of a load group are parsed in the order of their registration. Keep this order, because some tables look up
// values in earlier ones.
void RegisterMatchConfigs(ConfigManager& manager) {
    using enum EnumConfigGroup;
    // ApplyMatchSettings() takes its values from this table, so it can't work without this
    // registration.
    manager.RegisterConfig<CommonConfig>(Pre);

    // A new table that looks up values in another table of its group belongs below that one.
    // Sorting these lines by name could make a lookup run before its data exists.
    manager.RegisterConfig<RoleShapeConfig>(Common);
    manager.RegisterConfig<NPCDataConfig>(Common);
    manager.RegisterConfig<AttrNameConfig>(Common);
    manager.RegisterConfig<SkillConfig>(Common);
    manager.RegisterConfig<FashionConfig>(Common);
    manager.RegisterConfig<GameModeConfig>(Common);
    manager.RegisterConfig<BaseDataConfig>(Common);

    manager.RegisterConfig<TalentConfig>(Hall);
    manager.RegisterConfig<BadgeAttrConfig>(Hall);
    manager.RegisterConfig<GoalShowConfig>(Hall);

    // ShootSolutionManager and AnimationSampleManager are registered like the tables around them,
    // so their place in the order counts as well.
    manager.RegisterConfig<SceneConfig>(Match);
    manager.RegisterConfig<PhRegainConfig>(Match);
    manager.RegisterConfig<AttrDataConfig>(Match);
    manager.RegisterConfig<AIConfig>(Match);
    manager.RegisterConfig<StealConfig>(Match);
    manager.RegisterConfig<SpecialActionConfig>(Match);
    manager.RegisterConfig<ArticleStrengthConfig>(Match);
    manager.RegisterConfig<ReboundAttrConfig>(Match);
    manager.RegisterConfig<DebugConfig>(Match);
    manager.RegisterConfig<FightingCapacityConfig>(Match);
    manager.RegisterConfig<GameMatchConfig>(Match);
    manager.RegisterConfig<HedgingConfig>(Match);
    manager.RegisterConfig<MatchPointsConfig>(Match);
    manager.RegisterConfig<ShootSolutionManager>(Match);
    manager.RegisterConfig<AnimationSampleManager>(Match);
    manager.RegisterConfig<MassBallRefreshConfig>(Match);
    manager.RegisterConfig<AnimationBlendConfig>(Match);
}

void ApplyMatchSettings() {
    // The pointer is used without a null check, so CommonConfig must be present at this point.
    const auto* common = ConfigManager::GetConfig<CommonConfig>();
    // Both values live in CoreConst rather than in a match. Calling this function again overwrites
    // them for whoever reads them afterwards.
    CoreConst::ALL_HEDGING_ID = common->GetUInt("gAllHedgingID");
    CoreConst::MATCHED_KEY_BLOCK_RATE_ADJUST = common->GetNumber("gBlockRateAdjust_KeyMatched");
}

}  // namespace hc
