// The configuration tables that every match reads while it runs, looked up once when the match is created. They never
// change.
#pragma once

namespace hc {

class AIConfig;
class AnimationBlendConfig;
class AnimationSampleManager;
class ArticleStrengthConfig;
class AttrNameConfig;
class BaseDataConfig;
class CommonConfig;
class FashionConfig;
class FightingCapacityConfig;
class GameMatchConfig;
class GoalShowConfig;
class HedgingConfig;
class MatchPointsConfig;
class NPCDataConfig;
class PhRegainConfig;
class ReboundAttrConfig;
class RoleShapeConfig;
class ShootSolutionManager;
class SkillConfig;
class SpecialActionConfig;
class StealConfig;
class TalentConfig;
struct HedgingValues;

struct MatchTables {
    // Throws MissingError if a table was never registered.
    MatchTables();

    const AIConfig& ai;
    const AnimationBlendConfig& blends;
    const AnimationSampleManager& clips;
    const ArticleStrengthConfig& shotBars;
    const AttrNameConfig& attrNames;
    const BaseDataConfig& roles;
    const CommonConfig& common;
    const FashionConfig& fashion;
    const FightingCapacityConfig& fightingCapacity;
    const GameMatchConfig& rules;
    const GoalShowConfig& goalShows;
    const HedgingConfig& hedging;  // the numbers behind contests between players
    const HedgingValues& hedge;    // values of `hedging` as fields, so that the engine needn't look them up by name
    const MatchPointsConfig& points;
    const NPCDataConfig& npcs;
    const PhRegainConfig& staminaRegain;
    const ReboundAttrConfig& rebounds;
    const RoleShapeConfig& shapes;
    const ShootSolutionManager& flights;
    const SkillConfig& skills;
    const SpecialActionConfig& specialActions;
    const StealConfig& steals;
    const TalentConfig& talents;
};

}  // namespace hc
