// Colours with alpha: Colour has floats, for computing, and Colour32 has four bytes, for drawing.
#pragma once

#include <cstdint>

#include "stage/maths/Vector.h"

namespace hc {

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    friend constexpr bool operator==(const Colour&, const Colour&) = default;
    constexpr Colour operator*(const Colour& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
};

// The float Lerp clamps t, so a t of 1.5 gives `to`. Alpha is blended like the other channels.
inline Colour Lerp(const Colour& from, const Colour& to, float t) {
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

struct Colour32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Colour32() = default;
    constexpr Colour32(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha) : r(red), g(green), b(blue), a(alpha) {}
    Colour32(const Colour& c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    operator Colour() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    friend constexpr bool operator==(const Colour32&, const Colour32&) = default;

private:
    // The cast cuts off the fraction, so adding 0.5 rounds to the nearest byte: 0.5 gives 127.5 +
    // 0.5 = 128, and 1 gives 255.5, cut to 255. The clamp is needed because casting a float
    // outside the byte's range is undefined.
    static uint8_t Byte(float part) { return static_cast<uint8_t>(Clamp01(part) * 255 + 0.5f); }
};

}  // namespace hc
