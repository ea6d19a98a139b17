/*
 * Provides the vector operations that need square roots, angles or text. The angle functions work
 * from exact dot products whose range is checked, and Slerp settles the nearly parallel and
 * opposite cases before it leaves the blending of the two directions to _Slerp.
 */
#include "matchcore/fixmath/Vector3.h"

#include "base/Format.h"
#include "matchcore/fixmath/ParseNumbers.h"
#include "matchcore/fixmath/VectorAngle.h"

namespace IM {

Vector3 Vector3::normalized() const {
    const Number length = magnitude();
    return length == Number::zero ? *this : *this / length;
}

Vector3 Vector3::CrossAndNormalize(const Vector3& a, const Vector3& b) {
    // Cross doesn't check its arguments, so that happens here.
    Math::CheckRange(a);
    Math::CheckRange(b);
    return Cross(a, b).normalized();
}

Number Vector3::AngleRad(const Vector3& a, const Vector3& b) {
    return VectorAngle(_Dot(a, a), _Dot(b, b), _Dot(a, b));
}

Number Vector3::AngleRadNormalized(const Vector3& a, const Vector3& b) {
    constexpr int64_t kOne = Number::FRACTION_RANGE;
    // Rounding can push the product of two unit vectors slightly past one, so it is clamped before
    // Acos.
    return Math::Acos(Number::Raw(Math::Clamp(_Dot(a, b) >> Number::FRACTION_BITS, -kOne, kOne)));
}

Number Vector3::FromToAngle(const Vector3& from, const Vector3& to) {
    const Number angle = AngleRad(from, to);
    // Only x and z decide the side. From (0, 0, 1) to (1, 0, 0) the value is positive and the
    // result 90 degrees; to (-1, 0, 0) it is negative and the result 360 - 90 = 270.
    const bool isLeft = int64_t{from.z.raw} * to.x.raw - int64_t{to.z.raw} * from.x.raw < 0;
    return Math::Rad2Deg(isLeft ? Math::TWO_PI - angle : angle);
}

Vector3 Vector3::_Slerp(const Vector3& from, const Vector3& to, Number t, Number cosine) {
    if (t > Number::one) return to;
    const Number angle = Math::Acos(cosine);
    const Number sine = Math::Sin(angle);
    if (sine == Number::zero) return from;
    return from * (Math::Sin((Number::one - t) * angle) / sine) + to * (Math::Sin(t * angle) / sine);
}

Vector3 Vector3::Slerp(const Vector3& from, const Vector3& to, Number angle) {
    constexpr Number kNearlyParallel = Number::Raw(20);
    const Number whole = AngleRad(from, to);
    const Number t = whole == Number::zero ? Number::one : angle / whole;
    // This is the cosine only if both vectors have length one, whereas AngleRad accepts other
    // lengths.
    const Number cosine = Math::Clamp(Dot(from, to), Number::minus_one, Number::one);
    if (Number::Approximately(cosine, Number::minus_one, kNearlyParallel)) {
        // For opposite directions, turns in two halves, by way of a direction at right angles to both.
        const Vector3 side = -Cross(down, from);
        // Each half is a right angle, hence the cosine of zero. For example, t = 0.25 gives twice
        // = 0.5, or 45 degrees towards `side`.
        const Number twice = t << 1;
        if (twice <= Number::one) return _Slerp(from, side, twice, Number::zero);
        if (twice <= Number::two) return _Slerp(side, to, twice - Number::one, Number::zero);
        return to;
    }
    if (Number::Approximately(cosine, Number::one, kNearlyParallel)) return to;
    return _Slerp(from, to, t, cosine);
}

std::string Vector3::ToString() const {
    return hc::Format("({0}, {1}, {2})", x, y, z);
}

Vector3 Vector3::Parse(std::string_view text) {
    const auto [x, y, z] = ParseNumbers<3>(text);
    return {x, y, z};
}

}  // namespace IM
