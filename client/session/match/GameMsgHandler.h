// What the game link says, and who takes it. The network manager owns the one handler. What only a client may say is
// not in this table: the in-process server reads that from the loop-back link, and from a relay it is dropped.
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
