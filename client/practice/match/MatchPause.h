// Pauses the match until the player presses a button. The in-process game server runs no simulation turns during the
// pause, so the button's command is passed to it directly.
#pragma once

#include <functional>
#include <vector>

#include "base/Event.h"
#include "matchcore/terms/Command.h"

namespace hc {

class MatchView;

class MatchPause {
public:
    // Pauses until a button with one of these commands is pressed. If the player holds it already, and doesn't let go,
    // that counts as a press once he has had time to read. If no such button exists, returns false and doesn't pause.
    bool UntilPressed(MatchView& view, const std::vector<Command>& commands, std::function<void()> onPress = {});
    void Resume();
    bool isWaiting() const { return !m_presses.empty(); }

private:
    std::vector<Subscription> m_presses;
};

}  // namespace hc
