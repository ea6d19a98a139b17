/*
 * Computes a shot as a chain of segments: a parabola to the rim, optional bounces on the ring, and
 * an end by parabola or roll. CalcShootCurve passes one Way through FirstTarget, AddMiddleState
 * and EndOnRoll or EndOnParabola, and each stage continues from the parabola, target and peak
 * height that it finds there. ReplaceFlight turns the outcome into a ShotFlight. Init must come
 * first, since the stages read the sizes of rim and ball. Each parabola draws two random numbers,
 * so adding or dropping one shifts the random sequence for later draws.
 */
#include "matchcore/flights/ShootSimulation.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/flights/ShotFlight.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

constexpr Number kThree = Number::FromInt(3);
constexpr Number kFour = Number::FromInt(4);
// Stops the loop in AddMiddleState when nothing else does, such as with a reduceFixed of one and a
// large FallInCount.
constexpr int32_t kMaxSegments = 20;

// Turns a velocity towards a direction by an angle in radians. The speed stays the same.
Vector3 Turned(const Vector3& velocity, const Vector3& towards, Number angle) {
    // Slerp needs directions of length one, so the speed is taken out first and multiplied back
    // afterwards. `towards` must have length one too.
    return Vector3::Slerp(velocity.normalized(), towards, angle) * velocity.magnitude();
}

// Shifts `point` by horiDelta along the horizontal line through it and r0, then adds vecDelta.
Vector3 MovePToR0(const Vector3& r0, Number horiDelta, const Vector3& vecDelta, const Vector3& point) {
    return point + MatchUtils::HorizonalNormalized(r0, point) * horiDelta + vecDelta;
}

// Rotates p about the vertical axis through `center` and keeps its height. Positive angles turn
// clockwise as seen from above: an offset of (0, 1) in x and z becomes (1, 0) after a right angle.
Vector3 GetNextPointByAngle(const Vector3& p, Number angle, const Vector3& center) {
    const Number cosine = Math::Cos(angle);
    const Number sine = Math::Sin(angle);
    const Number dx = p.x - center.x;
    const Number dz = p.z - center.z;
    return {center.x + cosine * dx + sine * dz, p.y, center.z - sine * dx + cosine * dz};
}

// Returns the point at which a ball that bounces off the ring at `pn` hits the ring again.
Vector3 GetNextPoint(const Vector3& center, const Vector3& vec, const Vector3& pn) {
    const Vector3 inwards = MatchUtils::HorizonalNormalized(center, pn);
    const Number incidence = Vector3::AngleRad(vec.normalized(), inwards);
    // The path is a chord of the ring, and a chord at angle i to the inward radius spans PI - 2i
    // at the centre. A ball heading straight for the centre lands opposite, at PI; one at 30
    // degrees to that lands 120 degrees further round.
    Number turn = incidence < Math::HALF_PI ? Math::PI - Number::two * incidence : Number::two * incidence - Math::PI;
    // A path almost along the tangent would end close to where it began, so it gets a turn of 20
    // degrees instead.
    if (turn < Number::Parts(0, 100)) turn = Math::PI / Number::FromInt(9);
    const bool clockwise = Vector3::Cross((center - pn).normalized(), vec.normalized()).y < Number::zero;
    return GetNextPointByAngle(pn, clockwise ? turn : -turn, center);
}

// Returns the velocity of a missed ball. If the ball would fly behind the basket, reverses z and, with `needReverse`,
// also x.
Vector3 BoundsBounceVec(bool needReverse, const Vector3& v) {
    return v.z > Number::zero ? Vector3{needReverse ? -v.x : v.x, v.y, -v.z} : v;
}

}  // namespace

// A flight that is being computed.
struct ShootSimulation::Way {
    int32_t count() const { return static_cast<int32_t>(curves.size()); }
    // Valid only once AddParaToSolution has set `last`. A roll added to `curves` doesn't change
    // it.
    Vector3 lastVelocity() const { return last.GetFinalVec(); }

