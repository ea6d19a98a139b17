#include "client/platform/LoginManager.h"
#include "stage/device/PhoneBridge.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

using SDKManager::LoginManager;

class PhoneMessages : public AtLogin {
protected:
    void Send(std::string function, std::string text) {
        PhoneBridge::Instance().Send("PlatformCallbackMessage", std::move(function), std::move(text));
        client.Frame();
    }
};

TEST_F(PhoneMessages, MalformedLoginResultIsRejectedAndLoggedWithoutToken) {
    client.log().ExpectError("解析回调错误");
    for (const char* envelope : {
             R"({"pat": 2, "action": 1, "params": {"code": 0, "accessToken": "MARKED"}})",
             R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"data\": \"{\\\"accessToken\\\": \\\"MARKED)",
             R"({"pat": "x", "action": 1, "params": "accessToken MARKED"})",
         }) {
        Send("PlatformCallback", envelope);
    }
    EXPECT_EQ(client.log().Count("解析回调错误"), 3u);
    EXPECT_EQ(client.log().Count("MARKED"), 0u);
    EXPECT_EQ(LoginManager::Instance().open_id, "");
}

TEST_F(PhoneMessages, FailedPaymentIsShownUnlessPlayerCancelledIt) {
    const std::tuple<const char*, const char*, bool> kCases[] = {
        {"onAndroidPayResultFailed", "0|cancelled", false},
        {"onAndroidPayResultFailed", "1|no card", true},
        {"onAndroidPayResultFailed", "0", true},
        {"onIOSPayResultFailed", "cancelled|2", false},
        {"onIOSPayResultFailed", "no card|0", true},
    };
    for (const auto& [function, result, isTold] : kCases) {
        Send(function, result);
        EXPECT_EQ(client.Tell().find(Format("  {0}", result)) != std::string::npos, isTold) << result;
    }
}

}  // namespace
}  // namespace hc
