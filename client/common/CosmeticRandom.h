// Random numbers for everything outside the match engine: tips, backgrounds, cheers, names, the role for a drill. A
// match has a generator of its own, which must draw the same numbers on every machine. Main thread only.
#pragma once

#include <cstdint>
#include <random>

#include "base/Singleton.h"

namespace hc {

class CosmeticRandom : public Singleton<CosmeticRandom> {
public:
    // Sets the seed, which otherwise differs in each run.
    void Seed(uint32_t seed) { m_generator.seed(seed); }

    // Returns a random integer from `least` to `end` - 1. Returns `least` if `end` isn't greater.
    int32_t Range(int32_t least, int32_t end);
    // Returns a random number between `least` and `most`.
    float Range(float least, float most);

private:
    std::minstd_rand m_generator{std::random_device()()};
};

}  // namespace hc
