// Invitations from other players to their rooms. They wait until the player is in the hall and has read the tips of its
// guide. Those that arrive while he is busy with a match are dropped. Only the oldest is shown. His answer to it also
// removes the others.
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "base/Event.h"
#include "base/Routine.h"
#include "schema/Namespaces.h"
#include "schema/msg/Rooms.h"

namespace hc {

class Pack;

class RoomInvitations {
public:
    RoomInvitations();
    ~RoomInvitations() { m_waiting.Stop(); }

    void RoomActionHandler(const Pack& pack);
    void JoinRoomHandler(const Pack& pack);

    bool empty() const { return m_invitesList.empty(); }
    void Clear() { m_invitesList.clear(); }
    // Call this when the player logs out. Removes all invitations. If he has accepted one, also stops waiting for the
    // platform's answer.
    void Forget();
    // Call this when a match is announced. Works like Forget(), because an open popup disappears with the hall. But
    // invitations that the player hasn't seen yet wait for the end of the match.
    void OnMatchAnnounced();

private:
    // Returns false if the queue is full. A host's new invitation replaces her earlier one, whose room may be closed.
    bool Add(const msg::RoomActionResp& invitation);
    void PopupNext();
    void Accept(const msg::RoomActionResp& invitation);
    void StopJoining();
    Routine ShowWhenHeCanSee();

    std::deque<msg::RoomActionResp> m_invitesList;
    RoutineHandle m_waiting;
    std::optional<std::string> m_joining;  // the room whose invitation the player has accepted, until the answer
    Subscription m_reentry;
};

}  // namespace hc
