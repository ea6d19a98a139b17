/*
 * Answers scripts' questions about the phone and the application, and remembers the phone's shape
 * after the first question.
 */
#include "client/script/InterfaceForLua.h"

#include "client/common/ClientStatus.h"
#include "stage/device/Device.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

struct PhoneShape : Singleton<PhoneShape> {
    int32_t decided = 0;
};

bool IsLongOrNotched(const Device& device) {
    // About 2.06, for a screen held sideways: 2340 x 1080 (2.17) is long, 1920 x 1080 (1.78)
    // isn't.
    constexpr float kLong = 37.0f / 18;
    const Vector2 size = World::Instance().screenSize;
    const std::string model = device.model();
    return size.x / size.y >= kLong || model.find("iPhone10,3") != model.npos || model.find("iPhone10,6") != model.npos;
}

}  // namespace

// Returns a reference, so a caller can preset the answer, or write 0 to have it determined again.
int32_t& InterfaceForLua::bFullPhone() {
    return PhoneShape::Instance().decided;
}

bool InterfaceForLua::isFullScreenPhone() {
    if (bFullPhone() == 0) bFullPhone() = IsLongOrNotched(Device::Instance()) ? 1 : 2;
    return bFullPhone() == 1;
}

bool InterfaceForLua::IsApplicationExit() {
    return ClientStatus::Instance().IsApplicationExit;
}

}  // namespace hc
