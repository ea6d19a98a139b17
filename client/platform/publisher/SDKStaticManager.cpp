/*
 * Gives scripts one static entry point to the login, payments, screenshots and shares, and keeps
 * no state of its own. Many calls pass straight to the manager in charge. A share first looks up
 * its row by id and, where it needs them, the words for the target platform, and stops if one is
 * missing. Only then does it put the callback into FBShare, where SDKMod's handler takes it when a
 * result arrives, and call PlatformSDK.
 */
#include "client/platform/publisher/SDKStaticManager.h"

#include <openssl/evp.h>

#include "base/Debug.h"
#include "base/Text.h"
#include "client/common/ISessionControl.h"
#include "client/platform/LoginManager.h"
#include "client/platform/SDKTools.h"
#include "client/platform/ServiceSettings.h"
#include "client/platform/publisher/PlatformSDK.h"
#include "client/platform/publisher/SDKConfig.h"
#include "client/platform/share/ScreenShotUtil.h"
#include "client/platform/share/ShareConfig.h"
#include "client/platform/store/PaymentManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/device/Device.h"
#include "stage/widgets/Panel.h"

namespace hc {

using namespace SDKManager;
using RUKGame::PlatformSDK;

namespace {

const ShareConfig& Shares() {
    return *ConfigManager::GetConfig<ShareConfig>();
}

// `complaint` is a format whose {0} receives the id. For an unknown id the result is nullptr, so
// callers must test it before they use the row.
const ShareBase* ShareOf(uint32_t id, const char* complaint = "sharebase for id {0} does not exist!") {
    const ShareBase* const share = Shares().GetShareBase(id);
    if (!share) Debug::LogErrorFormat(complaint, id);
    return share;
}

const ShareInfo* ShareInfoOf(uint32_t id, eSharePlat plat) {
    const ShareInfo* const words = Shares().GetShareInfo(id, plat);
    if (!words) Debug::LogErrorFormat("error ShareInfo : {0} = > {1}", id, static_cast<int>(plat));
    return words;
}

// Stores the callback for the result of the next share. The callback of an earlier share is then never called.
PlatformSDK& SdkWithCallback(SDKStaticManager::ShareCallback callback) {
    RUKGame::SDKFunctions::FBShare::Instance().ShareResult = std::move(callback);
    return PlatformSDK::Instance();
}

}  // namespace

// --- the login

std::string SDKStaticManager::GetOpenID() {
    return LoginManager::Instance().open_id;
}

std::string SDKStaticManager::GetAccesskey() {
    return LoginManager::Instance().accessToken;
}

uint32_t SDKStaticManager::GetAreaId() {
    return static_cast<uint32_t>(LoginManager::Instance().channel_id);
}

uint32_t SDKStaticManager::GetZoneId() {
    return PaymentManager::Instance().ZoneId;
}

std::string SDKStaticManager::GetPfKey() {
    return PaymentManager::Instance().GetPfkey();
}

// Every channel except PlatML, guests included, uses the social app's id.
std::string SDKStaticManager::GetAppId() {
    const ServiceSettings& settings = ServiceSettings::Instance();
    return LoginManager::Instance().channel_id == LoginPlat::PlatML ? settings.messagingAppId : settings.socialAppId;
}

void SDKStaticManager::LoginOut() {
    PlatformSDK::Instance().Logout();
    ReturnToLogin();
}

bool SDKStaticManager::Pay(uint32_t payid, std::function<void(Text)> call) {
    return PaymentManager::Instance().Pay(payid, call);
}

void SDKStaticManager::OpenUrl(Text url) {
    SDKTools::OpenUrl(url);
}

std::string SDKStaticManager::GetStringToBase64(Text str) {
    // Base64 writes 4 characters for every 3 bytes begun: 5 bytes give (5 + 2) / 3 * 4 = 8.
    // EVP_EncodeBlock also writes a zero byte after them, which lands on the string's own
    // terminator, so the size needs no extra place.
    std::string encoded((str.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
                    reinterpret_cast<const unsigned char*>(str.data()), static_cast<int>(str.size()));
    return encoded;
}

// --- screenshots

void SDKStaticManager::Screenshot(std::function<void(const Path&)> callback) {
    ScreenShotUtil::Screenshot(std::move(callback));
}

SDKStaticManager::Path SDKStaticManager::ScreenShotArea(Camera& camera, float x, float y, float w, float h) {
    Debug::LogFormat("SDKStaticManager.ScreenShotArea : ratio > {0}, w > {1}, h > {2}", 1, w, h);
    const Vector2 view = PartOf<Panel>(UIManager::Current()->BasePanel(), ".").viewSize();
    // Centres the area in the view, then moves it. In a view of 1920 x 1080, a 400 x 200 area with
    // the offset (10, -20) starts at x = 760 + 10 = 770 and y = 440 - 20 = 420. Fractions are cut
    // off.
    const ScreenShotUtil::Area area = {static_cast<int>((view.x - w) / 2 + x), static_cast<int>((view.y - h) / 2 + y),
                                       static_cast<int>(w), static_cast<int>(h)};
    return ScreenShotUtil::ScreenshotAndSave(camera, area, static_cast<int>(view.x), static_cast<int>(view.y));
}

// --- shares

const ShareRes* SDKStaticManager::GetShareResRandom(uint32_t shareid) {
    return Shares().GetShareResRandom(shareid);
}

uint32_t SDKStaticManager::GetShareType(uint32_t id) {
    const ShareBase* const share = ShareOf(id);
    return share ? share->type : 0;
}

// A share that stops early neither stores nor calls its callback, so the callback of an earlier
// share stays in place. A row whose type is neither of the two below has no effect beyond the log.
void SDKStaticManager::Share(uint32_t id, Text info, ShareCallback callback) {
    const ShareBase* const share = ShareOf(id);
    if (!share) return;
    Debug::LogFormat("ShareWithUrl {0},{1},{2}", share->ToString(), info, share->type);
    const SDKConfig& config = SDKConfig::Instance();
    if (!config.IsFBAccount) return Debug::LogError("不是FB账号登陆无法使用分享功能!");

    const auto type = static_cast<eShareType>(share->type);
    if (type == eShareType::StructedShare) {
        const ShareInfo* const words = ShareInfoOf(id, eSharePlat::MalvoScene_Timeline);
        if (!words) return;
        SdkWithCallback(std::move(callback))
            .FBTextShare(words->title, words->desc, config.FaceBookShareUrl, config.FaceBookSharePictureUrl);
    } else if (type == eShareType::ShareToFriend) {
        if (info.empty())
            return Debug::LogErrorFormat("Error format for shareToFriend of info {0} at share id :{1}", info, id);
        const ShareInfo* const words = ShareInfoOf(id, eSharePlat::MalvoScene_Session);
        if (!words) return;
        const std::vector<std::string_view> parts = Split(info, '|');
        // With the description "Hi {0}", the info "42|Ann" makes the text "Hi Ann" for the friend
        // 42. Without "|", as in "42", {0} becomes empty. A third part is ignored.
        const std::string text = Format(words->desc, parts.size() > 1 ? parts[1] : std::string_view());
        SdkWithCallback(std::move(callback)).FB_Friend_Invitation(words->title, text, std::string(parts[0]));
    }
}

void SDKStaticManager::ShareURL(uint32_t id, int32_t sharePlat, Text titleinfo, Text descinfo, ShareCallback callback) {
    const ShareBase* const share = ShareOf(id);
    if (!share) return;
    if (static_cast<eShareType>(share->type) != eShareType::StructedShare) {
        return Debug::LogErrorFormat("error eShareType : {0}", share->type);
    }
    // Guests leave here without a log entry.
    if (LoginManager::Instance().channel_id == LoginPlat::PlatGuest) return;
    const ShareInfo* const words = ShareInfoOf(id, static_cast<eSharePlat>(sharePlat));
    if (!words) return;
    const char* const phone = Device::Instance().platform() == "iOS" ? "iphone" : "android";
    // The url is a format: {0} stands for the phone and {1} for the player's open id.
    // "p={0}&id={1}" becomes "p=android&id=42" for the open id 42.
    Debug::LogFormat("Share url:{0}", Format(words->url, phone, GetOpenID()));
}

void SDKStaticManager::SharePhoto(uint32_t shareid, int32_t plat, Text path, ShareCallback callback) {
    if (!ShareOf(shareid, "SharePhoto for ShareBase {0} does not exist!")) return;
    if (path.empty()) return Debug::LogErrorFormat("SharePhoto for path is invalid : {0}", path);
    const auto where = static_cast<eSharePlat>(plat);
    if (where == eSharePlat::Vescor_Facebook_Session) Debug::Log("A picture can't be shared to a friend.");
    // Only this platform takes a picture. For the others the callback isn't stored, so it doesn't
    // displace that of an earlier share.
    if (where == eSharePlat::Vescor_Facebook_Zone) SdkWithCallback(std::move(callback)).FBShareInfo(path);
}

// Looks up the row just to log an unknown id.
void SDKStaticManager::ShareAnnounceToGroup(Text announce, Text unionId, uint32_t id, ShareCallback callback) {
    ShareOf(id, "ShareAnnounceToGroup for ShareBase {0} does not exist!");
}

// Takes the title and the text from the caller, whereas Share() takes them from the tables. An
// unknown id ends it without a log entry.
void SDKStaticManager::FB_Friend_Invitation(uint32_t shareid, Text title, Text msg, Text fbId, ShareCallback callback) {
    if (Shares().GetShareBase(shareid)) SdkWithCallback(std::move(callback)).FB_Friend_Invitation(title, msg, fbId);
}

}  // namespace hc
