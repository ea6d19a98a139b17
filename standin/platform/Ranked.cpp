// Ranked matches. A win raises the score by a star, a loss lowers it by one, and a new season halves it. Good play adds
// to a "scream score", which can pay for another star.
#include <algorithm>
#include <utility>

#include "base/DateTime.h"
#include "base/Find.h"
#include "schema/msg/Leagues.h"
#include "standin/Tables.h"
#include "standin/platform/Matches.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

// The values of `show_last_season`: whether the player has seen how the last season ended.
constexpr uint32_t kNotShownYet = 1, kShown = 2;

// Returns the last season that has begun; 0 before the first.
uint32_t CurrentSeason(const QualifyingNewerConfig& ranks) {
    const int64_t now = Clock::UnixSeconds() + Clock::ZoneOffset(Clock::UnixSeconds());
    uint32_t current = 0;
    for (const auto& [season, row] : ranks.seasons) {
        if (ParseDateTime(row.start_time).value_or(INT64_MAX) <= now) current = std::max(current, season);
    }
    return current;
}

void TellLastSeason(RequestContext& context, const msg::QualifyingNewerSeasonStatsReq&,
                    msg::QualifyingNewerSeasonStatsResp& answer) {
    msg::QualifyingNewerInfo& rank = *context.account.info.qualifying_newer;
    msg::QualifyingNewerSeasonStatsInfo& stats = answer.season_stats.emplace();
    stats.acc_id = context.account.id();
    stats.season = rank.season_list.empty() ? 0 : rank.season_list.back();
    stats.max_grades_score = rank.show_max_score;
    stats.race_times = rank.show_race_times;
    stats.win_times = rank.show_win_times;
    stats.max_winning_streak = rank.show_max_winning_streak;
    stats.mvp_times = rank.show_mvp_times;
}

void EndSeason(const QualifyingNewerConfig& ranks, msg::PlayerInfo& info) {
    msg::QualifyingNewerInfo& rank = *info.qualifying_newer;
    rank.season_list.push_back(rank.season);
    rank.show_last_season = kNotShownYet;
    rank.last_season_score = info.qualifying_newer_score;
    info.qualifying_newer_score = ranks.GetGrade(info.qualifying_newer_score / 2)->score;
    rank.show_max_score = std::exchange(rank.max_score, info.qualifying_newer_score);
    rank.show_race_times = std::exchange(rank.race_times, 0);
    rank.show_win_times = std::exchange(rank.win_times, 0);
    rank.show_max_winning_streak = std::exchange(rank.max_winning_streak, 0);
    rank.show_mvp_times = std::exchange(rank.mvp_times, 0);
    rank.winning_streak = 0;
}

void CountMatch(msg::QualifyingNewerInfo& rank, const Outcome& outcome, uint32_t score) {
    ++rank.race_times;
    ++rank.total_race_times;
    rank.win_times += outcome.hasWon;
    rank.total_win_times += outcome.hasWon;
    rank.mvp_times += outcome.isBest;
    rank.combo_win = rank.winning_streak = outcome.hasWon ? rank.winning_streak + 1 : 0;
    rank.losing_streak = outcome.hasWon ? 0 : rank.losing_streak + 1;
    rank.max_winning_streak = std::max(rank.max_winning_streak, rank.winning_streak);
    rank.max_score = std::max(rank.max_score, score);
    rank.max_history_score = std::max(rank.max_history_score, score);
    // The last season's result counts as shown once the player has played a ranked match of the new season. The
    // client's request for the result doesn't count: it is sent at login, but the result is shown only on the ranked
    // screen, which the player may not open for days.
    if (rank.show_last_season == kNotShownYet) rank.show_last_season = kShown;
}

msg::MatchRoleData StatsOf(const std::string& account, const msg::ExitGameReq& report) {
    if (!report.team_data) return {};
    const auto* const player = FindBy(report.team_data->player_data, &msg::PlayerMatchData::acc_id, account);
    return player ? player->role_data.value_or(msg::MatchRoleData()) : msg::MatchRoleData();
}

