#include <gtest/gtest.h>

#include <cmath>

#include "stage/sound/AudioClip.h"
#include "tools/dataforge/sounds/WavFile.h"

namespace hc {
namespace {

// Packed files must keep their exact length, because music loops: an extra sample would be audible in each repetition.
TEST(SoundFiles, CompressionKeepsLengthAndAlmostAllQuality) {
    const sounds::Wave tone = sounds::Fade(0.01, 0.4, sounds::Tone(700, 1.234, {{1, 0.6}, {3.3, 0.2}}));
    for (const bool isPacked : {false, true}) {
        const std::string file = sounds::ToWav(tone, isPacked);
        const AudioClip clip = AudioClip::Decode(file);
        ASSERT_EQ(clip.samples.size(), tone.size()) << isPacked;
        EXPECT_EQ(clip.rate, sounds::kRate);
        double power = 0, noise = 0;
        for (size_t i = 0; i < tone.size(); ++i) {
            power += tone[i] * tone[i];
            noise += std::pow(clip.samples[i] / 32767.0 - tone[i], 2);
        }
        EXPECT_LT(noise, power * (isPacked ? 1e-3 : 1e-7)) << isPacked;
        EXPECT_LT(file.size(), tone.size() * (isPacked ? 0.53 : 2.01)) << isPacked;
    }
}

}  // namespace
}  // namespace hc
