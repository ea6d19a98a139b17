#include "client/platform/LoginPayBridge.h"

#include "stage/device/PhoneBridge.h"

namespace hc::LoginPayBridge {

namespace {

void Call(std::string_view function, const std::vector<PhoneValue>& arguments) {
    PhoneBridge::Instance().Call("LoginPay", function, arguments);
}

}  // namespace

void initSdk(SDKDefine::ShowPat store) {
    Call("initSdk", {static_cast<int>(store)});
}

void login(SDKDefine::SdkPat pat) {
    Call("login", {static_cast<int>(pat)});
}

void loginOut() {
    Call("loginOut", {});
}

void pay(const std::string& productId, const std::string& request, SDKDefine::ShowPat store) {
    Call("pay", {productId, 0, request, static_cast<int>(store)});
}

void getItemsInfo(SDKDefine::ShowPat store, const std::string& request) {
    Call("getItemsInfo", {static_cast<int>(store), request});
}

void consumeItems(SDKDefine::ShowPat store) {
    Call("consumeItems", {static_cast<int>(store)});
}

}  // namespace hc::LoginPayBridge
