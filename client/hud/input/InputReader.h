// Turns a person's touches into the input of the match. Each frame it lists the commands that are valid now, and the
// controller shows them on its buttons. Then it reduces stick and buttons to one direction and one command. It sends
// this pair to the game server whenever it differs from the last pair sent.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/Directions.h"
#include "matchcore/terms/MatchStateType.h"
#include "stage/maths/Vector.h"

namespace hc {

class GameMatch;
class MatchView;
class Player;
class UController;

class InputReader : public Singleton<InputReader> {
public:
    // Call this after InputManager::Update(). Does nothing if `match` or `view` is nullptr.
    void Update(GameMatch* match, MatchView* view);
    // Forgets the player and his valid commands.
    void Reset();

    // Whether input is read. Disabling it releases stick and buttons immediately.
    bool enabled() const { return m_isEnabled; }
    void set_enabled(bool enabled);

    // Returns the stick's direction in sectors of 15 degrees: 1 is the first one clockwise from straight up. Returns
    // None for a stick at rest.
    static InputDirection ConvertToDirection(float horizontal, float vertical);
    static InputDirection ConvertToDirection(Vector2 stick) { return ConvertToDirection(stick.x, stick.y); }

    // Returns whether a phase of the match is a cutscene, during which the controls can't be seen.
    static bool HidesControls(MatchStateType state);

    Player* player = nullptr;  // the player whom the local account controls
    std::vector<Command> validCmdList;
    // Set one of these to send its command once.
    bool screenTouched = false;
    bool endShowRule = false;

    // The last direction and command that were sent to the current game server.
    InputDirection curDir = InputDirection::None;
    Command curCmd = Command::None;
    Event<InputDirection, Command> onSent;  // raised when a new direction or command was sent

private:
    Command ChooseCommand(const UController* controller) const;
    Command DropEarlyPass(Command wanted) const;
    Command LetBoxoutEnd(Command wanted, double turn);
    bool Send(InputDirection direction, Command command);

    bool m_isEnabled = true;
    // Time in seconds until which no new command is sent. After that, `m_next` is sent, unless it is None.
    double m_staysUntil = 0;
    Command m_next = Command::None;
    uint32_t m_enterCount = 0;  // value of MatchMsgCenter::enterCount() when curDir and curCmd were sent
};

// Reads the input of the current frame. Call this before the network is updated. Both pointers may be nullptr. While a
// UIForm is open over the match, stick and buttons count as released.
void ReadMatchInput(GameMatch* match, MatchView* view);

}  // namespace hc
