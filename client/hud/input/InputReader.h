// Where a person's fingers become the input of the match. Each frame it lists the commands that his player may give
// now, which the controller shows on its buttons, and reduces stick and buttons to one direction and one command. That
// pair goes to the game server whenever it differs from the last one that went out.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/Directions.h"
#include "stage/maths/Vector.h"

namespace hc {

class GameMatch;
class MatchView;
class Player;
class UController;

class InputReader : public Singleton<InputReader> {
public:
    // After InputManager::Update. Does nothing without either.
    void Update(GameMatch* match, MatchView* view);
    // Forgets the player and what he may do.
    void Reset();

    // Switching it off lets go of everything, at once.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);

    // 1 for the first 15 degrees clockwise from straight up, and so on; None for a stick at rest.
    static InputDirection ConvertToDirection(float horizontal, float vertical);
    static InputDirection ConvertToDirection(Vector2 stick) { return ConvertToDirection(stick.x, stick.y); }

    Player* player = nullptr;  // whom the local account controls
    std::vector<Command> validCmdList;
    // Each becomes the command of one frame.
    bool screenTouched = false;
    bool endShowRule = false;

    // The last pair that went out to the game server which we are on now.
    InputDirection curDir = InputDirection::None;
    Command curCmd = Command::None;
    Event<InputDirection, Command> onSent;

private:
    Command ChooseCommand(const UController* controller) const;
    Command TimePass(Command wanted) const;
    Command LetBoxoutEnd(Command wanted, double turn);
    bool Send(InputDirection direction, Command command);

    bool m_isEnabled = true;
    // Until then the command that has gone out stays, and the next one waits.
    double m_staysUntil = 0;
    Command m_next = Command::None;
    uint32_t m_entry = 0;  // whose server knows that pair
};

// The frame's input step, before the network's: both may be none. An open form takes stick and buttons away.
void ReadMatchInput(GameMatch* match, MatchView* view);

}  // namespace hc