    std::vector<ShootSolution::Curve> curves;
    Number totalTime;
    SShootCurve last;  // the latest parabola
    Vector3 pEnd;      // target of the latest parabola
    Number h;          // height of the next parabola's peak
    Number deltaH;     // height of the latest peak above the rim; decides whether the ball bounces again
    // Set by the first bounce across the ring. From then on, deltaH is the height of the target
    // above r0.
    bool backBounce = false;
    bool circleBound = false;
    Vector3 finalPos;
    Vector3 finalVec;
};

void ShootSimulation::Init(const Vector3& rimCenter, Number rimRadius, Number ballRadius) {
    m_rimCenter = rimCenter;
    m_rimRadius = rimRadius;
    m_ballRadius = ballRadius;
}

void ShootSimulation::SetRecordState(RecordState state) {
    // A zero initPos means that no start is stored. Without this test, ReplaceFlight would start
    // the flight at the origin.
    if (state == RecordState::ModifyCurve && initPos == Vector3::zero) return;
    m_currentState = state;
}

bool ShootSimulation::ReplaceFlight(const ShootSolutionManager& table, const Vector3& rimCenter, Number rimRadius,
                                    Number ballRadius, const Vector3& ballPosition, IM::Random& random,
                                    ShotFlight& flight) {
    if (inEditeMode) {
        if (m_currentState == RecordState::InitCurve) initPos = ballPosition;
        const Vector3 start = m_currentState == RecordState::ModifyCurve ? initPos : ballPosition;
        Init(rimCenter, rimRadius, ballRadius);
        auto computed = flight ? std::make_unique<ShootSolution>(*flight.get()) : std::make_unique<ShootSolution>();
        // CalcShootSolution appends its segments, so those of the copied flight must go first.
        computed->ClearCurve();
        computed->m_bSuccess = false;
        CalcShootSolution(start, random, *computed);
        computed->m_vInitPos = start;
        flight = ShotFlight(computed.get());
        flight.m_vStartPos = ballPosition;
        // Moving the unique_ptr doesn't move the solution, so the pointer given to `flight` stays
        // valid.
        solutionList.push_back(std::move(computed));
    }
    // Lock mode comes second, so its flight replaces one from edit mode if both are on.
    if (inLockMode) {
        Debug::LogWarningFormat("sector:{0} index:{1}", keySector, keyIndex);
        const auto* sector = table.GetSector(keySector);
        if (!sector || sector->list(successSector).empty()) return false;
        // The list isn't empty here, so `last` is at least 0 and std::clamp gets a valid range.
        const auto last = static_cast<int32_t>(sector->list(successSector).size()) - 1;
        flight = ShotFlight(table.GetShootSolution(keySector, successSector, std::clamp(keyIndex, 0, last)));
        flight.m_vStartPos = ballPosition;
    }
    return true;
}

ShootSolution::SShootCurve ShootSimulation::CalculateShootCurve(const Vector3& vecInitPos,
                                                                const Vector3& vecInitVel) const {
    SShootCurve curve;
    curve.fX_b = vecInitVel.x;
    curve.fX_c = vecInitPos.x;
    // Half the gravity, since the height after t seconds is fY_a * t * t + fY_b * t + fY_c. It is
    // negative, like gravity.y.
    curve.fY_a = Number::half * Vector3::gravity.y * gFixed;
    curve.fY_b = vecInitVel.y;
    curve.fY_c = vecInitPos.y;
    curve.fZ_b = vecInitVel.z;
    curve.fZ_c = vecInitPos.z;
    return curve;
}

ShootSolution::SShootCurve ShootSimulation::RandomParaCarve(const Vector3& s, const Vector3& e, Number hightest,
                                                            IM::Random& random) const {
    Debug::LogFormat("startPos:{0}, endPos:{1}", s, e);
    // Both numbers are unused. Don't remove these lines: every client must draw the same random numbers.
    random.Range(Number::zero, m_rimRadius);
    random.Range(Number::zero, Number::two * Math::PI);

    const Number gravity = -Vector3::gravity.y * gFixed;
    SShootCurve curve;
    if (hightest - s.y > Number::zero) {
        // After some bounces `hightest` can be lower than the next point on the ring.
        const Number top = Math::Max(hightest, e.y);
        // The speed that just reaches `top`; the time is the rise plus the fall. From height 2 to
        // 3 with a peak of 4.7 and a gravity of 8.61, the speed is about 6.82 and the time 0.79 +
        // 0.63 = 1.42 seconds.
        curve.fY_b = Math::Sqrt((top - s.y) * Number::two * gravity);
        curve.fTime = curve.fY_b / gravity + Math::Sqrt(Number::two * (top - e.y) / gravity);
    } else {
        const Number way = Math::Abs(s.y - e.y);
        curve.fY_b = Math::Sign(e.y - s.y) * Math::Sqrt(way * Number::two * gravity);
        curve.fTime = Math::Sqrt(Number::two * way / gravity);
    }
    curve.fX_b = (e.x - s.x) / curve.fTime;
    curve.fX_c = s.x;
    curve.fY_a = -Number::half * gravity;
    curve.fY_c = s.y;
    curve.fZ_b = (e.z - s.z) / curve.fTime;
    curve.fZ_c = s.z;
    return curve;
}

