// A match whose players do what a script says. Court, seed and script go in; out comes a log of who did what in which
// turn, and after how many draws (see MatchLog):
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

// Holds a stick and presses buttons: asked once in every turn.
using Person = std::function<TurnInput()>;

// One after the other, each for some turns; nothing after the last.
struct Step {
    int turns;
    InputDirection stick = InputDirection::None;
    Command button = Command::None;
};
Person Script(std::vector<Step> steps);

// One person against another, with a minute to play.
MatchSetup OneOnOne();
// A person with three players against three of the computer.
MatchSetup ThreeOnThree();

class ScriptedMatch {
public:
    explicit ScriptedMatch(const MatchSetup& setup = OneOnOne());

    void Play(int turns = 1);
    // False when the match doesn't get there in time.
    bool PlayUntil(const std::function<bool()>& isThere, int mostTurns = 2000);
    bool PlayUntil(MatchStateType phase) {
        return PlayUntil([=, this] { return match.curState() == phase; });
    }
    // In the middle of play at once, with a ball that lies out of reach.
    void StartPlaying();

    Player& player(int index) { return *match.playerMgr->GetPlayerByIndex(index); }
    UBasketball& ball();
    // On the court, in metres from the middle of the centre line: x to the right, z towards the basket. Others know of
    // it at once.
    void Place(Player& player, double x, double z, int facing = 0);

    uint64_t draws() const { return match.m_random->drawCount(); }
    const std::string& log() const { return m_log.text(); }
    uint64_t digest() const { return m_game.digest(); }
    int exceptions() const { return m_game.exceptions(); }

private:
    HeadlessMatch m_game;

public:
    GameMatch& match = m_game.match();
    std::vector<Person> persons;  // by account

private:
    MatchLog m_log{match};
};

// What a test expects of numbers in play, written in metres and seconds.
inline IM::Number N(double value) {
    return IM::Number::Raw(static_cast<int64_t>(value * 1024 + (value < 0 ? -0.5 : 0.5)));
}

}  // namespace hc
