/*
 * Joins the list of areas with the player's roles in them. SetServerListRole() matches the
 * server's roles to the areas, rebuilds RoleStates and stores it, while LoadRoleStates() brings
 * the stored levels back. The regions, m_LastLoginAreaId and open_id must be set before
 * SetServerListRole(), which uses all three.
 */
#include "client/account/ServerManager.h"

#include "base/Find.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"

namespace hc {

void ServerManager::SetAllBigAreaInfoList(std::vector<std::shared_ptr<BigAreaInfo>> list) {
    m_AllBigAreaInfoList = std::move(list);
}

std::shared_ptr<BigAreaInfo> ServerManager::CurrentBigAreaInfo() const {
    return m_AllBigAreaInfoList.empty() ? nullptr : m_AllBigAreaInfoList[0];
}

void ServerManager::ClearCurrentBigArea() {
    // Removes all regions, not just the first. CurrentChooseArea shares ownership of its area, so
    // that area stays valid.
    m_AllBigAreaInfoList.clear();
    m_LastLoginAreaId = 0;
    onAreasChanged();
}

std::shared_ptr<AreaInfo> ServerManager::GetAreaInfoByAreaId(uint32_t areaId) const {
    for (const auto& region : m_AllBigAreaInfoList) {
        // FindBy() returns a pointer to the list's element, which is itself a shared_ptr. Hence
        // the dereference.
        if (const auto* area = FindBy(region->AreaInfoList, &AreaInfo::AreaID, areaId)) return *area;
    }
    return nullptr;
}

std::string ServerManager::GetAreaNameByID(uint32_t areaId) const {
    const std::shared_ptr<BigAreaInfo> region = CurrentBigAreaInfo();
    const auto* area = region ? FindBy(region->AreaInfoList, &AreaInfo::AreaID, areaId) : nullptr;
    return area ? (*area)->Name : "None";
}

void ServerManager::SetServerListRole(std::vector<msg::ZoneRoleList> zones) {
    SeverListRole = std::move(zones);
    // An empty list leaves the levels from the device as they are, and nothing is saved.
    if (!SeverListRole.empty()) {
        RoleStates.Clear();
        for (const auto& region : m_AllBigAreaInfoList) {
            for (const auto& area : region->AreaInfoList) {
                const msg::ZoneRoleList* role = GetServerListRoleByAreaId(area->AreaID);
                // Stores a copy, because `role` points into SeverListRole, which the next call
                // replaces.
                area->ListRoleInfo = role ? std::optional(*role) : std::nullopt;
                if (role) RoleStates.InsertIfAbsent(area->AreaID, role->level);
                // If no area matches, the earlier choice remains.
                if (area->AreaID == m_LastLoginAreaId) CurrentChooseArea = area;
            }
        }
        SaveRoleState(open_id);
    }
    onAreasChanged();
}

const msg::ZoneRoleList* ServerManager::GetServerListRoleByAreaId(uint32_t areaId) const {
    return FindBy(SeverListRole, &msg::ZoneRoleList::zone_id, areaId);
}

// The stored text "3:25|7:4" means level 25 in area 3, and level 4 in area 7.
void ServerManager::LoadRoleStates(const std::string& openId) {
    RoleStates.Clear();
    lastServerName = CustomPlayerPrefs::GetString(openId, "PlayerName");
    const std::string stored = CustomPlayerPrefs::GetString(openId, "RoleStates");
    // Skips damaged entries one by one: "3:25|7:x" still yields level 25 for area 3. If an area
    // occurs twice, the first entry counts.
    for (const std::string_view piece : Split(stored, '|')) {
        const auto parts = Split(piece, ':');
        if (parts.size() != 2) continue;
        const auto area = ParseNumber<uint32_t>(parts[0]);
        const auto level = ParseNumber<uint32_t>(parts[1]);
        if (area && level) RoleStates.InsertIfAbsent(*area, *level);
    }
}

void ServerManager::SaveRoleState(const std::string& openId) const {
    std::string text;
    for (const auto& [area, level] : RoleStates) text += Format("{0}:{1}|", area, level);
    // Removes the separator after the last entry, so "3:25|7:4|" is stored as "3:25|7:4".
    if (!text.empty()) text.pop_back();
    CustomPlayerPrefs::SetString(openId, "RoleStates", text);
}

void ServerManager::UpdateRoleLevelState() {
    const MainPlayer* account = MainPlayer::Existing();
    if (!account || !CurrentChooseArea) return;
    // Replaces a known level, whereas InsertIfAbsent() would keep the old one.
    RoleStates.InsertOrAssign(CurrentChooseArea->AreaID, account->Level());
    CustomPlayerPrefs::SetString(open_id, "PlayerName", account->Name());
    CustomPlayerPrefs::SetInt(open_id, "PlayerLevel", static_cast<int32_t>(account->Level()));
    SaveRoleState(open_id);
}

uint32_t ServerManager::GetRoleState(uint32_t areaId) const {
    const uint32_t* level = RoleStates.Find(areaId);
    return level ? *level : 0;
}

}  // namespace hc
