#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "tools/dataforge/sounds/Crowd.h"

namespace hc {
namespace {

// The murmur is heard for as long as a result screen is open, so any change of its loudness would be heard as a rhythm.
TEST(Crowd, MurmurIsAlmostEquallyLoudThroughoutItsLoop) {
    constexpr size_t kStep = sounds::kRate / 10, kStepsAtOnce = 4;
    const sounds::Wave loop = sounds::Murmur(8);
    std::vector<double> powers(loop.size() / kStep);
    for (size_t i = 0; i < powers.size() * kStep; ++i) powers[i / kStep] += loop[i] * loop[i];
    double lowest = 1e9, highest = 0;
    for (size_t start = 0; start < powers.size(); ++start) {
        double power = 0;
        for (size_t i = start; i < start + kStepsAtOnce; ++i) power += powers[i % powers.size()];
        lowest = std::min(lowest, power);
        highest = std::max(highest, power);
    }
    EXPECT_LT(10 * std::log10(highest / lowest), 7);
}

}  // namespace
}  // namespace hc
