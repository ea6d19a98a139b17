// A recorded sound, as WAV files hold it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct AudioClip {
    // Parses a WAV file. Throws FormatError if that fails.
    static AudioClip Decode(std::string_view content);
    std::string ToWav() const;

    std::string name;
    int channels = 1;  // 1 or 2; with 2, left and right samples alternate
    int rate = 44100;  // samples a second, for each channel
    std::vector<int16_t> samples;

    float length() const {  // in seconds
        return static_cast<float>(samples.size()) / static_cast<float>(channels) / static_cast<float>(rate);
    }
};

}  // namespace hc
