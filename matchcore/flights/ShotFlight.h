// One shot's way along a flight of the table: the constant path, and the place where the ball really left the hand.
// The ball holds one by value; a copy is a flight of its own, which is how the ball's view replays it.
#pragma once

#include "matchcore/flights/ShootSolution.h"

namespace hc {

class ShotFlight {
public:
    ShotFlight() = default;
    // Starts where the flight was computed to start, until somebody writes m_vStartPos. Null is no flight.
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
