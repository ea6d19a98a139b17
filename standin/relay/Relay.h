// The relay: the game server of matches between people. The platform opens each match here, and gives its players a
// ticket. For a client every match is a separate server, whose id is that of the match.
//
// The relay has its own thread. The platform's thread sometimes waits for the disk, which must not delay a turn.
#pragma once

#include <map>

#include "standin/relay/RelayMatch.h"
#include "standin/wire/Gateway.h"

namespace hc::standin {

class ServerThread;

class Relay : public Gateway {
public:
    explicit Relay(ServerThread& thread) : m_thread(thread) {}

    // --- Any thread may call these, except the relay's own.

    // Returns the match's id, which is never 0.
    uint32_t Open(const std::vector<Ticket>& tickets, Clock::Duration turnLength);
    void Start(uint32_t id);
    // Returns whether the player is connected, and has sent something after this time.
    bool HasHeard(uint32_t id, PlayerId player, Clock::Duration since);
    void Close(uint32_t id);

    // --- Only the relay's thread calls these.

    // Creates and sends the lockstep turns that are due in all matches. Returns the time until the next call.
    Clock::Duration Update();
    void OnEnded(Line& line) override;

private:
    std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) override;
    void Serve(Line& line, const Pack& pack) override;
    void Enter(Line& line, const Pack& pack);
    RelayMatch* Find(uint32_t id);

    ServerThread& m_thread;
    std::map<uint32_t, RelayMatch> m_matches;
    uint32_t m_lastId = 100;
};

}  // namespace hc::standin
