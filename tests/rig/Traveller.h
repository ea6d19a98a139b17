// Somebody who wants to play, wherever he has ended up. He reads what stands before him, answers every box, and taps what
// leads on: out of a match that he is in, to the hall or through the login, and from there into a match of the career.
//
//     Traveller person(client);
//     person.Live(60);      // whatever happens meanwhile
//     person.FindMatch();   // throws when he is lost
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tests/rig/Pupil.h"

namespace hc {

class SceneObject;
class TestClient;

class Traveller {
public:
    explicit Traveller(TestClient& client) : m_client(client), m_pupil(client) {}

    void Live(double seconds);
    // Plays on in the lesson that he is in, or else until the ball of a new match is in play.
    void FindMatch();
    // Once, when a box first offers him a way on, and before he takes it.
    std::function<void()> onOffer;

    // What boxes and tips have said to him, in order.
    const std::vector<std::string>& words() const { return m_words; }
    // He found himself at the login, or before a court that stood still, and nobody had said why.
    const std::string& mystery() const { return m_mystery; }

private:
    void LookAround();
    void Read(std::string_view line);
    void WatchCourt();
    bool IsTold() const;
    SceneObject* WayOn() const;
    bool HasFoundMatch() const;
    std::string Surroundings() const;

    TestClient& m_client;
    Pupil m_pupil;
    std::vector<std::string> m_words;
    std::string m_mystery;
    std::vector<std::string> m_recent;  // what he has seen last
    double m_lastNews = 0;
    int32_t m_turn = 0;
    double m_lastTurn = 0;
    bool m_hasChosen = false;  // the match that comes next
};

}  // namespace hc
