// Mathematical functions for IM::Number. Angles are in radians unless a name says degrees, but DeltaAngle() and
// LerpAngle() use degrees, too. Values out of range throw RangeError, except in functions whose names begin with
// "fast". Sqrt(Number) is only exact to 1/32. Don't improve it, because all clients must compute the same results.
// Lengths of vectors don't use it, and are exact to 1/1024.
#pragma once

#include <cstdint>

#include "matchcore/fixmath/Number.h"
#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/fixmath/TriTable.h"

namespace IM {

struct Vector2;
struct Vector3;

struct Math {
    static constexpr Number PI = Number::Raw(3217);
    static constexpr Number TWO_PI = Number::Raw(6434);
    static constexpr Number ROOT_PI = Number::Raw(1815);
    static constexpr Number HALF_PI = Number::Raw(1608);
    static constexpr Number QTR_CIRCLE = Number::FromInt(90);
    static constexpr Number HALF_CIRCLE = Number::FromInt(180);
    static constexpr Number CIRCLE = Number::FromInt(360);
    static constexpr Number MIN_LENGTH = Number::FromInt(-22);
    static constexpr Number MAX_LENGTH = Number::FromInt(22);
    static constexpr Number MIN_ANGLE = Number::Raw(-823552);
    static constexpr Number MAX_ANGLE = Number::Raw(823552);

    // Throws RangeError if `x` is out of range. `name` is the name of the value in the error message.
    static void CheckRange(int64_t x, int64_t min, int64_t max, const char* name) {
        if (x < min || x > max) [[unlikely]]
            ThrowOutOfRange(x, min, max, name);
    }
    static void CheckRange(Number x, Number min, Number max, const char* name) {
        CheckRange(x.raw, min.raw, max.raw, name);
    }
    static void CheckLengthRange(Number x, const char* name) { CheckRange(x, MIN_LENGTH, MAX_LENGTH, name); }
    static void CheckAngleRange(Number x, const char* name) { CheckRange(x, MIN_ANGLE, MAX_ANGLE, name); }
    static void CheckRange(const Vector3& v);  // defined in Vector3.h
    static void CheckRange(const Vector2& v);  // defined in Vector2.h
    static void CheckNotEqual(Number x, Number other, const char* name);

    static constexpr Number Deg2Rad(Number degrees) { return Number::Raw((int64_t{degrees.raw} * 73205) >> 22); }
    static constexpr Number Rad2Deg(Number radians) { return Number::Raw((int64_t{radians.raw} * 60078979) >> 20); }

    static constexpr Number Abs(Number x) { return x < Number::zero ? -x : x; }
    static constexpr int32_t Abs(int32_t x) { return x < 0 ? static_cast<int32_t>(-int64_t{x}) : x; }
    // Returns -1 for a negative number, otherwise 1 (also for 0).
    static constexpr Number Sign(Number x) { return x < Number::zero ? Number::minus_one : Number::one; }
    static constexpr int32_t Sign(int32_t x) { return x < 0 ? -1 : 1; }
    template <class T>
    static constexpr T Min(T x, T y) {
        return y < x ? y : x;
    }
    template <class T>
    static constexpr T Max(T x, T y) {
        return x < y ? y : x;
    }
    template <class T>
    static constexpr T Clamp(T x, T min, T max) {
        return x < min ? min : max < x ? max : x;
    }
    static constexpr Number Clamp(Number x) { return Clamp(x, Number::zero, Number::one); }
    // Returns x / y for a positive `y`, rounded to the nearest integer, halves away from zero. Throws DivideByZeroError
    // if `y` is 0.
    static int32_t RndDiv(int32_t x, int32_t y) { return static_cast<int32_t>(RndDiv(int64_t{x}, int64_t{y})); }
    static int64_t RndDiv(int64_t x, int64_t y);

    static constexpr Number Lerp(Number from, Number to, Number t) {
        t = Clamp(t);
        return from * (Number::one - t) + to * t;
    }
    // Returns the signed difference between two angles in degrees, as a value above -180 and up to 180.
    static constexpr Number DeltaAngle(Number current, Number target) {
        int32_t delta = (target - current).raw % CIRCLE.raw;
        if (delta <= -HALF_CIRCLE.raw) delta += CIRCLE.raw;
        if (delta > HALF_CIRCLE.raw) delta -= CIRCLE.raw;
        return Number::Raw(delta);
    }
    static constexpr Number LerpAngle(Number from, Number to, Number t) {
        return from + DeltaAngle(from, to) * Clamp(t);
    }
    // Returns the smallest multiple of `divisor` that isn't below `min`, for `min` >= 0.
    static constexpr Number LeastMultiple(Number min, Number divisor) {
        const Number rest = min % divisor;
        return rest == Number::zero ? min : min + divisor - rest;
    }

    static Number Cos(Number radians) {
        CheckAngleRange(radians, "Cos(radians)");
        return fastCos(radians);
    }
    static Number Sin(Number radians) {
        CheckAngleRange(radians, "Sin(radians)");
        return fastSin(radians);
    }
    static Number fastCos(Number radians) {
        const int32_t angle = Abs((radians % TWO_PI).raw);
        return Number::Raw(angle < PI.raw ? TriTable::cosTable[angle] : -TriTable::cosTable[angle - PI.raw]);
    }
    static Number fastSin(Number radians) { return fastCos(HALF_PI - radians); }
    static Number Asin(Number x) {
        CheckRange(x, Number::minus_one, Number::one, "Asin(x)");
        return fastAsin(x);
    }
    static Number fastAsin(Number x) {
        const int32_t ratio = Clamp(x.raw, -Number::FRACTION_RANGE, Number::FRACTION_RANGE);
        return Number::Raw(TriTable::asinTable[Abs(ratio)] * Sign(ratio));
    }
    static Number Acos(Number x) {
        CheckRange(x, Number::minus_one, Number::one, "Acos(x)");
        return HALF_PI - fastAsin(x);
    }
    static Number Atan(Number x);
    static Number Atan2(Number y, Number x);

    // These return the square root, rounded down to an integer, or for a Number to a multiple of 1/32. They throw
    // ArgumentError for a negative value.
    static int32_t Sqrt(int32_t n);
    static int32_t Sqrt(int64_t n);
    static Number Sqrt(Number n) { return Number::Raw(Sqrt(n.raw) << 5); }

private:
    [[noreturn]] static void ThrowOutOfRange(int64_t x, int64_t min, int64_t max, const char* name);
};

}  // namespace IM
