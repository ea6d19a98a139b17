/*
 * Takes a client through the login screen, by the same taps and inputs as a player. LogIn() waits
 * until either the hall or the login screen is there, and calls SignIn() only for the latter. The
 * active scene tells whether the login is done.
 */
#include "tests/rig/Login.h"

#include "client/common/GlobalConst.h"
#include "stage/play/Scenes.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

constexpr double kLongestLogin = 30;
constexpr const char* kWindow = "UIInputAccount(Clone)";

bool HasLeftTheLogin() {
    return Scenes::Instance().active() == GlobalConst::SCENE_HALL;
}

}  // namespace

void LogIn(TestClient& client) {
    client.RunUntil([&] { return HasLeftTheLogin() || client.IsShown("FBLogin"); }, kLongestLogin, "the login");
    if (!HasLeftTheLogin()) SignIn(client, "player@example.org", "jump shot");
    client.RunUntilScene(GlobalConst::SCENE_HALL, kLongestLogin);
    client.Run(0.2);  // the hall's music and screens begin
}

void SignIn(TestClient& client, std::string_view address, std::string_view password) {
    client.RunUntilShown("FBLogin");
    // The account window may be open already, so the button is tapped only if it isn't.
    if (!client.IsShown(kWindow)) client.Tap("FBLogin/normal");
    if (!client.IsShown(kWindow)) return;  // the device remembers his login
    client.Type("Window/InputAcc", address);
    client.Type("Window/InputPswd", password);
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    if (client.IsShown("PopupMessage1")) client.Tap("PopupMessage1/Window/OK");
}

void ChooseOtherAccount(TestClient& client, std::string_view button) {
    client.Tap(button);
    client.Tap("PopupMessage1/Window/OK");
}

void TakeAccountOver(TestClient& client) {
    client.Note("taken over");
    // Needs an earlier login of this client, because it copies the id and token from the last such
    // message that the servers heard.
    const auto login = Decode<msg::VerifyCDKey>(client.servers().Heard(msg::MsgID::VerifyCDKeyID).back());
    // The callback runs a frame of the client, so that it can go on while the other player logs
    // in.
    BarePlayer other(login.open_id, [&client] { client.Frame(); });
    other.credential = login.access_token;
    other.LogIn();
}

}  // namespace hc
