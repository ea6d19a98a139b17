// The turns of one match that have arrived and wait to be played. Turns are numbered without gaps. A turn that doesn't
// follow the last one is dropped, and the match waits until the missing turn arrives.
#pragma once

#include <deque>
#include <optional>
#include <span>

#include "base/Event.h"
#include "matchcore/terms/TurnInfo.h"

namespace hc {

class TurnManager {
public:
    void NewTurn(std::span<const core::FrameInfo> frames);
    // Removes and returns the oldest waiting turn; nullopt if there is none.
    std::optional<TurnInfo> NextTurn();

    int32_t curExecTurnID() const { return m_curExecTurnID; }  // the last turn that NextTurn() has returned
    int32_t curServerTurnID() const { return m_lastTurnID.value_or(0); }

    // These two events are raised for each accepted turn, in this order.
    Event<const TurnInfo&> onNewTurn;
    Event<const core::FrameInfo&> onNewFrame;

    bool hasLoggedGap = false;  // whether a gap between this match's turns was logged

private:
    std::deque<TurnInfo> m_turnQ;
    std::optional<int32_t> m_lastTurnID;  // the last turn that was accepted
    int32_t m_curExecTurnID = 0;
};

}  // namespace hc
