/*
 * Receives the phone's responses and passes them on to LoginManager and PaymentManager.
 * PlatformCallback takes a JSON envelope with a platform, an action and parameters, and Dispatch
 * chooses the handler from the first two. Results of payments have their own entry points, which
 * deliver a receipt or report a failure. Responses may contain tokens or receipts, so the error
 * log shows only a harmless beginning of them.
 */
#include "client/platform/PlatformCallbackMessage.h"

#include <regex>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/TypeName.h"
#include "client/common/Texts.h"
#include "client/platform/JsonText.h"
#include "client/platform/LoginManager.h"
#include "client/platform/store/PaymentManager.h"
#include "client/ui/Popups.h"

namespace hc {

namespace {

using nlohmann::json;
using SDKDefine::ActionMode;
using SDKDefine::SdkPat;
using SDKManager::LoginManager;

bool IsSuccess(const json& params) {
    return JsonNumber(params, "code") == static_cast<int>(SDKDefine::ErrorCode::SUCCESS);
}

// Returns an empty text if the platform has no service.
std::string_view ServiceNameOf(SdkPat pat) {
    switch (pat) {
        case SdkPat::HUAWEI:
            return "huawei";
        case SdkPat::GOOGLEPLAY:
            return "google";
        case SdkPat::FACEBOOK:
            return "facebook";
        case SdkPat::TWITTER:
            return "twitter";
        default:
            return {};
    }
}

void OnLogin(SdkPat pat, const json& params) {
    const bool isSuccess = IsSuccess(params);
    // JSON is nested as text here: the envelope's "params" is a text that contains JSON, and so is
    // "data" within it, hence another parse. After a failure `data` is null, for which contains()
    // returns false, so the open id stays empty and LoginManager takes it as a refusal.
    const json data = isSuccess ? json::parse(JsonText(params, "data")) : json();
    // Without an open id there is no account, even if the service reports success.
    const std::string openId = data.contains("openId") ? JsonText(data, "openId") : "";
    if (isSuccess && openId.empty()) Debug::LogWarning("The phone reports a successful login without an \"openId\".");
    const std::string token = openId.empty() ? "" : JsonText(data, "accessToken");
    LoginManager::Instance().OnServiceAnswered(pat, token, openId);
}

void OnItemsInfo(const json& params) {
    if (!IsSuccess(params)) return;
    Debug::Log("huawei getItemInfo");
    LoginManager::Prices prices;
    for (const auto& [product, price] : params.items()) {
        // The products are members of the same object as the result code, which therefore has to
        // be left out.
        if (product == "code") continue;
        // An exception names the member. But the product's name comes from the phone, and mustn't be logged.
        prices.emplace_back(product, JsonText({{"price", price}}, "price"));
    }
    LoginManager::Instance().OnGetItemsInfo(prices);
}

// Prices are accepted from any platform, whereas the other actions need a known service. Other
// combinations are dropped without a message, and their parameters aren't parsed. A successful
// payment is only logged here, as its receipt arrives through a separate callback.
void Dispatch(const json& envelope) {
    const auto pat = static_cast<SdkPat>(JsonNumber(envelope, "pat"));
    const auto action = static_cast<ActionMode>(JsonNumber(envelope, "action"));
    const std::string params = JsonText(envelope, "params");
    const std::string_view service = ServiceNameOf(pat);
    if (action == ActionMode::GETINFO) {
        OnItemsInfo(json::parse(params));
    } else if (action == ActionMode::PAY && (pat == SdkPat::HUAWEI || pat == SdkPat::GOOGLEPLAY)) {
        if (IsSuccess(json::parse(params))) Debug::LogFormat("{0} pay", service);
    } else if (action == ActionMode::LOGIN && !service.empty()) {
        OnLogin(pat, json::parse(params));
    } else if (action == ActionMode::LOGINOUT && !service.empty()) {
        if (IsSuccess(json::parse(params))) Debug::LogFormat("{0} loginOut", service);
    }
}

// Returns the beginning of a response, up to the first member that is neither its platform nor its action. The rest may
// contain a token, a receipt or an account, and a damaged text doesn't show where these end.
std::string BeginningOf(const std::string& envelope) {
    constexpr size_t kLongest = 100;
    // From {"pat":"2","action":1,"params":"..."} this keeps {"pat":"2","action":1, and stops
    // before "params". The match must start at the first character, so a text that doesn't begin
    // with a brace gives an empty result.
    static const std::regex kPattern(R"re(\{(\s*"(pat|action)"\s*:\s*"?\d"?\s*,?)*)re");
    // The match refers to this copy, which must therefore exist until str() has been called.
    const std::string text = envelope.substr(0, kLongest);
    std::smatch beginning;
    std::regex_search(text, beginning, kPattern, std::regex_constants::match_continuous);
    return beginning.str();
}

void TakeReceipt(const std::string& receipt, const std::string& payPlatform) {
    SDKManager::PaymentManager::Instance().SetPayTokens(receipt, payPlatform, {});
}

// The result has two parts, and codePart says which of them is the code. For Android "0|x" is a
// cancellation, for iOS "x|2" is. The check for exactly two parts also keeps the index in range,
// and any other form counts as a failure. PaymentManager hears of both cases, but the player sees
// a message only if he hasn't cancelled himself.
void TellOfFailedPayment(const std::string& result, size_t codePart, int cancelledCode) {
    const std::vector<std::string_view> parts = Split(result, '|');
    const bool isCancelled = parts.size() == 2 && ParseNumber<int>(parts[codePart]) == cancelledCode;
    SDKManager::PaymentManager::Instance().OnPayFailed(isCancelled);
    if (isCancelled) return;
    CommonFunction::ShowTip(Format("{0}  {1}", CommonFunction::GetConstString("PAY_RET_WP"), result));
}

}  // namespace

void PlatformCallbackMessage::PlatformCallback(const std::string& envelope) {
    Debug::Log("sdk callback");
    if (envelope.empty()) return;
    try {
        // Dispatch runs the login's next steps directly, so an exception from LoginManager also
        // ends in the handlers below, and not only one from the parser.
        Dispatch(json::parse(envelope));
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("解析回调错误 text:{0}...: {1}", BeginningOf(envelope), error.what());
    } catch (const std::exception& exception) {
        // Its message may quote the response.
        Debug::LogErrorFormat("解析回调错误 text:{0}...: {1}", BeginningOf(envelope), BareTypeName(typeid(exception)));
    }
}

void PlatformCallbackMessage::onAndroidPayResultSuccess(const std::string& receipt) {
    TakeReceipt(receipt, "google");
}

void PlatformCallbackMessage::onIOSPayResultSuccess(const std::string& receipt) {
    TakeReceipt(receipt, "iap");
}

// A restored purchase is handled exactly like a new one.
void PlatformCallbackMessage::onIOSPayResultReStore(const std::string& receipt) {
    TakeReceipt(receipt, "iap");
}

void PlatformCallbackMessage::onAndroidPayResultFailed(const std::string& result) {
    TellOfFailedPayment(result, 0, 0);
}

void PlatformCallbackMessage::onIOSPayResultFailed(const std::string& result) {
    TellOfFailedPayment(result, 1, 2);
}

}  // namespace hc
