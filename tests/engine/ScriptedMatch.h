// A match whose players follow a script. A test sets court, seed and script, and reads a log: who did what in which
// turn, and how many random numbers had been drawn by then (see MatchLog).
//
//     ScriptedMatch game(OneOnOne());
//     game.persons = {Script({{20, Stick(0)}, {40, Stick(6), Command::Rush}})};
//     game.Play(60);
//     game.log()
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "headless/HeadlessMatch.h"
#include "headless/MatchLog.h"
#include "headless/Stick.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"

namespace hc {

// A simulated person: a function that is called once a turn, and returns his stick and his button.
using Person = std::function<TurnInput()>;

// An input that lasts for some turns. A script plays its steps one after the other, and then sends no input.
struct Step {
    int turns;
    InputDirection stick = InputDirection::None;
    Command button = Command::None;
};
Person Script(std::vector<Step> steps);

// Returns the setup of a one-minute match between two persons.
MatchSetup OneOnOne();
// Returns the setup of a match between one person with three players and a computer's team of three.
MatchSetup ThreeOnThree();

class ScriptedMatch {
public:
    explicit ScriptedMatch(const MatchSetup& setup = OneOnOne());

    void Play(int turns = 1);
    // Plays until the condition is true. Returns false if that takes more than `mostTurns`.
    bool PlayUntil(const std::function<bool()>& isThere, int mostTurns = 2000);
    bool PlayUntil(MatchStateType phase) {
        return PlayUntil([=, this] { return match.curState() == phase; });
    }
    // Skips to the middle of play, with the ball out of everybody's reach.
    void StartPlaying();

    Player& player(int index) { return *match.playerMgr->GetPlayerByIndex(index); }
    UBasketball& ball();
    // Places a player, in metres from the middle of the centre line: x to the right, z towards the basket. Also updates
    // the distances between the players.
    void Place(Player& player, double x, double z, int facing = 0);

    uint64_t draws() const { return match.m_random->drawCount(); }
    const std::string& log() const { return m_log.text(); }
    uint64_t digest() const { return m_game.digest(); }
    int exceptions() const { return m_game.exceptions(); }

private:
    HeadlessMatch m_game;

public:
    GameMatch& match = m_game.match();
    std::vector<Person> persons;  // one for each account

private:
    MatchLog m_log{match};
};

// Converts metres or seconds to the match's fixed-point numbers.
inline IM::Number N(double value) {
    return IM::Number::Raw(static_cast<int64_t>(value * 1024 + (value < 0 ? -0.5 : 0.5)));
}

}  // namespace hc
