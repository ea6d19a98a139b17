/*
 * Sends the client the texts that a phone's platform code would send, and checks the log, the
 * player's prices and the notices that follow. A PlatformCallback is JSON in layers: the envelope
 * holds params as a text that is JSON again, and a login holds data as a further such text.
 * Payment failures come as plain text with a bar instead. Each message is followed by a frame, so
 * its effect can be examined right after sending.
 */
#include "client/account/MainPlayer.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/platform/LoginManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/device/PhoneBridge.h"
#include "tests/rig/Login.h"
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

TEST_F(PhoneMessages, MalformedResponseIsLoggedWithTheReasonButWithoutItsValues) {
    // The login cases go inwards layer by layer: envelope, params, code, data and its fields; the
    // last case is a price. MARKED stands where a private value could be, so finding it in the log
    // means that a value leaked. Each layer needs its quotes escaped once more.
    const std::pair<const char*, const char*> kCases[] = {
        {R"(MARKED)", "parse_error"},
        {R"({"pat": "MARKED", "action": 1, "params": "accessToken MARKED"})", "\"pat\" is no number"},
        {R"({"pat": 2, "action": 1, "param": "{\"code\": 0, \"openId\": \"MARKED\"}"})", "\"params\" is missing"},
        {R"({"pat": 2, "action": 1, "params": {"code": 0, "accessToken": "MARKED"}})",
         "\"params\" is neither a text nor a number"},
        {R"({"pat": 2, "action": 1, "params": "{\"code\": \"MARKED\"}"})", "\"code\" is no number"},
        {R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"accessToken\": \"MARKED\"}"})", "\"data\" is missing"},
        {R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"data\": \"{\\\"accessToken\\\": \\\"MARKED\"}"})",
         "parse_error"},
        {R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"data\": \"{\\\"openId\\\": \\\"MARKED\\\"}\"}"})",
         "\"accessToken\" is missing"},
        {R"({"pat": 2, "action": 4, "params": "{\"code\": 0, \"MARKED\": {}}"})",
         "\"price\" is neither a text nor a number"},
    };
    client.log().ExpectError("解析回调错误");
    for (const auto& [envelope, reason] : kCases) {
        // Emptied for each case, so that exactly one line must come from this message.
        client.log().Clear();
        Send("PlatformCallback", envelope);
        const std::vector<std::string> lines = client.log().LinesWith("解析回调错误");
        ASSERT_EQ(lines.size(), 1u) << envelope;
        // The reason ends the line, so no piece of the message may follow it.
        EXPECT_TRUE(lines[0].ends_with(reason)) << lines[0];
        EXPECT_EQ(client.log().LinesWith("MARKED"), std::vector<std::string>());
    }

    // This JSON is well formed, but the key is openID instead of openId. Names are compared with
    // case, and the log gives the name that was sought, not the value that came.
    Send("PlatformCallback",
         R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"data\": \"{\\\"openID\\\": \\\"MARKED\\\"}\"}"})");
    EXPECT_EQ(client.log().Count("\"openId\""), 1u);
    EXPECT_EQ(client.log().Count("MARKED"), 0u);
    EXPECT_EQ(LoginManager::Instance().open_id, "");
}

TEST_F(PhoneMessages, PricesMayArriveDuringTheVersionCheck) {
    LoginManager::Instance().onUpdateWanted();
    client.RunUntilScene("CheckVersion");
    // A precondition: if the tables were registered already, the price wouldn't arrive early and
    // the check below would prove nothing.
    ASSERT_FALSE(ConfigManager::Instance().TryGetConfig<VipPrivilegeConfig>()) << "The tables are registered.";
    Send("PlatformCallback", R"({"pat": 2, "action": 4, "params": "{\"code\": 0, \"halfcourt.diamonds60\": \"$5\"}"})");
    LogIn(client);
    // The price came under a product name before the table that links it to pay item 1, so it had
    // to be kept until after the login.
    EXPECT_EQ(MainPlayer::Instance().getPayItemPrice(1), "$5");
}

TEST_F(PhoneMessages, FailedPaymentIsShownUnlessPlayerCancelledIt) {
    // Android puts the code before the bar and iOS after it. Cancelling is 0 on Android but 2 on
    // iOS, where 0 is shown like other failures. A bare "0" without a bar doesn't count as
    // cancelled.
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
