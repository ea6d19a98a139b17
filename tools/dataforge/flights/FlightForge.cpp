#include "tools/dataforge/flights/FlightForge.h"

#include <algorithm>
#include <array>
#include <future>
#include <optional>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "matchcore/terms/MatchUtils.h"
#include "tools/dataforge/flights/FlightSet.h"
#include "tools/dataforge/flights/Hoop.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// The kinds of flights, in the order in which a sector's file has them. Lessons use the fourth miss in a sector's
// file, and need a high one. So HighMiss must come after MiddleMiss, of which there are three. The lessons are in
// DuelDrills.cpp, GameMatch_Guide1ON1.cpp and the table PracticeStep.
enum class Kind { Swish, RingIn, BoardIn, RollIn, MiddleMiss, HighMiss, LowMiss, RollOut, Count };
constexpr size_t kKinds = static_cast<size_t>(Kind::Count);

// Where all flights of one sector and type start, and how many flights of each kind are wanted.
struct Spot {
    Vector3 start;
    Number distance;
    ShootSolutionType type = ShootSolutionType::Shoot;
    bool mayBank = false;
    std::array<size_t, kKinds> wanted{};
};

struct Flight {
    Kind kind = Kind::Swish;
    ShootSolution solution;
    // A point that characterises the flight, such as the place where a missed ball lands. Flights of the same kind must
    // differ in it.
    Vector3 mark;
};

Spot MakeSpot(int32_t sector, ShootSolutionType type) {
    const bool isLayup = type == ShootSolutionType::Layup;
    const int32_t angleBand = sector % FlightSet::BANDS;
    const int32_t distanceBand = sector / FlightSet::BANDS;
    Spot spot;
    spot.type = type;
    spot.distance = FlightSet::MiddleDistance(distanceBand);
    const Number angle = Math::Deg2Rad(FlightSet::MiddleAngle(angleBand));
    const Vector3 toRim = {spot.distance * Math::Cos(angle), Number::zero, spot.distance * Math::Sin(angle)};
    spot.start = Hoop::RIM - toRim;
    spot.start.y = isLayup ? Number::Parts(2, 850) : Number::Parts(2, 500);  // height of the ball at the release

    // Nobody banks the ball from beside the board, or from the farthest band.
    spot.mayBank = angleBand != 0 && angleBand != FlightSet::BANDS - 1 && distanceBand < FlightSet::BANDS - 1;
    const size_t banks = !spot.mayBank ? 0 : isLayup ? 2 : 1;
    spot.wanted = {2, 2, banks, 1, 3, 3, 2, 1};
    return spot;
}

ShootSolution MakeSolution(const Spot& spot, const Throw& thrown, const Hoop& hoop) {
    ShootSolution solution;
    solution.m_bSuccess = thrown.end != Throw::End::Missed;
    solution.m_bCleanShot = thrown.end == Throw::End::Clean;
    solution.m_BounceIn = thrown.end == Throw::End::Bounced;
    solution.m_type = spot.type;
    solution.m_vInitPos = spot.start;
    solution.m_vInitVel = thrown.curves.front().GetVelocity(Number::zero);
    solution.m_vFinPos = thrown.finalPos;
    solution.m_vFinVel = thrown.finalVel;
    solution.m_H0 = hoop.Peak(spot.start, solution.m_vInitVel);
    solution.m_fMaxHeight =
        solution.m_bSuccess ? solution.m_H0 : Math::Max(thrown.finalPos.y, hoop.Peak(thrown.finalPos, thrown.finalVel));
    solution.m_ShootCurveList.assign(thrown.curves.begin(), thrown.curves.end());
    for (const auto& curve : thrown.curves) solution.m_fTime += curve.fTime;
    return solution;
}

// Throws the ball from the spot to a random point around the rim's centre. The farther the spot, the higher the flight.
Throw ThrowFrom(const Spot& spot, const Hoop& hoop, IM::Random& random) {
    constexpr Number kWide = Number::Parts(0, 420);
    const Number x = random.Range(-kWide, kWide);
    const Number z = random.Range(-kWide, kWide);
    const Number extra = random.Range(Number::zero, Number::Parts(0, 700));
    const Number top = Hoop::RIM.y + Number::Parts(0, 400) + spot.distance * Number::Parts(0, 130) + extra;
    const Vector3 target = Hoop::RIM + Vector3{x, Number::zero, z};
    return hoop.ThrowBall(spot.start,
                          hoop.VelocityTo(spot.start, target, hoop.FlightTime(spot.start.y, top, target.y)));
}

bool IsGoodRebound(const Vector3& landing) {
    constexpr Number kLongest = Number::Parts(5, 500);
    constexpr Number kBaseLine = Hoop::RIM.z + Number::Parts(0, 800);
    return landing.z < kBaseLine && MatchUtils::HorizonalDistance(landing, Hoop::RIM) < kLongest;
}

