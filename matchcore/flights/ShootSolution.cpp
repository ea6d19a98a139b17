/*
 * Turns the XML text of a flight into a chain of curves, and answers where the ball is and what it
 * touches at a given time. Create() fills a ShootSolution: simple children are parsed directly,
 * while settings and curves are slash-separated lists that Items reads strictly in order.
 * GetPosition() and GetEvent() then walk the curve list and add up durations, to turn a time since
 * the release into a time within one segment. The flight keeps no playback state, so callers pass
 * the times with every query.
 */
#include "matchcore/flights/ShootSolution.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// Reads the items of a text one by one. They are separated by slashes.
class Items {
public:
    explicit Items(std::string_view text) : m_text(text), m_items(Split(text, '/')) {}

    std::string_view Next() {
        if (m_next >= m_items.size()) throw FormatError(Format("Too few items in \"{0}\"", m_text));
        return m_items[m_next++];
    }
    void Read(Number& value) { value = Number::Parse(Next()); }
    void Read(Vector3& value) { value = Vector3::Parse(Next()); }
    void Read(int32_t& value) { value = ParseStrict<int32_t>(Next()); }
    void Read(bool& value) {
        const std::string text = ToLower(Trim(Next()));
        if (text != "true" && text != "false") throw FormatError(Format("Neither True nor False: \"{0}\"", text));
        value = text == "true";
    }
    // The fold over the comma operator runs from left to right, so the order of the arguments must
    // be the order in the text. The type of each field picks the Read() overload, so changing a
    // field's type also changes how its item is parsed.
    template <class... T>
    void ReadAll(T&... values) {
        (Read(values), ...);
    }

private:
    std::string_view m_text;
    std::vector<std::string_view> m_items;
    size_t m_next = 0;
};

// The first item picks the shape: 1 is a parabola with ten more numbers, and any other integer is
// read as a roll with nine more items. A vector takes a single item. Too few items throw, but
// surplus ones at the end are ignored.
ShootSolution::Curve ReadCurve(std::string_view text) {
    constexpr int32_t kPara = 1;
    Items items(text);
    int32_t kind = 0;
    items.Read(kind);
    if (kind == kPara) {
        ShootSolution::SShootCurve c;
        items.ReadAll(c.fTime, c.fX_a, c.fX_b, c.fX_c, c.fY_a, c.fY_b, c.fY_c, c.fZ_a, c.fZ_b, c.fZ_c);
        return c;
    }
    ShootSolution::CircleCurve c;
    items.ReadAll(c.startPos, c.center, c.radius, c.Vec, c.fTime, c.dir, c.isVecReduce, c.isCircleIn, c.isInCircle);
    return c;
}

// Rounds a number to seven significant digits, as if it were written to a text and read back. This can change the last
// bit of the number. Velocities after a contact have this precision.
Number SevenDigits(Number value) {
    const int64_t size = Math::Abs(value).raw;
    if (size == 0) return value;
    // Finds the power of ten that moves seven digits before the point. For 12.5 the first loop
    // runs twice, `unit` becomes 100,000 and `digits` 1,250,000. For 0.05 the second loop runs
    // once and `unit` becomes 100,000,000. The magnitude must be below ten million, so that `unit`
    // stays at least 1.
    int64_t unit = 10'000'000;
    for (int64_t limit = Number::FRACTION_RANGE; size >= limit; limit *= 10) unit /= 10;
    for (int64_t s = size * 10; s < Number::FRACTION_RANGE; s *= 10) unit *= 10;
    const int64_t scaled = size * unit;
    int64_t digits = (scaled + Number::FRACTION_RANGE / 2) / Number::FRACTION_RANGE;
    // The division above rounds an exact half up: 2.5 gives 3, and 3.5 gives 4. Clearing the
    // lowest bit turns the 3 into 2 and leaves the 4.
    if (scaled % Number::FRACTION_RANGE == Number::FRACTION_RANGE / 2)
        digits &= ~int64_t{1};  // rounds a half to the even digit
    const Number cut = Number::Raw(digits * Number::FRACTION_RANGE / unit);
    return value < Number::zero ? -cut : cut;
}

}  // namespace

Vector3 ShootSolution::SShootCurve::GetPosition(Number time) const {
    const Number t = Math::Clamp(time, Number::zero, fTime);
    const auto at = [t](Number a, Number b, Number c) { return a * t * t + b * t + c; };
    return {at(fX_a, fX_b, fX_c), at(fY_a, fY_b, fY_c), at(fZ_a, fZ_b, fZ_c)};
}

Vector3 ShootSolution::SShootCurve::GetVelocity(Number time) const {
    const auto at = [time](Number a, Number b) { return Number::two * a * time + b; };
    return {at(fX_a, fX_b), at(fY_a, fY_b), at(fZ_a, fZ_b)};
}