// Uses way.h as the peak, so callers must set it first. Parabolas enter the way only through here,
// which keeps `last`, `curves` and totalTime in step. way.pEnd isn't changed.
void ShootSimulation::AddParaToSolution(Way& way, const Vector3& pStart, const Vector3& pEnd,
                                        IM::Random& random) const {
    way.last = RandomParaCarve(pStart, pEnd, way.h, random);
    way.curves.push_back(way.last);
    way.totalTime += way.last.fTime;
}

ShootSolution::CircleCurve ShootSimulation::RandomCircleCarve(const Vector3& center, const Vector3& startPos,
                                                              const Vector3& Vxz, bool isVecReduce,
                                                              bool inCircle) const {
    const Vector3 fromCenter = startPos - center;
    CircleCurve circle;
    circle.startPos = startPos;
    circle.center = center;
    circle.radius = Number::Parts(0, 425) * Number::half;
    // 1 stands for clockwise motion as seen from above: an offset in +z with a velocity in +x
    // makes y negative.
    circle.dir = Vector3::Cross(Vxz, fromCenter).y < Number::zero ? 1 : -1;
    circle.Vec = Vxz.magnitude();
    // The angle of all revolutions divided by the angular speed. One revolution at 2 metres per
    // second, 0.2 metres from the centre and with cOnVecFixed at one, takes 6.28 / 10 = 0.63
    // seconds.
    circle.fTime = cCountFixed * Number::two * Math::PI / (circle.Vec / fromCenter.magnitude() * cOnVecFixed);
    circle.isVecReduce = isVecReduce;
    // EndOnRoll passes isVecReduce as the opposite of inCircle, so a goal sets exactly one of
    // these two flags and a miss sets neither.
    circle.isCircleIn = isVecReduce && isSuccess && !inCircle;
    circle.isInCircle = isSuccess && inCircle;
    return circle;
}

Vector3 ShootSimulation::GetForwardPoint(const Vector3& pos) const {
    return m_rimCenter + m_rimRadius * MatchUtils::HorizonalNormalized(m_rimCenter, pos);
}

Vector3 ShootSimulation::GetPOnBasket(IM::Random& random) const {
    // Random targets stay at least 10 degrees away from angle 0, the ring's point in +x. Without
    // isRandomEnd, an fBxzFixed of 1.5 means 270 degrees, the point in -z on the court's side.
    const Number margin = Math::PI / Number::FromInt(18);
    const Number angle = isRandomEnd ? random.Range(margin, Number::two * Math::PI - margin) : fBxzFixed * Math::PI;
    return {m_rimCenter.x + m_rimRadius * Math::Cos(angle), m_rimCenter.y,
            m_rimCenter.z + m_rimRadius * Math::Sin(angle)};
}

bool ShootSimulation::CalcEgdeInSide(const Vector3& kPos, const Vector3& kVec) const {
    // True if the motion at kPos leads away from the centre, which means that kPos is on the far
    // edge for this flight.
    return Vector3::Dot((m_rimCenter - kPos).normalized(), kVec.normalized()) < Number::zero;
}

