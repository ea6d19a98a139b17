/*
 * Keeps a set of role ids in step with one text in the device's preferences, and a streak of
 * defeats in memory only. The constructor loads the set, and each change to the set is written
 * back through SaveNewRoleData(). CheckShowStrategyEffect() passes its result on to CountResult(),
 * so a match must go through just one of the two, or it counts twice.
 */
#include "client/account/NewRoleManager.h"

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/ISessionControl.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/core/Enums.h"
#include "stage/play/Preferences.h"

namespace hc {

NewRoleManager::NewRoleManager() : NEW_ROLE_DATA_KEY(MainPlayer::Instance().AccountID() + "_NEW_ROLE_DATA_KEY") {
    const std::string stored = Preferences::Instance().GetText(NEW_ROLE_DATA_KEY);
    for (const std::string_view piece : Split(stored, ',')) {
        // Pieces that aren't numbers are skipped, so an empty piece after the last comma of
        // "101,205," does no harm.
        if (const auto id = ParseNumber<uint32_t>(piece)) newRoleIds.insert(*id);
    }
}

void NewRoleManager::AddNewRoleData(uint32_t player) {
    if (newRoleIds.insert(player).second) SaveNewRoleData();
}

bool NewRoleManager::RemoveRoleData(uint32_t player) {
    if (newRoleIds.erase(player) == 0) return false;
    SaveNewRoleData();
    return true;
}

void NewRoleManager::SaveNewRoleData() const {
    Preferences& device = Preferences::Instance();
    if (newRoleIds.empty()) return device.Delete(NEW_ROLE_DATA_KEY);
    std::string text;
    for (const uint32_t id : newRoleIds) text += Format("{0},", id);
    device.SetText(NEW_ROLE_DATA_KEY, text);
    device.Save();
}

bool NewRoleManager::CheckShowStrategyEffect(bool win) {
    const GameMatch* match = ISessionControl::Current() ? ISessionControl::Current()->currentMatch() : nullptr;
    return match && CountResult(match->leagueType(), win);
}

bool NewRoleManager::CountResult(core::LeagueType league, bool win) {
    using enum core::LeagueType;
    // Results in other leagues neither extend nor end the streak.
    if (league != LT_REGULAR && league != LT_QUALIFYING && league != LT_CLONEFIGHT) return false;
    loseTime = win ? 0 : loseTime + 1;
    const auto* settings = ConfigManager::GetConfig<CommonConfig>();
    // With triggers of 3 defeats and level 10, the third defeat in a row at level 9 returns true.
    // So does the fourth, since only a win resets the count.
    return !win && loseTime >= settings->GetUInt("StrategyLoseTrigger") &&
           MainPlayer::Instance().Level() < settings->GetUInt("StrategyLevelTrigger");
}

}  // namespace hc
