// The half-court rules that apply across phases of the match: which team attacks, which team must take the ball beyond
// the three-point line before it may shoot, whose pass counts as an assist, and the distance that players keep before
// play starts.
#pragma once

#include <optional>

#include "matchcore/engine/MatchTasks.h"

namespace hc {

class Player;
class Team;

class GameRuler {
public:
    explicit GameRuler(GameMatch& match) : m_match(match) {}

    void Update(IM::Number deltaTime);
    void SwitchRole();
    // Starts, or restarts, the five seconds in which a goal by `assistee` counts as an assist for `assistor`.
    void SetAssist(Player* assistor, Player* assistee);
    void ResetAssist();
    void ConstrainMovementOnBegin(IM::Number fCurTime);

    // The team that must take the ball beyond the three-point line before it may shoot, or nullptr.
    Team* m_toCheckBallTeam() const { return _toCheckBallTeam; }
    void set_m_toCheckBallTeam(Team* team);

    IM::Number prepareTime = IM::Number::FromInt(4);
    bool m_bToCheckBall = false;
    Player* m_assistor = nullptr;  // last passer; nullptr once a goal no longer counts as an assist
    Player* m_assistee = nullptr;  // last receiver; nullptr once a goal no longer counts as an assist

private:
    void OnAssistTimeUp();

    GameMatch& m_match;
    Team* _toCheckBallTeam = nullptr;
    std::optional<MatchTimer> m_timer;
};

}  // namespace hc
