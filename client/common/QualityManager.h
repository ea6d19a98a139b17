// Chooses the frame rate when the game starts, and says in the log what it thinks of the device. The game asks the same
// quality of every device; what the renderer can't afford, it leaves out by itself.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

class QualityManager {
public:
    // Megabytes.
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
        int32_t memory = 0;  // 0: not known
        int32_t graphicsMemory = 0;
    };

    static void FPS();
    static bool IsLowEnd(const Hardware& hardware);
    // The run of digits with that number, counted from 0; -1 when there are fewer.
    static int32_t GetIntFromString(std::string_view str, int32_t index);
};

}  // namespace hc
