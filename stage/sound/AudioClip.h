// A recorded sound, as WAV files hold it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct AudioClip {
    // Throws FormatError when the content is no sound.
    static AudioClip Decode(std::string_view content);
    std::string ToWav() const;

    std::string name;
    int channels = 1;  // or 2: left and right by turns
    int rate = 44100;  // samples a second, for each of them
    std::vector<int16_t> samples;

    float length() const {  // in seconds
        return static_cast<float>(samples.size()) / static_cast<float>(channels) / static_cast<float>(rate);
    }
};

}  // namespace hc
