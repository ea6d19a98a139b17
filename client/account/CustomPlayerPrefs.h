// An account's preferences on this device: difficulties, marks, "don't ask again". Every call names the account, by its
// id or, before the login, by its open id. A new value takes effect at once, and is written to disk with the next
// frames, or as soon as there is space. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::CustomPlayerPrefs {

// If `accid` can't name a file, these functions log a warning, and return the default or do nothing.
int32_t GetInt(std::string_view accid, std::string_view key, int32_t def = 0);
float GetFloat(std::string_view accid, std::string_view key, float def = 0);
std::string GetString(std::string_view accid, std::string_view key, std::string_view def = {});
void SetInt(std::string_view accid, std::string_view key, int32_t val);
void SetFloat(std::string_view accid, std::string_view key, float val);
void SetString(std::string_view accid, std::string_view key, std::string_view val);

// Writes the account's preferences to disk at once, or the device's own if `accid` can't name a file.
void Save(std::string_view accid);
// Saves the preferences of all accounts, and removes the saved ones from memory.
void Reset();
void DeletePlayer(std::string_view accid);  // throws Error if the file can't be deleted

// These functions change the device's own preferences, where an account's keys begin with its id and "_".
void DeleveKey(std::string_view accid, std::string_view key);
void DeleteAll();

}  // namespace hc::CustomPlayerPrefs
