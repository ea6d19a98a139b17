// Remembers who logged in last on this device and how, and what the player has already seen. Credentials are in the
// keyring, receipts in store/Receipts.h, and everything else in the device's preferences.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/common/SDKDefine.h"

namespace hc {

class LoginIDManager {
public:
    static void Save();

    // --- the game's own account, or the guest's
    static void SetLastLoginAccount(std::string_view account, std::string_view credential);
    // Returns the credential with which this device's guest got in last. Before that, it is the one that he sent last,
    // because the server may have created his account although its response was lost. Empty if there is neither.
    static std::string GetGuestCredential();
    static void NoteGuestRequest(std::string_view credential);
    // Forgets the credential that the guest sent last, but not the one with which he got in.
    static void NoteGuestRefusal();
    static std::string GetLastLoginAccount();
    static std::string GetLastLoginPassword() { return GetPasswordOf(GetLastLoginAccount()); }
    // Returns the credential with which the device may log in to this account. The guest's is always known. That of the
    // account that got in last is known until somebody logs out. For all others, returns an empty text.
    static std::string GetPasswordOf(std::string_view account);
    // Forgets the password, but not the address. Until the next login the game doesn't log in automatically, not even
    // after a restart.
    static void LogOut();
    // Returns whether somebody has logged out since the last login of this kind. Its account then needs a new token, or
    // its password again.
    static bool HasLoggedOut(SDKDefine::SdkPat pat);
    static void SetPassword(std::string_view password);  // ignores an empty password
    static std::string GetPassword();

    // --- the last account of each store and social network. For other platforms, nothing is stored.
    static void SetLastAccount(SDKDefine::SdkPat pat, std::string_view openId);
    static std::string GetLastAccount(SDKDefine::SdkPat pat);
    static void SetLastHWAccount(std::string_view openId) { SetLastAccount(SDKDefine::SdkPat::HUAWEI, openId); }
    static void SetLastGPAccount(std::string_view openId) { SetLastAccount(SDKDefine::SdkPat::GOOGLEPLAY, openId); }
    static void SetLastFBAccount(std::string_view openId) { SetLastAccount(SDKDefine::SdkPat::FACEBOOK, openId); }
    static void SetLastTTAccount(std::string_view openId) { SetLastAccount(SDKDefine::SdkPat::TWITTER, openId); }
    static std::string GetLastHWAccount() { return GetLastAccount(SDKDefine::SdkPat::HUAWEI); }
    static std::string GetLastGPAccount() { return GetLastAccount(SDKDefine::SdkPat::GOOGLEPLAY); }
    static std::string GetLastFBAccount() { return GetLastAccount(SDKDefine::SdkPat::FACEBOOK); }
    static std::string GetLastTTAccount() { return GetLastAccount(SDKDefine::SdkPat::TWITTER); }
    static void SetLastSdk(int pat);
    static int GetLastSdk();  // an SdkPat, or -1 if none is stored yet
    // Returns the account that got in last, whether it is the game's own, the guest's or a service's.
    static std::string GetLastAccount();
    static void SetLastSdkLoginAccount(std::string_view account);
    static std::string GetLastSdkLoginAccount();

    // --- the server area that an account chose last; -1 if there is none
    static void SetAccountLoginServerId(std::string_view account, int area);
    static int GetAccountLoginServerId(std::string_view account);

    // --- what the player has already done or seen
    static void SetFirstLoginState(int state);
    static bool GetFirstLoginState();
    static void SetFristGuid(int value);
    static int GetFristGuid();
    static void SetAnnouceVersion(float version);
    static float GetAnnounceVersion();
    static void SetFristLoginFB();
    static bool IsFristLoginFB();
    static void SetFirstPractice(uint32_t practiceId);  // stored separately for each account
    static int GetFirstPractice(uint32_t practiceId);

    static int GetCorvaneSpeakerVolume();
    static void SetCorvaneSpeakerVolume(int volume);

    // --- receipts that the platform server hasn't confirmed; store/Receipts.h keeps them
    static void AddRechargeInfo(std::string_view account, std::string_view receipt);
    static void DelRechangeInfo(std::string_view account, std::string_view receipt);
    // Returns the receipts that the account can redeem, or nullopt if there are none.
    static std::optional<std::vector<std::string>> CheckRechangeInfo(std::string_view account);
    static void ClearRechangeInfo(std::string_view account);
};

}  // namespace hc
