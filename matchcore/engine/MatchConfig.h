// The configuration of a match: match data, random number generator and trace. The match owns it. SetConfig may replace
// parts of the match data by those of the game mode.
#pragma once

#include <memory>
#include <string>

#include "matchcore/fixmath/Random.h"
#include "matchcore/terms/MatchTypes.h"
#include "matchcore/terms/TeamMember.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

class MatchTracer;

class MatchConfig {
public:
    using TeamMember = hc::TeamMember;

    // The maximum length of a turn in milliseconds. In a longer turn, a pass would start and arrive in the same turn,
    // and actions would miss their key frames.
    static constexpr uint32_t LONGEST_TURN = 500;

    MatchConfig();
    ~MatchConfig();

    // Takes match type, league, time and scene from the game mode, if the data names one. Throws ArgumentError if the
    // mode is unknown, if there is no scene, or if the length of a turn is 0 or exceeds LONGEST_TURN.
    void SetConfig(core::MatchDetailData data, std::unique_ptr<IM::Random> random, std::unique_ptr<MatchTracer> tracer);

    core::LeagueType leagueType() const { return matchData.league_type; }
    core::MatchType matchType() const { return matchData.match_type; }
    MatchLevel level() const { return MatchLevel::Easy; }
    const std::string& room_id() const { return matchData.room_id; }
    uint32_t sceneId() const { return matchData.scene_id; }
    uint32_t gameModeID() const { return matchData.game_mode_id; }
    uint32_t turnLength() const { return matchData.update_interval; }  // milliseconds
    bool isPVP() const { return matchData.isPvP != 0; }
    IM::Number MatchTime() const { return IM::Number::FromInt(matchData.match_time); }
    void set_MatchTime(IM::Number time) { matchData.match_time = static_cast<uint32_t>(time.truncate()); }
    // Whether players are shown with their account's name; if not, with their role's name.
    bool needShowAccountName() const;

    std::unique_ptr<IM::Random> random;
    std::unique_ptr<MatchTracer> tracer;
    core::MatchDetailData matchData;
};

}  // namespace hc
