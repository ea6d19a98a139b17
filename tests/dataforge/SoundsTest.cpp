#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "tools/dataforge/sounds/Crowd.h"
#include "tools/dataforge/sounds/Music.h"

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

// Otherwise each chord would blur the next one.
TEST(Music, ANoteEndsWithItsBar) {
    constexpr std::string_view kPause = "................................", kChords = "Am9 Am9 Am9 Am9";
    const sounds::Groove none = {kPause, kPause, kPause, kPause, kPause, false};
    sounds::Groove chords = none, bass = none;
    chords.chords = "...............9................";  // a quarter of a second before the second bar
    bass.bass = "...............r................";
    for (const sounds::Groove& groove : {chords, bass}) {
        const sounds::Wave loop =
            sounds::Play({60, 0, groove, sounds::Lead::Vibes, "v", "A", kChords, kChords, "", ""});
        const auto powerAt = [&loop](double seconds) {
            double power = 0;
            for (size_t i = 0; i < sounds::kRate / 10; ++i) {
                power += std::pow(loop[static_cast<size_t>(seconds * sounds::kRate) + i], 2);
            }
            return power;
        };
        EXPECT_LT(10 * std::log10(powerAt(4.1) / powerAt(3.8)), -12) << groove.bass;
    }
}

}  // namespace
}  // namespace hc
