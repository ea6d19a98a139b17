// The relay: the game server of matches between people. The platform opens each match here, and gives its players a
// ticket. For a client every match is a separate server, whose id is that of the match.
#pragma once

#include <map>

#include "standin/relay/RelayMatch.h"
#include "standin/wire/Gateway.h"

namespace hc::standin {

class Relay : public Gateway {
public:
    // Returns the match's id, which is never 0.
    uint32_t Open(const std::vector<Ticket>& tickets, Clock::Duration turnLength);
    RelayMatch& match(uint32_t id) { return m_matches.at(id); }
    void Close(uint32_t id);

    // Creates and sends the lockstep turns that are due in all matches. Returns the time until the next one, but at
    // most a second.
    Clock::Duration Update();
    void OnEnded(Line& line) override;

private:
    std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) override;
    void Serve(Line& line, const Pack& pack) override;
    void Enter(Line& line, const Pack& pack);
    RelayMatch* Find(uint32_t id);

    std::map<uint32_t, RelayMatch> m_matches;
    uint32_t m_lastId = 100;
};

}  // namespace hc::standin
