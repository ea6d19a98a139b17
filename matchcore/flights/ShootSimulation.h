// The physics of the ball in one match. Every match owns one: its gravity factor rules the loose balls and free
// parabolas of that match alone. It starts at PLAY_GRAVITY; the ball puts it back whenever its state is neither loose
// nor rebound, and a tipped rebound makes it heavier.
//
// It is also the calculator with which flights are made: from a start point to the rim, over bounces on the rim or a
// roll around it, to the fall in or out. Developers set it up while a match runs, and make the ball fly computed
// flights (edit mode) or one chosen flight of the table (lock mode).
#pragma once

#include <memory>
#include <vector>

#include "matchcore/fixmath/Random.h"
#include "matchcore/flights/ShootSolution.h"

namespace hc {

class ShootSolutionManager;
class ShotFlight;

class ShootSimulation {
public:
    using SShootCurve = ShootSolution::SShootCurve;
    using CircleCurve = ShootSolution::CircleCurve;

    enum class RecordState : int32_t {
        None,
        InitCurve,    // remember the start and the first target of the next flight
        ModifyCurve,  // compute from them again, with other settings
    };

    static constexpr IM::Number PLAY_GRAVITY = IM::Number::Raw(900);

    void Init(const IM::Vector3& rimCenter, IM::Number rimRadius, IM::Number ballRadius);

    // The free fall from a point on. Its duration is left to the caller.
    SShootCurve CalculateShootCurve(const IM::Vector3& vecInitPos, const IM::Vector3& vecInitVel) const;
    // Appends a computed way to the flight, and writes its time, end and success.
    void CalcShootSolution(const IM::Vector3& startPos, IM::Random& random, ShootSolution& solution);
    // From one point to another over a highest one. Draws twice. Its height is only as exact as Sqrt.
    SShootCurve RandomParaCarve(const IM::Vector3& startPos, const IM::Vector3& endPos, IM::Number hightest,
                                IM::Random& random) const;

    // At a release, when the ball has its flight and start: the developers' modes may put another in its place.
    // False when lock mode finds none; the release ends there.
    bool ReplaceFlight(const ShootSolutionManager& table, const IM::Vector3& rimCenter, IM::Number rimRadius,
                       IM::Number ballRadius, const IM::Vector3& ballPosition, IM::Random& random, ShotFlight& flight);

    void EnterRecordState() { m_currentState = RecordState::None; }
    // ModifyCurve is refused until a start has been remembered.
    void SetRecordState(RecordState state);
    RecordState currentState() const { return m_currentState; }
    // The latest computed flight, or null. It lives as long as this object, for a ball may fly it.
    const ShootSolution* currentSolution() const { return solutionList.empty() ? nullptr : solutionList.back().get(); }

    IM::Number gFixed = PLAY_GRAVITY;

    bool inEditeMode = false;
    bool inLockMode = false;
    int32_t keySector = 0;  // the flight of lock mode
    bool successSector = true;
    int32_t keyIndex = 0;

    bool isSuccess = false;
    IM::Number H0 = IM::Number::Parts(4, 700);  // highest point of the first parabola
    // The first target: the far point of the rim, one at random, or the angle fBxzFixed in units of PI.
    bool isForward = false;
    bool isRandomEnd = false;
    IM::Number fBxzFixed;
    bool isAddMiddleState = true;  // bounce on the rim
    bool isOpenIn = true;          // score straight through the centre
    bool isBounceIn = false;
    int32_t FallInCount = 10;                   // number of segments after which a bouncing ball falls
    IM::Number reduceFixed = IM::Number::half;  // share of the height that each bounce keeps
    IM::Number addUpForce;                      // extra height after the first bounce
    int32_t bounceCountMin = 3;                 // bounces from one side of the rim to the other
    int32_t bounceCountMax = 3;
    IM::Number bOutAngleFixed = IM::Number::Parts(0, 600);  // direction and speed of a bounce out
    IM::Number bOutVecFixed = IM::Number::half;
    IM::Number cOnVecFixed = IM::Number::one;  // speed of a roll
    IM::Number cCountFixed = IM::Number::one;  // its turns
    IM::Number xFixed = IM::Number::one;       // factors on the final velocity
    IM::Number yFixed = IM::Number::one;
    IM::Number zFixed = IM::Number::one;

    IM::Vector3 initPos;  // what InitCurve remembered
    IM::Vector3 currentFBPos;

private:
    struct Way;

    Way CalcShootCurve(const IM::Vector3& pStart, IM::Random& random);
    IM::Vector3 FirstTarget(const IM::Vector3& pStart, const IM::Vector3& r0, IM::Random& random);
    void AddMiddleState(Way& way, const IM::Vector3& r0, IM::Random& random);
    void BackBounce(Way& way, const IM::Vector3& r0, IM::Number& moveH, IM::Random& random);
    void EndOnRoll(Way& way, const IM::Vector3& r0) const;
    void EndOnParabola(Way& way, const IM::Vector3& r0, IM::Random& random) const;
    void AddParaToSolution(Way& way, const IM::Vector3& pStart, const IM::Vector3& pEnd, IM::Random& random) const;

    CircleCurve RandomCircleCarve(const IM::Vector3& center, const IM::Vector3& startPos, const IM::Vector3& Vxz,
                                  bool isVecReduce, bool inCircle) const;
    IM::Vector3 GetForwardPoint(const IM::Vector3& pos) const;
    IM::Vector3 GetPOnBasket(IM::Random& random) const;
    IM::Vector3 MoveToBoutPos(const IM::Vector3& r0, const IM::Vector3& pStart, const IM::Vector3& point) const;
    bool CalcEgdeInSide(const IM::Vector3& kPos, const IM::Vector3& kVec) const;
    bool IsBackBounce(const Way& way, const IM::Vector3& velocity, IM::Number deltaAngle);
    bool IsContinueOnBasket(const Way& way) const;
    IM::Vector3 EditeOutVec(const IM::Vector3& v) const { return {v.x * xFixed, v.y * yFixed, v.z * zFixed}; }

    IM::Vector3 m_rimCenter;
    IM::Number m_rimRadius;
    IM::Number m_ballRadius;
    RecordState m_currentState = RecordState::None;
    std::vector<std::unique_ptr<const ShootSolution>> solutionList;
};

}  // namespace hc
