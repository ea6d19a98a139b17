// The match's only random number generator (Park-Miller), seeded from the match data. Every client must draw the same
// numbers in the same order: so draw only one number per statement, because C++ doesn't define the order of several
// calls, and don't remove draws whose value isn't used. A call with an empty range draws no number.
#pragma once

#include <cstdint>

#include "matchcore/fixmath/Number.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace IM {

// Receives every random number that is drawn. MatchTracer implements this interface.
class IDrawTracer {
public:
    virtual ~IDrawTracer() = default;
    virtual void OnDraw(int32_t state) = 0;
};

class Random {
public:
    explicit Random(int32_t seed);

    // Whether this seed makes the generator return the same number for ever. Some loops of a match would then never
    // end.
    static bool IsFrozenSeed(int32_t seed);

    int64_t RandomInt();
    // Returns a number from `min` to `max` - 1.
    int64_t RandomInt(int64_t min, int64_t max) {
        const int64_t range = max - min;
        return range < 1 ? min : min + RandomInt() % range;
    }
    int32_t Range(int64_t min, int64_t max) { return static_cast<int32_t>(RandomInt(min, max)); }
    Number Range(Number min, Number max) { return Number::Raw(RandomInt(min.raw, max.raw)); }
    PrecNumber Range(PrecNumber min, PrecNumber max) { return PrecNumber::Raw(RandomInt(min.raw, max.raw)); }
    // Returns a number from 0 to just below 1.
    Number value() { return Range(Number::zero, Number::one); }
    PrecNumber precValue() { return Range(PrecNumber::zero, PrecNumber::one); }

    int32_t curState() const { return m_state; }
    uint64_t drawCount() const { return m_drawCount; }

    int32_t seed;  // the initial seed, made positive; changing it has no effect
    IDrawTracer* tracer = nullptr;

private:
    int32_t m_state;
    uint64_t m_drawCount = 0;
};

}  // namespace IM
