// The turns of one match that have arrived and wait to be played. Turns are numbered without gaps: one that doesn't
// follow the last is dropped, and the match waits until the missing one comes.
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
    // The oldest that was not played yet.
    std::optional<TurnInfo> NextTurn();

    int32_t curExecTurnID() const { return m_curExecTurnID; }  // last one handed out
    int32_t curServerTurnID() const { return m_lastTurnID.value_or(0); }

    // For each turn that was accepted, in this order.
    Event<const TurnInfo&> onNewTurn;
    Event<const core::FrameInfo&> onNewFrame;

private:
    std::deque<TurnInfo> m_turnQ;
    std::optional<int32_t> m_lastTurnID;  // last one accepted
    int32_t m_curExecTurnID = 0;
};

}  // namespace hc
