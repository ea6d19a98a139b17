// Sets the frame rate when the game starts. Also checks whether the device is slow, but only logs the result, since the
// renderer chooses its quality itself.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

class QualityManager {
public:
    // Limits in megabytes. A device counts as slow if its memory is at most the LOW_MEMORY limit of its platform. If
    // the graphics chip of an Android device is unknown, its graphics memory is compared with LOW_GPU_TAG. The HIGH
    // limits aren't used.
    static constexpr int32_t HIGH_MEMORY_ANDROID_TAG = 1400;
    static constexpr int32_t HIGH_MEMORY_IOS_TAG = 1000;
    static constexpr int32_t LOW_MEMORY_ANDROID_TAG = 1000;
    static constexpr int32_t LOW_MEMORY_IOS_TAG = 512;
    static constexpr int32_t LOW_GPU_TAG = 100;

    static constexpr int kFramesPerSecond = 30;

    struct Hardware {
        std::string platform;
        std::string model;
        std::string graphics;
        int32_t memory = 0;  // in megabytes; 0 if unknown
        int32_t graphicsMemory = 0;
    };

    static void FPS();
    static bool IsLowEnd(const Hardware& hardware);
    // Returns one of the numbers in the text: the first if `index` is 0. Returns -1 if there are fewer numbers.
    static int32_t GetIntFromString(std::string_view str, int32_t index);
};

}  // namespace hc
