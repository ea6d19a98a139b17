// Somebody who plays, for the modes that don't go without a person. He sees the match as a player does, and answers with
// a stick and a button, sensibly but not always in time. The same seed makes him do the same in the same match.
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
    // He plays the first of the home side.
    Person(const GameMatch& match, uint32_t seed);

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
    IM::Random m_mood;
    int m_reaction = 0;        // turns until he answers an attack, drawn for each
    int m_release = 0;         // turns for which he holds on to a shot
    IM::Number m_range;        // from which he wants to shoot
    IM::Number m_catchHeight;  // at which he wants to take a rebound
};

}  // namespace hc::matchsim
