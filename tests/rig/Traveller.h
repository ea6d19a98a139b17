// Simulates a person who wants to play, wherever he is in the game. He reads the screen, answers every popup, and taps
// what leads on: out of a match that he is in, through the login or the hall, and into a match of the career.
//
//     Traveller person(client);
//     person.ActFor(60);      // whatever happens meanwhile
//     person.FindMatch();   // throws when he is lost
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tests/rig/CallSite.h"
#include "tests/rig/Pupil.h"

namespace hc {

class SceneObject;
class TestClient;

class Traveller {
public:
    explicit Traveller(TestClient& client) : m_client(client), m_pupil(client) {}

    void ActFor(double seconds);
    // Lets him act until he plays: either his lesson continues, or the ball of a new match is in play. Throws Error if
    // he finds no way to continue, or needs too long.
    void FindMatch(CallSite caller = {});
    // Called once, when a popup first offers him a button to continue, before he taps it.
    std::function<void()> onOffer;

    // Returns the texts of all popups and tips that he has seen, in order.
    const std::vector<std::string>& words() const { return m_words; }
    // Describes the first event that the screen didn't explain: the game went back to the login before it had shown any
    // popup, or a match stood still. Empty if there was none.
    const std::string& mystery() const { return m_mystery; }

private:
    void Act();
    void Read(std::string_view line);
    void WatchCourt();
    bool HasExplanation() const;
    SceneObject* NextButton() const;
    bool HasFoundMatch() const;
    std::string Surroundings() const;

    TestClient& m_client;
    Pupil m_pupil;
    std::vector<std::string> m_words;
    std::string m_mystery;
    std::vector<std::string> m_recent;  // the last events that he has noticed
    double m_lastNews = 0;
    int32_t m_turn = 0;
    double m_lastTurn = 0;
    bool m_hasChosen = false;  // whether he has chosen a new match
};

}  // namespace hc
