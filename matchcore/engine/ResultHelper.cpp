/*
 * Builds the result of a match from its two scores and one record for each player in the player
 * manager.
 */
#include "matchcore/engine/ResultHelper.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/players/Player.h"

namespace hc {

core::TeamMatchData ResultHelper::AssembleTeamMatchData(GameMatch& match) {
    core::TeamMatchData result;
    result.home_score = static_cast<uint32_t>(match.m_homeScore());
    result.away_score = static_cast<uint32_t>(match.m_awayScore());
    for (Player* player : *match.playerMgr) {
        core::PlayerMatchData entry;
        entry.acc_id = player->m_roleInfo.acc_id;
        entry.exit_type = match.GetExitType(player);
        // Changes the player's statistics: the skill usage is first added to his own record, and
        // then that record is returned.
        entry.role_data = player->mStatistics->AssembleMatchRoleData();
        result.player_data.push_back(std::move(entry));
    }
    return result;
}

}  // namespace hc
