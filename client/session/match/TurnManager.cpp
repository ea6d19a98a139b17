/*
 * Checks arriving turns for gaps, queues them and hands them out one at a time in order.
 */
#include "client/session/match/TurnManager.h"

#include <limits>

#include "base/Debug.h"

namespace hc {

void TurnManager::NewTurn(std::span<const core::FrameInfo> frames) {
    for (const core::FrameInfo& frame : frames) {
        // The first turn may have any number, but the match counts its turns in 31 bits.
        const bool isNext = !m_lastTurnID || frame.frame_num == static_cast<uint32_t>(*m_lastTurnID) + 1;
        // Excluding the largest 31-bit number also keeps the addition in NextTurn() from
        // overflowing. After turn 7, a batch of 7, 8 and 9 loses only the repeated 7.
        if (!isNext || frame.frame_num >= std::numeric_limits<int32_t>::max()) {
            Debug::LogWarningFormat("Turn uncontinious. Last:{0} New:{1}", curServerTurnID(), frame.frame_num);
            continue;
        }
        const TurnInfo turn = TurnInfo::Unpack(frame);
        m_turnQ.push_back(turn);
        m_lastTurnID = turn.turnID;
        // Queue and last number are updated before the events, so a listener can already fetch
        // this turn.
        onNewTurn(turn);
        onNewFrame(frame);
    }
}

std::optional<TurnInfo> TurnManager::NextTurn() {
    if (m_turnQ.empty()) return std::nullopt;
    TurnInfo turn = std::move(m_turnQ.front());
    m_turnQ.pop_front();
    Debug::AssertFormat(turn.turnID == m_curExecTurnID + 1, "{0} != {1} + 1, Impossible!", turn.turnID,
                        m_curExecTurnID);
    m_curExecTurnID = turn.turnID;
    return turn;
}

}  // namespace hc
