#include "matchcore/engine/PlayerStatistics.h"

#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

PlayerStatistics::PlayerStatistics(Player& player, GameMatch& match) : m_player(player), m_curMatch(match) {
    data.role_id = player.m_id();
    data.index = player.m_roleInfo.index;
}

void PlayerStatistics::Changed(StatType type, bool mayBeAchievement) {
    m_player.Notify(&IPlayerListener::OnStatisticsUpdated, type, this);
    if (mayBeAchievement) m_player.SetPlayerEvent(OnAchieveEvent());
}

void PlayerStatistics::set_success_rebound_times(uint32_t value) {
    data.success_rebound_times = value;
    Changed(StatType::Rebound, true);
}

void PlayerStatistics::set_success_block_times(uint32_t value) {
    data.success_block_times = value;
    Changed(StatType::Block, true);
}

void PlayerStatistics::set_success_steal_times(uint32_t value) {
    data.success_steal_times = value;
    Changed(StatType::Steal, false);
}

void PlayerStatistics::set_secondary_attack(uint32_t value) {
    data.secondary_attack = value;
    Changed(StatType::Assist, true);
}

void PlayerStatistics::set_floor_ball(uint32_t value) {
    data.floor_ball = value;
    Changed(StatType::Ground, false);
}

void PlayerStatistics::set_open_pass_times(uint32_t value) {
    data.open_pass_times = value;
    Changed(StatType::OpenPass, false);
}

void PlayerStatistics::set_pick_and_role_times(uint32_t value) {
    data.pick_and_role_times = value;
    Changed(StatType::PickAndRoll, false);
}

void PlayerStatistics::ReadyToCountShoot() {
    switch (m_player.area) {
        case core::Area::eFar:
            mType = GoalType::eGoalFar;
            break;
        case core::Area::eMiddle:
            mType = GoalType::eGoalMiddle;
            break;
        case core::Area::eNear:
        case core::Area::eSpecial:
            mType = GoalType::eGoalNear;
            break;
        default:
            mType = GoalType::eNone;
            break;
    }
}

void PlayerStatistics::AddUpShoot() {
    const UBasketball* ball = m_curMatch.mCurScene->mBall();
    const bool isLayup = ball && ball->m_isLayup;
    const bool isDunk = ball && ball->m_isDunk;
    if (mType == GoalType::eGoalFar) {
        ++data.far_score;
    } else if (mType == GoalType::eGoalMiddle) {
        ++(isLayup ? data.layup_mid_score : isDunk ? data.dunk_mid_score : data.mid_score);
    } else if (mType == GoalType::eGoalNear) {
        ++(isLayup ? data.layup_near_score : isDunk ? data.dunk_near_score : data.near_score);
    }
    Changed(StatType::Score, true);
    ++continueGoal;
}

uint32_t PlayerStatistics::near_goal() const {
    return data.near_score + data.layup_near_score + data.dunk_near_score;
}
uint32_t PlayerStatistics::mid_goal() const {
    return data.mid_score + data.layup_mid_score + data.dunk_mid_score;
}

uint32_t PlayerStatistics::near_score() const {
    return near_goal() * static_cast<uint32_t>(m_curMatch.GetScore(CoreConst::PT_2));
}
uint32_t PlayerStatistics::mid_score() const {
    return mid_goal() * static_cast<uint32_t>(m_curMatch.GetScore(CoreConst::PT_2));
}
uint32_t PlayerStatistics::far_score() const {
    return far_goal() * static_cast<uint32_t>(m_curMatch.GetScore(CoreConst::PT_3));
}

void PlayerStatistics::AddSkillUsage(uint32_t skillId) {
    core::SkillUsageData& record = skillUsageData.GetOrAdd(skillId);
    record.skill_id = skillId;
    ++record.usage;
}

void PlayerStatistics::SkillUsageSuccess(uint32_t skillId, bool bSuccess) {
    if (!bSuccess) return;
    core::SkillUsageData& record = skillUsageData.GetOrAdd(skillId);
    record.skill_id = skillId;
    ++record.success;
}

uint32_t PlayerStatistics::GetStatValue(StatType type) const {
    switch (type) {
        case StatType::Score:
            return total_score();
        case StatType::Assist:
            return data.secondary_attack;
        case StatType::Rebound:
            return data.success_rebound_times;
        case StatType::Steal:
            return data.success_steal_times;
        case StatType::Block:
            return data.success_block_times;
        case StatType::Ground:
            return data.floor_ball;
        case StatType::CriticalShoot:
            return data.kill_goal;
        case StatType::OpenPass:
            return data.open_pass_times;
        case StatType::PickAndRoll:
            return data.pick_and_role_times;
        default:
            return 0;
    }
}

void PlayerStatistics::SetStatKing(StatType type, uint32_t value) {
    switch (type) {
        case StatType::Score:
            data.score_king = value;
            break;
        case StatType::Assist:
            data.assist_king = value;
            break;
        case StatType::Rebound:
            data.rebound_king = value;
            break;
        case StatType::Steal:
            data.steal_king = value;
            break;
        case StatType::Block:
            data.block_king = value;
            break;
        default:
            break;
    }
}

const core::MatchRoleData& PlayerStatistics::AssembleMatchRoleData() {
    for (const auto& [_, record] : skillUsageData) data.skill_data.push_back(record);
    return data;
}

int PlayerStatistics::CategoriesAtTen() const {
    return (total_score() >= 10) + (data.success_rebound_times >= 10) + (data.success_block_times >= 10) +
           (data.secondary_attack >= 10);
}

bool PlayerStatistics::GetIsDoubleDouble() const {
    return CategoriesAtTen() >= 2;
}

// Each of the three is announced once.
PlayerEventType PlayerStatistics::OnAchieveEvent() {
    const int categories = CategoriesAtTen();
    if (categories < 2 || m_announced[static_cast<size_t>(categories)]) return PlayerEventType::None;
    m_announced[static_cast<size_t>(categories)] = true;
    return categories == 2   ? PlayerEventType::DoubleDouble
           : categories == 3 ? PlayerEventType::TripleDouble
                             : PlayerEventType::QuadrupleDouble;
}

}  // namespace hc
