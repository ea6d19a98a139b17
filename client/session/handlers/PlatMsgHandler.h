// What the platform says, and who takes it: one table from message to function, in PlatMsgHandler.cpp. The functions
// stand in a file for each topic; each decodes, changes the account, and then tells the screens. The network manager
// owns the one handler. A room that alone cares for a message registers for it itself, with Links.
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

    // What comes between asking for an entry and the account's fill waits, or that would undo it. What an earlier line
    // has brought is in the entry.
    void OnEntryAsked() { m_news.clear(); }
    void OnAccountFilled();
    // Nothing that waits is meant for the next player.
    void OnLogout();

private:
    using Handle = std::function<void(const std::shared_ptr<Pack>&)>;

    Handle OnceFilled(Handle handle);

    std::unique_ptr<RoomInvitations> m_invitations;
    std::vector<std::function<void()>> m_news;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
