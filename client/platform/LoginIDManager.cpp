/*
 * Remembers logins by splitting them up: names and flags go to the preferences, passwords to
 * Credentials, and receipts to Receipts. A logout is a flag of its own for each kind of login, and
 * the next login of that kind deletes it. A password is given out only after the account's name
 * and this flag have been checked, since the keyring may lag behind the preferences. Most setters
 * only change the preferences. Save(), NoteGuestRequest() and LogOut() also save them explicitly.
 */
#include "client/platform/LoginIDManager.h"

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/platform/Credentials.h"
#include "client/platform/LoginManager.h"
#include "client/platform/store/Receipts.h"
#include "stage/device/Device.h"
#include "stage/play/Preferences.h"

namespace hc {

namespace {

constexpr std::string_view kSpeakerKey = "CorvaneSpeakerLevel";
constexpr std::string_view kGuestKey = "GuestCredential";
constexpr std::string_view kNewGuestKey = "NewGuestCredential";

Preferences& Store() {
    return Preferences::Instance();
}

// An empty result means that no account is stored for this platform. That includes NORMAL, whose
// account has a key of its own in SetLastLoginAccount().
std::string_view AccountKeyOf(SDKDefine::SdkPat pat) {
    switch (pat) {
        case SDKDefine::SdkPat::HUAWEI:
            return "HuaweiAccount";
        case SDKDefine::SdkPat::GOOGLEPLAY:
            return "GoogleAccount";
        case SDKDefine::SdkPat::FACEBOOK:
            return "FacebookAccount";
        case SDKDefine::SdkPat::TWITTER:
            return "TwitterAccount";
        default:
            return {};
    }
}

// Don't change these names: otherwise an update would log in somebody who has logged out.
std::string LoggedOutKeyOf(SDKDefine::SdkPat pat) {
    // HUAWEI gives "HuaweiAccountLoggedOut". All platforms without an account key share
    // "PasswordForgotten" with NORMAL.
    const std::string_view service = AccountKeyOf(pat);
    return service.empty() ? "PasswordForgotten" : Format("{0}LoggedOut", service);
}

// Account 12 and practice 3 give "12IsFirstPractice_3". The key depends on who is logged in at the
// time of the call.
std::string PracticeKeyOf(uint32_t practiceId) {
    return Format("{0}IsFirstPractice_{1}", MainPlayer::Instance().AccountID(), practiceId);
}

// Serves both as the upper limit for a new volume and as the first value if none is stored.
int MaxSpeakerVolume() {
    const std::string platform = Device::Instance().platform();
    return platform == "Android" || platform == "iOS" ? 300 : 65280;
}

}  // namespace

void LoginIDManager::Save() {
    Store().Save();
}

// --- accounts

// Stores the credential together with its account's name. If the keyring can't be changed, it still contains the
// previous account's credential. GetPasswordOf() ignores that credential, because its account's name differs.
//
// The guest's credential is in the preferences: it is no secret, and nobody should have to unlock a keyring for it.
void LoginIDManager::SetLastLoginAccount(std::string_view account, std::string_view credential) {
    Store().SetText("LoginAccountNew", account);
    // Without this, GetPasswordOf() would still treat the account as logged out and return
    // nothing.
    Store().Delete(LoggedOutKeyOf(SDKDefine::SdkPat::NORMAL));
    if (account == Device::Instance().id()) return Store().SetText(kGuestKey, credential);
    // The credential comes first, and GetPasswordOf() splits the text at the first space. So a
    // credential must not contain a space, while an account's name may.
    Credentials::Instance().Set("LoginPw", Format("{0} {1}", credential, account));
}

std::string LoginIDManager::GetGuestCredential() {
    const std::string accepted = Store().GetText(kGuestKey);
    return accepted.empty() ? Store().GetText(kNewGuestKey) : accepted;
}

// Saved at once, before the answer is known: if the program ends in between, the guest can still
// send the same credential again.
void LoginIDManager::NoteGuestRequest(std::string_view credential) {
    Store().SetText(kNewGuestKey, credential);
    Save();
}

// Matters only until the guest's first successful login, since GetGuestCredential() prefers the
// accepted credential.
void LoginIDManager::NoteGuestRefusal() {
    Store().Delete(kNewGuestKey);
}

std::string LoginIDManager::GetLastLoginAccount() {
    return Store().GetText("LoginAccountNew");
}

std::string LoginIDManager::GetPasswordOf(std::string_view account) {
    // The guest is recognized by the device's id. He is handled before the check for a logout, so
    // a logout doesn't lock him out.
    if (account == Device::Instance().id()) return SDKManager::LoginManager::GuestCredential();
    if (account != GetLastLoginAccount()) return "";
    if (HasLoggedOut(SDKDefine::SdkPat::NORMAL)) return "";  // a locked keyring may still have the password
    const std::string kept = Credentials::Instance().Get("LoginPw");
    const size_t end = kept.find(' ');  // npos in an entry from an older version, without an account
    // With "abc7 ann", end is 4: ann gets "abc7", and any other name gets an empty text. Without a
    // space, the whole entry is returned.
    const bool isHis = end == kept.npos || kept.substr(end + 1) == account;
    return isHis ? kept.substr(0, end) : "";
}

void LoginIDManager::LogOut() {
    using enum SDKDefine::SdkPat;
    // One logout marks every kind of login, not only the one used last. Each flag stays until that
    // kind logs in again.
    for (const SDKDefine::SdkPat pat : {NORMAL, HUAWEI, GOOGLEPLAY, FACEBOOK, TWITTER}) {
        Store().SetInt(LoggedOutKeyOf(pat), 1);
    }
    // Saved before the keyring is changed, so the logout holds even if the keyring stays locked or
    // the program ends.
    Save();
    // The guest's credential isn't in the keyring, so his logout leaves the keyring alone. For
    // others, the empty text makes DesktopKeyring delete the entry.
    if (GetLastLoginAccount() != Device::Instance().id()) Credentials::Instance().Set("LoginPw", "");
}

bool LoginIDManager::HasLoggedOut(SDKDefine::SdkPat pat) {
    // Only the key's presence counts, not its value. So a login has to delete the key; storing 0
    // wouldn't be enough.
    return Store().Has(LoggedOutKeyOf(pat));
}

void LoginIDManager::SetPassword(std::string_view password) {
    if (!password.empty()) Credentials::Instance().Set("LoginPassword", password);
}

std::string LoginIDManager::GetPassword() {
    return Credentials::Instance().Get("LoginPassword");
}

void LoginIDManager::SetLastAccount(SDKDefine::SdkPat pat, std::string_view openId) {
    if (AccountKeyOf(pat).empty()) return;
    Store().SetText(AccountKeyOf(pat), openId);
    Store().Delete(LoggedOutKeyOf(pat));
}

std::string LoginIDManager::GetLastAccount(SDKDefine::SdkPat pat) {
    return AccountKeyOf(pat).empty() ? "" : Store().GetText(AccountKeyOf(pat));
}

std::string LoginIDManager::GetLastAccount() {
    // The platform stored last decides which key is read. A platform without an account key gives
    // an empty text.
    const auto last = static_cast<SDKDefine::SdkPat>(GetLastSdk());
    return last == SDKDefine::SdkPat::NORMAL ? GetLastLoginAccount() : GetLastAccount(last);
}

void LoginIDManager::SetLastSdk(int pat) {
    Store().SetInt("LastAccountType", pat);
}

int LoginIDManager::GetLastSdk() {
    return Store().GetInt("LastAccountType", -1);
}

void LoginIDManager::SetLastSdkLoginAccount(std::string_view account) {
    // This key is independent of GetLastAccount(), despite the similar name.
    Store().SetText("LastAccount", account);
}

std::string LoginIDManager::GetLastSdkLoginAccount() {
    return Store().GetText("LastAccount");
}

void LoginIDManager::SetAccountLoginServerId(std::string_view account, int area) {
    // The account's name itself is the key, so each account keeps its own area.
    Store().SetInt(account, area);
}

int LoginIDManager::GetAccountLoginServerId(std::string_view account) {
    return Store().GetInt(account, -1);
}

// --- what the player has already done or seen

void LoginIDManager::SetFirstLoginState(int state) {
    Store().SetInt("FirstLoginstate", state);
}

bool LoginIDManager::GetFirstLoginState() {
    // True while the stored state is below 1: 0 gives true, and 1 gives false.
    return Store().GetInt("FirstLoginstate") < 1;
}

void LoginIDManager::SetFristGuid(int value) {
    Store().SetInt("FristGuid", value);
}

int LoginIDManager::GetFristGuid() {
    return Store().GetInt("FristGuid");
}

void LoginIDManager::SetAnnouceVersion(float version) {
    Store().SetFloat("AnnouncementVersion", version);
}

float LoginIDManager::GetAnnounceVersion() {
    return Store().GetFloat("AnnouncementVersion");
}

void LoginIDManager::SetFristLoginFB() {
    Store().SetText("IsFirstLoginFacebook", "1");
}

bool LoginIDManager::IsFristLoginFB() {
    return Store().GetText("IsFirstLoginFacebook").empty();
}

void LoginIDManager::SetFirstPractice(uint32_t practiceId) {
    Store().SetInt(PracticeKeyOf(practiceId), 1);
}

int LoginIDManager::GetFirstPractice(uint32_t practiceId) {
    return Store().GetInt(PracticeKeyOf(practiceId));
}

// --- receipts

void LoginIDManager::AddRechargeInfo(std::string_view account, std::string_view receipt) {
    // Each receipt added through this function is marked "google".
    Receipts::Instance().Add({std::string(account), std::string(receipt), "google"});
}

void LoginIDManager::DelRechangeInfo(std::string_view account, std::string_view receipt) {
    Receipts::Instance().Remove(account, receipt);
}

std::optional<std::vector<std::string>> LoginIDManager::CheckRechangeInfo(std::string_view account) {
    std::vector<std::string> tokens;
    for (const Receipt& receipt : Receipts::Instance().Of(account)) tokens.push_back(receipt.token);
    return tokens.empty() ? std::nullopt : std::optional(tokens);
}

void LoginIDManager::ClearRechangeInfo(std::string_view account) {
    Receipts::Instance().Clear(account);
}

// --- voice

int LoginIDManager::GetCorvaneSpeakerVolume() {
    // The first call stores the maximum, so later calls find a value.
    if (!Store().Has(kSpeakerKey)) Store().SetInt(kSpeakerKey, MaxSpeakerVolume());
    return Store().GetInt(kSpeakerKey);
}

void LoginIDManager::SetCorvaneSpeakerVolume(int volume) {
    // A volume that is too high is refused, not reduced: on a phone, 300 is stored, but 301 only
    // logs a warning and the old value stays.
    if (volume > MaxSpeakerVolume()) {
        Debug::LogWarningFormat("Try to Set PlayerPrefs at speaker volume to {0} fail.", volume);
    } else {
        Store().SetInt(kSpeakerKey, volume);
    }
}

}  // namespace hc
