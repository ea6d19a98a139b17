#include "tools/dataforge/flights/Hoop.h"

#include <utility>

#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// Distance from the ball's centre to the middle of the ring's iron when they touch, in metres.
constexpr Number kTouch = Hoop::BALL_RADIUS + Number::Parts(0, 10);

constexpr Number kBoardHalfWidth = Number::Parts(0, 950);
constexpr Number kBoardBottom = Number::Parts(2, 950);
constexpr Number kBoardTop = Number::Parts(4, 120);
constexpr Number kRingRestitution = Number::Parts(0, 580);  // share of the speed that a touch gives back
constexpr Number kBoardRestitution = Number::Parts(0, 700);
constexpr Number kTangentialRestitution =
    Number::Parts(0, 940);  // share of the speed along the iron or the board that is kept
// A ball has scored when it sinks to this height inside the ring.
constexpr Number kThrough = Hoop::RIM.y - Number::Parts(0, 20);
// A falling ball has missed when it is below this height and hasn't scored.
constexpr Number kGone = Hoop::RIM.y - Number::Parts(0, 400);
constexpr Number kNear = Number::Parts(0, 400);  // a ball farther from the ring's centre can't touch the ring
constexpr size_t kMostTouches = 4;               // a ball that touches more often rattles unnaturally
constexpr Number kShortestTouchInterval =
    Number::Parts(0, 50);                        // shortest natural time between two touches, in seconds
constexpr Number kLongest = Number::FromInt(5);  // longest flight between two touches, in seconds

enum class Obstacle { Nothing, Ring, Board, Edge };

struct Contact {
    Obstacle obstacle = Obstacle::Nothing;
    Vector3 normal;  // points away from the ring or the board
};

Contact Touch(const Vector3& ball) {
    const Vector3 aside = MatchUtils::Horizontal(ball - Hoop::RIM);
    if (Math::Abs(ball.y - Hoop::RIM.y) < kTouch && Math::Abs(aside.x) < kNear && Math::Abs(aside.z) < kNear) {
        const Vector3 iron = Hoop::RIM + aside.normalized() * Hoop::RING_RADIUS;
        const Vector3 fromIron = ball - iron;
        if (fromIron.magnitude() < kTouch) return {Obstacle::Ring, fromIron.normalized()};
    }
    if (ball.z <= Hoop::BOARD_FACE - Hoop::BALL_RADIUS) return {};
    const bool isOnBoard =
        Math::Abs(ball.x) < kBoardHalfWidth && ball.y > kBoardBottom && ball.y < kBoardTop && ball.z < Hoop::BOARD_FACE;
    return isOnBoard ? Contact{Obstacle::Board, Vector3::back} : Contact{Obstacle::Edge, {}};
}

// Returns whether a flight still looks natural after a touch. `before` is the number of earlier touches, and
// `sinceLast` is the time since the latest of them.
bool IsNatural(const Contact& contact, const Vector3& ball, const Vector3& speed, Number sinceLast, size_t before) {
    if (contact.obstacle == Obstacle::Edge || before == kMostTouches) return false;
    if (before > 0) return sinceLast >= kShortestTouchInterval;
    return contact.obstacle == Obstacle::Board ||
           (ball.y > Hoop::RIM.y && speed.y < Number::zero);  // no first touch from below
}

Vector3 Bounce(const Vector3& velocity, const Contact& contact) {
    const Number into = Vector3::Dot(velocity, contact.normal);
    const Number restitution = contact.obstacle == Obstacle::Board ? kBoardRestitution : kRingRestitution;
    return (velocity - contact.normal * into) * kTangentialRestitution - contact.normal * into * restitution;
}

}  // namespace

Vector3 Hoop::SlowedByNet(const Vector3& velocity) {
    constexpr Number kAside = Number::Parts(0, 120);
    constexpr Number kDown = Number::Parts(0, 350);
    return {velocity.x * kAside, velocity.y * kDown, velocity.z * kAside};
}

Hoop::Hoop() {
    m_physics.Init(RIM, RING_RADIUS, BALL_RADIUS);
}

ShootSolution::SShootCurve Hoop::FreeFall(const Vector3& position, const Vector3& velocity) const {
    auto curve = m_physics.CalculateShootCurve(position, velocity);
    curve.fTime = kLongest;
    return curve;
}

Throw Hoop::ThrowBall(const Vector3& from, const Vector3& velocity) const {
    constexpr Number kStep = Number::Raw(2);
    constexpr Number kFarStep = Number::Raw(24);
    Throw result;
    result.finalPos = from;
    result.finalVel = velocity;
    auto curve = FreeFall(from, velocity);
    Number height = from.y;
    for (Number time; time < kLongest;) {
        const Vector3 ball = curve.GetPosition(time);
        const Vector3 speed = curve.GetVelocity(time);
        const Number aside = MatchUtils::HorizonalDistance(ball, RIM);
        const bool isSinking = std::exchange(height, ball.y) > kThrough && ball.y <= kThrough;
        if (isSinking && aside < RING_RADIUS) {
            curve.fTime = time;
            result.curves.push_back(curve);
            result.end = result.curves.size() == 1 ? Throw::End::Clean : Throw::End::Bounced;
            result.finalPos = ball;
            result.finalVel = SlowedByNet(speed);
            return result;
        }
        if (speed.y < Number::zero && ball.y < kGone) {
            result.end = result.curves.empty() ? Throw::End::Airball : Throw::End::Missed;
            return result;
        }
        const Contact contact = Touch(ball);
        if (contact.obstacle == Obstacle::Edge || Vector3::Dot(speed, contact.normal) < Number::zero) {
            if (!IsNatural(contact, ball, speed, time, result.curves.size())) return result;
            curve.fTime = time;
            result.curves.push_back(curve);
            result.touchedBoard |= contact.obstacle == Obstacle::Board;
            result.touchedBoardFirst |= contact.obstacle == Obstacle::Board && result.curves.size() == 1;
            result.finalPos = ball;
            result.finalVel = Bounce(speed, contact);
            curve = FreeFall(ball, result.finalVel);
            time = Number::zero;
        }
        time += aside < Number::one ? kStep : kFarStep;
    }
    return result;
}

Vector3 Hoop::VelocityTo(const Vector3& from, const Vector3& to, Number time) const {
    Vector3 velocity = (to - from) / time;
    velocity.y -= FreeFall(from, velocity).fY_a * time;
    return velocity;
}

Number Hoop::FlightTime(Number from, Number top, Number to) const {
    const Number gravity = -Vector3::gravity.y * m_physics.gFixed;
    return Math::Sqrt((top - from) * Number::two / gravity) + Math::Sqrt((top - to) * Number::two / gravity);
}

Number Hoop::Peak(const Vector3& position, const Vector3& velocity) const {
    return FreeFall(position, velocity).GetHighestPosition().y;
}

Vector3 Hoop::Landing(const Vector3& position, const Vector3& velocity) const {
    const auto curve = FreeFall(position, velocity);
    Number first, second;
    curve.GetTimeByHeight(BALL_RADIUS, first, second);
    return curve.GetPosition(second);
}

}  // namespace hc