void ShootSolution::SShootCurve::GetTimeByHeight(Number height, Number& time1, Number& time2) const {
    const Number discriminant = fY_b * fY_b - Number::FromInt(4) * fY_a * (fY_c - height);
    if (discriminant < Number::zero) {
        time1 = time2 = Number::minus_one;
        return;
    }
    // Solves the parabola for the height. With a = -5, b = 10, c = 0 and height 3.75, the
    // discriminant is 25, `first` is 1.5 and `second` is 0.5. A negative fY_a swaps the order of
    // the roots, hence the Min and Max. fY_a must not be zero.
    const Number root = Math::Sqrt(discriminant);
    const Number first = (-fY_b - root) / Number::two / fY_a;
    const Number second = (root - fY_b) / Number::two / fY_a;
    time1 = Math::Min(first, second);
    time2 = Math::Max(first, second);
}

ShootCurveType ShootSolution::CircleCurve::GetCurveType() const {
    if (isVecReduce) return CurveType::Circle;
    return dir == 1 ? CurveType::CentrifugalCircle1 : CurveType::CentrifugalCircle2;
}

// Rotates the horizontal offset of `startPos` around the center, scales it, and sets the height
// separately. The three flags are applied in this order, and a later one overwrites what an
// earlier one set. `time` isn't clamped.
Vector3 ShootSolution::CircleCurve::GetPosition(Number time) const {
    constexpr Number kLift = kBallRadius * Number::two / Number::FromInt(3);
    constexpr Number kRimRadius = Number::Parts(0, 472) / Number::two;
    constexpr Number kInward = (kRimRadius - Number::Parts(0, 60)) / kRimRadius;

    const Number t = time;
    Number scale = Number::Parts(0, 900);
    Number y = center.y;
    Number turned = t;
    if (isVecReduce) {
        scale = Number::one;
        y = center.y + kLift;
        // The derivative of this is 1 - t / (2 * fTime), so the speed falls linearly to one half.
        // At t = fTime the ball has turned as far as it would in 3/4 of that time at full speed.
        turned = t - t * t / (Number::FromInt(4) * fTime);
    }
    if (isCircleIn) {
        // At t = fTime the scale is Parts(0, 60) / kRimRadius. Meanwhile the height falls with the
        // cube of the time, slowly at first, from kLift above the center to kLift / 2 below it.
        scale = Number::one - kInward * t / fTime;
        y = center.y + kLift - kLift * Number::FromInt(3) / Number::two * t * t * t / (fTime * fTime * fTime);
    }
    if (isInCircle) y = center.y + kLift / Number::two - kLift * t / fTime;

    const Number angle = Number::FromInt(dir) * (Vec / radius * turned);
    const Number cosine = Math::Cos(angle);
    const Number sine = Math::Sin(angle);
    const Number dx = startPos.x - center.x;
    const Number dz = startPos.z - center.z;
    return {center.x + cosine * dx * scale + sine * dz * scale, y, center.z - sine * dx * scale + cosine * dz * scale};
}

Vector3 ShootSolution::CircleCurve::GetVelocity(Number time) const {
    const Vector3 fromCenter = GetPosition(time) - Vector3{Number::zero, kBallRadius, Number::zero} - center;
    // The vertical part of `fromCenter` drops out of the cross product with `up`, so `along` is a
    // horizontal unit vector, tangent to the circle.
    const Vector3 along = Vector3::CrossAndNormalize(Vector3::up, fromCenter);
    Vector3 velocity = Number::FromInt(dir) * along * Vec * (Number::one - time / (Number::two * fTime));
    // The velocity is purely horizontal until the roll ends. Only then does a spiralling ball get
    // a downward part, which is 2 * kBallRadius / fTime at time = fTime.
    if (time >= fTime && isVecReduce && isCircleIn) {
        velocity += Vector3::down * kBallRadius * Number::two * time / (fTime * fTime);
    }
    return velocity;
}

void ShootSolution::ClearCurve() {
    m_ShootCurveList.clear();
    m_fTime = Number::zero;
}

// Required are the initial position, H0, the time and all three children of `fin`; the rest keep
// their old values if absent. When this returns false, the object is only partly filled and
// shouldn't be used.
bool ShootSolution::Create(pugi::xml_node solutionNode, bool bSuccess) {
    ClearCurve();
    m_bSuccess = bSuccess;
    const auto read = [](pugi::xml_node node, auto& value) {
        if (node) value = std::decay_t<decltype(value)>::Parse(node.text().get());
        return !node.empty();
    };

    const pugi::xml_node init = solutionNode.child("init");
    if (!read(init.child("position"), m_vInitPos)) return false;
    read(init.child("Vec"), m_vInitVel);
    if (!read(init.child("H0"), m_H0)) return false;
    if (const pugi::xml_node settings = init.child("Para")) ReadSettings(settings.text().get());
    if (!read(solutionNode.child("time"), m_fTime)) return false;
    if (const pugi::xml_node type = solutionNode.child("type")) {
        m_type = static_cast<Type>(ParseStrict<int32_t>(type.text().get()));
    }
    for (const pugi::xml_node curve : solutionNode.children("curve")) {
        m_ShootCurveList.push_back(ReadCurve(curve.text().get()));
    }
    const pugi::xml_node fin = solutionNode.child("fin");
    return read(fin.child("position"), m_vFinPos) && read(fin.child("velocity"), m_vFinVel) &&
           read(fin.child("outVecFixed"), m_outVecFixed);
}

