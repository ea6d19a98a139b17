/*
 * Both overloads draw from one generator, so a draw in either shifts the other's later results.
 */
#include "client/common/CosmeticRandom.h"

namespace hc {

int32_t CosmeticRandom::Range(int32_t least, int32_t end) {
    // The distribution includes both bounds, hence `end` - 1.
    return end <= least ? least : std::uniform_int_distribution<int32_t>(least, end - 1)(m_generator);
}

float CosmeticRandom::Range(float least, float most) {
    return least + (most - least) * std::uniform_real_distribution<float>()(m_generator);
}

}  // namespace hc
