/*
 * Forwards preferences to CustomPlayerPrefs and area names to ServerManager. The account ID is
 * looked up in each preference call, so after a change of account, the same key refers to the new
 * account's value.
 */
#include "client/account/AccountHelpers.h"

#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/account/ServerManager.h"

namespace hc {

void CommonFunction::PreferSetInt(std::string_view key, int32_t value) {
    CustomPlayerPrefs::SetInt(MainPlayer::Instance().AccountID(), key, value);
}

int32_t CommonFunction::PreferGetInt(std::string_view key) {
    return CustomPlayerPrefs::GetInt(MainPlayer::Instance().AccountID(), key);
}

void CommonFunction::PreferSave() {
    CustomPlayerPrefs::Save(MainPlayer::Instance().AccountID());
}

std::string CommonFunction::GetAreaName(uint32_t zoneId) {
    return ServerManager::Instance().GetAreaNameByID(zoneId);
}

}  // namespace hc
