// The preferences of each account on this device, such as chosen difficulties and "don't ask again". `accid` is the
// account's id or, for values that the login screen needs, its open id. A new value takes effect immediately. It is
// written to disk within a second, or as soon as the disk has space. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::CustomPlayerPrefs {

// If `accid` isn't valid as a file name, these functions log a warning, and return the default or do nothing.
int32_t GetInt(std::string_view accid, std::string_view key, int32_t def = 0);
float GetFloat(std::string_view accid, std::string_view key, float def = 0);
std::string GetString(std::string_view accid, std::string_view key, std::string_view def = {});
void SetInt(std::string_view accid, std::string_view key, int32_t val);
void SetFloat(std::string_view accid, std::string_view key, float val);
void SetString(std::string_view accid, std::string_view key, std::string_view val);

// Writes the account's preferences to disk immediately. If `accid` isn't valid as a file name, writes the device's own
// preferences instead.
void Save(std::string_view accid);
// Writes the preferences of all accounts to disk, and removes them from memory if that succeeds.
void Reset();
void DeletePlayer(std::string_view accid);  // throws Error if the file can't be deleted

// These functions delete keys of the device's own preferences, not of an account's file. If `accid` isn't empty, the
// deleted key is "ACCID_KEY".
void DeleveKey(std::string_view accid, std::string_view key);
void DeleteAll();

}  // namespace hc::CustomPlayerPrefs
