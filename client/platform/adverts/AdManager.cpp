/*
 * Requests adverts from the phone's service "Adverts" and handles what the phone reports back.
 * ShowRewardAd() stores the caller's function, covers the screen with a wait and sends the
 * request. The answer arrives later in AdManagerCallback(), which unpacks it and passes the result
 * of a rewarded advert to OnRewardAdEnded(). That method ends the wait and calls the stored
 * function or shows a tip.
 */
#include "client/platform/adverts/AdManager.h"

#include <optional>
#include <utility>

#include "client/common/PhoneServices.h"
#include "client/common/Texts.h"
#include "client/platform/JsonText.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/ui/Popups.h"
#include "client/ui/UIWait.h"
#include "stage/device/Device.h"

namespace hc {

using nlohmann::json;

namespace {

constexpr float kAdvertTimeoutSeconds = 10;

}  // namespace

void AdManager::OnCreated() {
    // The answer to a request may come after a change of scene, and must still find this object
    // and `luaFunc`.
    object().staysAcrossScenes = true;
    CallPhoneService("Adverts", "initSdk", {static_cast<int>(currPat)});
}

void AdManager::Show(std::string_view function, const std::string& adId) const {
    CallPhoneService("Adverts", function, {static_cast<int>(currPat), adId});
}

void AdManager::ShowRewardAd(const std::string& adId, std::function<void()> luafunc) {
    luaFunc = std::move(luafunc);
    const std::string properties = JsonDump(json{{"adID", adId}});
    Debug::LogFormat("ShowRewardAd dataStr: {0}", properties);
    SDKManager::UmengSdk::Instance().countWithProperty("adClick", properties);
    // Blocks taps until the phone shows the advert, which may take a while. A second tap must not request another one.
    if (UIWait* const wait = UIWait::Current()) wait->ShowPatiently(kAdvertTimeoutSeconds);
    Show("showRewardAd", adId);
}

void AdManager::AdManagerCallback(const std::string& param) {
    Debug::Log("AdManager callback");
    if (param.empty()) return;
    int network = 0;
    // Stays empty if the answer can't be read or belongs to another type of advert; then nothing
    // more happens.
    std::optional<int> code;
    try {
        const json answer = json::parse(param);
        network = JsonNumber(answer, "adPat");
        const int type = JsonNumber(answer, "adType");
        const std::string params = JsonText(answer, "params");
        Debug::LogFormat("pat {0}", network);
        Debug::LogFormat("type {0}", type);
        // "params" needs a second parse because its value is a text. With "adPat" 0, "adType" 1
        // and a "code" of 0 inside "params", the result is a watched advert of ADMOB.
        if (type == static_cast<int>(AdType::REWARD)) code = JsonNumber(json::parse(params), "code");
    } catch (const std::exception&) {
        Debug::LogFormat("解析回调错误 text:{0}", param);
    }
    // Called outside the try block, so that an exception from the caller's function isn't logged
    // as an unreadable answer.
    if (code) OnRewardAdEnded(static_cast<AdPat>(network), *code);
}

void AdManager::OnRewardAdEnded(AdPat network, int code) const {
    if (UIWait* const wait = UIWait::Current(); wait && wait->m_bJustShow) wait->StopWait();
    const bool isWatched = code == static_cast<int>(ErrorCode::SUCCESS);
    if (network == AdPat::CHUANSHANJIA) {
        Debug::LogFormat("code {0}", code);
        if (isWatched) Debug::Log("chuanshanjia success");
    }
    // Results of other networks are only logged: they neither call `luaFunc` nor show the tip.
    if (network != AdPat::ADMOB) return;
    if (isWatched) {
        Debug::Log("admob success");
        // Calls a copy, since the function may show the next advert, which replaces luaFunc.
        if (const auto reward = luaFunc) reward();
        return;
    }
    Debug::Log("admob failed");
    // Without a network the failure is no surprise, so the tip is left out.
    if (Device::Instance().network() == NetworkKind::None) return;
    Debug::Log("admob network is connected");
    CommonFunction::ShowTip(CommonFunction::GetConstString("STR_TIP_ADMISS"));
}

}  // namespace hc
