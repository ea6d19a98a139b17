/*
 * Fetches the tables from ConfigManager and binds them to the references in MatchTables. All the
 * work happens in the constructor's initializer list, so a match either gets the complete set or
 * fails with an exception at creation. The tables must therefore be registered before a
 * MatchTables is constructed.
 */
#include "matchcore/engine/MatchTables.h"

#include "base/Errors.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/flights/ShootSolutionManager.h"

namespace hc {

namespace {

// Turns the pointer from ConfigManager into a reference. The check has to come first, since a
// reference can't express a missing table. The table isn't copied, so it must outlive the
// MatchTables that refers to it.
template <class T>
const T& Need() {
    const T* table = ConfigManager::GetConfig<T>();
    if (!table) throw MissingError("A match needs all tables of the match engine.");
    return *table;
}

}  // namespace

// Members are initialized in the order of their declaration in the header, not in the order of
// this list. `hedging` must stay declared before `hedge`, which calls values() on it.
MatchTables::MatchTables()
    : ai(Need<AIConfig>())
    , blends(Need<AnimationBlendConfig>())
    , clips(Need<AnimationSampleManager>())
    , shotBars(Need<ArticleStrengthConfig>())
    , attrNames(Need<AttrNameConfig>())
    , roles(Need<BaseDataConfig>())
    , common(Need<CommonConfig>())
    , fashion(Need<FashionConfig>())
    , fightingCapacity(Need<FightingCapacityConfig>())
    , rules(Need<GameMatchConfig>())
    , goalShows(Need<GoalShowConfig>())
    , hedging(Need<HedgingConfig>())
    , hedge(hedging.values())
    , points(Need<MatchPointsConfig>())
    , npcs(Need<NPCDataConfig>())
    , staminaRegain(Need<PhRegainConfig>())
    , rebounds(Need<ReboundAttrConfig>())
    , shapes(Need<RoleShapeConfig>())
    , flights(Need<ShootSolutionManager>())
    , skills(Need<SkillConfig>())
    , specialActions(Need<SpecialActionConfig>())
    , steals(Need<StealConfig>())
    , talents(Need<TalentConfig>()) {}

}  // namespace hc
