// The server through which persons play with each other. The platform opens a match here and hands each of them a
// ticket; to a client every match is a server of its own, whose id is the match's.
#pragma once

#include <map>

#include "standin/relay/RelayMatch.h"
#include "standin/wire/Gateway.h"

namespace hc::standin {

class Relay : public Gateway {
public:
    // Gives the match's id, which is never 0.
    uint32_t Open(const std::vector<Ticket>& tickets, Clock::Duration turnLength);
    RelayMatch& match(uint32_t id) { return m_matches.at(id); }
    void Close(uint32_t id);

    // Makes the turns that are due, and tells how long it is until the next.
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