Vector3 ShootSimulation::MoveToBoutPos(const Vector3& r0, const Vector3& pStart, const Vector3& point) const {
    const Vector3 q = {point.x, r0.y, point.z};
    const bool isFarEdge = CalcEgdeInSide(point, MatchUtils::Horizontal(point - pStart));
    const Vector3 aside = (isFarEdge ? r0 - q : q - r0).normalized();
    // Tilts the point's offset above the ring by 0.5 radians: 0.1 metres straight up becomes about
    // 0.088 up and 0.048 aside. The tilt is inwards at the far edge and outwards at the near edge,
    // so it is back towards the start in both cases.
    return q + Vector3::Slerp(Vector3::up, aside, Number::half) * (point - q).magnitude();
}

// Whether the ball hits the ring at such a flat angle that it bounces from one side of the ring to the other. If not,
// the function may set addUpForce.
bool ShootSimulation::IsBackBounce(const Way& way, const Vector3& v, Number deltaAngle) {
    Debug::LogFormat("IsBackBounce deltaAngle:{0}", deltaAngle);
    // Bouncing across the ring can begin only at the first contact. Later calls just decide
    // whether it goes on.
    if (way.count() != 1 && !way.backBounce) return false;
    const Number steepness = Math::Atan2(Math::Abs(v.y), Math::Sqrt(v.x * v.x + v.z * v.z));
    const Number speed = v.magnitude();
    Debug::LogFormat("theta:{0}, v_vec.magnitude:{1}", steepness, speed);
    if (steepness > Number::FromInt(9) * Math::PI / Number::FromInt(40) || speed <= Number::one) return false;
    // An angle of 0 means flying towards the centre. So a ball at the far edge qualifies, while
    // one at the near edge gets a higher bounce instead: at 7.5 metres per second, addUpForce
    // becomes 1.
    if (deltaAngle > Math::PI / kThree) return true;
    addUpForce = Math::Lerp(Number::zero, Number::two, Math::Clamp(speed / Number::FromInt(15)));
    Debug::LogFormat("addUpForce:{0}", addUpForce);
    return false;
}

bool ShootSimulation::IsContinueOnBasket(const Way& way) const {
    if (!way.backBounce) return way.deltaH > Number::Parts(0, 300);
    Debug::LogFormat("deltaH:{0}", way.deltaH);
    // BackBounce divides the height up to these same limits by its number of bounces, so they must
    // be changed together.
    return isSuccess ? way.deltaH > -m_ballRadius / Number::two : way.deltaH < m_ballRadius / kThree;
}

void ShootSimulation::CalcShootSolution(const Vector3& startPos, IM::Random& random, ShootSolution& solution) {
    const Way way = CalcShootCurve(startPos, random);
    solution.m_ShootCurveList.insert(solution.m_ShootCurveList.end(), way.curves.begin(), way.curves.end());
    solution.m_fTime = way.totalTime;
    solution.m_vFinPos = way.finalPos;
    solution.m_vFinVel = way.finalVec;
    // The outcome is the setting that shaped the flight, not something found from the computed
    // path.
    solution.m_bSuccess = isSuccess;
}

ShootSimulation::Way ShootSimulation::CalcShootCurve(const Vector3& pStart, IM::Random& random) {
    Debug::LogWarning("<==================CalcShootCurve===================>");
    const Vector3 r0 = m_rimCenter - Vector3{Number::zero, Number::Parts(0, 20), Number::zero};
    Way way;
    way.h = H0;
    way.deltaH = way.h - (r0.y + m_ballRadius);
    way.pEnd = FirstTarget(pStart, r0, random);
    AddParaToSolution(way, pStart, way.pEnd, random);
    if (isAddMiddleState) AddMiddleState(way, r0, random);
    if (way.circleBound) {
        EndOnRoll(way, r0);
    } else {
        EndOnParabola(way, r0, random);
    }
    return way;
}

Vector3 ShootSimulation::FirstTarget(const Vector3& pStart, const Vector3& r0, IM::Random& random) {
    Vector3 target;
    if (isSuccess && isOpenIn) {
        target = r0;
    } else if (isSuccess && isBounceIn) {
        target = MovePToR0(r0, m_ballRadius, Vector3::zero, GetForwardPoint(pStart));
    } else {
        target = isForward ? GetForwardPoint(pStart) : GetPOnBasket(random);
        target.y += m_ballRadius * Number::two / kThree;
    }
    if (!isAddMiddleState && !isSuccess) target = MoveToBoutPos(r0, pStart, target);

    Debug::LogFormat("currentState:{0}", static_cast<int32_t>(m_currentState));
    if (m_currentState == RecordState::InitCurve) currentFBPos = target;
    // The target is computed even when the stored one replaces it, so GetPOnBasket draws its
    // random number in either case.
    return m_currentState == RecordState::ModifyCurve ? currentFBPos : target;
}

