// The turns of one match between persons. It knows nothing of basketball: by its own clock it puts what each person holds
// into a numbered turn, sends that to all, and keeps it for those who come late.
//
// A client first asks for the turns that it lacks. Only when an answer has brought it up to date do live turns follow, so
// it never sees a gap; and a request for a turn that isn't made yet waits for it, so no answer is empty.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "matchcore/terms/HeldInput.h"
#include "schema/msg/MatchTurns.h"
#include "standin/wire/Line.h"

namespace hc::standin {

// What lets a person in.
struct Ticket {
    PlayerId player = 0;
    std::string session;
    uint32_t key = 0;
};

class RelayMatch {
public:
    // In the order of the match's account slots.
    RelayMatch(const std::vector<Ticket>& tickets, Clock::Duration turnLength);

    const Ticket* TicketOf(PlayerId player) const;
    // In place of the line that he had.
    void Enter(Line& line);
    void Leave(const Line& line);
    void Hear(const Line& line, const Pack& pack);
    void HangUpOnAll();

    // The first turn is due at once.
    void Start();
    // Makes the turns that are due, and tells when the next one is. None before the start.
    std::optional<Clock::Duration> Update();
    bool IsOnline(PlayerId player) const;
    bool isDeserted() const;

private:
    struct Seat {
        Ticket ticket;
        Line* line = nullptr;
        HeldInput input{};
        uint32_t wanted = 0;      // the first turn of a request that waits
        bool isLive = false;      // has all turns so far
        bool isToldGone = false;  // as the turns say
        uint32_t enteredAt = 0;   // turns until then
    };
    using Digests = std::map<uint32_t, uint32_t>;  // by seat

    Seat* SeatOf(const Line& line);
    uint32_t IndexOf(const Seat& seat) const { return static_cast<uint32_t>(&seat - m_seats.data()); }
    void MakeTurn();
    std::optional<TurnClientState> NewsOf(Seat& seat) const;
    void CatchUp(Seat& seat);
    void ShareDigest(const Seat& seat, const msg::CheckFrameSync& check);

    const Clock::Duration m_turnLength;
    std::vector<Seat> m_seats;
    std::vector<msg::FrameInfo> m_turns;
    std::map<uint32_t, Digests> m_digests;  // by turn
    std::optional<Clock::Duration> m_nextTurn;
};

}  // namespace hc::standin
