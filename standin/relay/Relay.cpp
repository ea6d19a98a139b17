/*
 * Keeps the open matches by ID and directs each line's packs to the match that the line names as
 * its server. A match is opened with the players' tickets, then started and finally closed; these
 * calls take the thread's lock, as they may come from the platform's thread. A player enters with
 * the session from his ticket, and the end of his line counts as leaving.
 */
#include "standin/relay/Relay.h"

#include <algorithm>

#include "schema/msg/MatchEntry.h"
#include "standin/accounts/Secrets.h"
#include "standin/wire/ServerThread.h"

namespace hc::standin {

// IDs count upwards and aren't reused after `Close`, so a late pack for a closed match can't reach
// a newer one.
uint32_t Relay::Open(const std::vector<Ticket>& tickets, Clock::Duration turnLength) {
    const auto lock = m_thread.Lock();
    m_matches.try_emplace(++m_lastId, tickets, turnLength);
    return m_lastId;
}

// The ID must belong to an open match, since `at` throws otherwise.
void Relay::Start(uint32_t id) {
    const auto lock = m_thread.Lock();
    m_matches.at(id).Start();
}

bool Relay::HasHeard(uint32_t id, PlayerId player, Clock::Duration since) {
    const auto lock = m_thread.Lock();
    return m_matches.at(id).HasHeard(player, since);
}

void Relay::Close(uint32_t id) {
    const auto lock = m_thread.Lock();
    // The match must hang up while it still exists.
    m_matches.at(id).HangUpOnAll();
    m_matches.erase(id);
}

RelayMatch* Relay::Find(uint32_t id) {
    const auto at = m_matches.find(id);
    return at == m_matches.end() ? nullptr : &at->second;
}

Clock::Duration Relay::Update() {
    // The platform's thread starts a match without waking this one, and lost datagrams must be sent again soon.
    Clock::Duration next = Clock::Now() + std::chrono::milliseconds(m_matches.empty() ? 1000 : 20);
    // Returns the time until the earliest deadline: at most 20 ms with matches, 1 s without.
    for (auto& [id, each] : m_matches) next = std::min(next, each.Update().value_or(next));
    return next - Clock::Now();
}

std::optional<uint32_t> Relay::KeyFor(PlayerId player, uint32_t server) {
    const RelayMatch* wanted = Find(server);
    const Ticket* ticket = wanted ? wanted->TicketOf(player) : nullptr;
    return ticket ? std::optional(ticket->key) : std::nullopt;
}

void Relay::Serve(Line& line, const Pack& pack) {
    if (pack.MessageID == msg::MsgID::EnterGameSrvID) return Enter(line, pack);
    // Packs for a match that is already closed are dropped.
    if (RelayMatch* his = Find(line.server)) his->OnPack(line, pack);
}

// Every refusal is reported as LOGIN_GAME_OVER. Clients then give up, but would continue after most other codes.
void Relay::Enter(Line& line, const Pack& pack) {
    const auto request = pack.Deserialize<msg::EnterGameSrv>();
    msg::EnterGameSrvResp answer{.acc_id = std::to_string(line.player)};
    RelayMatch* his = Find(line.server);
    if (his && Secrets::AreEqual(request.session.value_or(""), his->TicketOf(line.player)->session)) {
        LetIn(line);
        his->Enter(line);
    } else {
        answer.result = Code(msg::ErrorID::LOGIN_GAME_OVER);
    }
    line.Send(msg::MsgID::EnterGameSrvRespID, answer);
}

void Relay::OnEnded(Line& line) {
    if (RelayMatch* his = Find(line.server)) his->Leave(line);
}

}  // namespace hc::standin