// Calculates the scream score for a match. Fills in the points for each reason, and returns their sum.
uint32_t EarnScream(const Outcome& outcome, const msg::MatchRoleData& stats, uint32_t streak,
                    msg::ScreamScoreInfo& points) {
    const std::pair<uint32_t msg::ScreamScoreInfo::*, uint32_t> earned[] = {
        {&msg::ScreamScoreInfo::not_passive, outcome.report.team_data ? 5 : 0},  // not if all have left the match
        {&msg::ScreamScoreInfo::mvp, outcome.isBest ? 15 : 0},
        {&msg::ScreamScoreInfo::score_king, stats.score_king ? 5 : 0},
        {&msg::ScreamScoreInfo::block_king, stats.block_king ? 5 : 0},
        {&msg::ScreamScoreInfo::steal_king, stats.steal_king ? 5 : 0},
        {&msg::ScreamScoreInfo::assist_king, stats.assist_king ? 5 : 0},
        {&msg::ScreamScoreInfo::rebound_king, stats.rebound_king ? 5 : 0},
        {&msg::ScreamScoreInfo::kill_goal, stats.kill_goal > 0 ? 5 : 0},
        {&msg::ScreamScoreInfo::pick_and_role, stats.pick_and_role_times > 0 ? 5 : 0},
        {&msg::ScreamScoreInfo::open_pass, stats.open_pass_times > 0 ? 5 : 0},
        {&msg::ScreamScoreInfo::two_win, streak == 2 ? 10 : 0},
        {&msg::ScreamScoreInfo::three_win, streak == 3 ? 15 : 0},
        {&msg::ScreamScoreInfo::four_win, streak == 4 ? 20 : 0},
        {&msg::ScreamScoreInfo::five_win_up, streak >= 5 ? 25 : 0},
    };
    uint32_t sum = 0;
    for (const auto& [line, amount] : earned) sum += points.*line = amount;
    return sum;
}

// Returns whether the player gets an extra star for his scream score. If so, subtracts the price from this score. If he
// has just been demoted, the price is that of averting the demotion.
bool TradeScreamForStar(const QualifyingNewerConfig& ranks, uint32_t before, uint32_t now, uint32_t& scream) {
    const uint32_t subSection = ranks.GetGrade(before)->sub_section;
    const bool hasDropped = ranks.GetGrade(now)->sub_section < subSection;
    const uint32_t price =
        hasDropped ? ranks.GetProtectScreamScore(subSection) : ranks.GetAddStarScreamScore(subSection);
    if (price == 0 || scream < price) return false;
    scream -= price;
    return true;
}

// Changes the player's score and his season by the result of a match. Returns the score without an extra star for the
// scream score.
uint32_t CountResult(RequestContext& context, const Outcome& outcome, msg::ScreamScoreInfo& cheers) {
    const QualifyingNewerConfig& ranks = context.tables.ranks;
    uint32_t& score = context.account.info.qualifying_newer_score;
    const auto& grade = OrRefuse(ranks.GetGrade(score), msg::ErrorID::ERROR_CONFIGURATION);
    const uint32_t aboveLowest = score - std::min(score, ranks.grades.front().score);
    const uint32_t before = score;
    score = outcome.hasWon ? score + grade.upgrade_score : score - std::min(grade.upgrade_score, aboveLowest);
    const uint32_t normal = score;

    msg::QualifyingNewerInfo& rank = *context.account.info.qualifying_newer;
    CountMatch(rank, outcome, score);
    const msg::MatchRoleData stats = StatsOf(context.account.info.acc_id_str, outcome.report);
    rank.scream_score += EarnScream(outcome, stats, rank.winning_streak, cheers);
    if (TradeScreamForStar(ranks, before, score, rank.scream_score)) score += grade.upgrade_score;
    return normal;
}

}  // namespace

void MoveToCurrentSeason(RequestContext& context) {
    const QualifyingNewerConfig& ranks = context.tables.ranks;
    if (ranks.grades.empty()) return;
    msg::PlayerInfo& info = context.account.info;
    info.qualifying_newer_score = std::max(info.qualifying_newer_score, ranks.grades.front().score);
    // A season never goes back, or a clock that was wrong once would halve the score twice.
    const uint32_t season = std::max(CurrentSeason(ranks), info.qualifying_newer->season);
    if (season != info.qualifying_newer->season && info.qualifying_newer->race_times > 0) EndSeason(ranks, info);
    info.qualifying_newer->season = season;
}

void SettleRanked(RequestContext& context, const Outcome& outcome, msg::ExitGameResp& answer) {
    const uint32_t& score = context.account.info.qualifying_newer_score;
    msg::EndQualifyingResp& end = answer.qualifying.emplace();
    msg::ScreamScoreInfo& cheers = end.scream_info.emplace();
    end.normal_score = outcome.counts ? CountResult(context, outcome, cheers) : score;
    end.score = score;
    const msg::QualifyingNewerInfo& rank = *context.account.info.qualifying_newer;
    end.scream_score = rank.scream_score;
    end.race_times = rank.race_times;
    end.win_times = rank.win_times;
    end.max_winning_streak = rank.max_winning_streak;
    end.combo_win = rank.combo_win;
    end.max_history_score = rank.max_history_score;
    end.mvp_times = rank.mvp_times;
}

void AddRankedAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Answer(QualifyingNewerSeasonStatsReqID, QualifyingNewerSeasonStatsRespID, TellLastSeason);
}

}  // namespace hc::standin
