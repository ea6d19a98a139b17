// Chance for everything that is only seen or heard: tips, backgrounds, cheers. A match never draws from here, and nothing
// here from a match. Main thread only.
#pragma once

#include <cstdint>
#include <random>

#include "base/Singleton.h"

namespace hc {

class CosmeticRandom : public Singleton<CosmeticRandom> {
public:
    // Unless it is told one, its seed differs with each start.
    void Seed(uint32_t seed) { m_generator.seed(seed); }

    // From `least` up to, but without, `end`; `least` when nothing lies between.
    int32_t Range(int32_t least, int32_t end);
    float Range(float least, float most);

private:
    std::minstd_rand m_generator{std::random_device()()};
};

}  // namespace hc
