// The flight of a single shot: a constant path from the table, and the position at which the ball really left the hand.
// Copies are independent of each other, so the ball's view can replay a shot with its own copy.
#pragma once

#include "matchcore/flights/ShootSolution.h"

namespace hc {

class ShotFlight {
public:
    ShotFlight() = default;
    // Sets m_vStartPos to the start position for which the path was computed. `nullptr` means no flight.
    explicit ShotFlight(const ShootSolution* solution)
        : m_vStartPos(solution ? solution->m_vInitPos : IM::Vector3()), m_solution(solution) {}

    explicit operator bool() const { return m_solution != nullptr; }
    const ShootSolution* get() const { return m_solution; }
    const ShootSolution* operator->() const { return m_solution; }

    std::optional<IM::Vector3> GetPosition(IM::Number fTimeElapsed) const {
        return m_solution ? m_solution->GetPosition(fTimeElapsed, m_vStartPos) : std::nullopt;
    }
    std::optional<ShootEvent> GetEvent(IM::Number fTimeStart, IM::Number fTimeEnd, int32_t iIter) const {
        return m_solution ? m_solution->GetEvent(fTimeStart, fTimeEnd, iIter) : std::nullopt;
    }

    IM::Vector3 m_vStartPos;

private:
    const ShootSolution* m_solution = nullptr;
};

}  // namespace hc
