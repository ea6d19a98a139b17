// What the platform says, and who takes it: one table from message to function, in PlatMsgHandler.cpp. The functions
// stand in a file for each topic; each decodes, changes the account, and then tells the screens. The network manager
// owns the one handler. A room that alone cares for a message registers for it itself, with Links.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"

namespace hc {

class RoomInvitations;

class PlatMsgHandler {
public:
    PlatMsgHandler();
    ~PlatMsgHandler();

    // For the end of a loading screen: invitations that came meanwhile.
    bool InvitePoolNotEmpty() const;
    void PopupNextInviteMsg();

    RoomInvitations& invitations() const { return *m_invitations; }

private:
    std::unique_ptr<RoomInvitations> m_invitations;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
