// The match's only random number generator (Park-Miller), seeded from the match data. Every client must draw the same
// numbers in the same order: so draw once per statement, and keep draws whose value isn't used. An empty range draws
// nothing.
#pragma once

#include <cstdint>

#include "matchcore/fixmath/Number.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace IM {

// Hears of every draw; the match trace is one.
class IDrawTracer {
public:
    virtual ~IDrawTracer() = default;
    virtual void OnDraw(int32_t state) = 0;
};

class Random {
public:
    explicit Random(int32_t seed);

    // With such a seed the generator would return one number for ever, and some draws of play would never end.
    static bool IsFrozenSeed(int32_t seed);

    int64_t RandomInt();
    // Half-open: `max` is never drawn.
    int64_t RandomInt(int64_t min, int64_t max) {
        const int64_t range = max - min;
        return range < 1 ? min : min + RandomInt() % range;
    }
    int32_t Range(int64_t min, int64_t max) { return static_cast<int32_t>(RandomInt(min, max)); }
    Number Range(Number min, Number max) { return Number::Raw(RandomInt(min.raw, max.raw)); }
    PrecNumber Range(PrecNumber min, PrecNumber max) { return PrecNumber::Raw(RandomInt(min.raw, max.raw)); }
    // Below one.
    Number value() { return Range(Number::zero, Number::one); }
    PrecNumber precValue() { return Range(PrecNumber::zero, PrecNumber::one); }

    int32_t curState() const { return m_state; }
    uint64_t drawCount() const { return m_drawCount; }

    int32_t seed;  // as given, made positive; writing it doesn't change the sequence
    IDrawTracer* tracer = nullptr;

private:
    int32_t m_state;
    uint64_t m_drawCount = 0;
};

}  // namespace IM
