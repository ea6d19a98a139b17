// Simulates a newcomer in a lesson. He taps when a dialogue waits for it, runs to the mark that a step shows, and
// presses the button that the step asks for. When the lesson leaves him free, he plays as well as he can.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "tests/rig/CallSite.h"
#include "tests/rig/ScriptedPerson.h"

namespace hc {

class PractiseBehaviour;
struct PractiseStep;

class Pupil {
public:
    explicit Pupil(TestClient& client) : m_client(client), m_person(client) {}

    // If above 0, he holds Shoot for this time, whatever the lesson says. Otherwise he releases it by the timing bar.
    double secondsOfShot = 0;

    void LearnUntil(const std::function<bool()>& condition, double seconds, std::string_view what,
                    CallSite caller = {});
    // Moves his thumbs for the next frame. Call this in tests that run the frames themselves, instead of LearnUntil().
    void Decide();
    // Taps the screen if a dialogue or a tip waits for it. Returns false if none does.
    bool TapDialogue();

    // Returns the ids of the steps that the client has reported to the platform, in order.
    std::vector<uint32_t> Reported() const;

    Thumbs& thumbs() { return m_person.thumbs; }

    // These two return nullptr while there is no lesson or no step.
    static PractiseBehaviour* Lesson();
    static const PractiseStep* Step();
    // Returns whether he is in a tutorial or a guided one-on-one. The player can't leave these before their end.
    static bool IsGuided();

private:
    void Follow(const PractiseStep& step, const Player& me);
    void Drill(const PractiseBehaviour& drill, const Player& me);
    void RunTo(const Player& me, Vector2 place);
    // Presses the button in one frame, releases it in the next, and so on.
    void Hammer(Command command);
    void Shoot(const Player& me);
    // Holds Shoot for `secondsOfShot`, again and again, with a pause after each shot.
    void ShootByHabit();

    TestClient& m_client;
    ScriptedPerson m_person;
    bool m_isPressing = false;
    double m_pressed = 0, m_letGo = 0;  // when he last pressed and released Shoot
};

}  // namespace hc
