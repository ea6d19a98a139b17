// A match of a special mode in the middle of play. Most of these modes count scores by the events of their balls. So a
// test can raise such an event, and needn't wait for a shot that goes in.
#pragma once

#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

inline MatchSetup ModeSetup(core::MatchType type, bool hasPerson = false) {
    MatchSetup setup;
    setup.type = type;
    setup.ChooseGameMode();
    setup.home.roles = {1006};
    if (hasPerson) setup.home.driver = MatchSetup::Side::Driver::OnePerson;
    setup.away.roles = {1006};
    if (type == core::MatchType::MT_REBOUND_STORM) setup.away.roles.push_back(1003);
    return setup;
}

template <class Mode>
class ModeMatch : public ScriptedMatch {
public:
    explicit ModeMatch(core::MatchType type, bool hasPerson = false) : ScriptedMatch(ModeSetup(type, hasPerson)) {
        match.ResetPlayerPos();
        StartPlaying();
    }

    UBasketball& ballAt(size_t i) { return *match.mCurScene->balls[i]; }

    void Score(UBasketball& ball, Player& shooter) {
        ball.m_actor = &shooter;
        ball.onShoot(&ball);
        ball.onShootGoal(&ball);
    }

    // Returns the scores of the home and the away team.
    std::pair<int32_t, int32_t> score() const { return {match.m_homeScore(), match.m_awayScore()}; }

    Mode& mode = dynamic_cast<Mode&>(match);
    Player& home = *match.m_homeTeam->GetMember(0);
    Player& away = *match.m_awayTeam->GetMember(0);
};

using Scores = std::pair<int32_t, int32_t>;

}  // namespace hc
