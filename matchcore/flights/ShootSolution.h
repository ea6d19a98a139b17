// One precomputed flight of a shot. A shot's ball doesn't fly by live physics: at the release the match picks a
// flight from the shot-flight table, and the ball follows it, so that hit or miss is settled before the ball leaves
// the hand and every machine sees the same path. A flight is a chain of segments, parabolas through the air and
// rolls around the rim; where two of them meet, the ball touches something.
//
// Flights of the table are constant and shared by all shots. What belongs to one shot, the place where the ball
// really left the hand, is kept by a ShotFlight.
#pragma once

#include <cstdint>
#include <optional>
#include <pugixml.hpp>
#include <variant>
#include <vector>

#include "base/EnumNames.h"
#include "matchcore/fixmath/Vector3.h"

namespace hc {

inline constexpr IM::Number kBallRadius = IM::Number::Parts(0, 123);

enum class ShootCurveType : int32_t { none, Para, Circle, CentrifugalCircle1, CentrifugalCircle2, Line };
HC_ENUM_NAMES(ShootCurveType, none, Para, Circle, CentrifugalCircle1, CentrifugalCircle2, Line)

enum class ShootSolutionType : int32_t { Shoot, Layup, Dunk };
HC_ENUM_NAMES(ShootSolutionType, Shoot, Layup, Dunk)

enum class BallEvent : int32_t {
    eNone,
    eGoal,     // the end of a flight that scores without a touch
    eRimGoal,  // the end of one that bounced in
    eCollBoard,
    eCollRim,  // from one segment to the next
    eBounceRim,
    eCirlceRim,  // rolling around the rim
};
HC_ENUM_NAMES(BallEvent, eNone, eGoal, eRimGoal, eCollBoard, eCollRim, eBounceRim, eCirlceRim)

// What a ball met between two times of its flight.
struct ShootEvent {
    BallEvent eventId = BallEvent::eNone;
    IM::Vector3 vecDeltaV;  // change of velocity, or the velocity of a roll
    ShootCurveType curveType = ShootCurveType::none;
};

class ShootSolution {
public:
    using CurveType = ShootCurveType;
    using Type = ShootSolutionType;

    // On each axis a*t^2 + b*t + c, with t in seconds since the segment began.
    struct SShootCurve {
        IM::Number fTime;
        IM::Number fX_a, fX_b, fX_c;
        IM::Number fY_a, fY_b, fY_c;
        IM::Number fZ_a, fZ_b, fZ_c;

        IM::Vector3 GetPosition(IM::Number time) const;  // stays within the segment
        IM::Vector3 GetVelocity(IM::Number time) const;  // doesn't
        IM::Vector3 GetFinalVec() const { return GetVelocity(fTime); }
        IM::Number GetHighestTime() const { return (-IM::Number::half * fY_b) / fY_a; }
        IM::Vector3 GetHighestPosition() const { return GetPosition(GetHighestTime()); }
        // When the curve, thought on at both ends, is at a height: -1 and -1 if it never is.
        void GetTimeByHeight(IM::Number height, IM::Number& time1, IM::Number& time2) const;
        friend bool operator==(const SShootCurve&, const SShootCurve&) = default;
    };

    // A roll around a vertical axis.
    struct CircleCurve {
        IM::Vector3 startPos;
        IM::Vector3 center;  // its height is the base height of the roll
        IM::Number radius;
        IM::Number Vec;  // speed along the circle
        IM::Number fTime;
        int32_t dir = 0;           // 1 or -1: the way round
        bool isVecReduce = false;  // slows down to half its speed
        bool isCircleIn = false;   // spirals inwards while it sinks
        bool isInCircle = false;   // sinks at a steady rate

        CurveType GetCurveType() const;
        IM::Vector3 GetPosition(IM::Number time) const;
        IM::Vector3 GetVelocity(IM::Number time) const;
        IM::Vector3 GetFinalVec() const { return GetVelocity(fTime); }
        friend bool operator==(const CircleCurve&, const CircleCurve&) = default;
    };

    // A segment of either kind.
    class Curve {
    public:
        Curve(const SShootCurve& para) : m_shape(para) {}
        Curve(const CircleCurve& circle) : m_shape(circle) {}

        const SShootCurve* para() const { return std::get_if<SShootCurve>(&m_shape); }
        const CircleCurve* circle() const { return std::get_if<CircleCurve>(&m_shape); }

        CurveType GetCurveType() const { return para() ? CurveType::Para : circle()->GetCurveType(); }
        IM::Number GetfTime() const {
            return std::visit([](const auto& shape) { return shape.fTime; }, m_shape);
        }
        IM::Vector3 GetPosition(IM::Number time) const {
            return std::visit([=](const auto& shape) { return shape.GetPosition(time); }, m_shape);
        }
        IM::Vector3 GetVelocity(IM::Number time) const {
            return std::visit([=](const auto& shape) { return shape.GetVelocity(time); }, m_shape);
        }
        IM::Vector3 GetFinalVec() const { return GetVelocity(GetfTime()); }
        friend bool operator==(const Curve&, const Curve&) = default;

    private:
        std::variant<SShootCurve, CircleCurve> m_shape;
    };

    explicit ShootSolution(int32_t id = 0) : m_id(id) {}

    void ClearCurve();
    // Reads one solution element of a shot-flight file. False when a child that it needs is missing; a malformed
    // text throws.
    bool Create(pugi::xml_node solutionNode, bool bSuccess);

    // Where the ball is when it started from `startPos`: the first segment leads from there to its own end. None
    // when the flight is over.
    std::optional<IM::Vector3> GetPosition(IM::Number fTimeElapsed, const IM::Vector3& startPos) const;
    // The iIter-th event between two flight times; none when there are no more.
    std::optional<ShootEvent> GetEvent(IM::Number fTimeStart, IM::Number fTimeEnd, int32_t iIter) const;

    int32_t m_id;  // sector * 1000 + number in the sector's file
    IM::Number m_fTime;
    bool m_bSuccess = false;
    bool m_bCleanShot = false;
    Type m_type = Type::Shoot;
    IM::Number m_fMaxHeight;  // how high a missed ball rises off the rim, by which misses are chosen
    IM::Vector3 m_vInitPos;
    IM::Vector3 m_vInitVel;
    IM::Vector3 m_vFinPos;
    IM::Vector3 m_vFinVel;
    bool m_BounceIn = false;  // scores after it touched the rim
    std::vector<Curve> m_ShootCurveList;

    // What the calculator was set to when it made this flight.
    IM::Number m_H0;
    bool m_Forward = false;
    bool m_addMiddleState = false;
    IM::Number m_refuceFixed;
    IM::Number m_addUpForce;
    int32_t m_vertiCount = 3;
    int32_t m_horiCount = 3;
    IM::Number m_FBxzFixed;
    IM::Number m_Ccount = IM::Number::one;
    IM::Number m_cOnVecFixed;
    IM::Vector3 m_outVecFixed = IM::Vector3::one;

private:
    void ReadSettings(std::string_view text);
};

}  // namespace hc
