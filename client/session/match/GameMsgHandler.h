// Passes each message of the game server to its handler. The table in GameMsgHandler.cpp maps messages to functions.
// NetworkManager owns the only instance.
#pragma once

#include <vector>

#include "base/Event.h"

namespace hc {

class GameMsgHandler {
public:
    GameMsgHandler();

private:
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
