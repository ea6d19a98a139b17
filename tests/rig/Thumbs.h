// Two thumbs on the controller of a match: the left one on the stick, the right one on a button. They touch the screen
// and nothing else, and find a button as a person does, by its icon. What they do is felt with the next frame.
//
// A player with only one finger leaves the stick for a button, and needs a moment to get from one to the other.
#pragma once

#include "matchcore/terms/Command.h"
#include "stage/maths/Vector.h"

namespace hc {

class SceneObject;
class TestClient;

class Thumbs {
public:
    explicit Thumbs(TestClient& client) : m_client(client) {}

    // Pushes the stick to its rim, towards that side of the screen; zero lets go. The first frame is for landing.
    void Push(Vector2 direction);
    // Holds the button that shows this command; None lets go. False while no button shows it.
    bool Hold(Command command);
    void LetGo();
    Command held() const { return m_held; }

    // None while no button shows it.
    static SceneObject* ButtonFor(Command command);

private:
    bool hasOneFinger() const;

    TestClient& m_client;
    bool m_isOnStick = false;
    Command m_held = Command::None;
    double m_leftStick = 0, m_wantedButton = 0;  // when, for the last time
};

}  // namespace hc
