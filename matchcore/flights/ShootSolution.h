// A precomputed flight of a shot. Shots aren't simulated: when a ball is released, the match picks a flight from the
// shot-flight table, and the ball follows it. So hit or miss is decided before the ball leaves the hand, and every
// machine sees the same path. A flight is a chain of segments: parabolas through the air, and rolls around the rim.
// Where two segments meet, the ball touches something.
//
// The flights in the table are constant, and shared by all shots. A ShotFlight has the data of a single shot: the
// position at which the ball really left the hand.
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
    eGoal,       // end of a flight that goes in without touching the rim or the board
    eRimGoal,    // end of a flight that goes in after touching the rim or the board
    eCollBoard,  // never created
    eCollRim,    // a bounce off the rim or the board, between two segments or at the end of a miss
    eBounceRim,
    eCirlceRim,  // rolling around the rim
};
HC_ENUM_NAMES(BallEvent, eNone, eGoal, eRimGoal, eCollBoard, eCollRim, eBounceRim, eCirlceRim)

// An event of a flight, such as a contact with the rim.
struct ShootEvent {
    BallEvent eventId = BallEvent::eNone;
    IM::Vector3 vecDeltaV;  // change of velocity by a contact, or velocity of a roll
    ShootCurveType curveType = ShootCurveType::none;
};

class ShootSolution {
public:
    using CurveType = ShootCurveType;
    using Type = ShootSolutionType;

    // A parabola. The position on each axis is a*t^2 + b*t + c, with t in seconds since the segment began.
    struct SShootCurve {
        IM::Number fTime;
        IM::Number fX_a, fX_b, fX_c;
        IM::Number fY_a, fY_b, fY_c;
        IM::Number fZ_a, fZ_b, fZ_c;

        IM::Vector3 GetPosition(IM::Number time) const;  // clamps `time` to the segment's duration
        IM::Vector3 GetVelocity(IM::Number time) const;  // doesn't clamp `time`
        IM::Vector3 GetFinalVec() const { return GetVelocity(fTime); }
        IM::Number GetHighestTime() const { return (-IM::Number::half * fY_b) / fY_a; }
        IM::Vector3 GetHighestPosition() const { return GetPosition(GetHighestTime()); }
        // Returns the two times at which the parabola, extended beyond the segment, is at a height. Both are -1 if the
        // parabola never reaches that height.
        void GetTimeByHeight(IM::Number height, IM::Number& time1, IM::Number& time2) const;
        friend bool operator==(const SShootCurve&, const SShootCurve&) = default;
    };

    // A roll around a vertical axis.
    struct CircleCurve {
        IM::Vector3 startPos;
        IM::Vector3 center;  // its y is the base height of the roll
        IM::Number radius;
        IM::Number Vec;  // speed along the circle
        IM::Number fTime;
        int32_t dir = 0;           // 1 or -1: direction of the roll
        bool isVecReduce = false;  // whether the ball slows down during the roll, to half its speed at the end
        bool isCircleIn = false;   // whether the ball spirals inwards while it sinks
        bool isInCircle = false;   // whether the ball sinks at a constant speed

        CurveType GetCurveType() const;
        IM::Vector3 GetPosition(IM::Number time) const;
        IM::Vector3 GetVelocity(IM::Number time) const;
        IM::Vector3 GetFinalVec() const { return GetVelocity(fTime); }
        friend bool operator==(const CircleCurve&, const CircleCurve&) = default;
    };

    // A segment: a parabola or a roll.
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
    // Reads the XML element of a flight in a shot-flight file. Returns false if a required child is missing. Throws for
    // malformed text.
    bool Create(pugi::xml_node solutionNode, bool bSuccess);

    // Returns the position of a ball that was released at `startPos`, or nullopt when the flight is over. The first
    // segment is bent so that it begins at `startPos`.
    std::optional<IM::Vector3> GetPosition(IM::Number fTimeElapsed, const IM::Vector3& startPos) const;
    // Returns an event between two times of the flight: the goal, the roll around the rim, or otherwise contact number
    // `iIter` (counted from 0) with the rim or the board. Returns nullopt if there are fewer contacts.
    std::optional<ShootEvent> GetEvent(IM::Number fTimeStart, IM::Number fTimeEnd, int32_t iIter) const;

    int32_t m_id;  // 1000 * sector + index in the sector's file
    IM::Number m_fTime;
    bool m_bSuccess = false;
    bool m_bCleanShot = false;
    Type m_type = Type::Shoot;
    IM::Number m_fMaxHeight;  // height of the ball's peak after a miss; decides the ReboundType
    IM::Vector3 m_vInitPos;
    IM::Vector3 m_vInitVel;
    IM::Vector3 m_vFinPos;
    IM::Vector3 m_vFinVel;
    bool m_BounceIn = false;  // goes in after touching the rim or the board
    std::vector<Curve> m_ShootCurveList;

    // Fields of the file format that don't affect a match.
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
