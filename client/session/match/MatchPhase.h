// The phases of a match, and how long it waits in each. A phase waits for one thing, mostly from a server, which may
// refuse, fall silent or lose a message. So most phases have a time-out, in the table in MatchPhase.cpp. The README of
// `client/session` has the state diagram.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/EnumNames.h"
#include "client/net/IClientSocket.h"

namespace hc {

// The phases, in the order in which a match passes through them.
enum class MatchPhase {
    none,
    granted,     // requested by the player; waits until the platform announces the match
    preparing,   // roles are being chosen; waits until the platform announces the match
    returning,   // the platform is connected again; waits until it announces our match again, or sends its result
    entering,    // announced; waits until the game server lets us in
    joining,     // let in; waits until the player is in the hall, where a match can be created
    loading,     // created; waits until the presenter has loaded the match
    beginning,   // loaded; waits until the server begins the match
    catchingUp,  // running; waits for the turns that are missing
    playing,     // running; waits for the next turn
    dismissed,   // the game server has sent us away; waits until the platform says how the match ended
    reporting,   // over; waits until the platform responds to the match's result
    failed,      // can't continue; waits until the player has read why
    answered,    // the platform has said how the match ended
};
HC_ENUM_NAMES(MatchPhase, none, granted, preparing, returning, entering, joining, loading, beginning, catchingUp,
              playing, dismissed, reporting, failed, answered)

class MatchProgress {
public:
    MatchPhase phase() const { return m_phase; }
    // Returns true if the match gets further than it has ever been, or if the phase is `none`. Earlier time-outs and
    // message boxes are then out of date.
    bool set_phase(MatchPhase phase);
    // Call this when turns arrive, which doesn't change the phase. Restarts the time-out, and resets timeouts().
    void ResetTimeout();
    // Restarts the time-out, and extends it by these seconds.
    void Postpone(float seconds) { m_elapsed = -seconds; }
    // Restarts the time-out if the phase waits for this server, but keeps what is left of an extension.
    void RestartTimeout(NetworkConnType server);
    // Call this once a frame with the frame's length, unless the time-out is paused. Returns true at a time-out. The
    // caller should then repeat its request or, if isHopeless(), give up. `isHeldBack` means that a message has
    // arrived, but can't be handled until a scene or match has loaded. Then the time-out of `loading` applies.
    bool AdvanceTimeout(float seconds, bool isHeldBack);

    int32_t timeouts() const { return m_timeouts; }  // time-outs since the last progress
    bool isHopeless() const;
    bool hasPlayed() const;                   // whether the match is running, or a reconnection is re-entering it
    std::string_view failureTextKey() const;  // key of the text to show when giving up; may be empty

private:
    MatchPhase m_phase = MatchPhase::none;
    MatchPhase m_furthest = MatchPhase::none;
    float m_elapsed = 0;
    int32_t m_timeouts = 0;
};

}  // namespace hc
