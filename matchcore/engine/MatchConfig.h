// What a match is built from: its match data, its generator and its trace. The match keeps the configuration for its
// whole life. Building it may rewrite the match data from the game mode.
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

// GameMatch::Config
class MatchConfig {
public:
    using TeamMember = hc::TeamMember;

    // Milliseconds. In a longer turn a pass would fly from hand to hand, and an action miss its moments.
    static constexpr uint32_t LONGEST_TURN = 500;

    MatchConfig();
    ~MatchConfig();

    // Takes type, league, time and scene from the game mode, when the data names one. Throws ArgumentError for data
    // that no match can be built from: a turn of no or of too much time, an unknown mode, a scene that is not there.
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
    // Whether players are called by their account's name, or by their role's.
    bool needShowAccountName() const;

    std::unique_ptr<IM::Random> random;
    std::unique_ptr<MatchTracer> tracer;
    core::MatchDetailData matchData;
};

}  // namespace hc
