/*
 * Sets the frame rate and sorts the device into low or high end from its platform, memory, model
 * and graphics chip. FPS gathers the hardware data and logs the verdict of IsLowEnd, which uses
 * different checks for Android and iOS and never counts another platform as low.
 */
#include "client/common/QualityManager.h"

#include <algorithm>
#include <array>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "stage/device/Device.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

bool Has(std::string_view text, std::string_view word) {
    return text.find(word) != text.npos;
}

bool IsLow(int32_t megabytes, int32_t most) {
    // Zero means unknown, so it must not count as low.
    return megabytes > 0 && megabytes <= most;
}

bool HasWeakGraphics(const QualityManager::Hardware& hardware) {
    // The first number in the chip's name is its model: "Adreno (TM) 308" gives 308, which is
    // below 320 and so weak. A name without a number, or of another family, falls through to the
    // memory check.
    if (const int32_t number = QualityManager::GetIntFromString(hardware.graphics, 0); number >= 0) {
        if (Has(hardware.graphics, "Adreno")) return number < 320;
        if (Has(hardware.graphics, "PowerVR SGX")) return number < 541;
        if (Has(hardware.graphics, "Mali")) return number == 200 || number == 300;
    }
    return IsLow(hardware.graphicsMemory, QualityManager::LOW_GPU_TAG);
}

bool IsOldModel(std::string_view model) {
    constexpr std::array kOld = {"iPhone1,", "iPhone2,", "iPhone3,", "iPhone4,", "iPod3,",
                                 "iPod4,",   "iPod5,",   "iPad1,",   "iPod2,"};
    // The comma ends the model's main number: "iPhone1," matches "iPhone1,2" but not "iPhone10,1".
    return std::ranges::any_of(kOld, [&](const char* old) { return Has(model, old); });
}

}  // namespace

void QualityManager::FPS() {
    World::Instance().framesPerSecond = kFramesPerSecond;
    const Device& device = Device::Instance();
    const bool isLow = IsLowEnd({device.platform(), device.model(), device.graphics, device.memory()});
    Debug::LogWarning(isLow ? "[COMMON] QualityLevel=LOW" : "[COMMON] QualityLevel=HIGH");
}

bool QualityManager::IsLowEnd(const Hardware& hardware) {
    if (hardware.platform == "Android") {
        return IsLow(hardware.memory, LOW_MEMORY_ANDROID_TAG) || HasWeakGraphics(hardware);
    }
    return hardware.platform == "iOS" && (IsLow(hardware.memory, LOW_MEMORY_IOS_TAG) || IsOldModel(hardware.model));
}

int32_t QualityManager::GetIntFromString(std::string_view str, int32_t index) {
    constexpr std::string_view kDigits = "0123456789";
    // Each number that is passed over lowers `index`, and the one reached at 0 is returned: "SGX
    // 544MP2" gives 544 for index 0 and 2 for index 1. A negative index never reaches 0, so it
    // gives -1.
    for (size_t begin = str.find_first_of(kDigits); begin != str.npos; --index) {
        const size_t end = str.find_first_not_of(kDigits, begin);
        if (index == 0) return ParseOr<int32_t>(str.substr(begin, end - begin), -1);
        begin = str.find_first_of(kDigits, end);
    }
    return -1;
}

}  // namespace hc
