// A simulated person, for the modes that need one. He sees the match as a player does, and controls his player with a
// stick and buttons, sensibly but not always in time. In the same match, the same seed makes him do the same.
#pragma once

#include "matchcore/fixmath/Random.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/PlayerStateType.h"
#include "matchcore/terms/TurnInfo.h"

namespace hc {
class GameMatch;
class GameMatch_GrabZone;
class Player;
}  // namespace hc

namespace hc::matchsim {

class Person {
public:
    // He controls the first player of the home side.
    Person(const GameMatch& match, uint32_t seed);

    // Returns what he presses in the next turn. A turn is one update of the match.
    TurnInput Decide();

private:
    TurnInput Play();
    TurnInput GetReady();
    TurnInput Block();
    TurnInput Attack();
    TurnInput Shoot();
    TurnInput FightForBall();
    TurnInput Defend();
    TurnInput TakeZone(const GameMatch_GrabZone& game);
    TurnInput FetchBall() const;
    TurnInput RunTo(const IM::Vector3& place, Command button = Command::None) const;
    bool IsIn(PlayerStateType state) const;
    const IM::Vector3& Rim() const;

    const GameMatch& m_match;
    const Player& m_self;
    const Player& m_rival;
    IM::Random m_random;
    // Number of turns until he blocks, counted from the first turn in which he could. Random for each attack.
    int m_reaction = 0;
    int m_release = 0;         // number of turns for which he still holds the shoot button
    IM::Number m_range;        // distance from the basket at which he wants to shoot; 0: not chosen yet
    IM::Number m_catchHeight;  // height at which he wants to catch a rebound
};

}  // namespace hc::matchsim
