// How far a match has come, and how long it waits there. Each phase waits for one thing. Most of those come from a server,
// which may refuse, fall silent or lose a message; so each has its patience, in the table of MatchPhase.cpp. The README of
// the session draws the way through them.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/EnumNames.h"

namespace hc {

// In the order in which a match goes through them.
enum class MatchPhase {
    none,
    granted,     // asked for, and the player waits: the platform should announce the match
    preparing,   // the same, while roles are being chosen
    returning,   // a lost line is whole again: the platform should announce our match anew
    entering,    // announced: the game server should let us in
    joining,     // let in: the player should come to the hall, where a match can be made
    loading,     // made: the presenter loads it
    beginning,   // loaded: its server should begin it
    catchingUp,  // the game server should send the turns that are missing
    playing,     // the next turn should come
    dismissed,   // the game server has hung up: the platform should say how the match ended
    reporting,   // over: the platform should take the result
    hopeless,    // there is no way on: the player should read why, and go
    answered,    // the platform has said how the match ended
};
HC_ENUM_NAMES(MatchPhase, none, granted, preparing, returning, entering, joining, loading, beginning, catchingUp,
              playing, dismissed, reporting, hopeless, answered)

class MatchProgress {
public:
    MatchPhase phase() const { return m_phase; }
    // True when the match is further than ever, or gone: whatever was asked or told is out of date then.
    bool set_phase(MatchPhase phase);
    // What the phase waits for keeps coming.
    void NoteNews();
    // The wait begins so many seconds later.
    void Postpone(float seconds) { m_silence = -seconds; }
    // So many more seconds have passed without it. When that makes it too many, it is time to ask again; or, once asking
    // has not helped, to give up. What has come, and is held back by something that loads, may take as long as a load.
    bool IsOverdue(float seconds, bool isHeldBack);

    int32_t asked() const { return m_asked; }  // with this time, since the match last went forward
    bool isHopeless() const;
    bool hasPlayed() const;              // and would play on, if the game server answered
    std::string_view lastWords() const;  // the key of what to tell then; empty: nothing

private:
    MatchPhase m_phase = MatchPhase::none;
    MatchPhase m_furthest = MatchPhase::none;
    float m_silence = 0;
    int32_t m_asked = 0;
};

}  // namespace hc