std::optional<Flight> Judge(const Spot& spot, const Throw& thrown, const Hoop& hoop, Number difference) {
    if (thrown.end == Throw::End::Airball || thrown.end == Throw::End::Unusable) return std::nullopt;
    if (thrown.touchedBoardFirst && !spot.mayBank) return std::nullopt;
    Flight flight{Kind::Swish, MakeSolution(spot, thrown, hoop), {}};
    if (thrown.end == Throw::End::Clean) {
        flight.mark.y = flight.solution.m_H0;
    } else if (thrown.end == Throw::End::Bounced) {
        // A ball that only brushes the ring on its way in looks like a clean shot, so it isn't used.
        if (flight.solution.m_fTime - thrown.curves.front().fTime < difference / Number::FromInt(5))
            return std::nullopt;
        flight.kind = thrown.touchedBoard ? Kind::BoardIn : Kind::RingIn;
        flight.mark = thrown.curves[1].GetPosition(Number::zero) * Number::two;
    } else {
        flight.mark = hoop.Landing(thrown.finalPos, thrown.finalVel);
        if (!IsGoodRebound(flight.mark)) return std::nullopt;
        const Number height = flight.solution.m_fMaxHeight;
        flight.kind = height > FlightSet::HIGH     ? Kind::HighMiss
                      : height > FlightSet::MIDDLE ? Kind::MiddleMiss
                                                   : Kind::LowMiss;
    }
    return flight;
}

// Makes a flight in which the ball rolls around the ring, and then falls in or out. Returns nullopt if the throw isn't
// suitable: it must be a miss that doesn't touch the board. When the ball touches the ring for the last time, it must
// move fast along the ring, and not too steeply.
std::optional<Flight> Roll(const Spot& spot, const Throw& thrown, const Hoop& hoop, bool isIn, IM::Random& random) {
    // The lowest and highest position of the ball's centre when it begins to roll. A ball that rolls in sinks by its
    // radius, and must then be below the ring's height. So it has to begin lower than a ball that rolls out.
    constexpr Number kLowest = Hoop::RIM.y + Number::Parts(0, 70);
    const Number highest = Hoop::RIM.y + (isIn ? Number::Parts(0, 100) : Number::Parts(0, 140));
    // How far the rolling ball's centre is above `roll.center`.
    constexpr Number kLift = Hoop::BALL_RADIUS * Number::two / Number::FromInt(3);
    // Limits for the ball's vertical speed, for its speed along the ring, and for the duration of the roll in seconds.
    constexpr Number kSteepest = Number::Parts(3, 500);
    constexpr Number kSlowest = Number::Parts(1, 200);
    constexpr Number kLongest = Number::Parts(1, 200);
    if (thrown.end != Throw::End::Missed || thrown.touchedBoard) return std::nullopt;
    const Vector3 start = thrown.finalPos;
    const Vector3 speed = thrown.curves.back().GetFinalVec();
    const Vector3 aside = MatchUtils::Horizontal(start - Hoop::RIM);
    const Number rolling = Vector3::Dot(speed, Vector3::Cross(Vector3::up, aside.normalized()));
    if (start.y < kLowest || start.y > highest) return std::nullopt;
    if (Math::Abs(speed.y) > kSteepest || Math::Abs(rolling) < kSlowest) return std::nullopt;

    ShootSolution::CircleCurve roll;
    roll.startPos = start;
    roll.center = {Hoop::RIM.x, start.y - kLift, Hoop::RIM.z};
    roll.radius = aside.magnitude();
    roll.Vec = Math::Abs(rolling);
    roll.dir = rolling < Number::zero ? -1 : 1;
    roll.isVecReduce = true;
    roll.isCircleIn = isIn;
    const Number turns = random.Range(Number::Parts(0, 500), Number::Parts(1, 100));
    roll.fTime = turns * Number::two * Math::PI * roll.radius / (roll.Vec * Number::Parts(0, 750));
    if (roll.fTime > kLongest) return std::nullopt;

    Flight flight{isIn ? Kind::RollIn : Kind::RollOut, MakeSolution(spot, thrown, hoop), {}};
    ShootSolution& solution = flight.solution;
    solution.m_ShootCurveList.push_back(roll);
    solution.m_fTime += roll.fTime;
    solution.m_Ccount = turns;
    solution.m_vFinPos = roll.GetPosition(roll.fTime);
    if (isIn) {
        solution.m_vFinVel = Hoop::SlowedByNet(roll.GetFinalVec());
        solution.m_bSuccess = solution.m_BounceIn = true;
        solution.m_fMaxHeight = solution.m_H0;
        return flight;
    }
    const Vector3 outwards = MatchUtils::HorizonalNormalized(solution.m_vFinPos, Hoop::RIM);
    solution.m_vFinVel = roll.GetFinalVec() + outwards * Number::Parts(1, 100) + Vector3::up;
    solution.m_fMaxHeight = hoop.Peak(solution.m_vFinPos, solution.m_vFinVel);
    const bool isFree = hoop.ThrowBall(solution.m_vFinPos, solution.m_vFinVel).end == Throw::End::Airball;
    if (!isFree || !IsGoodRebound(hoop.Landing(solution.m_vFinPos, solution.m_vFinVel))) return std::nullopt;
    return flight;
}

