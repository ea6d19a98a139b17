/*
 * Keeps one player's box score in `data` and reports its changes. ReadyToCountShoot notes the kind
 * of shot, and AddUpShoot later counts the goal under it; other numbers arrive through Set. Both
 * ways end in NotifyChange, which tells the player's listeners and checks for a new double-double
 * or better. Points are never stored but computed from the goal counts, while skill usage is
 * gathered separately and joined to `data` by AssembleMatchRoleData.
 */
#include "matchcore/engine/PlayerStatistics.h"

#include "base/Find.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

using core::MatchRoleData;

// Ties a statistic to its fields in MatchRoleData. The member pointers let Set, GetStatValue and
// SetStatKing share one table instead of a switch each.
struct BoxScoreNumber {
    StatisticsType type;
    uint32_t MatchRoleData::*value;
    uint32_t MatchRoleData::*king = nullptr;  // field that is 1 for the players with the highest value
    bool mayBeAchievement = false;            // counts towards a double-double
};

// All statistics except the points, which are calculated from the goals.
constexpr BoxScoreNumber kBoxScore[] = {
    {StatisticsType::Assist, &MatchRoleData::secondary_attack, &MatchRoleData::assist_king, true},
    {StatisticsType::Rebound, &MatchRoleData::success_rebound_times, &MatchRoleData::rebound_king, true},
    {StatisticsType::Steal, &MatchRoleData::success_steal_times, &MatchRoleData::steal_king},
    {StatisticsType::Block, &MatchRoleData::success_block_times, &MatchRoleData::block_king, true},
    {StatisticsType::Ground, &MatchRoleData::floor_ball},
    {StatisticsType::CriticalShoot, &MatchRoleData::kill_goal},
    {StatisticsType::OpenPass, &MatchRoleData::open_pass_times},
    {StatisticsType::PickAndRoll, &MatchRoleData::pick_and_role_times},
};

}  // namespace

PlayerStatistics::PlayerStatistics(Player& player, GameMatch& match) : m_player(player), m_curMatch(match) {
    data.role_id = player.m_id();
    data.index = player.m_roleInfo.index;
}

// `data` must hold the new value before this call, since both the listeners and OnAchieveEvent
// read the current numbers. If there is no new achievement, the player is given the event None.
void PlayerStatistics::NotifyChange(StatType type, bool mayBeAchievement) {
    m_player.Notify(&IPlayerListener::OnStatisticsUpdated, type, this);
    if (mayBeAchievement) m_player.SetPlayerEvent(OnAchieveEvent());
}

void PlayerStatistics::Set(StatType type, uint32_t value) {
    // The result is dereferenced unchecked, so the type must be listed in kBoxScore. Score isn't,
    // because it follows from the goals.
    const BoxScoreNumber& number = *FindBy(kBoxScore, &BoxScoreNumber::type, type);
    data.*number.value = value;
    NotifyChange(type, number.mayBeAchievement);
}

// Remembers the area at the time of the call, because the player may have moved when AddUpShoot
// counts the goal. In an area not listed here, mType becomes eNone, and a goal then raises a
// counter just if AddUpShoot is told that it is a three-pointer.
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

void PlayerStatistics::AddUpShoot(bool isThreePointer) {
    const UBasketball* ball = m_curMatch.mCurScene->mBall();
    const bool isLayup = ball && ball->m_isLayup;
    const bool isDunk = ball && ball->m_isDunk;
    // The argument outweighs the remembered type: a three-pointer is counted as far even if mType
    // says middle or near.
    if (isThreePointer || mType == GoalType::eGoalFar) {
        ++data.far_score;
    } else if (mType == GoalType::eGoalMiddle) {
        // The conditional expression selects a field, and ++ raises that field itself. Layup is
        // tested first, so it wins if the ball has both flags. Without a ball, the goal counts as
        // an ordinary shot.
        ++(isLayup ? data.layup_mid_score : isDunk ? data.dunk_mid_score : data.mid_score);
    } else if (mType == GoalType::eGoalNear) {
        ++(isLayup ? data.layup_near_score : isDunk ? data.dunk_near_score : data.near_score);
    }
    // Comes after the counting, since these points may complete a double-double. continueGoal
    // rises afterwards, so listeners still see the previous streak.
    NotifyChange(StatType::Score, true);
    ++continueGoal;
}

// The three fields don't overlap, because AddUpShoot raises at most one per goal, so their sum
// counts no goal twice.
uint32_t PlayerStatistics::near_goal() const {
    return data.near_score + data.layup_near_score + data.dunk_near_score;
}
uint32_t PlayerStatistics::mid_goal() const {
    return data.mid_score + data.layup_mid_score + data.dunk_mid_score;
}

// Returns points, whereas the field data.near_score counts goals. Two plain shots, a layup and a
// dunk are 4 goals, which makes 8 points if the match gives 2 for each.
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
    // GetOrAdd may have just created the record, so the ID is written each time.
    record.skill_id = skillId;
    ++record.usage;
}

void PlayerStatistics::SkillUsageSuccess(uint32_t skillId, bool bSuccess) {
    // Failures leave no mark here. They show as the difference between usage and success, provided
    // that AddSkillUsage is called for each use.
    if (!bSuccess) return;
    core::SkillUsageData& record = skillUsageData.GetOrAdd(skillId);
    record.skill_id = skillId;
    ++record.success;
}

uint32_t PlayerStatistics::GetStatValue(StatType type) const {
    // Points have no entry in kBoxScore and must be handled before the search. Other types without
    // an entry give 0.
    if (type == StatType::Score) return total_score();
    const BoxScoreNumber* number = FindBy(kBoxScore, &BoxScoreNumber::type, type);
    return number ? data.*number->value : 0;
}

void PlayerStatistics::SetStatKing(StatType type, uint32_t value) {
    const BoxScoreNumber* number = FindBy(kBoxScore, &BoxScoreNumber::type, type);
    if (type == StatType::Score) data.score_king = value;
    // Types without a leader field, such as Ground, are ignored.
    if (number && number->king) data.*number->king = value;
}

const core::MatchRoleData& PlayerStatistics::AssembleMatchRoleData() {
    // Appends to `data`, so this should run once, when the match is over: a second call would add
    // every skill record again.
    for (const auto& [_, record] : skillUsageData) data.skill_data.push_back(record);
    return data;
}

int PlayerStatistics::CategoriesAtTen() const {
    // Each comparison adds 0 or 1: 12 points, 10 rebounds, 3 blocks and 9 assists make 2. The
    // categories must match those with mayBeAchievement in kBoxScore, plus the points, or a change
    // could go unnoticed.
    return (total_score() >= 10) + (data.success_rebound_times >= 10) + (data.success_block_times >= 10) +
           (data.secondary_attack >= 10);
}

bool PlayerStatistics::GetIsDoubleDouble() const {
    return CategoriesAtTen() >= 2;
}

// Returns the event for a new double-double, triple-double or quadruple-double, each only once; otherwise None.
PlayerEventType PlayerStatistics::OnAchieveEvent() {
    const int categories = CategoriesAtTen();
    // m_announced is indexed by the number of categories, here 2 to 4. A player who goes from two
    // to three gets a second event, but further points at the same level give None.
    if (categories < 2 || m_announced[static_cast<size_t>(categories)]) return PlayerEventType::None;
    m_announced[static_cast<size_t>(categories)] = true;
    return categories == 2   ? PlayerEventType::DoubleDouble
           : categories == 3 ? PlayerEventType::TripleDouble
                             : PlayerEventType::QuadrupleDouble;
}

}  // namespace hc
