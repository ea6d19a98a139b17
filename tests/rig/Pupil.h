// A newcomer in a lesson. He taps on when somebody has spoken, runs to the mark that a step shows, and presses the button
// that it points at; where he is left to himself, he plays as well as he can.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "tests/rig/ScriptedPerson.h"

namespace hc {

class PractiseBehaviour;
struct PractiseStep;

class Pupil {
public:
    explicit Pupil(TestClient& client) : m_client(client), m_person(client) {}

    // He holds Shoot for so long, whatever he is told. Zero: he watches the bar.
    double secondsOfShot = 0;

    void LearnUntil(const std::function<bool()>& condition, double seconds, std::string_view what);
    // For loops of one's own: moves his thumbs for the next frame.
    void Decide();
    // False when nobody waits for a tap.
    bool TapOn();

    // The steps that the platform has been told of, in order.
    std::vector<uint32_t> Reported() const;

    Thumbs& thumbs() { return m_person.thumbs; }

    // Each is none while there is none.
    static PractiseBehaviour* Lesson();
    static const PractiseStep* Step();
    // In a tutorial or the guided one-on-one, which can't be left before their end.
    static bool IsLedByTheHand();

private:
    void Follow(const PractiseStep& step, const Player& me);
    void Drill(const PractiseBehaviour& drill, const Player& me);
    void RunTo(const Player& me, Vector2 place);
    // Down in one frame and up in the next, as one hammers a button.
    void Hammer(Command command);
    void Shoot(const Player& me);
    // Again and again, with a pause to see what comes of it.
    void ShootByHabit();

    TestClient& m_client;
    ScriptedPerson m_person;
    bool m_isPressing = false;
    double m_pressed = 0, m_letGo = 0;  // when he did so to Shoot
};

}  // namespace hc
