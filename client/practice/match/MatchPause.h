// Holds the match until the player presses a button. No turn comes meanwhile, so the command goes straight to the
// in-process server.
#pragma once

#include <functional>
#include <vector>

#include "base/Event.h"
#include "matchcore/terms/Command.h"

namespace hc {

class MatchView;

class MatchPause {
public:
    // Any of these commands will do. False when no button offers one: then nothing is held.
    bool UntilPressed(MatchView& view, const std::vector<Command>& commands, std::function<void()> onPress = {});
    void Resume();

private:
    std::vector<Subscription> m_presses;
};

}  // namespace hc