// The order of these twelve fields is the file format. Fewer items throw.
void ShootSolution::ReadSettings(std::string_view text) {
    Items(text).ReadAll(m_bCleanShot, m_BounceIn, m_Forward, m_addMiddleState, m_refuceFixed, m_addUpForce,
                        m_vertiCount, m_horiCount, m_FBxzFixed, m_Ccount, m_cOnVecFixed, m_fMaxHeight);
}

std::optional<Vector3> ShootSolution::GetPosition(Number fTimeElapsed, const Vector3& startPos) const {
    if (fTimeElapsed > m_fTime) return std::nullopt;
    Number begin;
    for (const Curve& curve : m_ShootCurveList) {
        const Number duration = curve.GetfTime();
        // A time on a border belongs to the earlier segment here, unlike in GetEvent(). With
        // durations 0.8 and 0.3, time 0.9 skips the first segment and gives `local` = 0.1 in the
        // second.
        if (begin + duration >= fTimeElapsed) {
            const Number local = fTimeElapsed - begin;
            Vector3 position = curve.GetPosition(local);
            // Adds the offset from the computed to the real start. The offset shrinks to zero during the segment, so
            // the path stays a parabola.
            if (&curve == &m_ShootCurveList.front()) {
                position += (startPos - m_vInitPos) * (Number::one - local / duration);
            }
            return position;
        }
        begin += duration;
    }
    return std::nullopt;
}

std::optional<ShootEvent> ShootSolution::GetEvent(Number fTimeStart, Number fTimeEnd, int32_t iIter) const {
    if (fTimeStart > m_fTime) return std::nullopt;
    // The goal takes precedence over contacts in the same interval, and is returned whatever
    // `iIter` is.
    if (m_bSuccess && fTimeEnd >= m_fTime) {
        return ShootEvent{m_BounceIn ? BallEvent::eRimGoal : BallEvent::eGoal, {}, CurveType::none};
    }

    // Finds the segments at the two times. A time on the border of two segments belongs to the later one.
    const size_t count = m_ShootCurveList.size();
    size_t start = count;
    size_t end = 0;
    Number walked;
    Number previous = -Number::epsilon;
    // With durations 0.8 and 0.3 and the interval 0.7 to 0.9, `start` is 0 and `end` is 1, so one
    // contact was passed. If the interval reaches the end of the last segment, `end` becomes
    // `count`, and the end of the flight counts as a contact too.
    for (; end < count; ++end) {
        walked += m_ShootCurveList[end].GetfTime();
        if (walked >= fTimeStart && previous <= fTimeStart) start = end;
        if (walked > fTimeEnd && previous <= fTimeEnd) break;
        previous = walked;
    }

    if (end == start) {
        if (start == count) return std::nullopt;
        // After the break, `previous` is still the time at which this segment began, so the
        // difference is a time within the roll.
        if (const CircleCurve* circle = m_ShootCurveList[end].circle()) {
            return ShootEvent{BallEvent::eCirlceRim, circle->GetVelocity(fTimeEnd - previous), circle->GetCurveType()};
        }
    }
    // Signed, because `start` stays at `count` if no segment contains `fTimeStart`, while `end`
    // may be smaller. The negative result then means no contact.
    const auto passed = static_cast<int64_t>(end) - static_cast<int64_t>(start);
    if (iIter < 0 || iIter >= passed) return std::nullopt;

    // The event contains the change of velocity at the contact. GetVelocity() expects a time since the start of the
    // segment. But `walked` is a time since the start of the flight, so the velocity before the contact is wrong. Don't
    // correct this: BallView computes the ball's spin from the event, so the ball would spin differently.
    const size_t before = start + static_cast<size_t>(iIter);
    Vector3 after;
    if (before + 1 == count) {
        after = m_vFinVel;
    } else if (const SShootCurve* next = m_ShootCurveList[before + 1].para()) {
        // At time 0 of a parabola the velocity is just its b coefficients.
        after = {SevenDigits(next->fX_b), SevenDigits(next->fY_b), SevenDigits(next->fZ_b)};
    }
    return ShootEvent{BallEvent::eCollRim, after - m_ShootCurveList[before].GetVelocity(walked), CurveType::none};
}

}  // namespace hc
