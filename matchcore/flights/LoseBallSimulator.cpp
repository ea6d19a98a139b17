/*
 * Computes where a bouncing ball is after a given time, by jumping from one ground contact to the
 * next instead of taking small time steps. DoSimulate lets the ball fall freely for the time that
 * is left. If it would end on or below the ground, ContactTime supplies the moment of contact, the
 * ball bounces there, and the loop continues with the rest of the time.
 */
#include "matchcore/flights/LoseBallSimulator.h"

#include "matchcore/flights/ShootSimulation.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Negative, because it also reverses the vertical velocity: an impact at 5 metres per second
// rebounds at 3.2.
constexpr Number kBounce = Number::Parts(0, -640);
constexpr Number kRestSpeed = Number::half;  // metres per second; a slower bounce ends the motion

// A ball in free fall.
struct Body {
    Vector3 position;
    Vector3 velocity;

    Body After(Number time, const Vector3& gravity) const {
        const Number half = time * Number::half * time;
        return {half * gravity + time * velocity + position, time * gravity + velocity};
    }
};

// Returns the time until the ball's lower edge reaches the ground. The ball must get there within `remaining` seconds.
Number ContactTime(const Body& ball, const Vector3& gravity, Number remaining) {
    Number first, second;
    MatchUtils::CalcSolutionQuadraticFunc(first, second, gravity.y * Number::half, ball.velocity.y,
                                          ball.position.y - kBallRadius);
    return second > remaining ? first : second;
}

}  // namespace

const LoseBallSimResult& LoseBallSimulator::DoSimulate(const Vector3& vecStartPos, const Vector3& vecStartVel,
                                                       Number fTimeElapsedPrev, Number fTimeElapsed) {
    LoseBallSimResult& result = m_loseBallResult;
    result.events.clear();
    const Vector3 gravity = m_simulation.gFixed * Vector3::gravity;

    Body ball = {vecStartPos, vecStartVel};
    for (Number remaining = fTimeElapsed;;) {
        const Body free = ball.After(remaining, gravity);
        if (free.position.y > kBallRadius) {
            ball = free;
            break;
        }
        const Number toContact = ContactTime(ball, gravity, remaining);
        ball = ball.After(toContact, gravity);
        const Number contactTime = toContact + (fTimeElapsed - remaining);
        // Contacts up to fTimeElapsedPrev are left out, so a caller that passes its previous time
        // doesn't get them again.
        if (contactTime > fTimeElapsedPrev) {
            result.events.push_back({.fTime = contactTime, .fEventParam = IM::Math::Abs(ball.velocity.y)});
        }
        ball.velocity.y *= kBounce;
        remaining -= toContact;
        if (IM::Math::Abs(ball.velocity.y) <= kRestSpeed) {
            // Coming to rest also ends the horizontal motion and removes any rounding error from
            // the height.
            ball = {{ball.position.x, kBallRadius, ball.position.z}, Vector3::zero};
            break;
        }
    }
    result.vecPos = ball.position;
    result.vecVel = ball.velocity;
    // The height test excludes a ball that has zero velocity in mid-air, at the top of a vertical
    // flight.
    result.bStop = ball.velocity == Vector3::zero && ball.position.y < kBallRadius + Number::half;
    return result;
}

}  // namespace hc