// Adds bounces on the ring, until the ball leaves the ring or begins to roll around it.
void ShootSimulation::AddMiddleState(Way& way, const Vector3& r0, IM::Random& random) {
    const Number lift = m_ballRadius * kThree / kFour;
    // Set by BackBounce at the first contact and kept for the later passes of the loop.
    Number moveH;
    while (IsContinueOnBasket(way) && way.count() < kMaxSegments) {
        Vector3 pStart = way.pEnd;
        const Vector3 velocity = way.lastVelocity();
        const Vector3 along = MatchUtils::Horizontal(velocity);
        const Number aside =
            Vector3::AngleRad(MatchUtils::Horizontal(m_rimCenter - pStart), MatchUtils::Horizontal(velocity));
        if (IsBackBounce(way, velocity, aside)) {
            if (way.count() == 1) BackBounce(way, r0, moveH, random);
            // BackBounce has moved the target, so the start must be read again.
            pStart = way.pEnd;
            way.pEnd = GetNextPoint(r0, along, pStart) - Vector3{Number::zero, moveH, Number::zero};
            way.h = way.pEnd.y;
            way.deltaH = way.pEnd.y - r0.y;
            way.backBounce = true;
            Debug::Log("backBounce");
        } else {
            // The ball has stopped crossing the ring, so no parabola is added and EndOnParabola
            // continues from the last one.
            if (way.backBounce) return;
            // Must come before deltaH shrinks, so that both lose the same height. With reduceFixed
            // at 0.5, h = 4.7 and deltaH = 1.4 become 4.0 and 0.7, then 3.65 and 0.35.
            way.h -= way.deltaH * (Number::one - reduceFixed);
            way.deltaH *= reduceFixed;
            way.pEnd = GetNextPoint(r0, along, pStart) + Vector3{Number::zero, lift, Number::zero};
        }
        if (way.count() == 1 && !way.backBounce) {
            way.h += addUpForce;
            way.deltaH = way.h - (r0.y + lift);
        }
        // The parabola added here is the last bounce. For a goal it leads to r0 exactly, which
        // EndOnParabola tests for.
        if (way.count() == FallInCount && !way.backBounce) {
            if (isSuccess) way.pEnd = r0;
            AddParaToSolution(way, pStart, way.pEnd, random);
            return;
        }
        AddParaToSolution(way, pStart, way.pEnd, random);

        const Number turned =
            Vector3::AngleRad(MatchUtils::Horizontal(pStart - r0), MatchUtils::Horizontal(way.pEnd - r0));
        // A hop of less than a quarter turn round the ring leads into a roll, but without back
        // bounces only if the peak is also low enough.
        if (turned < Math::HALF_PI && (way.backBounce || (lift < way.deltaH && way.deltaH < Number::half))) {
            way.circleBound = true;
            return;
        }
    }
}

// Prepares the bounces from one side of the ring to the other. Sets `moveH` to the height that the ball loses with each
// bounce. If `moveH` is negative, the ball climbs.
void ShootSimulation::BackBounce(Way& way, const Vector3& r0, Number& moveH, IM::Random& random) {
    int32_t bounces = bounceCountMin;
    if (bounceCountMax > bounceCountMin) {
        // bounceCountMax itself is never drawn: limits of 3 and 6 give at most 5. Equal limits
        // draw no random number.
        bounces += static_cast<int32_t>(random.RandomInt() % (bounceCountMax - bounceCountMin));
    }
    const Number lift = m_ballRadius * kThree / kFour;
    if (isSuccess) {
        const Vector3 down = Vector3::down * random.Range(Number::half, Number::one) * lift;
        way.pEnd = MovePToR0(r0, m_ballRadius, down, way.pEnd);
        // With a ball radius of 0.12, a target 0.06 above r0 and 3 bounces, moveH is 0.04. deltaH
        // then runs through 0.02, -0.02 and -0.06, where IsContinueOnBasket ends the bounces.
        moveH = (way.pEnd.y - (r0.y - m_ballRadius / Number::two)) / Number::FromInt(bounces);
        Debug::LogFormat("moveH:{0}", moveH);
    } else {
        way.pEnd = MovePToR0(r0, m_ballRadius, Vector3::down * (lift * kFour / kThree), way.pEnd);
        Debug::LogFormat(" success bounceCount:{0}", bounces);
        // With the same radius and a target 0.02 below r0, moveH is -(0.04 + 0.02) / 3 = -0.02, so
        // the ball climbs to a third of its radius above r0.
        moveH = -(r0.y + m_ballRadius / kThree - way.pEnd.y) / Number::FromInt(bounces);
    }
}

