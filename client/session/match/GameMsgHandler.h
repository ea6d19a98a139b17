// Passes each message of the game server to its handler; the table is in GameMsgHandler.cpp. NetworkManager owns the
// only instance. The table has no messages that only a client may send: the in-process server reads them from the
// loop-back link, and from a relay they are dropped.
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
