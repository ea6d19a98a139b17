#include "standin/platform/Scoreboard.h"

#include <algorithm>

#include "base/Find.h"

namespace hc::standin {

namespace {

constexpr size_t kMostPlayers = 6;

// Returns a player's row of the result screen. `two_score` and `three_score` count baskets, not points.
msg::GameData LineOf(const msg::PlayerMatchData& player) {
    const msg::MatchRoleData stats = player.role_data.value_or(msg::MatchRoleData());
    msg::GameData line{.acc_id = player.acc_id.value_or(""), .role_id = stats.role_id};
    line.two_score = stats.near_score + stats.mid_score + stats.layup_near_score + stats.layup_mid_score +
                     stats.dunk_near_score + stats.dunk_mid_score;
    line.shoot_times = stats.near_shoot + stats.mid_shoot + stats.layup_near_shoot + stats.layup_mid_shoot +
                       stats.dunk_near_shoot + stats.dunk_mid_shoot;
    line.three_score = stats.far_score;
    line.far_shoot_times = stats.far_shoot;
    line.steal = stats.success_steal_times;
    line.block = stats.success_block_times;
    line.rebound = stats.success_rebound_times;
    line.assist = stats.secondary_attack;
    line.body_throw_catch = stats.success_body_throw_catch_times;
    line.interception = stats.interception;
    line.index = stats.index;
    return line;
}

uint32_t Merit(const msg::GameData& line) {
    return 2 * line.two_score + 3 * line.three_score + line.rebound + line.assist + line.steal + line.block;
}

// Returns the players of a match with their statistics. In a match between people, the report has only the statistics.
// The list of players and their roles then comes from the match data.
std::vector<msg::PlayerMatchData> PlayersOf(const msg::MatchDetailData& match, const msg::TeamMatchData& report) {
    if (!match.isPvP) return report.player_data;
    std::vector<msg::PlayerMatchData> players;
    const auto add = [&](const std::string& id, uint32_t role) {
        const auto* said = FindBy(report.player_data, &msg::PlayerMatchData::acc_id, id);
        msg::PlayerMatchData& player = players.emplace_back(said ? *said : msg::PlayerMatchData{.acc_id = id});
        if (!player.role_data) player.role_data.emplace();
        player.role_data->role_id = role;
    };
    for (const msg::PlayerData& person : match.role_players) add(person.acc_id, person.roles.front().id);
    for (const msg::NpcPlayerData& npc : match.npc_players) {
        add(std::to_string(npc.npc_id), npc.npc_roles.front().npc_role_id);
    }
    return players;
}

}  // namespace

// Computer opponents that the client itself has picked from the game mode's lists aren't in the match data. They count
// as the away side.
void FillScoreboard(msg::ExitGameResp& board, const msg::MatchDetailData& match, const msg::ExitGameReq& report) {
    if (!report.team_data) return;
    board.home_score = report.team_data->home_score;
    board.away_score = report.team_data->away_score;
    for (const msg::PlayerMatchData& player : PlayersOf(match, *report.team_data)) {
        if (board.home_data.size() + board.away_data.size() == kMostPlayers) break;
        msg::GameData line = LineOf(player);
        const auto* person = FindBy(match.role_players, &msg::PlayerData::acc_id, line.acc_id);
        const auto* computer =
            FindIf(match.npc_players, [&](const auto& npc) { return std::to_string(npc.npc_id) == line.acc_id; });
        line.name = person ? person->name : computer ? computer->npc_name : "";
        line.level = person ? person->level : 0;
        const bool isHome = person ? person->is_home_field == 1 : computer && computer->is_home_field == 1;
        (isHome ? board.home_data : board.away_data).push_back(std::move(line));
    }
    if (board.home_score == 0 && board.away_score == 0) return;  // without points there is no best player
    // After a tie, the best player may be of either side.
    std::vector<msg::GameData*> winners;
    if (board.home_score >= board.away_score)
        for (msg::GameData& line : board.home_data) winners.push_back(&line);
    if (board.away_score >= board.home_score)
        for (msg::GameData& line : board.away_data) winners.push_back(&line);
    const auto merit = [](const msg::GameData* line) { return Merit(*line); };
    if (!winners.empty()) (*std::ranges::max_element(winners, {}, merit))->mvp = 1;
}

bool IsBest(const msg::ExitGameResp& board, PlayerId player) {
    const auto isHis = [&](const msg::GameData& line) {
        return line.mvp == 1 && line.acc_id == std::to_string(player);
    };
    return std::ranges::any_of(board.home_data, isHis) || std::ranges::any_of(board.away_data, isHis);
}

}  // namespace hc::standin