void ShootSimulation::EndOnRoll(Way& way, const Vector3& r0) const {
    Vector3 velocity = way.lastVelocity() * cOnVecFixed;
    if (way.backBounce) {
        way.pEnd.y = r0.y + m_ballRadius * Number::two / kThree / Number::two;
        velocity = velocity * Number::two;
    } else {
        velocity = velocity * Number::Parts(0, 700);
    }
    // After back bounces the roll keeps its speed; otherwise it slows down.
    const CircleCurve roll = RandomCircleCarve(r0, way.pEnd, velocity, !way.backBounce, way.backBounce);
    way.curves.push_back(roll);
    way.totalTime += roll.fTime;
    way.finalPos = roll.GetPosition(roll.fTime);
    way.finalVec = roll.GetFinalVec();
    // A miss is turned upwards by about 29 degrees, so that the ball leaves the ring on a steeper
    // path.
    if (way.backBounce && !isSuccess) way.finalVec = Turned(way.finalVec, Vector3::up, Number::half);
    way.finalVec = EditeOutVec(way.finalVec);
}

void ShootSimulation::EndOnParabola(Way& way, const Vector3& r0, IM::Random& random) const {
    constexpr Number kInSpeed = Number::Parts(0, 700);
    way.finalPos = way.last.GetPosition(way.last.fTime);
    const Vector3 velocity = way.lastVelocity();
    const Vector3 thrownBack = {-velocity.x, velocity.y, -velocity.z};
    // The order of the cases matters: the code for misses is reached only if isBounceIn and
    // isOpenIn are both off and the target isn't r0.
    if (isBounceIn) {
        way.finalVec = Turned(thrownBack, Vector3::down, Number::Parts(0, 700)) * kInSpeed / Number::two;
        return;
    }
    if (isOpenIn || way.pEnd == r0) {
        way.finalVec = Turned(velocity, Vector3::down, Number::half) / kFour;
        return;
    }
    if (isSuccess) {
        if (way.backBounce) {
            // The divisor is at least 1, because AddMiddleState adds a parabola in the same pass
            // in which it sets backBounce.
            way.finalVec = Turned(thrownBack, Vector3::down, Number::one) * kInSpeed / Number::FromInt(way.count() - 1);
            return;
        }
        way.h -= way.deltaH * (Number::one - Number::half);
        AddParaToSolution(way, way.pEnd, m_rimCenter, random);
        // `last` is now the extra parabola into the rim, so the end position taken above is out of
        // date.
        way.finalPos = way.last.GetPosition(way.last.fTime);
        way.finalVec = way.lastVelocity();
        return;
    }
    if (way.backBounce) {
        way.finalVec = Turned(velocity, Vector3::up, bOutAngleFixed) * bOutVecFixed * Number::Parts(1, 600);
        way.finalVec = BoundsBounceVec(true, way.finalVec);
    } else {
        // The ball comes down on the ring, so reversing y makes it bounce up. Only a direct
        // bounce, without any on the ring before, is slowed by bOutVecFixed.
        way.finalVec = {velocity.x, -velocity.y, velocity.z};
        if (way.count() == 1) way.finalVec = way.finalVec * bOutVecFixed;
        way.finalVec = BoundsBounceVec(isAddMiddleState, way.finalVec);
    }
    // The cases above return early, so xFixed, yFixed and zFixed apply to misses only here,
    // whereas EndOnRoll applies them to goals too.
    way.finalVec = EditeOutVec(way.finalVec);
}

}  // namespace hc
