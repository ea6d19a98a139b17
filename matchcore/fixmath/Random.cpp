/*
 * Steps a generator whose next state is the last one times A, modulo M; the state itself is the
 * number drawn.
 */
#include "matchcore/fixmath/Random.h"

namespace IM {

namespace {

constexpr int32_t M = 2147483647;
constexpr int32_t A = 48271;
constexpr int32_t Q = M / A;
constexpr int32_t R = M % A;

constexpr int32_t Positive(int32_t seed) {
    return seed < 0 ? static_cast<int32_t>(static_cast<uint32_t>(seed) + M) : seed;
}

}  // namespace

// `seed` is declared before `m_state`, so it is already set when `m_state` copies it.
Random::Random(int32_t initVal) : seed(Positive(initVal)), m_state(seed) {}

bool Random::IsFrozenSeed(int32_t seed) {
    const int32_t state = Positive(seed);
    // State 0 moves to M, and M leads back to itself.
    return state == 0 || state == M;
}

// Uses Schrage's method, which computes the product modulo M without exceeding 32 bits.
int64_t Random::RandomInt() {
    const int32_t high = m_state / Q;
    const int32_t low = m_state % Q;
    // Both products stay below 2^31. A state of 1 gives 48271.
    int32_t next = low * A - high * R;
    if (next <= 0) next += M;
    m_state = next;
    ++m_drawCount;
    if (tracer) tracer->OnDraw(next);
    return next;
}

}  // namespace IM
