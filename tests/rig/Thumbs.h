// Simulates a player's thumbs on the controls of a match: the left one on the stick, the right one on a button. They
// only touch the screen, and find a button by its icon, as a person does. What they do takes effect in the next frame.
//
// If the player has only one finger, it leaves the stick to press a button. It needs a moment to get from one to the
// other.
#pragma once

#include "matchcore/terms/Command.h"
#include "stage/maths/Vector.h"

namespace hc {

class SceneObject;
class TestClient;

class Thumbs {
public:
    explicit Thumbs(TestClient& client) : m_client(client) {}

    // Pushes the stick to its rim, in this direction on the screen; zero releases it. In the first frame, the thumb
    // only touches the stick.
    void Push(Vector2 direction);
    // Holds the button that shows this command; None releases it. Returns false if no button shows it.
    bool Hold(Command command);
    void LetGo();
    Command held() const { return m_held; }

    // Returns the button that shows this command, or nullptr.
    static SceneObject* ButtonFor(Command command);

private:
    bool hasOneFinger() const;

    TestClient& m_client;
    bool m_isOnStick = false;
    Command m_held = Command::None;
    double m_leftStick = 0, m_wantedButton = 0;  // when he last left the stick, and last wanted a button
};

}  // namespace hc
