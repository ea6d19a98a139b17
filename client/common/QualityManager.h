// Sets the frame rate when the game starts, and logs whether the device is a slow one. That has no other effect, since
// the renderer chooses its quality by itself.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

class QualityManager {
public:
    // Limits in megabytes.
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
    // Returns the number at this index among those in the text, counted from 0. Returns -1 if there are fewer.
    static int32_t GetIntFromString(std::string_view str, int32_t index);
};

}  // namespace hc
