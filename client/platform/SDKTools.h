// Two things that the device does for the game: it shows reminders while the game is closed, and opens web pages.
#pragma once

#include <string>

namespace SDKManager::SDKTools {

// Schedules a reminder, given as "fireDate@2031-05-17 18:30:00@alertBody@message@userInfoKey@7". If `online` is true,
// only logs an error, since such reminders aren't supported. `time` is ignored.
void SetPush(const std::string& pushInfo, bool online, const std::string& time);
void OpenUrl(const std::string& url);

}  // namespace SDKManager::SDKTools
