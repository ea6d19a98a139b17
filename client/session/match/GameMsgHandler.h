// Passes each message of the game server to its handler; the table is in GameMsgHandler.cpp. NetworkManager owns the
// only instance. The table contains no messages that only clients send. In an offline match, the in-process server
// reads these from the loop-back link. If a game server sends one, it is dropped.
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
