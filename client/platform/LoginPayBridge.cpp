#include "client/platform/LoginPayBridge.h"

#include "client/common/PhoneCalls.h"

namespace hc::LoginPayBridge {

namespace {

constexpr std::string_view kService = "LoginPay";

}  // namespace

void initSdk(SDKDefine::ShowPat store) {
    CallPhone(kService, "initSdk", {static_cast<int>(store)});
}

void login(SDKDefine::SdkPat pat) {
    PhoneBridge::Instance().Call(kService, "login", {static_cast<int>(pat)});
}

void loginOut() {
    CallPhone(kService, "loginOut");
}

void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store) {
    PhoneBridge::Instance().Call(kService, "pay", {productId, 0, request, static_cast<int>(store)});
}

void getItemsInfo(SDKDefine::ShowPat store, const std::string& request) {
    CallPhone(kService, "getItemsInfo", {static_cast<int>(store), request});
}

void consumeItems(SDKDefine::ShowPat store) {
    CallPhone(kService, "consumeItems", {static_cast<int>(store)});
}

}  // namespace hc::LoginPayBridge
