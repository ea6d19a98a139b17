// Passes each message of the platform to its handler. The table in PlatMsgHandler.cpp maps messages to functions, and
// each topic has a file of functions. These functions change the account, and then notify the screens. NetworkManager
// owns the only instance. If only one module needs a message, it registers its own handler with Links.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Event.h"

namespace hc {

class Pack;
class RoomInvitations;

class PlatMsgHandler {
public:
    PlatMsgHandler();
    ~PlatMsgHandler();

    bool InvitePoolNotEmpty() const;

    // Call this when the client requests the account from the platform. Drops the messages that still wait from an
    // earlier connection, because the response includes their changes.
    void OnEntryAsked() { m_deferredMessages.clear(); }
    // Call this when the account has been filled from the platform's response. Handles the messages about the account
    // that have arrived since the request. If they had been handled earlier, the response would have overwritten their
    // changes. Scripts also receive these messages only now, because they read the changed account.
    void OnAccountFilled();
    // Drops waiting messages and invitations, which aren't meant for the next player.
    void OnLogout();

private:
    using Handle = std::function<void(const std::shared_ptr<Pack>&)>;

    struct DeferredMessage {
        std::shared_ptr<Pack> pack;
        bool isOlder = false;  // whether the platform sent it before the account, which then includes new goods
    };

    std::unique_ptr<RoomInvitations> m_invitations;
    std::vector<DeferredMessage> m_deferredMessages;
    bool m_isOlder = false;  // DeferredMessage::isOlder of the message that is being handled
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
