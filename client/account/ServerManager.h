// The server list as the login screen fetched it, the area that the player chose, and the player's level in each area.
// The levels are stored on the device, so that the list can show them before the next login. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/msg/Login.h"

namespace hc {

struct AreaInfo {
    uint32_t AreaID = 0;  // the platform's messages call it zone id
    std::string Name;
    bool IsOpen = false;
    uint32_t RechargeID = 0;
    bool IsDefaultArea = false;
    bool Recommend = false;
    int32_t State = 0;
    std::optional<msg::ZoneRoleList> ListRoleInfo;
    std::string serverDns;  // the area's own login server; empty if it uses the region's
};

// A region, which has several areas.
struct BigAreaInfo {
    uint32_t BigAreaID = 0;
    std::string DnsAddress;  // "host:port" of its login server
    std::vector<std::shared_ptr<AreaInfo>> AreaInfoList;
};

class ServerManager : public Singleton<ServerManager> {
public:
    // Areas
    void SetAllBigAreaInfoList(std::vector<std::shared_ptr<BigAreaInfo>> list);
    std::shared_ptr<BigAreaInfo> CurrentBigAreaInfo() const;  // the first region; nullptr if there is none
    void ClearCurrentBigArea();
    std::shared_ptr<AreaInfo> GetAreaInfoByAreaId(uint32_t areaId) const;
    std::string GetAreaNameByID(uint32_t areaId) const;  // "None" if the current region has no such area

    // The player's name and level in each area
    void SetServerListRole(std::vector<msg::ZoneRoleList> zones);
    const msg::ZoneRoleList* GetServerListRoleByAreaId(uint32_t areaId) const;
    void LoadRoleStates(const std::string& openId);
    void SaveRoleState(const std::string& openId) const;  // written to disk within a second
    void UpdateRoleLevelState();                          // call this after a change of the player's name or level
    void Flush() { RoleStates.Clear(); }
    uint32_t GetRoleState(uint32_t areaId) const;  // the player's level in the area; 0 if unknown
    const std::string& GetLastRoleName() const { return lastServerName; }

    std::vector<std::shared_ptr<BigAreaInfo>> m_AllBigAreaInfoList;
    std::shared_ptr<AreaInfo> CurrentChooseArea;
    uint32_t m_LastLoginAreaId = 0;
    std::vector<msg::ZoneRoleList> SeverListRole;
    OrderedMap<uint32_t, uint32_t> RoleStates;  // key: area id; value: the player's level there
    std::string lastServerName;

    // The open id of the account to which RoleStates belongs. The login code sets it.
    std::string open_id;
    // Raised when the login screen must update the chosen area.
    Event<> onAreasChanged;
};

}  // namespace hc
