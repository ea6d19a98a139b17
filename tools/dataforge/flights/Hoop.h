// Simulates a ball that is thrown at a hoop: it falls freely, bounces off the ring and the board, and goes in or
// doesn't. Everything is computed with the match's fixed-point numbers, so the same throw gives the same flight on
// every machine.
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
        Unusable,  // looks unnatural, or the ball gets over, under or beside the board
    };

    bool touchedBoard = false;
    bool touchedBoardFirst = false;
    End end = End::Unusable;
    std::vector<ShootSolution::SShootCurve> curves;
    // The ball's last position and velocity. For a miss: just after the ball's last touch. For a ball that goes in:
    // just below the ring, after the net has slowed the ball.
    IM::Vector3 finalPos;
    IM::Vector3 finalVel;
};

class Hoop {
public:
    Hoop();

    Throw ThrowBall(const IM::Vector3& from, const IM::Vector3& velocity) const;
    // Returns the velocity that a ball needs at `from` to reach `to` after `time` seconds.
    IM::Vector3 VelocityTo(const IM::Vector3& from, const IM::Vector3& to, IM::Number time) const;
    // Returns roughly how long a ball flies from one height up to its peak and down to another height.
    IM::Number FlightTime(IM::Number from, IM::Number top, IM::Number to) const;
    // Returns the velocity of a ball that went in, after the net has slowed it.
    static IM::Vector3 SlowedByNet(const IM::Vector3& velocity);
    // These return, for a ball in free fall, the height of its peak, the point where it lands on the floor, and its
    // parabola.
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
