// Relays one match between people, in deterministic lockstep. At a fixed interval, this class collects the input of all
// players into a numbered turn, sends the turn to all clients, and keeps it for clients that connect later. The clients
// compute the match from these turns, so this class doesn't know the rules of basketball.
//
// A client first requests the turns that it lacks. It gets new turns automatically only after it has all earlier ones,
// so it never misses a turn. If a client requests a turn that doesn't exist yet, the response is sent when the turn is
// created.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "matchcore/terms/HeldInput.h"
#include "schema/msg/MatchTurns.h"
#include "standin/wire/Line.h"

namespace hc::standin {

// What a player needs to enter a match: his session, and the key that obfuscates his messages.
struct Ticket {
    PlayerId player = 0;
    std::string session;
    uint32_t key = 0;
};

class RelayMatch {
public:
    // `tickets` are in the order of the match's account slots.
    RelayMatch(const std::vector<Ticket>& tickets, Clock::Duration turnLength);

    const Ticket* TicketOf(PlayerId player) const;
    // Connects a player to the match, and closes his previous connection.
    void Enter(Line& line);
    void Leave(const Line& line);
    void OnPack(const Line& line, const Pack& pack);
    void HangUpOnAll();

    // Starts the creation of lockstep turns. The first one is due immediately.
    void Start();
    // Creates and sends the lockstep turns that are due. Returns the value of Clock::Now() at which the next one is
    // due; nullopt before Start().
    std::optional<Clock::Duration> Update();
    bool HasHeard(PlayerId player, Clock::Duration since) const;

private:
    struct Seat {
        Ticket ticket;
        Line* line = nullptr;
        HeldInput input{};
        uint32_t wanted = 0;          // first turn of a pending request; 0: no request is pending
        bool isLive = false;          // has received all turns, and gets each new one
        bool isReportedGone = false;  // whether this player is disconnected, according to the turns so far
        uint32_t enteredAt = 0;       // number of turns that existed when he last requested turns
    };
    // The clients' digests of the match state after one turn, by the clients' indices in m_seats.
    using Digests = std::map<uint32_t, uint32_t>;

    Seat* SeatOf(const Line& line);
    uint32_t IndexOf(const Seat& seat) const { return static_cast<uint32_t>(&seat - m_seats.data()); }
    void MakeTurn();
    std::optional<TurnClientState> StateChangeOf(Seat& seat) const;
    void CatchUp(Seat& seat);
    void ShareDigest(const Seat& seat, const msg::CheckFrameSync& check);

    const Clock::Duration m_turnLength;
    std::vector<Seat> m_seats;
    std::vector<msg::FrameInfo> m_turns;
    std::map<uint32_t, Digests> m_digests;  // by the turn's number
    std::optional<Clock::Duration> m_nextTurn;
};

}  // namespace hc::standin
