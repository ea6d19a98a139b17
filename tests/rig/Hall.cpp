/*
 * Drives the client from screen to screen by tapping and then waiting for what the tap should
 * bring up. EnterHall() is the base: the functions that open notices, a room or a career match
 * call it first, and Pause() continues from PlayAlone(). OpenFromHall() and StartSection() expect
 * the hall to be open already. Where a login or a popup may or may not appear, the code checks
 * what is shown and handles both cases.
 */
#include "tests/rig/Hall.h"

#include "base/Format.h"
#include "client/common/GlobalConst.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {

// In("UIHall") gives "UIHall(Clone)", and In("UIHall", "Ways/Squad") gives
// "UIHall(Clone)/Ways/Squad". An empty part adds no slash.
std::string In(std::string_view screen, std::string_view part) {
    return Format("{0}(Clone){1}{2}", screen, part.empty() ? "" : "/", part);
}

void EnterHall(TestClient& client) {
    // Ends at whichever comes first, the hall or the login screen, because some clients get into
    // the hall without typing an account.
    client.RunUntil([&] { return client.IsShown(In("UIHall")) || client.IsShown("FBLogin"); }, 30, "the login");
    if (!client.IsShown(In("UIHall"))) LogIn(client);
    GlobalConst::Instance().IS_GUIDE = false;
    client.Run(0.2);
}

void SkipToWelcome(TestClient& client) {
    // The servers must have heard from the account before its data can be changed below. The
    // restart then makes the client begin again with the changed step.
    client.RunUntil([&] { return !client.servers().Heard(msg::MsgID::EnterPlatID).empty(); }, 30, "the new account");
    client.servers().Change([](standin::Account& account) { account.info.create_step = 2; });
    client.Restart();
    client.RunUntil([&] { return client.IsShown(In("UIWelcome")) || client.IsShown("FBLogin"); }, 30, "the login");
    if (!client.IsShown(In("UIWelcome"))) SignIn(client, "player@example.org", "jump shot");
    client.RunUntilShown(In("UIWelcome"), 30);
    GlobalConst::Instance().IS_GUIDE = false;
}

void CloseLevelUp(TestClient& client) {
    client.RunUntilDelivered();
    if (client.IsShown(In("TeamUpgradePopup"))) {
        client.Tap(In("TeamUpgradePopup", "Window/ButtonClose"));
        client.Run(0.5);  // the awards follow
    }
    if (client.IsShown(In("GoodsAcquirePopup"))) client.Tap(In("GoodsAcquirePopup", "Window/OK"));
}

void OpenNotices(TestClient& client) {
    EnterHall(client);
    client.Tap(In("UIHall", "Corner/Notices"));
}

void OpenRoom(TestClient& client) {
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
}

void PlayAlone(TestClient& client) {
    EnterHall(client);
    StartSection(client, 101);
    RunUntilPlaying(client);
}

void Pause(TestClient& client) {
    PlayAlone(client);
    client.Tap(In("ButtonPause"));
    client.RunUntilShown(In("UIPause"));
}

void OpenFromHall(TestClient& client, std::string_view way, std::string_view screen, CallSite caller) {
    // The loading screen has to be gone before the tap on the hall's button.
    client.RunUntilGone(In("UISwitchLoading"), 10, caller);
    client.Tap(In("UIHall", Format("Ways/{0}", way)), caller);
    client.RunUntilShown(In(screen), 10, caller);
    client.RunUntilDelivered();  // the responses to the screen's requests
}

void StartSection(TestClient& client, int section) {
    // The way may be a nested path: this one becomes "UIHall(Clone)/Ways/Solo/Career".
    OpenFromHall(client, "Solo/Career", "UICareer");
    client.Tap(Format("Section{0}", section));
    client.Tap(In("UICareerSection", "Window/Start"));
}

void LeaveResults(TestClient& client) {
    client.RunUntilShown(In("UIChallengeResult"), 30);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    // This popup doesn't follow every match, so its absence is no failure.
    if (client.IsShown(In("RoleAcquirePopupNew"))) {
        client.Run(0.5);
        client.Picture("new_role");
        client.Tap(In("RoleAcquirePopupNew", "Window/OK"));
    }
    client.RunUntilScene("Hall");
    client.RunUntilGone(In("UISwitchLoading"));
}

}  // namespace hc
