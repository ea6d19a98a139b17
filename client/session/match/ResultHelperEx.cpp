/*
 * Converts the state of a match into the request that reports its result. AssembleExitGameReq()
 * fills in what every match has, and attaches at most one extra part, for a career match or a
 * special training. The functions for these parts only read the match, and can also be called on
 * their own.
 */
#include "client/session/match/ResultHelperEx.h"

#include "base/LocalTime.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/ResultHelper.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"

namespace hc::ResultHelperEx {

namespace {

// `teamScore` ends up in score_total, so this field is the same for all players of a team and
// isn't the sum of the three scores before it.
msg::RoleMatchData CareerRecordOf(const Player& player, uint32_t teamScore) {
    const PlayerStatistics& box = *player.mStatistics;
    return {.role_id = player.m_id(),
            .score_near = box.near_score(),
            .score_middle = box.mid_score(),
            .score_far = box.far_score(),
            .score_total = teamScore,
            .rebound = box.data.success_rebound_times,
            .block = box.data.success_block_times,
            .assist = box.data.secondary_attack,
            .steal = box.data.success_steal_times,
            .skill_use = box.skill};
}

}  // namespace

msg::ExitGameReq AssembleExitGameReq(const std::string& accountID, const std::string& sessionID, GameMatch& match) {
    // The client's time is the device's local time. Its month and day have no leading zero, but
    // hours, minutes and seconds keep two digits.
    msg::ExitGameReq request{.acc_id = accountID,
                             .session_id = sessionID,
                             .room_id = match.config().room_id(),
                             .match_type = static_cast<msg::MatchType>(match.matchType()),
                             .league_type = static_cast<msg::LeagueType>(match.leagueType()),
                             .team_data = core::conv::Converter::ToOrigin(ResultHelper::AssembleTeamMatchData(match)),
                             .client_time = LocalTimeText("%Y-%-m-%-d %H:%M:%S")};
    // The league is checked first, so a career match gets the career part whatever its match type
    // is.
    if (request.league_type == msg::LeagueType::LT_CAREER) {
        request.career = AssembleCareerReq(match);
    } else if (request.match_type == msg::MatchType::MT_SPECALTRIN) {
        request.practice = AssembleSpecialTainReq(match);
    }
    return request;
}

msg::EndCareerReq AssembleCareerReq(const GameMatch& match) {
    msg::EndCareerReq career{.main_role_side = 1,
                             .score_home = static_cast<uint32_t>(match.m_homeScore()),
                             .score_away = static_cast<uint32_t>(match.m_awayScore())};
    // After a defeat or a draw, only the scores are reported. The records of both teams are added
    // only if home has won.
    if (career.score_home <= career.score_away) return career;
    for (const Player* player : *match.m_homeTeam) {
        // An empty place in the team gets an empty record, so the other records keep their
        // positions.
        career.role_data.push_back(player ? CareerRecordOf(*player, career.score_home) : msg::RoleMatchData());
    }
    // These scores are already points, but servers expect them multiplied by 2 or 3 again.
    for (const Player* player : *match.m_awayTeam) {
        // Empty places can be skipped here, because the opponents are only added up.
        if (!player) continue;
        // For example, 8 points from near add 16 to the sum, and 9 points from far add 27.
        career.opposite_score_near += CoreConst::PT_2 * player->mStatistics->near_score();
        career.opposite_score_middle += CoreConst::PT_2 * player->mStatistics->mid_score();
        career.opposite_score_shoot_far += CoreConst::PT_3 * player->mStatistics->far_score();
    }
    return career;
}

msg::EndPractice AssembleSpecialTainReq(const GameMatch& match) {
    // The cast checks the actual type of the match. One that doesn't implement IPractiseResult
    // reports 0 completed goals instead of failing.
    const auto* const drill = dynamic_cast<const IPractiseResult*>(&match);
    return {.goal_times = drill ? drill->num_complete() : 0};
}

}  // namespace hc::ResultHelperEx
