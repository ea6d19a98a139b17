// Simulates a person who plays the client's match with the stick and the buttons, in any mode, well enough to beat an
// easy team. He reads the state of the match, but never changes it.
//
//     ScriptedPerson person(client);
//     person.PlayToEnd();
#pragma once

#include <functional>
#include <random>
#include <string_view>

#include "tests/rig/CallSite.h"
#include "tests/rig/Thumbs.h"

namespace hc {

class GameMatch;
class Player;
class UBasketball;

class ScriptedPerson {
public:
    explicit ScriptedPerson(TestClient& client);

    // Plays until the condition is true, then releases all controls. Throws Error if the time is up before; `what`
    // names the condition in its message. He also closes the popup with the rules, and waits during shows.
    void PlayUntil(const std::function<bool()>& condition, double seconds, std::string_view what = "a condition",
                   CallSite caller = {});
    void PlayFor(double seconds);
    void PlayToEnd(double seconds = 900, CallSite caller = {});
    // Moves his thumbs for the next frame. Call this in tests that run the frames themselves, instead of PlayUntil().
    void Decide();

    Thumbs thumbs;
    // By how many seconds he misses the best moment to release a shot (standard deviation). For a person: 0.05.
    double releaseError = 0;

private:
    struct Move {
        Vector2 way;  // direction on the floor, of any length
        Command button = Command::None;
    };

    Move Choose(const GameMatch& match, const Player& me);
    Move Attack(const GameMatch& match, const Player& me);
    Move Shoot(const Player& me);
    static Move Defend(const Player& me, const Player& holder);
    static Move FightForBall(const GameMatch& match, const Player& me);

    TestClient& m_client;
    std::mt19937 m_random;
    double m_lastPass = 0;
    float m_fill = 0;    // of the bar that times a shot; above 1 when the bar falls again
    double m_error = 0;  // by how many seconds he will miss the best moment of this shot
};

}  // namespace hc
