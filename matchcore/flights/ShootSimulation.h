// The physics of the ball in one match. Each match has its own object, whose gravity factor `gFixed` applies to the
// match's loose balls and to the parabolas that this class computes. The factor starts at DEFAULT_GRAVITY_FACTOR. A
// tipped rebound raises the factor. When a ball enters a state other than loose or rebound, the factor is reset.
//
// A shot normally follows a flight from the shot-flight table. While a match runs, developers can replace the flight by
// one that this class computes from its settings (edit mode), or by a fixed flight of the table (lock mode). A computed
// flight leads from a start point to the rim. There the ball may bounce or roll around the rim, until it falls in or
// out.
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
        InitCurve,    // flights store their start and first target
        ModifyCurve,  // flights use the stored start and first target, to compare settings
    };

    static constexpr IM::Number DEFAULT_GRAVITY_FACTOR = IM::Number::Raw(900);

    void Init(const IM::Vector3& rimCenter, IM::Number rimRadius, IM::Number ballRadius);

    // Returns the free fall from a position, with a start velocity. The caller must set its duration.
    SShootCurve CalculateShootCurve(const IM::Vector3& vecInitPos, const IM::Vector3& vecInitVel) const;
    // Computes a flight, appends its segments to `solution`, and sets the solution's time, end and success.
    void CalcShootSolution(const IM::Vector3& startPos, IM::Random& random, ShootSolution& solution);
    // Returns a parabola between two points with its peak at `hightest`, as exactly as Sqrt allows. Also draws two
    // random numbers that it doesn't use. They must stay, because every client draws them.
    SShootCurve RandomParaCarve(const IM::Vector3& startPos, const IM::Vector3& endPos, IM::Number hightest,
                                IM::Random& random) const;

    // Replaces the flight of a shot in edit mode or lock mode. Call this when the ball is released, after its flight
    // has been chosen. Returns false if lock mode finds no flight. The caller must then stop handling the release.
    bool ReplaceFlight(const ShootSolutionManager& table, const IM::Vector3& rimCenter, IM::Number rimRadius,
                       IM::Number ballRadius, const IM::Vector3& ballPosition, IM::Random& random, ShotFlight& flight);

    void EnterRecordState() { m_currentState = RecordState::None; }
    // Sets whether computed flights store their start and first target, use the stored ones, or do neither. If no start
    // is stored yet, a call with RecordState::ModifyCurve has no effect.
    void SetRecordState(RecordState state);
    RecordState currentState() const { return m_currentState; }
    // Returns the latest computed flight, or nullptr. It lives as long as this object, because a ball may follow it.
    const ShootSolution* currentSolution() const { return solutionList.empty() ? nullptr : solutionList.back().get(); }

    IM::Number gFixed = DEFAULT_GRAVITY_FACTOR;

    bool inEditeMode = false;
    bool inLockMode = false;
    int32_t keySector = 0;      // sector of lock mode's flight
    bool successSector = true;  // whether lock mode's flight goes in
    int32_t keyIndex = 0;       // index of lock mode's flight among the sector's flights with that outcome

    bool isSuccess = false;
    IM::Number H0 = IM::Number::Parts(4, 700);  // height of the first parabola's peak
    // The first target on the rim: its far point (isForward), a random point (isRandomEnd), or otherwise the point at
    // the angle fBxzFixed, in units of PI.
    bool isForward = false;
    bool isRandomEnd = false;
    IM::Number fBxzFixed;
    bool isAddMiddleState = true;  // the ball bounces on the rim
    bool isOpenIn = true;          // a goal falls straight through the centre
    bool isBounceIn = false;
    int32_t FallInCount = 10;                   // greatest number of bounces on the rim; see also bounceCountMin
    IM::Number reduceFixed = IM::Number::half;  // fraction of the height that each bounce keeps
    IM::Number addUpForce;                      // extra height after the first bounce
    int32_t bounceCountMin = 3;                 // least number of bounces back and forth across the rim
    int32_t bounceCountMax = 3;
    IM::Number bOutAngleFixed = IM::Number::Parts(0, 600);  // angle (radians) by which a bounce out gets steeper
    IM::Number bOutVecFixed = IM::Number::half;             // speed factor for a ball that bounces out
    IM::Number cOnVecFixed = IM::Number::one;               // speed factor for a roll around the rim
    IM::Number cCountFixed = IM::Number::one;               // revolutions around the rim in a roll at constant speed
    // Factors on the final velocity of a miss or a roll.
    IM::Number xFixed = IM::Number::one;
    IM::Number yFixed = IM::Number::one;
    IM::Number zFixed = IM::Number::one;

    IM::Vector3 initPos;       // the stored start, see RecordState
    IM::Vector3 currentFBPos;  // the stored first target, see RecordState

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
