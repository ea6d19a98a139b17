// The seed for tests that must pass with any random numbers. To run a test program with another seed:
//
//     HALFCOURT_SEED=7 build/tests/hud_tests
#pragma once

#include <cstdint>
#include <cstdlib>
#include <numeric>
#include <vector>

#include "base/ParseNumber.h"

namespace hc {

inline uint32_t FirstSeed() {
    const char* const setting = std::getenv("HALFCOURT_SEED");
    return setting ? ParseStrict<uint32_t>(setting) : 1;
}

// Returns the seeds for a test that plays several matches: 1 to `count` or, with HALFCOURT_SEED=2, the next `count`
// numbers.
inline std::vector<uint32_t> Seeds(uint32_t count) {
    std::vector<uint32_t> seeds(count);
    std::iota(seeds.begin(), seeds.end(), (FirstSeed() - 1) * count + 1);
    return seeds;
}

}  // namespace hc
