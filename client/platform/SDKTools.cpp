/*
 * Hands reminders to the phone's notification service and addresses to the device. A reminder
 * marked as online and an empty address end in the log instead.
 */
#include "client/platform/SDKTools.h"

#include "base/Debug.h"
#include "client/common/PhoneServices.h"
#include "stage/device/Device.h"

namespace SDKManager::SDKTools {

void SetPush(const std::string& pushInfo, bool online, const std::string& time) {
    if (online) return hc::Debug::LogErrorFormat("online push is not supported at present info:{0}", pushInfo);
    // The service gets the whole text as its one argument; the fire time is already part of it.
    hc::CallPhoneService("Notifications", "schedule", {pushInfo});
}

void OpenUrl(const std::string& url) {
    if (url.empty()) return hc::Debug::LogWarning("Attempt to open empty url!");
    hc::Device::Instance().OpenAddress(url);
}

}  // namespace SDKManager::SDKTools
