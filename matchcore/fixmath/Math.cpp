#include "matchcore/fixmath/Math.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "matchcore/fixmath/Vector2.h"
#include "matchcore/fixmath/Vector3.h"

namespace IM {

namespace {

// sqrtTable[i] is the whole part of 16 times the square root of i.
// clang-format off
constexpr uint8_t sqrtTable[] = {
    0, 16, 22, 27, 32, 35, 39, 42, 45, 48, 50, 53, 55, 57, 59, 61, 64, 65, 67, 69, 71, 73, 75, 76, 78, 80, 81, 83, 84,
    86, 87, 89, 90, 91, 93, 94, 96, 97, 98, 99, 101, 102, 103, 104, 106, 107, 108, 109, 110, 112, 113, 114, 115, 116,
    117, 118, 119, 120, 121, 122, 123, 124, 125, 126, 128, 128, 129, 130, 131, 132, 133, 134, 135, 136, 137, 138, 139,
    140, 141, 142, 143, 144, 144, 145, 146, 147, 148, 149, 150, 150, 151, 152, 153, 154, 155, 155, 156, 157, 158, 159,
    160, 160, 161, 162, 163, 163, 164, 165, 166, 167, 167, 168, 169, 170, 170, 171, 172, 173, 173, 174, 175, 176, 176,
    177, 178, 178, 179, 180, 181, 181, 182, 183, 183, 184, 185, 185, 186, 187, 187, 188, 189, 189, 190, 191, 192, 192,
    193, 193, 194, 195, 195, 196, 197, 197, 198, 199, 199, 200, 201, 201, 202, 203, 203, 204, 204, 205, 206, 206, 207,
    208, 208, 209, 209, 210, 211, 211, 212, 212, 213, 214, 214, 215, 215, 216, 217, 217, 218, 218, 219, 219, 220, 221,
    221, 222, 222, 223, 224, 224, 225, 225, 226, 226, 227, 227, 228, 229, 229, 230, 230, 231, 231, 232, 232, 233, 234,
    234, 235, 235, 236, 236, 237, 237, 238, 238, 239, 240, 240, 241, 241, 242, 242, 243, 243, 244, 244, 245, 245, 246,
    246, 247, 247, 248, 248, 249, 249, 250, 250, 251, 251, 252, 252, 253, 253, 254, 254, 255,
};
// clang-format on

// Returns the square root of `high`, or up to one more. One of the two highest bits of `high` must be set, so Sqrt()
// first shifts its argument to the left. The table gives the first eight bits of the root, and each step of Newton's
// method doubles their number. The result is never too small, so Sqrt() only has to check whether it is too large by
// one.
uint32_t LeadingRoot(uint32_t high) {
    const uint32_t first = sqrtTable[high >> 24] + 1u;
    return (first << 7) + (high >> 9) / first;
}

[[noreturn]] void ThrowNegativeRoot(int64_t x) {
    throw hc::ArgumentError(hc::Format("Argument of Sqrt shouldn't be negative.{0}", x));
}

}  // namespace

void Math::ThrowOutOfRange(int64_t x, int64_t min, int64_t max, const char* name) {
    throw hc::RangeError(hc::Format("Number {0}:{1} out of range:({2}, {3})", name, x, min, max));
}

void Math::CheckNotEqual(Number x, Number other, const char* name) {
    if (x == other) throw hc::ArgumentError(hc::Format("Number {0}:{1} equals {2}", name, x, other));
}

int64_t Math::RndDiv(int64_t x, int64_t y) {
    if (y == 0) throw hc::DivideByZeroError("RndDiv by zero");
    return (x + ((x < 0) != (y < 0) ? -(y >> 1) : y >> 1)) / y;
}

Number Math::Atan(Number x) {
    const Number size = Abs(x);
    const bool isSteep = size > Number::one || size < Number::zero;  // Abs(Number::min) is negative
    const Number angle = isSteep ? HALF_PI - Number::Raw(TriTable::atanTable[(Number::one / size).raw])
                                 : Number::Raw(TriTable::atanTable[size.raw]);
    return x < Number::zero ? -angle : angle;
}

Number Math::Atan2(Number y, Number x) {
    if (y == Number::zero) return x < -Number::deviation ? PI : Number::zero;
    if (x == Number::zero) return HALF_PI * Sign(y);
    const Number ax = Abs(x);
    const Number ay = Abs(y);
    const Number steep = ay < ax ? Atan(ay / ax) : HALF_PI - Atan(ax / ay);
    Number angle = steep * (Sign(y) * Sign(x));
    if (x < Number::zero) angle = y < Number::zero ? angle - PI : angle + PI;
    CheckRange(angle, -PI, PI, "Atan2(result)");
    return angle;
}

int32_t Math::Sqrt(int32_t n) {
    if (n < 0) ThrowNegativeRoot(n);
    if (n == 0) return 0;
    const uint32_t x = static_cast<uint32_t>(n);
    const int shift = __builtin_clz(x) & ~1;
    const uint32_t root = LeadingRoot(x << shift) >> shift / 2;
    return static_cast<int32_t>(root * root > x ? root - 1 : root);
}

int32_t Math::Sqrt(int64_t n) {
    if (n < 0) ThrowNegativeRoot(n);
    if (n <= INT32_MAX) return Sqrt(static_cast<int32_t>(n));
    const uint64_t x = static_cast<uint64_t>(n);
    const int shift = __builtin_clzll(x) & ~1;
    const uint64_t high = x << shift;
    const uint64_t leading = LeadingRoot(static_cast<uint32_t>(high >> 32));
    const uint64_t root = ((leading << 15) + (high >> 17) / leading) >> shift / 2;
    return static_cast<int32_t>(root * root > x ? root - 1 : root);
}

}  // namespace IM
