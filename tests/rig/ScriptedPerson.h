// Somebody who plays the client's match with his thumbs, in any mode, well enough to beat an easy team. He looks at the
// match as one looks at the court, and changes nothing in it.
//
//     ScriptedPerson person(client);
//     person.PlayToEnd();
#pragma once

#include <functional>
#include <string_view>

#include "tests/rig/Thumbs.h"

namespace hc {

class GameMatch;
class Player;
class UBasketball;

class ScriptedPerson {
public:
    explicit ScriptedPerson(TestClient& client) : thumbs(client), m_client(client) {}

    // Frame after frame; then he lets go. He closes the rules of a mode, and sits through shows.
    void PlayUntil(const std::function<bool()>& condition, double seconds, std::string_view what = "a condition");
    void PlayFor(double seconds);
    void PlayToEnd(double seconds = 900);
    // For loops of one's own: moves his thumbs for the next frame.
    void Decide();

    Thumbs thumbs;

private:
    struct Move {
        Vector2 way;  // on the floor
        Command button = Command::None;
    };

    Move Choose(const GameMatch& match, const Player& me);
    Move Attack(const GameMatch& match, const Player& me);
    Move Shoot(const Player& me);
    static Move Defend(const Player& me, const Player& holder);
    static Move FightForBall(const GameMatch& match, const Player& me);

    TestClient& m_client;
    double m_lastPass = 0;
};

}  // namespace hc
