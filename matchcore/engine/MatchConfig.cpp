/*
 * Checks and stores the data of a match, then lets the game mode override type, league, time and
 * scene.
 */
#include "matchcore/engine/MatchConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/MatchTracer.h"

namespace hc {

// Constructor and destructor are defined here because the header only declares MatchTracer, which
// unique_ptr must be able to delete.
MatchConfig::MatchConfig() = default;
MatchConfig::~MatchConfig() = default;

void MatchConfig::SetConfig(core::MatchDetailData data, std::unique_ptr<IM::Random> random_,
                            std::unique_ptr<MatchTracer> tracer_) {
    // Both checks of the turn length come before anything is stored, so a failure here leaves the
    // old configuration intact. The later exceptions are thrown when the new data is already in
    // place.
    if (data.update_interval == 0) throw ArgumentError("update_interval不能少于等于0");
    if (data.update_interval > LONGEST_TURN) {
        throw ArgumentError(Format("A turn of {0} ms is longer than {1} ms.", data.update_interval, LONGEST_TURN));
    }
    matchData = std::move(data);
    random = std::move(random_);
    tracer = std::move(tracer_);
    Debug::LogWarningFormat("MatchType:{0},LeagueType:{1},isPVP:{2},", matchData.match_type, matchData.league_type,
                            matchData.isPvP);
    // With ID 0, the caller's own values stay.
    if (matchData.game_mode_id != 0) {
        const GameMode* mode = ConfigManager::GetConfig<GameModeConfig>()->GetGameMode(matchData.game_mode_id);
        if (!mode) throw ArgumentError(Format("不存在gamemodeId:{0}", matchData.game_mode_id));
        matchData.match_type = mode->matchType;
        matchData.league_type = mode->leagueType;
        Debug::LogFormat("matchdata.matchtype:{0}", matchData.match_type);
        matchData.match_time = mode->time;
        matchData.scene_id = ParseOr<uint32_t>(mode->scene);
    }
    // Tested last, because the mode's scene replaces the one in the data.
    if (matchData.scene_id == 0) throw ArgumentError("没有正确场景(Scene）ID，请检查数据来源的正确性");
}

bool MatchConfig::needShowAccountName() const {
    using enum core::LeagueType;
    const core::LeagueType league = leagueType();
    return league != LT_NONE && league != LT_PRACTISE && league != LT_CAREER && league != LT_CHALLENGE &&
           league != LT_MAX;
}

}  // namespace hc
