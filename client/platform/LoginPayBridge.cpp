/*
 * Passes requests to the phone's "LoginPay" service by method name, with enumerators sent as
 * integers. login() and pay() call PhoneBridge directly, so that a failure reaches their caller as
 * an exception, while the others use CallPhoneService and ignore its result.
 */
#include "client/platform/LoginPayBridge.h"

#include "client/common/PhoneServices.h"

namespace hc::LoginPayBridge {

namespace {

constexpr std::string_view kLoginPay = "LoginPay";

}  // namespace

void initSdk(SDKDefine::ShowPat store) {
    CallPhoneService(kLoginPay, "initSdk", {static_cast<int>(store)});
}

// LoginManager::LoginSdk catches the exception and treats it as a refusal.
void login(SDKDefine::SdkPat pat) {
    PhoneBridge::Instance().Call(kLoginPay, "login", {static_cast<int>(pat)});
}

void loginOut() {
    CallPhoneService(kLoginPay, "loginOut");
}

void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store) {
    PhoneBridge::Instance().Call(kLoginPay, "pay", {productId, 0, request, static_cast<int>(store)});
}

void getItemsInfo(SDKDefine::ShowPat store, const std::string& request) {
    CallPhoneService(kLoginPay, "getItemsInfo", {static_cast<int>(store), request});
}

void consumeItems(SDKDefine::ShowPat store) {
    CallPhoneService(kLoginPay, "consumeItems", {static_cast<int>(store)});
}

}  // namespace hc::LoginPayBridge
