// A player's box score. Notifies the player's listeners when a number on the screen changes, and when he reaches his
// first double-double, triple-double or quadruple-double.
#pragma once

#include <array>

#include "base/OrderedMap.h"
#include "matchcore/terms/PlayerTypes.h"
#include "schema/Namespaces.h"
#include "schema/core/Results.h"

namespace hc {

class GameMatch;
class Player;

class PlayerStatistics {
public:
    using GoalType = StatisticsGoalType;
    using StatType = StatisticsType;

    PlayerStatistics(Player& player, GameMatch& match);

    Player& player() const { return m_player; }

    // ---- statistics on the screen; the setters notify listeners
    void set_success_rebound_times(uint32_t value) { Set(StatType::Rebound, value); }
    void set_success_block_times(uint32_t value) { Set(StatType::Block, value); }
    void set_success_steal_times(uint32_t value) { Set(StatType::Steal, value); }
    void set_secondary_attack(uint32_t value) { Set(StatType::Assist, value); }  // assists
    void set_floor_ball(uint32_t value) { Set(StatType::Ground, value); }
    void set_open_pass_times(uint32_t value) { Set(StatType::OpenPass, value); }
    void set_pick_and_role_times(uint32_t value) { Set(StatType::PickAndRoll, value); }

    // ---- shots
    // Call when a shot begins. Stores the area from which it is taken.
    void ReadyToCountShoot();
    // Counts a goal for the area where the player's last shot began. A three-pointer always counts as a far goal,
    // because the player may have begun another shot near the basket while the ball was in the air.
    void AddUpShoot(bool isThreePointer = false);
    uint32_t near_goal() const;
    uint32_t mid_goal() const;
    uint32_t far_goal() const { return data.far_score; }
    uint32_t near_score() const;  // points from near goals, by the mode's scoring rules
    uint32_t mid_score() const;
    uint32_t far_score() const;
    uint32_t total_score() const { return near_score() + mid_score() + far_score(); }

    // ---- skills
    void AddSkillUsage(uint32_t skillId);
    void SkillUsageSuccess(uint32_t skillId, bool bSuccess);

    uint32_t GetStatValue(StatType type) const;
    void SetStatKing(StatType type, uint32_t value);
    bool GetIsDoubleDouble() const;
    // Adds the skill usage to `data`, and returns `data`. Call this only once, at the end of the match.
    const core::MatchRoleData& AssembleMatchRoleData();

    core::MatchRoleData data;
    int32_t continueGoal = 0;        // goals in a row
    int32_t RebouningBallTimes = 0;  // tipped rebounds in a row
    uint32_t skill = 0;              // always 0; the match result contains it as skill_use

private:
    void Set(StatType type, uint32_t value);
    void NotifyChange(StatType type, bool mayBeAchievement);
    PlayerEventType OnAchieveEvent();
    int CategoriesAtTen() const;

    Player& m_player;
    GameMatch& m_curMatch;
    GoalType mType = GoalType::eNone;
    OrderedMap<uint32_t, core::SkillUsageData> skillUsageData;
    std::array<bool, 5> m_announced{};  // whether announced: [2] double-double, [3] triple-double, [4] quadruple-double
};

}  // namespace hc
