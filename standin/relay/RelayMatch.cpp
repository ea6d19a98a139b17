#include "standin/relay/RelayMatch.h"

#include <algorithm>
#include <utility>

#include "base/Find.h"

namespace hc::standin {

namespace {

constexpr size_t kTurnsPerAnswer = 1500;
constexpr int32_t kGone = 1, kBack = 2;
// If the server falls behind by more than this, it doesn't create all overdue turns at once. The match then continues
// with the next turn number, as if it had been paused.
constexpr auto kLongestLag = std::chrono::seconds(1);

}  // namespace

RelayMatch::RelayMatch(const std::vector<Ticket>& tickets, Clock::Duration turnLength) : m_turnLength(turnLength) {
    for (const Ticket& ticket : tickets) m_seats.push_back({.ticket = ticket});
}

// ---- connections

const Ticket* RelayMatch::TicketOf(PlayerId player) const {
    const Seat* seat = FindIf(m_seats, [&](const Seat& each) { return each.ticket.player == player; });
    return seat ? &seat->ticket : nullptr;
}

RelayMatch::Seat* RelayMatch::SeatOf(const Line& line) {
    return FindBy(m_seats, &Seat::line, &line);
}

void RelayMatch::Enter(Line& line) {
    Seat& seat = *FindIf(m_seats, [&](const Seat& each) { return each.ticket.player == line.player; });
    if (seat.line && seat.line != &line) {
        seat.line->HangUp();
        Leave(*seat.line);
    }
    seat.line = &line;
}

void RelayMatch::Leave(const Line& line) {
    Seat* seat = SeatOf(line);
    if (!seat) return;
    seat->line = nullptr;
    seat->wanted = 0;
    seat->isLive = false;
    seat->input.Change({InputDirection::None, Command::None});
}

void RelayMatch::HangUpOnAll() {
    for (const Seat& seat : m_seats) {
        if (seat.line) seat.line->HangUp();
    }
}

bool RelayMatch::HasHeard(PlayerId player, Clock::Duration since) const {
    return std::ranges::any_of(m_seats, [&](const Seat& seat) {
        return seat.ticket.player == player && seat.line && seat.line->lastHeard() > since;
    });
}

// ---- what clients send

void RelayMatch::OnPack(const Line& line, const Pack& pack) {
    Seat* seat = SeatOf(line);
    if (!seat) return;
    switch (pack.MessageID) {
        case msg::MsgID::ClientInputID:
            return seat->input.Change(TurnInput::Unpack(pack.Deserialize<msg::ClientInput>().input));
        case msg::MsgID::NextPlayFrameID:
            seat->wanted = std::max(pack.Deserialize<msg::NextPlayFrame>().next_frame_num, 1u);
            seat->isLive = false;
            seat->enteredAt = static_cast<uint32_t>(m_turns.size());
            return CatchUp(*seat);
        case msg::MsgID::CheckFrameSyncID:
            return ShareDigest(*seat, pack.Deserialize<msg::CheckFrameSync>());
        default:
            return;
    }
}

void RelayMatch::CatchUp(Seat& seat) {
    if (seat.wanted == 0 || seat.wanted > m_turns.size()) return;
    const auto first = m_turns.begin() + (std::exchange(seat.wanted, 0) - 1);
    const auto end = first + std::min<ptrdiff_t>(m_turns.end() - first, kTurnsPerAnswer);
    seat.isLive = end == m_turns.end();
    const msg::ErrorID result = seat.isLive ? msg::ErrorID::SUCCESS : msg::ErrorID::GAME_NEXT_CONTINUE;
    seat.line->Send(msg::MsgID::NextPlayFrameRespID,
                    msg::NextPlayFrameResp{.result = Code(result), .frames = msg::PlayFrame{.frames = {first, end}}});
}

// Sends a client's digest of the match state after a turn to all clients. They compare the digests themselves, to
// detect a desync. If the turn is from before this client last requested turns, the client also gets the digests that
// the others have already sent for it: until then, it may not have had a match that could receive them.
void RelayMatch::ShareDigest(const Seat& seat, const msg::CheckFrameSync& check) {
    if (check.frame_no > m_turns.size()) return;
    const auto tell = [&](const Seat& to, uint32_t index, uint32_t digest) {
        to.line->Send(msg::MsgID::BroadcastFrameSyncID,
                      msg::BroadcastFrameSync{.index = index, .frame_no = check.frame_no, .frame_digest = digest});
    };
    Digests& digests = m_digests[check.frame_no];
    const bool isNew = digests.emplace(IndexOf(seat), check.frame_digest).second;
    tell(seat, IndexOf(seat), check.frame_digest);
    for (const Seat& other : m_seats) {
        if (&other == &seat) continue;
        if (other.line && isNew) tell(other, IndexOf(seat), check.frame_digest);
        const auto said = digests.find(IndexOf(other));
        if (said != digests.end() && check.frame_no <= seat.enteredAt) tell(seat, said->first, said->second);
    }
}

// ---- turns

void RelayMatch::Start() {
    if (!m_nextTurn) m_nextTurn = Clock::Now();
}

std::optional<Clock::Duration> RelayMatch::Update() {
    if (!m_nextTurn) return std::nullopt;
    const Clock::Duration now = Clock::Now();
    if (now - *m_nextTurn > kLongestLag) m_nextTurn = now;
    for (; *m_nextTurn <= now; *m_nextTurn += m_turnLength) MakeTurn();
    return m_nextTurn;
}

void RelayMatch::MakeTurn() {
    msg::FrameInfo& turn = m_turns.emplace_back();
    turn.frame_num = static_cast<uint32_t>(m_turns.size());
    for (Seat& seat : m_seats) {
        turn.inputs.push_back(seat.input.TakeTurn().Pack());
        if (const auto news = StateChangeOf(seat)) turn.client_states.push_back(news->Pack());
    }
    const std::string body = Encode(msg::PlayFrame{.frames = {turn}});
    for (Seat& seat : m_seats) {
        if (seat.isLive) seat.line->SendBody(msg::MsgID::PlayFrameID, body);
        CatchUp(seat);
    }
}

// Returns the player's new connection state if he has disconnected or come back since the last report, and marks it as
// reported. Otherwise returns nullopt. A player counts as back only when he has received all turns.
std::optional<TurnClientState> RelayMatch::StateChangeOf(Seat& seat) const {
    const bool isGone = seat.isReportedGone ? !seat.isLive : !seat.line;
    if (std::exchange(seat.isReportedGone, isGone) == isGone) return std::nullopt;
    return TurnClientState{static_cast<int32_t>(IndexOf(seat)), isGone ? kGone : kBack};
}

}  // namespace hc::standin
