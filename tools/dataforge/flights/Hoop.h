// A ball thrown at a real hoop: it falls freely, springs off the ring and the board, and goes in or doesn't. All in
// the match's fixed-point numbers, so that the same throw gives the same flight on every machine.
#pragma once

#include <vector>

#include "matchcore/flights/ShootSimulation.h"

namespace hc {

struct Throw {
    enum class End {
        Clean,     // in, without a touch
        Bounced,   // in, after the ring or the board
        Missed,    // out, after at least one touch
        Airball,   // out, without a touch
        Unusable,  // stuck on the ring, or over, under or beside the board
    };

    bool touchedBoard = false;
    bool touchedBoardFirst = false;
    End end = End::Unusable;
    std::vector<ShootSolution::SShootCurve> curves;
    // At the last touch of a miss; just below the ring of a hit, with what the net leaves of the speed.
    IM::Vector3 finalPos;
    IM::Vector3 finalVel;
};

class Hoop {
public:
    Hoop();

    Throw ThrowBall(const IM::Vector3& from, const IM::Vector3& velocity) const;
    // The velocity with which a ball is at `to` after a time.
    IM::Vector3 VelocityTo(const IM::Vector3& from, const IM::Vector3& to, IM::Number time) const;
    // How long a ball flies from one height over a highest one down to another; roughly.
    IM::Number TimeOver(IM::Number from, IM::Number top, IM::Number to) const;
    // What the net leaves of the speed of a ball that went in.
    static IM::Vector3 SlowedByNet(const IM::Vector3& velocity);
    // The highest point of a free ball, and where it comes down on the floor.
    IM::Number Peak(const IM::Vector3& position, const IM::Vector3& velocity) const;
    IM::Vector3 Landing(const IM::Vector3& position, const IM::Vector3& velocity) const;
    ShootSolution::SShootCurve FreeFall(const IM::Vector3& position, const IM::Vector3& velocity) const;

    // The court's basket, as the match builds it.
    static constexpr IM::Vector3 RIM = {IM::Number::zero, IM::Number::Parts(3, 100), IM::Number::Parts(12, 800)};
    static constexpr IM::Number RING_RADIUS = IM::Number::Parts(0, 472) * IM::Number::half;
    static constexpr IM::Number BALL_RADIUS = IM::Number::Parts(0, 123);
    static constexpr IM::Number BOARD_FACE = RIM.z + IM::Number::Parts(0, 300);

private:
    ShootSimulation m_physics;
};

}  // namespace hc