// Collects the flights for one spot.
class Collection {
public:
    explicit Collection(const Spot& spot) : m_spot(spot) {}

    bool Wants(Kind kind) const { return Count(kind) < m_spot.wanted[static_cast<size_t>(kind)]; }
    bool IsComplete() const {
        for (size_t kind = 0; kind < kKinds; ++kind) {
            if (Wants(static_cast<Kind>(kind))) return false;
        }
        return true;
    }
    // Returns whether the collection has what every sector needs: a clean shot, a shot that goes in after a touch, and
    // a miss for each height of rebound.
    bool IsUsable() const {
        const auto has = [this](Kind kind) { return Count(kind) > 0; };
        return has(Kind::Swish) && (has(Kind::RingIn) || has(Kind::BoardIn) || has(Kind::RollIn)) &&
               has(Kind::HighMiss) && has(Kind::MiddleMiss) && has(Kind::LowMiss);
    }
    // Keeps a flight if its kind is still wanted, and if it differs enough from the others of its kind.
    void Offer(std::optional<Flight> flight, Number difference) {
        if (!flight || !Wants(flight->kind)) return;
        const bool isNew = std::all_of(m_flights.begin(), m_flights.end(), [&](const Flight& other) {
            return other.kind != flight->kind || (other.mark - flight->mark).magnitude() >= difference;
        });
        if (isNew) m_flights.push_back(std::move(*flight));
    }
    void MoveTo(SectorFlights& flights) {
        std::stable_sort(m_flights.begin(), m_flights.end(),
                         [](const Flight& a, const Flight& b) { return a.kind < b.kind; });
        for (Flight& flight : m_flights) {
            (flight.solution.m_bSuccess ? flights.success : flights.fail).push_back(std::move(flight.solution));
        }
    }

private:
    size_t Count(Kind kind) const {
        return static_cast<size_t>(
            std::count_if(m_flights.begin(), m_flights.end(), [=](const Flight& f) { return f.kind == kind; }));
    }

    const Spot& m_spot;
    std::vector<Flight> m_flights;
};

void ForgeFlightsFrom(const Spot& spot, int32_t seed, SectorFlights& flights) {
    constexpr int32_t kThrows = 3000;
    const Hoop hoop;
    IM::Random random(seed);
    Collection collection(spot);
    for (int32_t left = kThrows; left > 0 && !collection.IsComplete(); --left) {
        // Flights of a kind must differ much at first. The fewer throws are left, the less difference is enough.
        const Number difference = Number::FromInt(left) / Number::FromInt(kThrows);
        const Throw thrown = ThrowFrom(spot, hoop, random);
        collection.Offer(Judge(spot, thrown, hoop, difference), difference);
        if (collection.Wants(Kind::RollIn)) collection.Offer(Roll(spot, thrown, hoop, true, random), difference);
        if (collection.Wants(Kind::RollOut)) collection.Offer(Roll(spot, thrown, hoop, false, random), difference);
    }
    if (!collection.IsUsable()) throw Error(Format("Too few kinds of {0} flights from {1}", spot.type, spot.start));
    collection.MoveTo(flights);
}

}  // namespace

SectorFlights ForgeSector(int32_t sector) {
    SectorFlights flights;
    for (const auto type : {ShootSolutionType::Shoot, ShootSolutionType::Layup}) {
        const int32_t seed = (1 + 2 * sector + static_cast<int32_t>(type)) * 100'003;
        ForgeFlightsFrom(MakeSpot(sector, type), seed, flights);
    }
    return flights;
}

void WriteFlights(const std::filesystem::path& folder) {
    WriteFile(folder / "shootsolutionset", FlightSetText());
    std::vector<std::future<void>> sectors;
    for (int32_t sector = 0; sector < FlightSet::BANDS * FlightSet::BANDS; ++sector) {
        sectors.push_back(std::async(std::launch::async, [=] {
            WriteFile(folder / ("shoot_" + std::to_string(sector)), SectorText(ForgeSector(sector)));
        }));
    }
    for (auto& sector : sectors) sector.get();
}

}  // namespace hc
