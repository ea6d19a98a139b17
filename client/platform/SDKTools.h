// Two things that the device does for the game: it shows reminders while the game is closed, and opens web pages.
#pragma once

#include <string>

namespace SDKManager::SDKTools {

// Schedules a reminder such as "fireDate@2031-05-17 18:30:00@alertBody@the message@userInfoKey@7". With `online`,
// only logs an error.
void SetPush(const std::string& pushInfo, bool online, const std::string& time);
void OpenUrl(const std::string& url);

}  // namespace SDKManager::SDKTools
