/*
 * Builds, combines and applies rotations in fixed-point arithmetic, and reads angles back from
 * them. Sums of raw products are formed in 64 bits and scaled down once, which loses less than
 * rounding each product. Euler(), AngleAxis() and LookRotation() assemble their components
 * unchecked, while products and parsed values pass through the range-checking constructor. The
 * formulas for turning vectors and for reading angles hold only for quaternions of length one.
 */
#include "matchcore/fixmath/Quaternion.h"

#include "base/Format.h"
#include "matchcore/fixmath/ParseNumbers.h"

namespace IM {

namespace {

// Returns the low 32 bits of a product of raw components.
int32_t Wrap(int64_t value) {
    return static_cast<int32_t>(value);
}

// Maps a signed angle to a full turn, so that a quarter turn backwards reads as about 270 degrees.
// `name` only labels the range check.
Number FullTurnDegrees(Number radians, const char* name) {
    if (radians < Number::zero) radians += Math::TWO_PI;
    const Number degrees = Math::Rad2Deg(radians);
    Math::CheckRange(degrees, Number::zero, Math::CIRCLE, name);
    return degrees;
}

}  // namespace

Quaternion operator*(const Quaternion& q, Number n) {
    Math::CheckLengthRange(n, "");
    return Quaternion(q.x * n, q.y * n, q.z * n, q.w * n);
}

// The combined rotation applies `b` first, then `a`, so the order of the operands matters.
Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    const int64_t ax = a.x.raw, ay = a.y.raw, az = a.z.raw, aw = a.w.raw;
    const int64_t bx = b.x.raw, by = b.y.raw, bz = b.z.raw, bw = b.w.raw;
    constexpr int kBits = Number::FRACTION_BITS;
    return Quaternion(Number::Raw((aw * bx + ax * bw + ay * bz - az * by) >> kBits),
                      Number::Raw((aw * by + ay * bw + az * bx - ax * bz) >> kBits),
                      Number::Raw((aw * bz + az * bw + ax * by - ay * bx) >> kBits),
                      Number::Raw((aw * bw - ax * bx - ay * by - az * bz) >> kBits));
}

// Computes v + 2w(axis x v) + 2 axis x (axis x v), which saves two quaternion products. A default
// quaternion, with all components zero, leaves `v` unchanged.
Vector3 operator*(const Quaternion& q, const Vector3& v) {
    Math::CheckRange(v);
    const Vector3 axis = {q.x, q.y, q.z};
    const Vector3 a = Vector3::Cross(axis, v);
    const Vector3 b = Vector3::Cross(axis, a);
    return v + (a * q.w + b) * Number::two;
}

Quaternion Quaternion::normalized() const {
    const int64_t square = sqrMagnitude();
    // A zero quaternion has no direction to keep, so it becomes the identity.
    if (square <= 0) return identity;
    const auto part = [&](Number c) {
        // The shift by 20 makes the root come out in steps of 1/1024: for w = 2 alone, 2048 * 2048
        // * 2^20 / 2048^2 is 2^20, whose root is 1024, or one. Squaring drops the sign, so the
        // next line restores it. The shifted square fits into 64 bits for components up to 2048.
        const int32_t size = Math::Sqrt(Math::RndDiv((int64_t{c.raw} * c.raw) << 20, square));
        return Number::Raw(c.raw < 0 ? -size : size);
    };
    return Quaternion(part(x), part(y), part(z), part(w));
}

Quaternion Quaternion::Euler(Number x, Number y, Number z) {
    const auto half = [](Number degrees) { return Number::Raw(Math::Deg2Rad(degrees).raw >> 1); };
    const Number hx = half(x), hy = half(y), hz = half(z);
    const int64_t cosX = Math::Cos(hx).raw, cosY = Math::Cos(hy).raw, cosZ = Math::Cos(hz).raw;
    const int64_t sinX = Math::Sin(hx).raw, sinY = Math::Sin(hy).raw, sinZ = Math::Sin(hz).raw;
    // A product of three factors has 30 fractional bits. Removing 20 leaves the ten of a Number.
    constexpr int kBits = 2 * Number::FRACTION_BITS;
    return Unchecked(Number::Raw((sinX * cosY * cosZ + cosX * sinY * sinZ) >> kBits),
                     Number::Raw((cosX * sinY * cosZ - sinX * cosY * sinZ) >> kBits),
                     Number::Raw((cosX * cosY * sinZ - sinX * sinY * cosZ) >> kBits),
                     Number::Raw((cosX * cosY * cosZ + sinX * sinY * sinZ) >> kBits));
}

