// Privileges from a social platform. Players who start the game from the platform's game centre have a login privilege.
// Players who pay the platform for a membership have a VIP privilege. The platform server grants both. Whether they
// count in this client depends on `Platform` and the flags below, which only scripts set.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Routine.h"
#include "base/Singleton.h"

namespace hc {

class PlatformPrivilegeManager : public Singleton<PlatformPrivilegeManager> {
public:
    static constexpr uint32_t NONE_PLATFORM = 0, ML_PLATFORM = 1, DOVRA_PLATFORM = 2;
    static constexpr uint32_t NONE_PRIVILEGE = 0, ML_PRIVILEGE = 1, DOVRA_PRIVILEGE = 2;
    static constexpr uint32_t DOVRA_VIP_PRIVILEGE = 3, DOVRA_SUPER_PRIVILEGE = 4;
    enum class PlatIconIndexDefine { One = 1, Two, Three, Four, Kelvor, DataMore, LinkEnter };

    std::string OpenID;  // the account that has these privileges

    // --- privileges that can be granted
    bool LoginPrivilegeDovraFlag = false, LoginPrivilegeMLFlag = false, VipPrivilegeFlag = false;
    bool CheckLoginPrivilege(uint32_t privilege) const;
    bool CheckLoginPrivilegeFlag() const;
    bool CheckVipPrivilege(uint32_t privilege) const;
    bool CheckVipPrivilegeFlag() const { return VipPrivilegeFlag && platform == DOVRA_PLATFORM; }

    // --- the current privileges. A privilege that doesn't fit the platform becomes NONE_PRIVILEGE. But set_Platform()
    // never changes the VIP privilege.
    uint32_t Platform() const { return platform; }
    void set_Platform(uint32_t value);
    uint32_t LoginPrivilege() const { return loginPrivilege; }
    void set_LoginPrivilege(uint32_t value);
    uint32_t VipPrivilege() const { return vipPrivilege; }
    void set_VipPrivilege(uint32_t value);
    // Sets `login` to the last login privilege in `privileges`, and `vip` to the highest VIP privilege.
    void InitPrivilege(const std::optional<std::vector<uint32_t>>& privileges, uint32_t& login, uint32_t& vip) const;
    // Adds a privilege to the account that is logged in or, with `disable`, removes it.
    void FreshPrivilege(uint32_t privilege, bool disable) const;

    // --- which icons the hall shows
    bool LinkOneFlag = true, LinkTwoFlag = true, LinkThreeFlag = true, LinkFourFlag = true;
    bool DataMoreFlag = true, LinkEnterFlag = true, KelvorFlag = true;
    bool CheckLinkFlagByIndex(int32_t index) const;

    // --- red dots: notification badges that scripts show. Each has a key, which the scripts choose.
    // Hides a red dot until the platform's next day, which begins at 04:00 in UTC+8.
    static void SetRedDotInfoByKey(const std::string& key);
    // Returns when the red dot was last hidden, in seconds since 1970, or an empty text if it never was.
    static std::string GetRedDotInfoByKey(const std::string& key);
    // Returns whether the red dot with this key should be shown.
    static bool CheckRedDotInfoByKey(const std::string& key);

    // --- the red dot that announces news on the platform's statistics page. A web service decides whether it is shown.
    bool DataMore = false;
    void RequestDataMore(std::function<void(bool)> callBack);

private:
    bool FitsPlatform(uint32_t login) const { return login == NONE_PRIVILEGE || login == platform; }
    void WarnOf(uint32_t value) const;
    Routine AskDataMore(std::function<void(bool)> callBack);

    uint32_t platform = NONE_PLATFORM;
    uint32_t vipPrivilege = NONE_PRIVILEGE;
    uint32_t loginPrivilege = NONE_PRIVILEGE;
};

}  // namespace hc
