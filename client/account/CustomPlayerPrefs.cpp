/*
 * Keeps one PlayerPrefData per account id in a map and routes every get and set to it. The first
 * access with a usable id creates the store, whether it reads or writes, and the store stays in
 * memory until Reset() has saved it.
 */
#include "client/account/CustomPlayerPrefs.h"

#include <filesystem>
#include <map>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Singleton.h"
#include "client/account/PlayerPrefData.h"
#include "stage/play/Preferences.h"

namespace hc {

namespace {

struct Stores : Singleton<Stores> {
    // The transparent comparison lets Save() search by string_view without building a string. Map
    // nodes don't move, so a pointer from getPlayer() survives the insertion of other accounts.
    std::map<std::string, PlayerPrefData, std::less<>> byAccount;
};

// Returns nullptr, and logs a warning, if `accid` isn't valid as a file name.
PlayerPrefData* getPlayer(std::string_view accid, std::string_view key) {
    if (!PlayerPrefData::CanNameFile(accid)) {
        Debug::LogWarningFormat("The preference {0} needs an account id.", key);
        return nullptr;
    }
    return &Stores::Instance().byAccount.try_emplace(std::string(accid), accid).first->second;
}

template <class T>
T Get(std::string_view accid, std::string_view key, T def) {
    const PlayerPrefData* store = getPlayer(accid, key);
    return store ? store->TryGetValue(key, def) : def;
}

void Set(std::string_view accid, std::string_view key, PrefCell::Value val) {
    if (PlayerPrefData* store = getPlayer(accid, key)) store->SaveValue(key, std::move(val));
}

}  // namespace

int32_t CustomPlayerPrefs::GetInt(std::string_view accid, std::string_view key, int32_t def) {
    return Get(accid, key, def);
}

float CustomPlayerPrefs::GetFloat(std::string_view accid, std::string_view key, float def) {
    return Get(accid, key, def);
}

std::string CustomPlayerPrefs::GetString(std::string_view accid, std::string_view key, std::string_view def) {
    // Get() returns the type of its default, so the default is copied to a string that the result
    // can own.
    return Get(accid, key, std::string(def));
}

void CustomPlayerPrefs::SetInt(std::string_view accid, std::string_view key, int32_t val) {
    Set(accid, key, val);
}

void CustomPlayerPrefs::SetFloat(std::string_view accid, std::string_view key, float val) {
    Set(accid, key, val);
}

void CustomPlayerPrefs::SetString(std::string_view accid, std::string_view key, std::string_view val) {
    Set(accid, key, std::string(val));
}

void CustomPlayerPrefs::Save(std::string_view accid) {
    if (!PlayerPrefData::CanNameFile(accid)) return Preferences::Instance().Save();
    auto& stores = Stores::Instance().byAccount;
    // An account without a store in memory has nothing to write, and find() avoids creating a
    // store just to save it.
    if (const auto store = stores.find(accid); store != stores.end()) store->second.save();
}

void CustomPlayerPrefs::Reset() {
    auto& stores = Stores::Instance().byAccount;
    for (auto store = stores.begin(); store != stores.end();) {
        // A store that couldn't be saved stays in the map, so its values aren't lost and a later
        // Reset() tries again.
        store = store->second.save() ? stores.erase(store) : std::next(store);
    }
}

void CustomPlayerPrefs::DeletePlayer(std::string_view accid) {
    if (!PlayerPrefData::CanNameFile(accid)) return Debug::LogWarning("cant Delete Player with no player accid");
    std::error_code error;
    // A file that doesn't exist is no error for remove(), so deleting an account without
    // preferences succeeds.
    std::filesystem::remove(PlayerPrefData::PathOf(accid), error);
    if (error) throw Error(Format("Can't delete the preferences of {0}: {1}", accid, error.message()));
}

void CustomPlayerPrefs::DeleveKey(std::string_view accid, std::string_view key) {
    Preferences::Instance().Delete(accid.empty() ? std::string(key) : Format("{0}_{1}", accid, key));
}

void CustomPlayerPrefs::DeleteAll() {
    Preferences::Instance().DeleteAll();
}

}  // namespace hc