// `axis` must have length one. The final normalized() evens out rounding but can't correct the
// axis: with a length of 2, a turn of 90 degrees would become one of about 127.
Quaternion Quaternion::AngleAxis(Number degrees, const Vector3& axis) {
    Math::CheckAngleRange(degrees, "");
    Math::CheckRange(axis);
    const Number halfAngle = Math::Deg2Rad(degrees) / Number::two;
    const Number sine = Math::Sin(halfAngle);
    return Unchecked(axis.x * sine, axis.y * sine, axis.z * sine, Math::Cos(halfAngle)).normalized();
}

Quaternion Quaternion::LookRotation(Vector3 forward, const Vector3& up) {
    forward.Normalize();
    // `r`, `u` and `f` are the directions to which the rotation takes the x, y and z axes, that
    // is, the columns of its matrix.
    const Vector3 r = Vector3::Cross(up, forward).normalized();
    const Vector3 u = Vector3::Cross(forward, r);
    const Vector3& f = forward;

    // Computes a component that isn't close to zero first, and divides by it to get the others.
    const Number trace = r.x + u.y + f.z;
    // Here trace + 1 is 4w², so `e` is 2w and `s` is 1/(4w). Without any rotation the trace is 3,
    // which gives e = 2 and w = 1.
    if (trace > Number::zero) {
        const Number e = Math::Sqrt(trace + Number::one);
        const Number s = Number::half / e;
        return Unchecked((u.z - f.y) * s, (f.x - r.z) * s, (r.y - u.x) * s, e * Number::half);
    }
    // With a trace of zero or less, w may be near zero. The largest diagonal element then shows
    // which of x, y and z is largest, and that one is safe to divide by.
    if (r.x >= u.y && r.x >= f.z) {
        const Number e = Math::Sqrt(Number::one + r.x - u.y - f.z);
        const Number s = Number::half / e;
        return Unchecked(Number::half * e, (r.y + u.x) * s, (r.z + f.x) * s, (u.z - f.y) * s);
    }
    // Looking straight back, along (0, 0, -1) with `up` as (0, 1, 0), ends here: `e` is 2, y is 1
    // and the rest is zero.
    if (u.y > f.z) {
        const Number e = Math::Sqrt(Number::one + u.y - r.x - f.z);
        const Number s = Number::half / e;
        return Unchecked((u.x + r.y) * s, Number::half * e, (f.y + u.z) * s, (f.x - r.z) * s);
    }
    const Number e = Math::Sqrt(Number::one + f.z - r.x - u.y);
    const Number s = Number::half / e;
    return Unchecked((f.x + r.z) * s, (f.y + u.z) * s, Number::half * e, (r.y - u.x) * s);
}

Number Quaternion::pitch() const {
    const int64_t X = x.raw, Y = y.raw, Z = z.raw, W = w.raw;
    // Both arguments keep their scale of 2^-20, since only their ratio matters to the arc tangent.
    return FullTurnDegrees(Math::Atan2(Number::Raw(2 * (Y * Z + X * W)), Number::Raw(W * W - X * X - Y * Y + Z * Z)),
                           "pitch");
}

Number Quaternion::roll() const {
    const int64_t X = x.raw, Y = y.raw, Z = z.raw, W = w.raw;
    return FullTurnDegrees(Math::Atan2(Number::Raw(2 * (X * Y + Z * W)), Number::Raw(W * W + X * X - Y * Y - Z * Z)),
                           "roll");
}

Number Quaternion::yaw() const {
    const int64_t X = x.raw, Y = y.raw, Z = z.raw, W = w.raw;
    // Unlike the arc tangent, the arc sine needs a properly scaled value. Rounded components can
    // push it slightly beyond one, hence the clamp.
    const Number sine = Number::Raw(Wrap(2 * (W * Y - X * Z)) >> Number::FRACTION_BITS);
    return FullTurnDegrees(Math::Asin(Math::Clamp(sine, Number::minus_one, Number::one)), "yaw");
}

std::string Quaternion::ToString() const {
    return hc::Format("({0}, {1}, {2}, {3})", x, y, z, w);
}

// Takes the components in the order in which ToString() writes them, and doesn't normalize them.
Quaternion Quaternion::Parse(std::string_view text) {
    const auto [x, y, z, w] = ParseNumbers<4>(text);
    return Quaternion(x, y, z, w);
}

}  // namespace IM
