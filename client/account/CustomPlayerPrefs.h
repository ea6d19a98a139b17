// What this device remembers for one account: difficulties, marks, "don't ask again". Every call names the account
// (by its id, or before the login by its open id). What is set is remembered at once, and reaches the disk with the next
// frames, or as soon as there is room. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::CustomPlayerPrefs {

// Without an id that can name a file, these warn and give the default or do nothing.
int32_t GetInt(std::string_view accid, std::string_view key, int32_t def = 0);
float GetFloat(std::string_view accid, std::string_view key, float def = 0);
std::string GetString(std::string_view accid, std::string_view key, std::string_view def = {});
void SetInt(std::string_view accid, std::string_view key, int32_t val);
void SetFloat(std::string_view accid, std::string_view key, float val);
void SetString(std::string_view accid, std::string_view key, std::string_view val);

// At once. Without an account it saves the device's own preferences.
void Save(std::string_view accid);
// Saves all accounts', and forgets what can be read again.
void Reset();
void DeletePlayer(std::string_view accid);  // throws Error when the file can't be deleted

// These act on the device's own preferences, where an account's keys begin with its id and "_".
void DeleveKey(std::string_view accid, std::string_view key);
void DeleteAll();

}  // namespace hc::CustomPlayerPrefs
