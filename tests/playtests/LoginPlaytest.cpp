// Tests the login through the real screens and against the stand-in servers, and everything that may stop a player
// there.
#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <thread>

#include "base/Files.h"
#include "client/account/MainPlayer.h"
#include "client/account/ServerManager.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/common/Util.h"
#include "client/platform/Credentials.h"
#include "client/platform/DesktopKeyring.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/GameManager.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/login/LoginNetwork.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/Screens.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Connection.h"
#include "stage/device/Device.h"
#include "stage/device/ScriptedPhone.h"
#include "stage/objects/Templates.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Input.h"
#include "standin/accounts/Account.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

using CommonFunction::GetConstString;
using CommonFunction::GetErrorMessage;
using msg::ErrorID;

// The account of the game's own kind that most tests use. Tests that need a second one take
// another address, and the title screen's shortened form of this one is checked letter by letter,
// so a change here also affects that expectation.
constexpr const char* kAddress = "mia@example.org";
// The wording is unusual so that a hit in a log line or a file can only come from this password.
// ExpectNowhere() searches for it as it stands, and separately for its MD5 sum.
constexpr const char* kPassword = "marked password";

// Returns a setup without the version check, like a build that isn't made for a store. Such a build has no guest
// account, and waits until the player chooses an account.
TestSetup Plain() {
    // Sets nothing but the first scene. A test that needs more, such as further server areas,
    // changes the returned copy before it hands it to TestClient.
    return {.firstScene = "Startup"};
}

// A keyring in memory whose state a test can change while the client runs. The test owns it and
// the setup holds a plain pointer to it, so it must be declared before the client and outlive it.
// Its entries survive a restart of the client, as those of a real keyring would.
struct Keyring : IKeyring {
    // Tells two cases apart: no value at all while the keyring is locked, and an empty string if
    // it is open but has no such entry. The client may ask again later in the first case, while
    // the second is a definite answer.
    std::optional<std::string> Read(const std::string& key) override {
        // The subscript adds an empty entry for an unknown key, so even a read leaves a trace in
        // an open keyring. GuestLoginDoesntUseKeyring relies on this: its check that there are no
        // entries covers reads as well as writes. A read while locked doesn't evaluate the
        // subscript and adds nothing.
        return isLocked ? std::nullopt : std::optional(entries[key]);
    }
    // While the keyring is locked, a write is dropped without notice and the former secret stays.
    // Tests lock it just before a logout or another login in order to leave an outdated password
    // behind.
    void Write(const std::string& key, const std::string& secret) override {
        if (!isLocked) entries[key] = secret;
    }

    // Independent of the other members: Read() and Write() work as usual even if this reports a
    // failure. A test that wants the secret to be gone as well must clear the entries itself.
    bool hasFailed() const override { return isMissing; }

    // The client keeps its password under "LoginPw". The value begins with the password's MD5 sum,
    // and the address may follow after a space, which is why the tests compare only the beginning.
    std::map<std::string, std::string> entries;
    bool isLocked = false;
    bool isMissing = false;
};

// Keeps a pointer to the keyring rather than a copy, so what the test changes later takes effect
// in the running client.
TestSetup PlainWith(Keyring& keyring) {
    TestSetup setup = Plain();
    setup.keyring = &keyring;
    return setup;
}

// Confirms the next popup, and returns its text.
std::string Confirm(TestClient& client, const std::string& popup = "PopupMessage") {
    // The text has to be read before the tap, because the tap closes the popup. The name can be
    // that of any popup that has a Window with a Message and an OK button.
    client.RunUntilShown(popup);
    const std::string text = client.TextOf(popup + "/Window/Message");
    client.Tap(popup + "/Window/OK");
    return text;
}

// Calls the session control directly instead of going through a menu. The account stays
// remembered: a tap on "normal" can then log it in again, until the test also taps Account/logout.
void ReturnToLogin(TestClient& client) {
    ISessionControl::Current()->ReturnToLogin();
    client.RunUntilShown("FBLogin");
}

// The player logs out. Then somebody else plays on his device, and returns to the login.
void LetSomebodyElsePlay(TestClient& client) {
    // Starts in the hall and ends at the login screen, with the player of kAddress as the
    // remembered account. He isn't logged out, so a caller that needs this must tap Account/logout
    // itself.
    ReturnToLogin(client);
    client.Tap("Account/logout");
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
}

void RefuseLogins(TestClient& client, ErrorID reason, int times) {
    client.servers().Refuse<msg::VerifyCDKeyResp>(msg::MsgID::VerifyCDKeyID, msg::MsgID::VerifyCDKeyRespID, reason,
                                                  times);
}

// Replaces the templates of the login by others that have only the parts that native code needs.
void UseOtherTemplates() {
    // The arguments are the name, x, y and the depth of the sprite. With button("regBtn", -120,
    // -100, 20), the object regBtn lies at "-120 -100 0" and its sprite has depth 20.
    constexpr const char* kButton =
        R"(<object name="{0}" position="{1} {2} 0"><Sprite atlas="Atlas/ui" spriteName="box" width="200" height="60" depth="{3}"/>
           <BoxCollider/><Button/></object>)";
    constexpr const char* kLabel =
        R"(<object name="{0}" position="{1} {2} 0"><Label width="200" height="40" depth="30"/></object>)";
    // Takes just a name and y, since all fields are centred. The Input names its child "Text" as
    // the label that displays the value, so the two names must stay equal.
    constexpr const char* kField =
        R"(<object name="{0}" position="0 {1} 0"><Sprite atlas="Atlas/ui" spriteName="box" width="500" height="60" depth="20"/>
           <BoxCollider/><Input label="Text"/><object name="Text"><Label width="400" height="40" depth="21"/></object></object>)";
    // The title screen's buttons keep the default depth of 10, while those of the windows that
    // open over it pass 20.
    const auto button = [&](const char* name, int x, int y, int depth = 10) {
        return Format(kButton, name, x, y, depth);
    };
    const auto label = [&](const char* name, int x, int y) { return Format(kLabel, name, x, y); };
    // A group has no sprite or label of its own. It exists for its name, because native code and
    // the tests find parts by paths such as "Window/InputAcc".
    const auto group = [](const char* name, const std::string& content) {
        return Format(R"(<object name="{0}">{1}</object>)", name, content);
    };
    // Registers the template under the path by which the client loads the screen, so this must
    // happen before the screen is first opened. Tests therefore call UseOtherTemplates() right
    // after they have made the client.
    const auto screen = [](const char* name, const std::string& content) {
        Templates::Instance().Add(Format("Prefab/GUI/{0}", name),
                                  Format(R"(<object name="{0}" layer="GUI"><Panel/>{1}</object>)", name, content));
    };
    // The logout button is written out because the helper can't make an inactive object, and this
    // one must be hidden until somebody is remembered.
    screen("UILogin",
           "<UILogin/>" + group("center", R"(<object name="Background"><TextureWidget/></object>)") +
               group("TopLeft", button("ButtonNotice", -500, 300)) +
               group("TopRight", group("Account", label("AccountLabel", 300, 300) +
                                                      R"(<object name="logout" active="false" position="500 300 0">
                   <Sprite atlas="Atlas/ui" spriteName="box" width="200" height="60" depth="10"/><BoxCollider/><Button/></object>)")) +
               group("FBLogin", button("ButtonOK", -500, -300) + button("normal", 0, -200) +
                                    button("huaweiBtn", 0, -100) + button("googleBtn", 0, 0) +
                                    button("faceBookBtn", 0, 100) + button("twitterBtn", 0, 200)) +
               group("Middle", button("ButtonOK", 0, -200) +
                                   group("Server", button("Choose", 0, 0) + label("ServerLabel", 0, 100))) +
               "<object name='Bottom'/>" + group("BottomRight", label("Version", 500, -300)));
    // There is no Window/Guest here, so a guest has to get back by way of the name in the address
    // field. The page "reg" isn't marked as inactive: the client itself has to hide it when the
    // window opens, which ScreensNeedNoMorePartsThanPromised checks.
    screen("UIInputAccount", group("Window", Format(kField, "InputAcc", 100) + Format(kField, "InputPswd", 0) +
                                                 button("ButtonOK", 120, -100, 20) + button("regBtn", -120, -100, 20)) +
                                 button("close", 400, 200, 20) +
                                 group("reg", Format(kField, "InputAcc", 100) + Format(kField, "InputPswd", 0) +
                                                  Format(kField, "rePswd", -100) + button("regBtn", 0, -200, 20) +
                                                  button("ButtonClose", -400, 200, 20)));
    // Both grids are empty in the template. The tabs and the areas, such as the Area2 that a test
    // taps, are added when the list opens.
    screen("LoginServerPopup",
           "<UIServerList/>" +
               group("Window", group("ButtonClose", button("ButtonClose", 500, 300, 20)) +
                                   group("Left", group("Scroll", R"(<object name="Grid" position="-400 200 0">
                             <Grid cellsPerLine="1" cellHeight="80"/></object>)")) +
                                   group("Right", group("Up", label("Server", 0, 300) + label("Name", 100, 300) +
                                                                  label("Lever", 200, 300) +
                                                                  R"(<object name="Icon"><Sprite/></object>)") +
                                                      group("Scroll", R"(<object name="Grid" position="100 200 0">
                             <Grid cellsPerLine="1" cellHeight="80"/></object>)"))));
}

// Searches the log and the whole content of each file below the client's home folder. It finds the
// secret just in the form in which it is passed, so a password and its MD5 sum need a call each.
// Comparing with an empty list makes a failure print the lines in question.
void ExpectNowhere(TestClient& client, const std::string& secret) {
    EXPECT_EQ(client.log().LinesWith(secret), std::vector<std::string>());
    for (const auto& file : std::filesystem::recursive_directory_iterator(client.home())) {
        if (file.is_regular_file()) {
            EXPECT_EQ(ReadFile(file.path())->find(secret), std::string::npos) << file.path();
        }
    }
}

// With the default setup nobody has to tap anything: the client passes the version check and logs
// in a guest whose id is that of the device. The account's number is compared after the restart,
// since reaching the hall alone could also mean that a second account was created.
TEST(login, GuestIsLoggedInAutomaticallyWithoutKeyring) {
    TestClient client;
    client.RunUntilScene("Hall", 30);
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, Device::Instance().id());
    EXPECT_FALSE(client.IsShown("UILogin(Clone)") || client.IsShown("UILoading(Clone)"));
    const std::string account = MainPlayer::Instance().AccountID();

    client.Restart();
    client.RunUntilScene("Hall", 30);
    EXPECT_EQ(MainPlayer::Instance().AccountID(), account);
}

// The empty map shows that the guest's login neither wrote nor read an entry. Then a password of a
// game account is planted, and the guest must still get in, so the client mustn't take it for his.
TEST(login, GuestLoginDoesntUseKeyring) {
    Keyring keyring;
    TestClient client({.keyring = &keyring});
    client.RunUntilScene("Hall", 30);
    client.Restart();
    client.RunUntilScene("Hall", 30);
    EXPECT_TRUE(keyring.entries.empty());
    keyring.entries["LoginPw"] = Util::md5(kPassword);
    client.Restart();
    client.RunUntilScene("Hall", 30);
}

// The same button has two meanings. While the guest is remembered, it lets him continue at once.
// After a logout it stands for the game's own accounts and opens their window, in which the word
// "Guest" and the OK button lead back to his account.
TEST(login, GuestCanContinueAfterReturningToLogin) {
    TestClient client;
    LogIn(client);
    ReturnToLogin(client);
    EXPECT_EQ(client.TextOf("FBLogin/normal"), "Continue as guest");
    client.Tap("FBLogin/normal");
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    client.Tap("Account/logout");
    EXPECT_EQ(client.TextOf("FBLogin/normal"), "Halfcourt account");
    client.Tap("FBLogin/normal");
    client.RunUntilShown("UIInputAccount(Clone)");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), "Guest");
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.RunUntilShown("Server/Choose");
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, Device::Instance().id());
}

// Follows one guest through a registration and back. Before it, the window has no button for
// guests, because he is the last player anyway. Once another account has been used, the button
// appears and must lead to the club that he had at the start.
TEST(login, GuestAccountStaysAvailableAfterRegistering) {
    TestClient client;
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    const std::string name = MainPlayer::Instance().Name();
    // Brings the client from the hall to the open account window. The logout is needed because
    // otherwise "normal" would log the remembered player in.
    const auto choose = [&client] {
        ReturnToLogin(client);
        client.Tap("Account/logout");
        client.Tap("FBLogin/normal");
        client.RunUntilShown("UIInputAccount(Clone)");
    };
    choose();
    EXPECT_FALSE(client.IsShown("Window/Guest"));
    client.Tap("Window/regBtn");
    client.RunUntilShown("PopupMessage1");
    client.Run(0.3);
    client.Picture("guest_leaves_his_club");
    EXPECT_NE(client.TextOf("PopupMessage1/Window/Message").find(name), std::string::npos);
    // The warning names the club that the guest would leave. If he cancels, he must be back in the
    // account window, with the registration page still closed.
    client.Tap("PopupMessage1/Window/Cancel");
    EXPECT_TRUE(client.IsShown("UIInputAccount(Clone)/Window"));
    ChooseOtherAccount(client, "Window/regBtn");
    client.Type("reg/InputAcc", kAddress);
    client.Type("reg/InputPswd", kPassword);
    client.Type("reg/rePswd", kPassword);
    client.Tap("reg/regBtn");
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_NE(MainPlayer::Instance().AccountID(), club);

    choose();
    client.Picture("way_back_for_a_guest");
    client.Tap("Window/Guest");
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
}

// The state is InGame before the hall is visible, and in between the login screen still takes
// taps. A logout at this moment would end the session that has just begun, so the tap must have no
// effect and the hall must open.
TEST(login, LogoutTapAfterSuccessfulLoginIsIgnored) {
    TestClient client;
    LogIn(client);
    ReturnToLogin(client);  // at the second login no loading screen covers the button
    client.Tap("FBLogin/normal");
    client.RunUntil([] { return NetworkManager::Current()->CurrentGameState == NetworkGameState::InGame; }, 30,
                    "entry");
    // The press and the release are sent one by one, with a single frame between them, so that
    // both fall into the short time before the hall opens.
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Account/logout")));
    client.Frame();
    client.FingerUp(0);
    client.RunUntilShown("UIHall(Clone)");
}

// The connection breaks after the entry, while the hall still loads. The client has to restore it
// without a popup and without going back to the login.
TEST(login, ConnectionLostWhileHallLoadsIsRestored) {
    TestClient client;
    LogIn(client);
    ReturnToLogin(client);  // at the second login this screen stays until the scene has changed
    client.Tap("FBLogin/normal");
    client.RunUntil([] { return NetworkManager::Current()->CurrentGameState == NetworkGameState::InGame; }, 30,
                    "entry");
    MemoryNetwork& network = client.servers().network();
    // The port must refuse before the line is cut. The other way round, the client could be
    // connected again at once, and the test wouldn't cover a second of failed attempts.
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    network.Cut(standin::kPlatformPort);
    client.Run(1);
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    client.RunUntilShown("UIHall(Clone)");
    client.RunUntilGone("NetLoading");
    // Leaves time for a late message, so that the check for a popup means something.
    client.Run(1);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    EXPECT_EQ(NetworkManager::Current()->line().state(), LineState::connected);
}

// Goes through the registration page with three faulty forms and a proper one, and then through
// two stages of a new account: the call for the first match, and, after a restart, the scene in
// which a role is chosen.
TEST(login, ANewAccountIsRegisteredAndBeginsWithItsIntroduction) {
    TestSetup setup = Plain();
    setup.servers.skipsIntroduction = false;
    TestClient client(setup);
    client.Tap("FBLogin/normal");
    client.Tap("Window/regBtn");
    // Each row is an address, a password, its repetition and the key of the expected complaint. In
    // order: an address that isn't one, a repetition left empty, and a repetition that differs.
    // Each row has just one fault, so the complaint can be attributed to it.
    const std::array<const char*, 4> kTries[] = {{"mia", "a", "a", "STR_MAILERR"},
                                                 {kAddress, "a", "", "STR_REGISLIST"},
                                                 {kAddress, "a", "b", "STR_REPASSWORDERR"}};
    const auto fillIn = [&client](const char* address, const char* password, const char* repeated) {
        client.Type("reg/InputAcc", address);
        client.Type("reg/InputPswd", password);
        client.Type("reg/rePswd", repeated);
        client.Tap("reg/regBtn");
    };
    for (const auto& [address, password, repeated, complaint] : kTries) {
        fillIn(address, password, repeated);
        EXPECT_NE(client.Tell().find(GetConstString(complaint)), std::string::npos) << complaint;
    }
    fillIn(kAddress, kPassword, kPassword);
    // Replaces the script function that starts the first match by one that creates a global table.
    // The test can then see that the function was called, without loading and playing a match.
    // This must be done before the entry has finished.
    LuaScriptMgr::Instance()->DoString("function jumpToFristMatch() firstMatch = {} end");
    client.RunUntil([] { return bool(ScriptTable("_G")["firstMatch"].table()); }, 30, "the call for the first match");
    EXPECT_EQ(client.Tell().find("scene Hall"), std::string::npos);

    // Pretends that the first match is played, but no role chosen yet.
    client.servers().Change([](standin::Account& account) { account.info.create_step = 2; });
    // There is no keyring in this setup, so the player has to sign in again after the restart.
    // With create_step at 2 the client must go to Welcome instead of the match or the hall.
    client.Restart();
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Welcome");
    EXPECT_FALSE(client.IsShown("UILoading(Clone)"));
}

// Covers three things: the client logs in by itself after a restart, the credential is in the
// keyring, and neither the password nor its MD5 sum is in the log or in a file.
TEST(login, CredentialIsStoredOnlyInKeyring) {
    Keyring keyring;
    TestClient client(PlainWith(keyring));
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    client.Restart();
    client.RunUntilScene("Hall");
    // The client is stopped before the search, so that whatever it writes at its end is in the
    // files, too.
    client.Quit();
    EXPECT_TRUE(keyring.entries["LoginPw"].starts_with(Util::md5(kPassword)));
    ExpectNowhere(client, kPassword);
    ExpectNowhere(client, Util::md5(kPassword));

    // Without a keyring the address is still known, since it is stored elsewhere, but the password
    // isn't. So the window opens and waits for the player.
    client.setup.keyring = nullptr;
    client.Start();
    client.RunUntilShown("UIInputAccount(Clone)");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
}

// Before the first login, -1 stands for no service and for no server area. After it, the service
// is 0, the game's own accounts, and the area is the one in which the player got in, stored for
// his address.
TEST(login, DeviceRemembersLastLogin) {
    TestClient client(Plain());
    client.RunUntilShown("FBLogin/normal");
    EXPECT_EQ(LoginIDManager::GetLastSdk(), -1);
    EXPECT_TRUE(LoginIDManager::GetFirstLoginState());
    EXPECT_EQ(LoginIDManager::GetAccountLoginServerId(kAddress), -1);
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    EXPECT_EQ(LoginIDManager::GetLastSdk(), 0);
    EXPECT_FALSE(LoginIDManager::GetFirstLoginState());
    EXPECT_EQ(LoginIDManager::GetAccountLoginServerId(kAddress), 1);

    // The second call passes an empty password, and the first one must survive it: setting nothing
    // doesn't delete what is stored.
    for (const char* password : {"kept", ""}) LoginIDManager::SetPassword(password);
    EXPECT_EQ(LoginIDManager::GetPassword(), "kept");
    LoginIDManager::SetCorvaneSpeakerVolume(LoginIDManager::GetCorvaneSpeakerVolume() + 1);
    EXPECT_EQ(LoginIDManager::GetCorvaneSpeakerVolume(), 65280) << "It can't be louder.";
}

// While the keyring is locked, the account window opens with the address and an empty password. As
// soon as it is unlocked, the client should log in without a tap, but not if the player has begun
// to do something else in the window.
TEST(login, UnlockingKeyringLogsInUnlessPlayerIsTyping) {
    Keyring keyring;
    TestClient client(PlainWith(keyring));
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    // The deed takes place while the keyring is still locked. The order matters: if it were
    // unlocked first, the client could log in before the player has tapped or typed anything.
    const auto restartAndUnlockAfter = [&](const std::function<void()>& deed) {
        keyring.isLocked = true;
        client.Restart();
        client.RunUntilShown("UIInputAccount(Clone)");
        EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
        EXPECT_EQ(PartOf<Input>(client.RunUntilShown("Window/InputPswd"), ".").value(), "");
        deed();
        keyring.isLocked = false;
    };
    restartAndUnlockAfter([] {});
    client.RunUntilScene("Hall");

    restartAndUnlockAfter([&] { client.Tap("UIInputAccount(Clone)/Window/regBtn"); });
    client.Run(3);
    EXPECT_TRUE(client.IsShown("UIInputAccount(Clone)/reg")) << "He wants another account.";
    restartAndUnlockAfter([&] { client.Type("Window/InputPswd", "a"); });
    client.Run(3);
    EXPECT_EQ(PartOf<Input>(client.RunUntilShown("Window/InputPswd"), ".").value(), "a") << "He is typing.";
}

// Others may see the title screen.
TEST(login, OnlyAccountWindowShowsWholeAddress) {
    TestClient client(Plain());
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    client.Run(0.5);
    client.Picture("title");
    // Of "mia" just the first letter is left. Three asterisks follow, although two letters are
    // hidden, and the part from the @ on is shown in full.
    EXPECT_EQ(client.TextOf("Account/AccountLabel"), "m***@example.org");
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
}

// The keyring is locked during the logout and the second login, so it still has the first player's
// credential, while the device remembers the second one's address. After the unlocking the two
// don't belong together. Sending them would be refused with a popup, hence the check that there is
// none.
TEST(login, StoredCredentialIsntUsedForAnotherAccount) {
    Keyring keyring;
    TestClient client(PlainWith(keyring));
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    keyring.isLocked = true;
    client.Tap("Account/logout");
    SignIn(client, "ben@example.org", "another");
    client.RunUntilScene("Hall");
    client.Restart();
    keyring.isLocked = false;
    client.RunUntilShown("UIInputAccount(Clone)");
    client.Run(3);
    EXPECT_EQ(client.TextOf("Window/InputAcc"), "ben@example.org");
    EXPECT_FALSE(client.IsShown("PopupMessage")) << client.TextOf("PopupMessage/Window/Message");
}

// Runs through a logout with an open and with a locked keyring, and each time tries to get in
// first at once and then after a restart. If the keyring was locked, the password is still in it,
// so the client has to remember the logout by other means.
TEST(login, NobodyGetsInWithoutPasswordAfterLogout) {
    for (const bool isLocked : {false, true}) {
        SCOPED_TRACE(isLocked);
        Keyring keyring;
        TestClient client(PlainWith(keyring));
        SignIn(client, kAddress, kPassword);
        client.RunUntilScene("Hall");
        ReturnToLogin(client);
        keyring.isLocked = isLocked;
        client.Tap("Account/logout");
        // Confirms the starting point of both rounds: the logout has deleted the password from an
        // open keyring, and couldn't delete it from a locked one.
        EXPECT_EQ(keyring.entries["LoginPw"].empty(), !isLocked);
        keyring.isLocked = false;

        for (const bool hasRestarted : {false, true}) {
            SCOPED_TRACE(hasRestarted);
            if (hasRestarted) client.Restart();
            client.RunUntilShown("FBLogin");
            client.Run(3);
            EXPECT_FALSE(client.IsShown("UIInputAccount(Clone)"));
            client.Tap("FBLogin/normal");
            EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
            client.Picture(hasRestarted ? "logged_out_after_restart" : "logged_out");
            client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
            client.Run(3);
            EXPECT_TRUE(client.IsShown("UIInputAccount(Clone)"));
        }
        // The one request is that of the first login. The taps on OK with an empty password field
        // must not have sent another.
        EXPECT_EQ(client.servers().Heard(msg::MsgID::VerifyCDKeyID).size(), 1u);
        client.Type("Window/InputPswd", kPassword);
        client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
        client.RunUntilScene("Hall");
        // A login with the password lifts the effect of the logout, so this restart has to lead to
        // the hall without a tap.
        client.Restart();
        client.RunUntilScene("Hall");
    }
}

// The kept password belongs to an account that was logged out. Then somebody gets in with a
// service and is logged in again after a restart. That success mustn't make the old password
// usable: the button for the game's accounts has to open the window, and the window has to stay.
TEST(login, PasswordStaysForgottenAfterStoreLogin) {
    Keyring keyring;
    TestSetup setup;
    setup.keyring = &keyring;
    TestClient client(setup);
    LogIn(client);
    LetSomebodyElsePlay(client);
    keyring.isLocked = true;  // so it keeps the password
    client.Tap("Account/logout");
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");
    keyring.isLocked = false;
    client.Restart();
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    client.Tap("FBLogin/normal");
    client.Run(3);
    EXPECT_TRUE(client.IsShown("UIInputAccount(Clone)"));
}

// A guest has no password, so nothing could be deleted at his logout, and the client must remember
// it in another way. He still gets his old club when he taps OK in the account window.
TEST(login, GuestIsntLoggedInAutomaticallyAfterLogout) {
    TestClient client;
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    ReturnToLogin(client);
    client.Tap("Account/logout");
    client.Restart();
    client.RunUntilShown("FBLogin");
    client.Run(3);
    client.Picture("guest_logged_out");
    client.Tap("FBLogin/normal");
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
}

// Earlier versions of the game have stored these marks when somebody logged out.
TEST(login, ALogoutOutlastsUpdates) {
    // One remembered account: the number of its service, the key under which the preferences keep
    // its id, and the id. Service 0 is the game's own accounts, and its key holds a guest's device
    // id as well as an address.
    struct Case {
        int service;  // SDKDefine::SdkPat
        const char* key;
        std::string account;
    };
    Keyring keyring;
    TestClient client({.keyring = &keyring});
    LogIn(client);
    keyring.entries["LoginPw"] = Format("{0} {1}", Util::md5(kPassword), kAddress);  // it was locked at the logout
    // A reference to the server's list rather than a copy, so its size grows with each request. It
    // has one element, from the login above, and must keep this size through all cases.
    const auto& requests = client.servers().Heard(msg::MsgID::VerifyCDKeyID);
    for (const Case& last : {Case{0, "LoginAccountNew", Device::Instance().id()},
                             {0, "LoginAccountNew", kAddress},
                             {1, "HuaweiAccount", "player-1"},
                             {2, "GoogleAccount", "player-2"},
                             {3, "FacebookAccount", "player-3"},
                             {4, "TwitterAccount", "player-4"}}) {
        SCOPED_TRACE(last.account);
        Preferences::Instance().SetInt("LastAccountType", last.service);
        Preferences::Instance().SetText(last.key, last.account);
        // All marks are set in each case, so none of the accounts may be used, whichever was the
        // last.
        for (const char* const mark : {"LoggedOut", "PasswordForgotten", "HuaweiAccountLoggedOut",
                                       "GoogleAccountLoggedOut", "FacebookAccountLoggedOut", "TwitterAccountLoggedOut"})
            Preferences::Instance().SetInt(mark, 1);
        // The second start works with whatever the first one has stored. The logout has to hold in
        // both, so it isn't enough that the first start understands the marks.
        for (int update = 0; update < 2; ++update) {
            client.Restart();
            client.RunUntilShown("FBLogin");
            client.Run(3);
            EXPECT_TRUE(client.IsShown("FBLogin") && !client.IsShown("Account/logout"));
            EXPECT_EQ(requests.size(), 1u);
        }
    }

    // Whoever logs in now is remembered, though the others' marks stay.
    client.Tap("FBLogin/googleBtn");
    client.RunUntilScene("Hall");
    client.Restart();
    client.RunUntilScene("Hall");
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, "player-2");
}

// Plays a whole login with screens that contain no more than UseOtherTemplates() gives them: a
// guest, a registration, the list of servers and a change of area. A part that native code needs
// but the templates lack would show up here.
TEST(login, ScreensNeedNoMorePartsThanPromised) {
    TestSetup setup;
    setup.servers.areas.push_back("Pier 2");
    TestClient client(setup);
    UseOtherTemplates();
    LogIn(client);
    const std::string guest = MainPlayer::Instance().AccountID();
    ReturnToLogin(client);
    client.Picture("other_login");
    client.servers().standIns().set_state({.isOpen = false});  // so that he can choose another server area
    client.Run(5.1);                                           // the client reuses the last server state for 5 seconds
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    client.RunUntilShown("UIInputAccount(Clone)/Window");
    EXPECT_FALSE(client.IsShown("UIInputAccount(Clone)/reg"));
    client.Picture("other_account_window");
    ChooseOtherAccount(client, "Window/regBtn");
    EXPECT_FALSE(client.IsShown("UIInputAccount(Clone)/Window"));
    client.Type("reg/InputAcc", kAddress);
    client.Type("reg/InputPswd", kPassword);
    client.Type("reg/rePswd", kPassword);
    client.Tap("reg/regBtn");
    // Registering leads on to the login, which the closed server stops with a popup. This is what
    // leaves the player at the screen with the button to choose a server.
    Confirm(client);
    client.servers().standIns().set_state({});
    client.Tap("Server/Choose");
    client.Run(0.3);
    client.Picture("other_server_list");
    client.Tap("Area2");
    EXPECT_EQ(client.TextOf("Server/ServerLabel"), "Pier 2");
    client.Run(5.1);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_NE(MainPlayer::Instance().AccountID(), guest);
}

// Starts the client again with a table that has another password for guests, or none if `password` is empty. Returns
// when the login screen has opened.
void RestartWithGuestPassword(TestClient& client, const std::string& password) {
    // The change has to come after the settings have been read for this start and before the
    // automatic login uses them. The moment in between is when the scene Startup has loaded. The
    // old entry is erased first, so an empty password leaves the setting out altogether.
    client.Restart();
    const Subscription beforeLogin = Scenes::Instance().loaded.Add([&](const std::string& scene, SceneMode) {
        if (scene != "Startup") return;
        auto& settings = ConfigManager::GetConfig<CommonConfig>()->configs;
        settings.Erase("GuestPassword");
        if (!password.empty()) settings.InsertOrAssign("GuestPassword", password);
    });
    client.RunUntilScene("Startup");
}

// The credential with which the guest got in counts, even if an update changes the setting.
TEST(login, GuestKeepsHisClubWhenPasswordOfGuestsChanges) {
    TestClient client;
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    ReturnToLogin(client);
    // This guest has been accepted before, so a single refusal is no reason to discard his
    // credential. In the next test the guest was never accepted, and the opposite is expected.
    RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
    client.Tap("FBLogin/normal");
    Confirm(client);
    for (const char* const password : {"000000", ""}) {
        RestartWithGuestPassword(client, password);
        client.RunUntilScene("Hall", 30);
        EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
    }
    LetSomebodyElsePlay(client);
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    client.Tap("Window/Guest");
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
}

// Without an accepted login there is no credential worth keeping. After the restart the client has
// to use the password that the setting has now, which the last request proves.
TEST(login, ANewGuestWhoWasRefusedGetsInWithTheCorrectedPassword) {
    for (const ErrorID reason : {ErrorID::LOGIN_WRONG_PASSWORD, ErrorID::LOGIN_VERIFY_FAILED}) {
        SCOPED_TRACE(Format("{0}", reason));
        TestClient client;
        RefuseLogins(client, reason, 1);
        Confirm(client);
        RestartWithGuestPassword(client, "000000");
        client.RunUntilScene("Hall", 30);
        const auto login = Decode<msg::VerifyCDKey>(client.servers().Heard(msg::MsgID::VerifyCDKeyID).back());
        EXPECT_EQ(login.access_token, Util::md5("000000"));
    }
}

// The server has created his account, but the response is lost. Then somebody mistypes the password of another account
// on this device.
TEST(login, ANewGuestWhoseResponseWasLostKeepsHisClub) {
    // The client can't know whether its lost login created an account. It must therefore keep the
    // credential that it sent, even though another player's login is refused and the setting for
    // guests changes before he returns.
    TestClient client;
    const auto& logins = client.servers().Heard(msg::MsgID::VerifyCDKeyID);
    client.servers().Swallow(msg::MsgID::VerifyCDKeyID);
    client.RunUntil([&] { return !logins.empty(); }, 30, "the first login");
    const auto login = Decode<msg::VerifyCDKey>(logins.back());
    // Repeats the swallowed login with the same id and token, which creates the account that the
    // client doesn't hear of. The callback runs a frame of the client whenever the bare player
    // waits, since both share one thread of time.
    BarePlayer guest(login.open_id, [&client] { client.Frame(); });
    guest.credential = login.access_token;
    guest.LogIn();

    client.Run(6);  // until the wait has timed out
    client.Tap("Account/logout");
    RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
    SignIn(client, kAddress, kPassword);
    Confirm(client);

    RestartWithGuestPassword(client, "000000");
    client.Tap("FBLogin/normal");
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.RunUntilScene("Hall", 30);
    // The number of the account that was created behind the client's back. Another one would mean
    // that he had been given a new club.
    EXPECT_EQ(MainPlayer::Instance().AccountID(), std::to_string(guest.id()));
}

// A phone whose only service is the id of the device.
struct PhoneWithId : IPhoneServices {
    // Answers "getDeviceId" whatever the first argument is, and returns an empty value for each
    // other function.
    PhoneValue Call(std::string_view, std::string_view function, const std::vector<PhoneValue>&) override {
        return function == "getDeviceId" ? PhoneValue(id) : PhoneValue();
    }
    std::string id;
};

// First the files are gone and the phone still gives the same id. Then the files are there and the
// phone gives another id. Either of the two must be enough to find the account again.
TEST(login, GuestKeepsHisClubWhenHeInstallsTheGameAgain) {
    PhoneWithId phone;
    phone.id = "f3a9c2e1-7b";
    PhoneBridge::Instance().phone = &phone;
    TestClient client;
    LogIn(client);
    EXPECT_EQ(Device::Instance().id(), phone.id);
    const std::string club = MainPlayer::Instance().AccountID();
    const auto startAgain = [&] {
        PhoneBridge::Instance().phone = &phone;
        client.Start();
        LogIn(client);
        EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
    };
    client.Quit();
    // Deletes all that the client has stored, as removing the game would. The folder "standin"
    // stays, because it belongs to the servers, which must still know the account.
    for (const auto& file : std::filesystem::directory_iterator(client.home())) {
        if (file.path().filename() != "standin") std::filesystem::remove_all(file.path());
    }
    startAgain();
    client.Quit();
    // This time the stored data stays. The client has to prefer the id that it knows to the one
    // that the phone now returns.
    phone.id = "another id, since an update of the phone";
    startAgain();
}

// An address with which nobody has logged in on this device might be mistyped, so the client asks
// before it sends it. After a successful login, the same address goes through without a question.
TEST(login, NewAddressMustBeConfirmedOnce) {
    TestClient client(Plain());
    const auto submit = [&client] {
        client.Tap("FBLogin/normal");
        client.Type("Window/InputAcc", kAddress);
        client.Type("Window/InputPswd", kPassword);
        client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    };
    submit();
    EXPECT_NE(client.TextOf("PopupMessage1/Window/Message").find(kAddress), std::string::npos);
    client.Run(0.3);
    client.Picture("new_address");
    client.Tap("PopupMessage1/Window/Cancel");
    client.Run(3);
    EXPECT_TRUE(client.servers().Heard(msg::MsgID::VerifyCDKeyID).empty());
    // Opens the registration page, reads the address that the client has filled in, and returns to
    // the first page. It reads the field's value rather than its label, as the label may show a
    // hint when the value is empty.
    const auto addressForNewAccount = [&client] {
        client.Tap("Window/regBtn");
        const std::string address = PartOf<Input>(client.RunUntilShown("reg/InputAcc"), ".").value();
        client.Tap("reg/ButtonClose");
        return address;
    };
    EXPECT_EQ(addressForNewAccount(), kAddress) << "The message sends him to that page.";
    client.Type("Window/InputAcc", "");
    EXPECT_EQ(addressForNewAccount(), "") << "He has deleted it.";
    client.Type("Window/InputAcc", kAddress);
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntilScene("Hall");

    ReturnToLogin(client);
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
    // An address that has logged in isn't carried over to the registration page, whereas one that
    // was merely typed is.
    EXPECT_EQ(addressForNewAccount(), "") << "This address has an account.";
    client.Tap("UIInputAccount(Clone)/close");
    // There is no tap on the popup this time. If the client asked again, the hall wouldn't open
    // and the test would fail.
    submit();
    client.RunUntilScene("Hall");
}

TEST(login, PlayerIsToldWhyPasswordWasntSaved) {
    Keyring keyring;
    keyring.isMissing = true;
    TestClient client(PlainWith(keyring));
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    // This keyring stores entries even when it reports a failure, so the test removes them. The
    // restarted client then finds no password and should say why.
    keyring.entries.clear();
    client.Restart();
    client.RunUntilShown("TipWithTween(Clone)");
    client.Run(0.3);
    client.Picture("no_keyring");
    EXPECT_NE(client.Tell().find(GetConstString("LOGIN_NO_KEYRING")), std::string::npos);
}

// Moves the keyring into a file, so that the tests don't write into the developer's own. Returns the folder.
std::string UseKeyringIn(const TemporaryFolder& folder) {
    // These variables make libsecret use a file of its own in place of the session's service. They
    // must be set before a DesktopKeyring is made. They belong to the whole process and stay set
    // after the test.
    const std::string file = folder / "keyring";
    setenv("SECRET_BACKEND", "file", 1);
    setenv("SECRET_FILE_TEST_PATH", file.c_str(), 1);
    setenv("SECRET_FILE_TEST_PASSWORD", "keyring", 1);
    return folder.path();
}

TEST(login, PlayerIsLoggedInFromDesktopKeyringAfterRestart) {
    const TemporaryFolder folder;
    // The optional lets the test destroy the keyring and make another in the same place. The
    // pointer in the setup stays usable, because emplace() builds the new object in the optional's
    // own storage.
    std::optional<DesktopKeyring> keyring(UseKeyringIn(folder));
    TestSetup setup = Plain();
    setup.keyring = &*keyring;
    TestClient client(setup);
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    client.Quit();
    // Replaces the keyring while the client is stopped, as happens when the program ends and
    // starts again. The password can then only come from the file, not from the former object's
    // memory.
    keyring.emplace(folder.path());
    client.Start();
    client.RunUntilScene("Hall");
}

// Returns as soon as the keyring has an answer. An empty secret counts as one too, since Read()
// then returns an empty string instead of no value, so this also ends after a secret was deleted.
std::string ReadFromKeyring(const std::string& home) {
    DesktopKeyring keyring(home);
    while (!keyring.Read("key")) std::this_thread::yield();
    return *keyring.Read("key");
}

TEST(login, DesktopKeyringSavesSecretWrittenJustBeforeExit) {
    const TemporaryFolder folder;
    const std::string home = UseKeyringIn(folder);
    // The temporary keyring is destroyed at the end of this statement, directly after the write.
    // The secret has to be in the file by then, and another object must be able to read it.
    DesktopKeyring(home).Write("key", "secret");
    EXPECT_EQ(ReadFromKeyring(home), "secret");
}

// After a logout. The sanitized tests leave this out, because the keyring's library leaks when it replaces its file.
TEST(login, DesktopKeyringForgetsSecret) {
    const TemporaryFolder folder;
    const std::string home = UseKeyringIn(folder);
    DesktopKeyring(home).Write("key", "secret");
    // Writing an empty string deletes the secret. Each step uses a keyring of its own, so that the
    // result has passed through the file.
    DesktopKeyring(home).Write("key", "");
    EXPECT_EQ(ReadFromKeyring(home), "");
}

// Four wrong passwords are one more than the three busy responses that lock the login in a later
// test. The right password must work immediately afterwards.
TEST(login, WrongPasswordIsRefusedButDoesntLockLogin) {
    TestClient client(Plain());
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    ReturnToLogin(client);

    client.Tap("Account/logout");
    for (int attempt = 0; attempt < 4; ++attempt) {
        SignIn(client, kAddress, "a guess");
        EXPECT_EQ(Confirm(client), "That password is wrong.");
    }
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
}

// Returns what the field contains, not what it displays. The two can differ: an empty field shows
// a hint. A test must call this while the account window is open, or it waits for the window.
std::string PasswordIn(TestClient& client) {
    return PartOf<Input>(client.RunUntilShown("Window/InputPswd"), ".").value();
}

// Starts the game while the keyring is locked, so that the account window opens for somebody else.
void RestartWithLockedKeyring(TestClient& client, Keyring& keyring) {
    // Expects the login screen with a remembered player. He logs in once more, then the client
    // restarts with the keyring locked, and its account window opens because the password can't be
    // read. The keyring stays locked, so the caller has to unlock it when the test needs that.
    client.Tap("FBLogin/normal");
    client.RunUntilScene("Hall");
    keyring.isLocked = true;
    client.Restart();
    client.RunUntilShown("UIInputAccount(Clone)");
}

// The device remembers somebody else, whose password must not get in the way.
TEST(login, AfterAMistypedPasswordOnlyThePasswordIsMissing) {
    constexpr const char* kBen = "ben@example.org";
    // Who was on the device before: a guest who has logged out, a player who has logged out, or a
    // player who is still remembered but whose password is locked away.
    enum class Last { guest, loggedOut, inLockedKeyring };
    for (const Last last : {Last::guest, Last::loggedOut, Last::inLockedKeyring}) {
        SCOPED_TRACE(static_cast<int>(last));
        Keyring keyring;
        TestClient client({.keyring = &keyring});
        LogIn(client);
        if (last != Last::guest) LetSomebodyElsePlay(client);
        if (last == Last::inLockedKeyring) {
            RestartWithLockedKeyring(client, keyring);
        } else {
            // In the other two cases LetSomebodyElsePlay() has returned to the login already.
            if (last == Last::guest) ReturnToLogin(client);
            client.Tap("Account/logout");
        }
        RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
        SignIn(client, kBen, "a slip");
        Confirm(client);
        // From here on the remembered player's password can be read. It mustn't be filled in
        // beside the address that was refused, nor be used for a login.
        keyring.isLocked = false;

        client.Tap("FBLogin/normal");
        client.Run(3);
        client.Picture(Format("refused_address_{0}", static_cast<int>(last)));
        EXPECT_EQ(client.TextOf("Window/InputAcc"), kBen);
        EXPECT_EQ(PasswordIn(client), "");
        client.Type("Window/InputPswd", kPassword);
        client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
        client.RunUntilScene("Hall");
        EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, kBen);
    }
}

// The remembered player may no longer know her password, and a logout would delete it from the device.
TEST(login, SomebodyElsesMistypedPasswordDoesntHideTheRememberedAccount) {
    Keyring keyring;
    TestClient client({.keyring = &keyring});
    LogIn(client);
    LetSomebodyElsePlay(client);
    RestartWithLockedKeyring(client, keyring);
    RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
    SignIn(client, "ben@example.org", "a slip");
    Confirm(client);
    keyring.isLocked = false;
    client.Tap("FBLogin/normal");
    client.Tap("UIInputAccount(Clone)/close");
    client.Tap("FBLogin/normal");
    client.Run(3);
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.RunUntilScene("Hall");
}

// The guest's own login is refused while another player's password lies in the keyring. After the
// unlocking, the window must still say "Guest". If it showed the other player, OK would lead into
// the wrong club.
TEST(login, ARefusedGuestIsntLedIntoAnotherClub) {
    Keyring keyring;
    TestClient client({.keyring = &keyring});
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    LetSomebodyElsePlay(client);
    RestartWithLockedKeyring(client, keyring);
    RefuseLogins(client, ErrorID::LOGIN_VERIFY_FAILED, 1);
    client.Tap("Window/Guest");
    Confirm(client);
    keyring.isLocked = false;
    client.Tap("FBLogin/normal");
    client.Run(3);
    EXPECT_EQ(client.TextOf("Window/InputAcc"), "Guest");
    client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
}

// Only the game's own accounts belong in the window, and a service's account was refused last.
TEST(login, AccountWindowDoesntShowAServicesAccount) {
    TestClient client;
    LogIn(client);
    LetSomebodyElsePlay(client);
    client.Tap("Account/logout");
    RefuseLogins(client, ErrorID::LOGIN_ACCESS_TOKEN_FAILED, 1);
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    Confirm(client);
    // The second visit checks that opening and closing the window hasn't changed which account it
    // shows.
    for (int visit = 0; visit < 2; ++visit) {
        client.Tap("FBLogin/normal");
        EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
        client.Tap("UIInputAccount(Clone)/close");
    }
}

// The refused address stays in the window so that the player can correct his password. A success
// with a service ends that attempt, and the window goes back to the last game account that got in.
TEST(login, AccountWindowForgetsARefusedAddressWhenSomebodyGetsInWithAService) {
    TestClient client;
    LogIn(client);
    LetSomebodyElsePlay(client);
    client.Tap("Account/logout");
    RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
    SignIn(client, "ben@example.org", "a slip");
    Confirm(client);
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    client.Tap("FBLogin/normal");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress);
}

// The next person on this device must find nothing in the window that lets him in.
TEST(login, NobodyGetsInWithWhatTheAccountWindowContained) {
    // The player logs out either while the window is open or after he has closed it. In both cases
    // the password that the window had must be gone, not just invisible.
    for (const bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed);
        TestClient client;
        if (!isClosed) UseOtherTemplates();  // their window leaves the button to log out in reach
        LogIn(client);
        LetSomebodyElsePlay(client);
        // This refusal leads to the account window, and the device still remembers the password.
        RefuseLogins(client, ErrorID::LOGIN_ACCESS_TOKEN_FAILED, 1);
        client.Tap("FBLogin/normal");
        Confirm(client);
        client.Tap("FBLogin/normal");
        // Makes sure that there is something to forget. Without a filled field here, the check
        // after the logout would prove nothing.
        EXPECT_NE(PasswordIn(client), "");
        if (isClosed) client.Tap("UIInputAccount(Clone)/close");
        client.Tap("Account/logout");
        // Taken after the refused login, so that the final comparison shows whether the tap on OK
        // with an empty password has sent anything.
        const size_t count = client.servers().Heard(msg::MsgID::VerifyCDKeyID).size();
        client.Tap("FBLogin/normal");
        EXPECT_EQ(PasswordIn(client), "");
        client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
        client.Run(3);
        EXPECT_EQ(client.servers().Heard(msg::MsgID::VerifyCDKeyID).size(), count);
    }
}

// The two close buttons differ: the one on the registration page leads back and keeps what was
// typed, while the one of the window discards it on both pages.
TEST(login, ClosingTheAccountWindowForgetsWhatWasTyped) {
    Keyring keyring;
    TestClient client(PlainWith(keyring));
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    keyring.isLocked = true;
    client.Restart();
    client.Type("Window/InputAcc", "ben@example.org");
    client.Type("Window/InputPswd", "another");
    client.Tap("Window/regBtn");
    client.Type("reg/InputPswd", "another");
    client.Tap("reg/ButtonClose");
    EXPECT_EQ(PasswordIn(client), "another") << "This button only leads back.";
    client.Tap("UIInputAccount(Clone)/close");
    // With the password readable again, the client could log the remembered player in. It should
    // only show him, as the check below explains.
    keyring.isLocked = false;
    client.Tap("FBLogin/normal");
    client.Run(3);
    EXPECT_EQ(client.TextOf("Window/InputAcc"), kAddress) << "He hasn't chosen this account, so he isn't logged in.";
    client.Tap("Window/regBtn");
    for (const char* const field : {"reg/InputAcc", "reg/InputPswd"})
        EXPECT_EQ(PartOf<Input>(client.RunUntilShown(field), ".").value(), "") << field;
}

// The word "Guest" is what the label shows, while the field's value is empty. Once he has typed an
// address and deleted it, the ordinary hint appears instead, and the way back for the guest is his
// button.
TEST(login, AnAddressReplacesTheWordGuest) {
    TestClient client;
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    ReturnToLogin(client);
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    const Input& field = PartOf<Input>(client.RunUntilShown("Window/InputAcc"), ".");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), "Guest");
    EXPECT_EQ(field.value(), "") << "What he types would be added to it.";
    client.Type("Window/InputAcc", "ben@example.org");
    EXPECT_EQ(PasswordIn(client), "");
    client.Type("Window/InputAcc", "");
    EXPECT_EQ(client.TextOf("Window/InputAcc"), "E-mail address");
    client.Picture("guest_has_typed");
    client.Tap("Window/Guest");
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
}

// Other templates may lack the button for guests, and the guest has no address that he could type.
TEST(login, AGuestFindsBackWithoutHisButton) {
    TestClient client;
    UseOtherTemplates();
    LogIn(client);
    const std::string club = MainPlayer::Instance().AccountID();
    // Each case says how the guest has lost the word in the address field, and plays it from the
    // login screen. Closing the window must bring the word back in both.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"He has typed something by mistake.",
         [&] {
             client.Tap("FBLogin/normal");
             client.Type("Window/InputAcc", "a");
             client.Tap("UIInputAccount(Clone)/close");
         }},
        {"Somebody else was refused.",
         [&] {
             RefuseLogins(client, ErrorID::LOGIN_WRONG_PASSWORD, 1);
             SignIn(client, kAddress, kPassword);
             Confirm(client);
             client.Tap("FBLogin/normal");
             client.Tap("UIInputAccount(Clone)/close");
         }},
    };
    // Each round begins in the hall, where LogIn() or the round before has ended, and the guest
    // logs out before the case is played.
    for (const auto& [situation, play] : cases) {
        SCOPED_TRACE(situation);
        ReturnToLogin(client);
        client.Tap("Account/logout");
        play();
        client.Tap("FBLogin/normal");
        EXPECT_EQ(client.TextOf("Window/InputAcc"), "Guest");
        client.Tap("UIInputAccount(Clone)/Window/ButtonOK");
        client.RunUntilScene("Hall");
        EXPECT_EQ(MainPlayer::Instance().AccountID(), club);
    }
}

// A store's build doesn't tell the server that the account should be new.
TEST(login, RegistrationSaysThatAddressIsTaken) {
    TestClient client;
    LogIn(client);
    LetSomebodyElsePlay(client);
    client.Tap("Account/logout");
    client.Tap("FBLogin/normal");
    client.Tap("Window/regBtn");
    client.Type("reg/InputAcc", kAddress);
    client.Type("reg/InputPswd", "another");
    client.Type("reg/rePswd", "another");
    client.Tap("reg/regBtn");
    EXPECT_EQ(Confirm(client), "There is an account with this address already.");
}

// The login server accepts the registration, but the platform refuses the connection. The account
// exists now, so the second attempt must be an ordinary login. If it registered again, the server
// would say that the address is taken.
TEST(login, FailedEntryAfterRegistrationDoesntRegisterAgain) {
    TestClient client(Plain());
    MemoryNetwork& network = client.servers().network();
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    client.Tap("FBLogin/normal");
    client.Tap("Window/regBtn");
    client.Type("reg/InputAcc", kAddress);
    client.Type("reg/InputPswd", kPassword);
    client.Type("reg/rePswd", kPassword);
    client.Tap("reg/regBtn");
    EXPECT_EQ(Confirm(client), GetConstString("CONNECT_SERVER_FAIL"));
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
    std::vector<uint32_t> registers;
    for (const std::string& body : client.servers().Heard(msg::MsgID::VerifyCDKeyID)) {
        registers.push_back(Decode<msg::VerifyCDKey>(body).is_regist);
    }
    // The flag of both requests in the order in which they arrived: 1 for the registration, then 0
    // for the login.
    EXPECT_EQ(registers, (std::vector<uint32_t>{1, 0}));
}

TEST(login, PasswordFieldNeverContainsStoredCredential) {
    TestClient client(Plain());
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    ReturnToLogin(client);
    // This refusal leads to the account window, and the device still remembers the password.
    RefuseLogins(client, ErrorID::LOGIN_ACCESS_TOKEN_FAILED, 1);
    client.Tap("FBLogin/normal");
    Confirm(client);
    client.Tap("FBLogin/normal");
    const Input& field = PartOf<Input>(client.RunUntilShown("Window/InputPswd"), ".");
    // The field shows that a password is known, but must not contain it. An MD5 sum is written
    // with the digits and the letters a to f, so a value without any of these can't hold even a
    // part of one.
    EXPECT_FALSE(field.value().empty());
    EXPECT_EQ(field.value().find_first_of("0123456789abcdef"), std::string::npos);
    client.Tap("Window/InputPswd");
    // One press empties the whole field. The filler stands for the stored password as a unit, so
    // the player can't edit it or add to it.
    client.Press(Key::Backspace);
    EXPECT_EQ(field.value(), "");
}

// The server puts the player in a queue and answers again when his turn has come, over the same
// connection. If the client opened a new one when he taps or waits, he would lose his place.
TEST(login, PlayerKeepsHisPlaceInTheQueue) {
    using enum msg::MsgID;
    TestClient client(Plain());
    standin::Line* queue = nullptr;
    const auto answer = [&](standin::Line& line, const Pack&) {
        // The exchange returns the former line, which is null at the first request. So the first
        // request is told to queue, and the second one is just recorded. Either way `queue` ends
        // up as the line of the latest request.
        if (!std::exchange(queue, &line)) {
            line.Send(VerifyCDKeyRespID, msg::VerifyCDKeyResp{.result = standin::Code(ErrorID::LOGIN_QUEUE)});
        }
    };
    client.servers().Replace(VerifyCDKeyID, answer, 2);
    SignIn(client, kAddress, kPassword);
    client.RunUntil([&] { return queue; }, 10, "the queue");
    const standin::Line* const first = queue;
    client.Run(6);
    client.Tap("Middle/ButtonOK");
    client.RunUntilShown("TipWithTween(Clone)/Info", 1);
    client.Run(0.5);
    client.Picture("in-the-queue");
    client.Run(10);
    // Both requests must have come over one line. Then the answer that is sent below reaches a
    // client that still listens to it.
    ASSERT_EQ(queue, first);

    // Another login to the same account, made directly, yields a valid response. It is the third
    // request, so the replacement above, which was set for two, no longer catches it. The response
    // is then sent over the queue's line as if his turn had come.
    BarePlayer twin(kAddress, [&client] { client.Frame(); });
    twin.credential = Util::md5(kPassword);
    queue->Send(VerifyCDKeyRespID, twin.Verify());
    client.RunUntilScene("Hall");
}

// Some servers answer only when they are asked.
TEST(login, EachTapInTheQueueAsksAgain) {
    TestClient client(Plain());
    const auto& requests = client.servers().Heard(msg::MsgID::VerifyCDKeyID);
    const auto connections = [&client] { return client.log().Count("New login conn."); };
    RefuseLogins(client, ErrorID::LOGIN_QUEUE, 7);
    SignIn(client, kAddress, kPassword);
    client.Run(15);
    for (size_t tap = 1; tap <= 6; ++tap) {
        // Counted before each tap: one request at the first, two at the second, and so on. The 15
        // seconds of waiting mustn't cause any request of their own.
        EXPECT_EQ(requests.size(), tap);
        client.Tap("Middle/ButtonOK");
        client.Run(15);
    }
    EXPECT_EQ(requests.size(), 7u);
    ASSERT_EQ(connections(), 1u) << "He has lost his place, although the server has answered each request.";

    // Four taps with 15 seconds after each make one minute of silence, which brings the number of
    // requests from 7 to 11. The connection is kept for this long.
    client.servers().Swallow(msg::MsgID::VerifyCDKeyID, 4);
    for (int tap = 0; tap < 4; ++tap) {
        client.Tap("Middle/ButtonOK");
        // In the queue a tap must not block the screen with the waiting sign, since the answer may
        // take long.
        EXPECT_FALSE(UIWait::Current()->m_bWaiting);
        client.Run(15);
    }
    EXPECT_EQ(requests.size(), 11u);
    EXPECT_EQ(connections(), 1u);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_EQ(connections(), 2u) << "The first one has been silent for a minute.";
}

// After any other refusal the connection has no further use and is closed. In the queue it must
// stay open, until the player logs out.
TEST(login, OnlyTheQueueKeepsTheLoginServerConnected) {
    TestClient client(Plain());
    RefuseLogins(client, ErrorID::LOGIN_SERVER_BUSY, 1);
    SignIn(client, kAddress, kPassword);
    Confirm(client);
    EXPECT_FALSE(NetworkManager::Current()->m_loginConn());
    RefuseLogins(client, ErrorID::LOGIN_QUEUE, 1);
    client.Tap("Middle/ButtonOK");
    client.Run(1);
    EXPECT_TRUE(NetworkManager::Current()->m_loginConn());
    client.Tap("Account/logout");
    EXPECT_FALSE(NetworkManager::Current()->m_loginConn()) << "He would get in after he has logged out.";
}

TEST(login, AQueueWhoseServerHangsUpCausesNoMessage) {
    using enum msg::MsgID;
    // The server hangs up together with its answer in the first round, and three seconds later in
    // the second. In the first, the client finds the answer and the end of the line at nearly the
    // same time.
    for (const double secondsLater : {0, 3}) {
        TestClient client(Plain());
        standin::Line* queue = nullptr;
        client.servers().Replace(VerifyCDKeyID, [&](standin::Line& line, const Pack&) {
            queue = &line;
            line.Send(VerifyCDKeyRespID, msg::VerifyCDKeyResp{.result = standin::Code(ErrorID::LOGIN_QUEUE)});
            if (secondsLater == 0) line.HangUp();
        });
        SignIn(client, kAddress, kPassword);
        // Discards what was reported up to here, so that the later call returns just what happened
        // during and after the queue.
        client.Tell();
        client.RunUntil([&] { return queue; }, 10, "the queue");
        client.Run(secondsLater);
        if (secondsLater > 0) queue->HangUp();
        client.Run(10);
        const std::string told = client.Tell();
        EXPECT_EQ(told.find("popup"), told.npos) << told;
        client.Tap("Middle/ButtonOK");
        client.RunUntilScene("Hall");
    }
}

// Counts failures up to both limits. The first login and two taps make three busy responses and a
// lock of some seconds. Three more make six, and the lock lasts minutes.
TEST(login, LoginIsLockedAfterThreeAndSixBusyResponses) {
    TestClient client(Plain());
    RefuseLogins(client, ErrorID::LOGIN_SERVER_BUSY, 6);
    // Collects `times` busy responses, and then taps once more. This last tap meets the lock, so
    // it leaves the countdown on the screen for the caller to check.
    const auto playInVain = [&client](int times) {
        for (; times > 0; --times) {
            client.Tap("Middle/ButtonOK");
            EXPECT_EQ(Confirm(client), GetErrorMessage(ErrorID::LOGIN_SERVER_BUSY));
        }
        client.Tap("Middle/ButtonOK");
        client.Run(0.5);
    };
    SignIn(client, kAddress, kPassword);
    Confirm(client);
    playInVain(2);
    const auto told = [&client] { return client.TextOf("PopupMessage/Window/Message"); };
    EXPECT_EQ(told(), Format(GetConstString("LIMIT_LOGIN_COUNTDOWN_SCONDE"), 9));
    client.Run(10);
    EXPECT_EQ(told(), GetConstString("ACCOUNT_LOGIN_AGIN"));
    // Another message takes the popup over after the countdown has ended. The countdown mustn't
    // write its text into it.
    CommonFunction::ShowPopupMsg("News");
    client.Run(0.1);
    EXPECT_EQ(Confirm(client), "News");
    playInVain(3);
    EXPECT_EQ(Confirm(client), Format(GetConstString("LIMIT_LOGIN_COUNTDOWN_MINUTE"), 4, 59));

    // Few frames per second make the five minutes pass with 1200 frames.
    client.setup.framesPerSecond = 4;
    client.Run(300);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall", 120);
}

TEST(login, ALockOutlastsARestart) {
    TestClient client(Plain());
    client.RunUntilShown("FBLogin");
    // Six failures are enough for the long lock. They are added directly, because this test isn't
    // about the responses that cause them.
    for (int failure = 0; failure < 6; ++failure) LimitLogin::Instance().AddLoginFailCount();
    const double end = Clock::Seconds() + 300;
    client.Quit();
    // Of the 300 seconds, 200 pass while the client isn't running. The lock must go on by the
    // clock and have about 100 seconds left, instead of being forgotten or starting anew.
    client.clock().Advance(200.0);
    client.Start();
    SignIn(client, kAddress, kPassword);
    client.RunUntilShown("PopupMessage");
    // Brings the countdown's text up to date just before the remaining time is calculated from the
    // same clock.
    client.Frame();
    // The end of the lock is stored in whole seconds, so the message may be a second off.
    const auto left = static_cast<int32_t>(end - Clock::Seconds());
    const std::string told = Confirm(client);
    EXPECT_TRUE(told == LimitLogin::GetTimeTipStr(left) || told == LimitLogin::GetTimeTipStr(left - 1) ||
                told == LimitLogin::GetTimeTipStr(left + 1))
        << told;
    EXPECT_TRUE(client.servers().Heard(msg::MsgID::VerifyCDKeyID).empty());
}

TEST(login, NobodyIsLockedOutWhenTheSecondsWrapRound) {
    // Twelve years of 365 days, that is 105,120 hours. The clock skips them between two starts, so
    // the client begins with a much larger time than before, and must not take this for a lock.
    constexpr std::chrono::hours kTwelveYears{12 * 365 * 24};
    TestClient client(Plain());
    client.Quit();
    client.clock().Skip(kTwelveYears);
    client.Start();
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
}

// All refusals come from the platform, after the login itself has succeeded. The same client goes
// through them one after another, so each case also shows that the one before has left the player
// able to try again.
TEST(login, EachPlatformRefusalShowsMessageAndAllowsRetry) {
    using enum msg::MsgID;
    const std::pair<ErrorID, const char*> cases[] = {
        {ErrorID::LOGIN_SERVER_BUSY, "SERVER_MAINTENANCE"},
        {ErrorID::ACCOUNT_ALREADY_LOGIN, "STR_ACCOUNT_ALREAY_LOGIN"},
        {ErrorID::REGISTER_MAX, "REGISTER_MAX"},
        {ErrorID::INVALID_SESSION, "OUT_OF_SESSION"},
        {ErrorID::ACCOUNT_FROZEN, "ACCOUNT_FROZEN"},
        {ErrorID::INVALID_OPERATION, "INVALID_OPERATION"},
    };
    TestClient client(Plain());
    client.servers().Swallow(EnterPlatID);
    SignIn(client, kAddress, kPassword);
    client.Run(12);  // an EnterPlat request that is never answered times out, too
    for (const auto& [refusal, key] : cases) {
        client.servers().Refuse<msg::EnterPlatResp>(EnterPlatID, EnterPlatRespID, refusal);
        client.Tap("Middle/ButtonOK");
        const std::string words = GetConstString(key);
        // Some reasons appear in a popup and others only as a passing tip. The test therefore
        // looks through everything that was told, and confirms a popup just if there is one.
        client.RunUntil([&] { return client.Tell().find(words) != std::string::npos; }, 0.5, words);
        if (client.IsShown("PopupMessage")) Confirm(client);
    }
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

// Only the gateway's hanging up shows that it doesn't serve the player.
TEST(login, AnyResultOfAHandshakeMayLeadToAMatch) {
    using enum msg::MsgID;
    TestClient client(Plain());
    // Does by hand what a gateway does when it accepts a player, but reports an error code all the
    // same. The client has to go on, because the line stays open.
    const auto letIn = [](standin::Line& line, const Pack& pack) {
        const auto request = pack.Deserialize<msg::GatewayHandshakeReq>();
        const bool isPlatform = request.dest_srv_id == PlatNetwork::Instance().getServerID();
        line.player = PlatNetwork::converToUlong(request.acc_id);
        line.server = request.dest_srv_id;
        // The platform and the match relay use different keys. The gateway has to take the one
        // that the client uses for this destination, or neither side could read the other's
        // messages.
        line.cipher.setSecretKey(isPlatform ? PlatNetwork::Instance().getSecretKey()
                                            : GameManager::Instance().secretKey);
        line.Send(GatewayHandshakeRespID,
                  msg::GatewayHandshakeResp{.result = standin::Code(ErrorID::LOGIN_SERVER_REPEAT)});
    };
    // The count is high enough for the platform, the relay and the new connection after the cut
    // below, so none of these handshakes gets an ordinary answer.
    client.servers().Replace(GatewayHandshakeReqID, letIn, 100);
    LogIn(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 5);
}

TEST(login, GatewayThatHangsUpShowsReasonAndAllowsRetry) {
    using enum msg::MsgID;
    const std::pair<ErrorID, const char*> cases[] = {{ErrorID::LOGIN_SERVER_CLOSED, "CONNECT_SERVER_FAIL"},
                                                     {ErrorID::INVALID_SESSION, "OUT_OF_SESSION"}};
    for (const auto& [refusal, key] : cases) {
        SCOPED_TRACE(key);
        TestClient client(Plain());
        // The initializer gives the handler its own copy of the reason.
        client.servers().Replace(GatewayHandshakeReqID, [reason = refusal](standin::Line& line, const Pack&) {
            line.Send(GatewayHandshakeRespID, msg::GatewayHandshakeResp{.result = standin::Code(reason)});
            line.HangUp();
        });
        SignIn(client, kAddress, kPassword);
        client.RunUntilShown("PopupMessage", 3);
        EXPECT_EQ(Confirm(client), GetConstString(key));
        client.Run(1);
        // Depending on the reason, the client returns to the screen with the button to play or to
        // the one before it. The test continues from whichever it finds.
        client.IsShown("Middle/ButtonOK") ? client.Tap("Middle/ButtonOK") : SignIn(client, kAddress, kPassword);
        client.RunUntilScene("Hall");
        // One login for each attempt: after such a refusal the old session isn't used again.
        EXPECT_EQ(client.servers().Heard(VerifyCDKeyID).size(), 2u);
    }
}

// The platform behind such a gateway rarely answers, so the player waits for it only as long as for any response.
TEST(login, RefusedHandshakeDoesntDelayRetry) {
    using enum msg::MsgID;
    TestClient client(Plain());
    client.servers().Refuse<msg::GatewayHandshakeResp>(GatewayHandshakeReqID, GatewayHandshakeRespID,
                                                       ErrorID::INVALID_SESSION);
    client.servers().Swallow(EnterPlatID);
    SignIn(client, kAddress, kPassword);
    client.RunUntil([&] { return !client.servers().Heard(EnterPlatID).empty(); }, 10, "the entry");
    client.Run(5.2);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, PlatformThatHangsUpAtEntryIsReportedAtOnce) {
    TestClient client(Plain());
    client.servers().Replace(msg::MsgID::EnterPlatID, [](standin::Line& line, const Pack&) { line.HangUp(); });
    SignIn(client, kAddress, kPassword);
    client.RunUntilShown("PopupMessage", 3);
    EXPECT_EQ(Confirm(client), GetConstString("CONNECT_SERVER_FAIL"));
    client.Run(1);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

// Two obstacles one after the other. The first attempt fails at the login server. With that one
// open, the second attempt gets past it and fails at the platform. The third succeeds.
TEST(login, UnreachableServerShowsMessageAndAllowsRetry) {
    TestClient client(Plain());
    MemoryNetwork& network = client.servers().network();
    network.set_reach(standin::kLoginPort, MemoryNetwork::Reach::refusing);
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    SignIn(client, kAddress, kPassword);
    for (const auto port : {standin::kLoginPort, standin::kPlatformPort}) {
        EXPECT_EQ(Confirm(client), GetConstString("CONNECT_SERVER_FAIL")) << port;
        network.set_reach(port, MemoryNetwork::Reach::open);
        client.Run(5.1);
        client.Tap("Middle/ButtonOK");
    }
    client.RunUntilScene("Hall");
    // The first attempt never reached the login server, so the two requests belong to the second
    // and the third. The third asks again instead of reusing the session.
    EXPECT_EQ(client.servers().Heard(msg::MsgID::VerifyCDKeyID).size(), 2u)
        << "A platform that refuses may have moved.";
}

// This happens if the server is down, and a load balancer accepts the connection.
TEST(login, LoginServerThatHangsUpWithoutAnAnswerIsReportedAtOnce) {
    using msg::MsgID::VerifyCDKeyID;
    TestClient client(Plain());
    const auto& requests = client.servers().Heard(VerifyCDKeyID);
    // The function runs before each look at the screen, which lets a test disturb the network in
    // each frame. The limit of one second shows that the client reports the end of the line itself
    // and doesn't wait for a timeout.
    const auto expectMessage = [&client](const std::function<void()>& inEachFrame) {
        const auto isReported = [&] {
            inEachFrame();
            return client.IsShown("PopupMessage");
        };
        client.RunUntil(isReported, 1, "the message");
        EXPECT_FALSE(UIWait::Current()->m_bWaiting);
        EXPECT_EQ(Confirm(client), GetConstString("CONNECT_SERVER_FAIL"));
    };
    SignIn(client, kAddress, kPassword);
    // The line is cut again and again until the message appears, so each connection ends before a
    // request can arrive. That none was heard is checked next. The second part covers a server
    // that hangs up after it has received the request.
    expectMessage([&client] { client.servers().network().Cut(standin::kLoginPort); });
    EXPECT_EQ(requests.size(), 0u);

    client.servers().Replace(VerifyCDKeyID, [](standin::Line& line, const Pack&) { line.HangUp(); });
    client.Tap("Middle/ButtonOK");
    expectMessage([] {});
    EXPECT_EQ(requests.size(), 1u);

    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, AServerAddressWithoutPortIsExplainedInTheLog) {
    TestClient client(Plain());
    client.log().ExpectError("服务器链接地址为：127.0.0.1");
    client.servers().network().Serve(standin::kWebPort, [](const WebQuery& query) {
        if (query.path != "/serverlist") return WebPage{.body = "{}"};
        return WebPage{.body = R"([{"BigAreaID": 1, "DnsAddress": "127.0.0.1", "BigAreaList": [)"
                               R"({"AreaID": 1, "Name": "Harbour", "Open": 1, "DefaultArea": 1}]}])"};
    });
    SignIn(client, kAddress, kPassword);
    client.RunUntil([&] { return client.log().Count("must be HOST:PORT") > 0; }, 5, "the reason");
}

// A restarted platform has forgotten all sessions, and might not answer players whom it doesn't know. The client must
// not try a forgotten session twice.
TEST(login, SessionUnknownToPlatformIsTriedOnlyOnce) {
    using enum msg::MsgID;
    TestClient client(Plain());
    std::string forgotten;
    // The meddler sees each request before the server does, and withholds those for which it
    // returns true. It notes the first session and swallows each entry that uses it. Only an entry
    // with another session gets through, so the client has to log in anew.
    client.servers().meddler = [&](standin::Line&, const Pack& request) {
        if (request.MessageID != EnterPlatID) return false;
        const std::string session = request.Deserialize<msg::EnterPlat>().session;
        if (forgotten.empty()) forgotten = session;
        return session == forgotten;
    };
    SignIn(client, kAddress, kPassword);
    client.RunUntil([&] { return !forgotten.empty(); }, 10, "the entry");
    // Long enough for the unanswered entry to time out, so that the next tap is accepted.
    client.Run(11);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, ClosedServerShowsMessageAndNotice) {
    TestClient client(Plain());
    client.servers().standIns().set_state(
        {.isOpen = false, .closedMessage = "Back at six.", .notice = "See http://new.nets", .showsNotice = true});
    SignIn(client, kAddress, kPassword);
    EXPECT_EQ(Confirm(client), "Back at six.");
    client.Tap("TopLeft/ButtonNotice");
    EXPECT_EQ(client.TextOf("NoticePopup(Clone)/Window/Scroll"), "See http://new.nets");
    client.Tap("NoticePopup(Clone)/Window/Button");

    client.servers().standIns().set_state({});
    client.Run(5.1);  // the client reuses the last server state for 5 seconds
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, NoticeOpensAutomaticallyOnceAtManualLogin) {
    TestClient client(Plain());
    LogIn(client);
    client.Run(5.1);  // the client reuses the last server state for 5 seconds
    client.servers().standIns().set_state({.notice = "New nets!", .showsNotice = true});
    ReturnToLogin(client);
    client.Tap("FBLogin/normal");
    // Nobody has tapped the notice's button here: the popup must have opened by itself, or this
    // tap would find nothing.
    client.Tap("NoticePopup(Clone)/Window/Button");
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, EmptyOrUnreachableNoticeDoesntPreventLogin) {
    for (const char* notice : {"", "http://127.0.0.1:9/gone"}) {
        TestClient client(Plain());
        // The unreachable notice is logged as an error, while the empty one needn't be. So the
        // error is allowed rather than expected.
        client.log().AllowError("Notice url error");
        client.servers().standIns().set_state({.notice = notice, .showsNotice = true});
        client.Tap("TopLeft/ButtonNotice");
        client.RunUntilShown("TipWithTween(Clone)");
        client.Run(6);
        // The state of the server was requested once. A notice that can't be shown mustn't make
        // the client ask for it again and again.
        EXPECT_EQ(client.log().Count("Url_ServerInfo=>"), 1u);
        LogIn(client);
    }
}

void AwaitServiceFailure(TestClient& client) {
    std::string told;
    // Each call of Tell() returns just what is new, so the parts are joined. A check of the latest
    // part alone might miss a message that came in an earlier frame.
    const auto isTold = [&] { return (told += client.Tell()).find(GetConstString("SDK_CONNECT_ERROR")) != told.npos; };
    client.RunUntil(isTold, 3, "the message");
    EXPECT_TRUE(client.IsShown("FBLogin"));
}

// First a login with a service that works, including the warning that it leads to another club and
// a cancelled attempt. Then three responses without a usable account, none of which may get the
// player past the login screen.
TEST(login, StoreAccountLoginRequiresValidResponse) {
    TestClient client;
    LogIn(client);
    const std::string club = MainPlayer::Instance().Name();
    ReturnToLogin(client);
    // With this service the player has another account.
    client.Tap("FBLogin/googleBtn");
    client.RunUntilShown("PopupMessage1");
    client.Run(0.3);
    client.Picture("other-club");
    EXPECT_NE(client.TextOf("PopupMessage1/Window/Message").find(club), std::string::npos);
    client.Tap("PopupMessage1/Window/Cancel");
    client.Run(3);
    EXPECT_TRUE(client.IsShown("FBLogin"));
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, "player-2");
    // This is the token that the scripted service issued for player-2. It must be as hard to find
    // as a password.
    ExpectNowhere(client, "scripted-2");

    ReturnToLogin(client);
    // In order: a failure, a success without any data, and a success whose id is empty. The
    // backslashes are needed because the parameters are JSON inside a string of the outer JSON,
    // and their data is once more a string.
    for (const char* params :
         {R"({\"code\": 1})", R"({\"code\": 0, \"data\": \"{}\"})",
          R"({\"code\": 0, \"data\": \"{\\\"openId\\\": \\\"\\\", \\\"accessToken\\\": \\\"t\\\"}\"})"}) {
        SCOPED_TRACE(params);
        TestPhone phone;
        // Keeps the scripted phone from answering by itself, so the client gets just the response
        // that the test sends.
        phone.Silence("LoginPay.login");
        client.Tell();
        client.Tap("FBLogin/googleBtn");
        PhoneBridge::Instance().Send("PlatformCallbackMessage", "PlatformCallback",
                                     Format(R"({{"pat": 2, "action": 1, "params": "{0}"}})", params));
        AwaitServiceFailure(client);
    }
}

// Sends the phone's response to a login with Google, or a refusal if `openId` is empty.
void AnswerLogin(TestClient& client, const std::string& openId, int service = 2) {
    // There are three layers of JSON: the message, its parameters as a string, and the data as a
    // string within those. Each layer doubles the escaping, hence the three backslashes around the
    // id. The token is the same each time.
    const std::string success =
        Format(R"({\"code\": 0, \"data\": \"{\\\"accessToken\\\": \\\"t\\\", \\\"openId\\\": \\\"{0}\\\"}\"})", openId);
    PhoneBridge::Instance().Send("PlatformCallbackMessage", "PlatformCallback",
                                 Format(R"({{"pat": {0}, "action": 1, "params": "{1}"}})", service,
                                        openId.empty() ? R"({\"code\": 1})" : success));
    client.Run(0.3);
}

// Servers may accept a returning player without a new token. Ours refuse that, so the test lets him in.
TEST(login, RefusedServiceFallsBackOnStoredAccountUntilLogout) {
    TestClient client;
    LogIn(client);
    ReturnToLogin(client);
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");
    const std::string club = MainPlayer::Instance().AccountID();
    TestPhone phone;
    phone.Silence("LoginPay.login");
    // One attempt with the service, which the phone refuses. The reports are cleared first, so
    // that AwaitServiceFailure() can't find the message of an earlier attempt.
    const auto refuse = [&] {
        client.Tell();
        client.Tap("FBLogin/googleBtn");
        AnswerLogin(client, "");
    };
    const std::vector<std::string>& requests = client.servers().Heard(msg::MsgID::VerifyCDKeyID);

    ReturnToLogin(client);
    size_t count = requests.size();
    refuse();
    AwaitServiceFailure(client);
    // The failed service doesn't end the attempt: the client still sends one request with the
    // account that it has stored, and the failure is shown once that is refused, too.
    EXPECT_EQ(requests.size(), ++count) << "The server refuses him.";

    BarePlayer twin("player-2", [&client] { client.Frame(); });
    twin.credential = "scripted-2";
    // Obtains a valid session for the same account. This has to come before the replacement below,
    // which would otherwise catch this request and leave it unanswered.
    twin.Verify();
    standin::Line* line = nullptr;
    // Only notes the line, so that the test can look at the request before it lets him in.
    client.servers().Replace(msg::MsgID::VerifyCDKeyID, [&](standin::Line& asked, const Pack&) { line = &asked; });
    refuse();
    client.RunUntil([&] { return line; }, 3, "the login");
    EXPECT_EQ(Decode<msg::VerifyCDKey>(requests.back()).open_id, "player-2");
    EXPECT_EQ(Decode<msg::VerifyCDKey>(requests.back()).access_token, "");
    line->Send(msg::MsgID::VerifyCDKeyRespID, twin.session);
    client.RunUntilScene("Hall");
    EXPECT_EQ(MainPlayer::Instance().AccountID(), club);

    // He logs out, and somebody else plays on his device.
    LetSomebodyElsePlay(client);
    // The other player's logins have added requests in the meantime, so the count is taken anew.
    // From here on it mustn't rise, because after the logout the stored account is no longer used.
    count = requests.size();
    refuse();
    AwaitServiceFailure(client);
    EXPECT_EQ(requests.size(), count);
}

// A service may return the same token until the client logs out there.
TEST(login, RefusedTokenIsntSentAgain) {
    TestClient client;
    LogIn(client);
    ReturnToLogin(client);
    TestPhone phone;
    std::string token = "old";
    phone.Silence("LoginPay.login");
    // Changes to "new" when the client logs out at the service. The rounds below set it back, so
    // each refusal has to cause a logout of its own.
    phone.Replace("LoginPay.loginOut", [&] {
        token = "new";
        return PhoneValue();
    });
    for (const ErrorID reason :
         {ErrorID::SDK_VERIFY_FAILED, ErrorID::LOGIN_VERIFY_FAILED, ErrorID::LOGIN_ACCESS_TOKEN_FAILED}) {
        SCOPED_TRACE(Format("{0}", reason));
        token = "old";
        RefuseLogins(client, reason, 1);
        ChooseOtherAccount(client, "FBLogin/googleBtn");
        AnswerLogin(client, "mia");
        EXPECT_EQ(Confirm(client), GetErrorMessage(reason));
        EXPECT_TRUE(client.IsShown("FBLogin/googleBtn"));
        EXPECT_EQ(token, "new");
    }
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    AnswerLogin(client, "mia");
    client.RunUntilScene("Hall");
}

// The server answers twice: it refuses him, and then lets him in.
TEST(login, GuestKeepsHisCredentialAfterARefusal) {
    TestClient client;
    LogIn(client);
    const std::string credential = LoginIDManager::GetGuestCredential();
    ReturnToLogin(client);
    // Sends a refusal and then returns false, so the server handles the request as usual and lets
    // him in. The client thus gets both answers to a single login, in this order.
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        if (request.MessageID == msg::MsgID::VerifyCDKeyID)
            line.Send(msg::MsgID::VerifyCDKeyRespID,
                      msg::VerifyCDKeyResp{.result = standin::Code(ErrorID::LOGIN_VERIFY_FAILED)});
        return false;
    };
    client.Tap("FBLogin/normal");
    client.RunUntilScene("Hall");
    EXPECT_EQ(LoginIDManager::GetGuestCredential(), credential);
}

// The phone refuses a second login while the first one is under way.
TEST(login, EarlierLoginMaySucceedAfterRefusalOfLaterOne) {
    // The second attempt goes to the same service in one round and to another one in the other. In
    // both, the first attempt is still open and has to succeed in the end.
    for (const bool isOtherService : {false, true}) {
        SCOPED_TRACE(isOtherService);
        TestClient client;
        LogIn(client);
        ReturnToLogin(client);
        TestPhone phone;
        phone.Silence("LoginPay.login");
        ChooseOtherAccount(client, "FBLogin/googleBtn");
        ChooseOtherAccount(client, isOtherService ? "FBLogin/faceBookBtn" : "FBLogin/googleBtn");
        client.Tell();
        AnswerLogin(client, "", isOtherService ? 3 : 2);
        // The refusal of another service is shown to the player. With the same service it only
        // concerns the second tap, while the first login is still under way, so nothing is said.
        EXPECT_EQ(client.Tell().find(GetConstString("SDK_CONNECT_ERROR")) != std::string::npos, isOtherService);
        // Longer than the client blocks the screen for a login. The answer of the service must
        // count even after that wait has ended.
        client.Run(20);  // he types his password
        AnswerLogin(client, "mia");
        client.RunUntilScene("Hall");
        EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, "mia");
        EXPECT_EQ(LoginIDManager::GetLastGPAccount(), "mia");
    }
}

TEST(login, LoginWaitEndsOnTimeoutOrReturnFromBackground) {
    using SDKManager::LoginTimeOutEvent;
    TestClient client(Plain());
    client.Tap("FBLogin/normal");
    client.RunUntilShown("UIInputAccount(Clone)");
    SDKManager::LoginManager& login = SDKManager::LoginManager::Instance();
    const UIWait& wait = *UIWait::Current();

    // Starts the wait directly, without a login behind it. It must still be there after 14 seconds
    // and be gone after 16.
    login.RegisterLoginEvent(LoginTimeOutEvent::AutoLogin);
    client.Run(14);
    EXPECT_TRUE(wait.m_bWaiting);
    client.Run(2);
    EXPECT_FALSE(wait.m_bWaiting);

    login.RegisterLoginEvent(LoginTimeOutEvent::Login);
    // A service's login may take the player to another program. When he comes back, he must find
    // the screen usable, even if no answer has arrived.
    client.GoToBackground(1);
    EXPECT_FALSE(wait.m_bWaiting);

    login.ReloadLogin();
    client.RunUntilGone("UIInputAccount(Clone)");
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
}

TEST(login, GameAccountStaysAvailableAfterStoreLogin) {
    TestClient client;
    LogIn(client);
    LetSomebodyElsePlay(client);
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");

    ReturnToLogin(client);
    // Logs in with the game's own account although a service was used last. Each kind of account
    // is remembered on its own, so the service's last player stays known as well.
    EXPECT_TRUE(SDKManager::LoginManager::Instance().LoginWithLocal());
    client.RunUntilScene("Hall");
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, kAddress);
    EXPECT_EQ(LoginIDManager::GetLastGPAccount(), "player-2");
}

// An answer counts only while the client waits for that service. Three situations lead to one that
// doesn't: nobody asked, the player has chosen the game's account since, and he has tried yet
// another service since. Each adds one line to the log.
TEST(login, LateStoreLoginResponseIsIgnored) {
    TestClient client;
    LogIn(client);
    const std::string guest = SDKManager::LoginManager::Instance().open_id;
    const auto answer = [&] {
        PhoneBridge::Instance().Send("PlatformCallbackMessage", "PlatformCallback",
                                     R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"data\": )"
                                     R"(\"{\\\"accessToken\\\": \\\"t\\\", \\\"openId\\\": \\\"somebody\\\"}\"}"})");
        client.Run(0.5);
    };
    answer();
    EXPECT_EQ(client.log().Count("nobody waits for this login"), 1u);
    EXPECT_EQ(SDKManager::LoginManager::Instance().open_id, guest);

    // Before the service answers, the player chooses to log in with the game's own account instead.
    ReturnToLogin(client);
    client.Tap("Account/logout");
    TestPhone phone;
    phone.Silence("LoginPay.login");
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.Tap("FBLogin/normal");
    client.RunUntilShown("UIInputAccount(Clone)");
    answer();
    EXPECT_EQ(client.log().Count("nobody waits for this login"), 2u);
    EXPECT_TRUE(client.IsShown("UIInputAccount(Clone)"));

    // The same, but then he tries a third way, which fails.
    client.Tap("UIInputAccount(Clone)/close");
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.Tap("FBLogin/normal");
    client.Tap("UIInputAccount(Clone)/close");
    // A failure of the later service must not make the client wait for the earlier one again.
    ChooseOtherAccount(client, "FBLogin/faceBookBtn");
    AnswerLogin(client, "", 3);
    answer();
    EXPECT_EQ(client.log().Count("nobody waits for this login"), 3u);
    EXPECT_TRUE(client.IsShown("FBLogin"));
}

TEST(login, ChosenServerAreaIsRememberedAfterRestart) {
    TestSetup setup = Plain();
    // With the area that is there from the start, these make 23. The list puts ten on a tab, so
    // the third tab has 21 to 23.
    for (int area = 2; area <= 23; ++area) setup.servers.areas.push_back(Format("Pier {0}", area));
    TestClient client(setup);
    client.servers().standIns().set_state({.isOpen = false});
    SignIn(client, kAddress, kPassword);
    Confirm(client);
    client.Tap("Server/Choose");
    EXPECT_EQ(client.TextOf("Tab3"), Format(GetConstString("LOGIN_SERVER_AREA_INTERVAL"), 21, 23));
    client.Tap("Tab3");
    // The names on a tab begin at Area1 again. The third tab has just three areas, so there is no
    // Area4, and its Area2 is number 22.
    EXPECT_FALSE(client.IsShown("Area4"));
    client.Tap("Area2");
    EXPECT_EQ(client.TextOf("Server/ServerLabel"), "Pier 22");

    client.servers().standIns().set_state({});
    client.Restart();
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    EXPECT_EQ(ServerManager::Instance().CurrentChooseArea->AreaID, 22u);
}

TEST(login, PlayerCanChooseAnotherServerIfOneIsFull) {
    TestSetup setup = Plain();
    setup.servers.areas.push_back("Pier 2");
    TestClient client(setup);
    // Only the first entry is refused. The player then takes another area, and this needs a second
    // login because the session belongs to the first server.
    client.servers().Refuse<msg::EnterPlatResp>(msg::MsgID::EnterPlatID, msg::MsgID::EnterPlatRespID,
                                                ErrorID::REGISTER_MAX);
    SignIn(client, kAddress, kPassword);
    EXPECT_EQ(Confirm(client), GetConstString("REGISTER_MAX"));
    client.Tap("Server/Choose");
    client.Tap("Area2");
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
    EXPECT_EQ(client.servers().Heard(msg::MsgID::VerifyCDKeyID).size(), 2u) << "Each server has a session of its own.";
}

// Each area has a login server of its own, and the list doesn't know that the first one's is closed.
TEST(login, PlayerCanChooseAnotherServerIfOneIsClosed) {
    using enum msg::MsgID;
    TestSetup setup;
    setup.servers.areas.push_back("Pier 2");
    TestClient client(setup);
    // Answers in place of the login server, depending on the area that the client has chosen at
    // that moment. Requests from the second area pass through to the ordinary server.
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        if (request.MessageID != VerifyCDKeyID || ServerManager::Instance().CurrentChooseArea->AreaID == 2)
            return false;
        line.Send(VerifyCDKeyRespID, msg::VerifyCDKeyResp{.result = standin::Code(ErrorID::LOGIN_SERVER_CLOSED)});
        return true;
    };
    // The guest's automatic login meets the closed server first. He then tries by hand and gets
    // the same answer, and must still be able to open the list.
    Confirm(client);
    client.Tap("Middle/ButtonOK");
    EXPECT_EQ(Confirm(client), GetConstString("LOGIN_SERVER_CLOSED"));
    client.Picture("closed_server");
    client.Tap("Server/Choose");
    client.Tap("Area2");
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

// The list that the client has read is out of date: his area was closed then, or had another address.
TEST(login, PlayFindsAServerThatHasOpenedOrMoved) {
    TestClient client;
    LogIn(client);
    // These two spoil what the client knows, not the servers. If it relied on its old list, the
    // next attempt would fail, so it has to read the list again.
    const auto close = [] { ServerManager::Instance().CurrentChooseArea->IsOpen = false; };
    const auto move = [] { LoginNetwork::Instance().SetServerIp("127.0.0.1:9"); };
    // The order matters: the refusal is confirmed first, and then the data is spoiled, so the
    // change affects just the attempt that follows.
    const auto logInAfter = [&client](const std::function<void()>& change) {
        Confirm(client);
        change();
        client.Tap("Middle/ButtonOK");
        client.RunUntilScene("Hall");
    };
    for (const auto& [refusal, change] : {std::pair<ErrorID, std::function<void()>>(ErrorID::LOGIN_SERVER_BUSY, close),
                                          {ErrorID::LOGIN_SERVER_CLOSED, move}}) {
        SCOPED_TRACE(Format("{0}", refusal));
        ReturnToLogin(client);
        RefuseLogins(client, refusal, 1);
        client.Tap("FBLogin/normal");
        logInAfter(change);
    }
    ReturnToLogin(client);
    MemoryNetwork& network = client.servers().network();
    network.set_reach(standin::kLoginPort, MemoryNetwork::Reach::refusing);
    client.Tap("FBLogin/normal");
    client.RunUntilShown("PopupMessage");
    // The server can be reached again before the popup is confirmed. What is left in the way is
    // the wrong address that the change sets.
    network.set_reach(standin::kLoginPort, MemoryNetwork::Reach::open);
    logInAfter(move);
}

TEST(login, ASecondLoginTakesTheAccountOver) {
    TestClient client(Plain());
    SignIn(client, kAddress, kPassword);
    client.RunUntilScene("Hall");
    BarePlayer other(kAddress, [&client] { client.Frame(); });
    other.credential = Util::md5(kPassword);
    other.LogIn();
    EXPECT_EQ(Confirm(client, "accreditPrompt"), GetConstString("LOGIN_ANOTHER_DEVICE"));
    client.RunUntilShown("FBLogin");
    // Time in which the client might log in again by itself. If it did, it would throw the other
    // device out, and both would go on taking the account from each other.
    client.Run(5);
    EXPECT_FALSE(other.platform->hasEnded());
}

TEST(login, OldResourcesLeadBackToTheVersionCheck) {
    TestClient client;
    RefuseLogins(client, ErrorID::LOGIN_RESOURCE_VERSION_ERROR, 1);
    EXPECT_EQ(Confirm(client), "There is an update. The game will fetch it now.");
    client.RunUntilScene("CheckVersion");
    client.RunUntilScene("Hall", 30);
}

// The guest is refused, and somebody else logs in. The update must not end in the guest's club.
TEST(login, VersionCheckDoesntReturnToARefusedAccount) {
    TestClient client;
    LogIn(client);
    RefuseLogins(client, ErrorID::LOGIN_ACCESS_TOKEN_FAILED, 1);
    client.Restart();
    Confirm(client);
    RefuseLogins(client, ErrorID::LOGIN_RESOURCE_VERSION_ERROR, 1);
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    Confirm(client);
    client.RunUntilScene("CheckVersion");
    client.RunUntilShown("FBLogin", 30);
    client.Run(3);
    EXPECT_EQ(client.TextOf("FBLogin/normal"), "Continue as guest");
}

TEST(login, ServersMayHaveHostNamesInsteadOfIpAddresses) {
    TestSetup setup;
    setup.servers.address = "localhost";
    TestClient client(setup);
    LogIn(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    EXPECT_EQ(client.log().Count(">>>>>>>>>>>>get url ip"), 1u) << "The relay's, for its datagrams.";
}

TEST(login, AServerListThatCantBeHadIsAskedForAgain) {
    TestClient client(Plain());
    client.servers().Stop();
    SignIn(client, kAddress, kPassword);
    client.RunUntilShown("PopupMessage1");
    // The message depends on whether the machine that runs the test has a network, so the expected
    // text does, too.
    const bool isInTrain = Device::Instance().network() == NetworkKind::None;
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"),
              GetConstString(isInTrain ? "CONN_FAILED" : "GET_SERVER_LIST_FAIL"));
    client.servers().Restart();
    client.Tap("PopupMessage1/Window/OK");
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

TEST(login, GuestKeepsHisAccountIfTheServerStateCantBeRead) {
    TestClient client;
    MemoryNetwork& network = client.servers().network();
    // Waits until the client has asked for the server's state, and then closes the web port, so
    // that the login is interrupted at this point.
    client.RunUntil([&] { return client.log().Count("Url_ServerInfo=>") > 0; }, 30, "the server state's request");
    network.set_reach(standin::kWebPort, MemoryNetwork::Reach::refusing);
    // The first retry fails like the automatic attempt. Before the second the port opens. At both
    // messages the label must still say "Guest", so the failure hasn't cost him his account.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const std::string told = Confirm(client);
        EXPECT_EQ(told, GetConstString("CONNECT_SERVER_FAIL"));
        EXPECT_EQ(client.TextOf("Account/AccountLabel"), "Guest");
        if (attempt == 1) network.set_reach(standin::kWebPort, MemoryNetwork::Reach::open);
        client.Tap("Middle/ButtonOK");
    }
    client.RunUntilScene("Hall");
}

// The text starts at the right, has reached the middle after five seconds, and disappears within
// six more. The sign in front of the text is not part of what the chat shows.
TEST(login, AnAnnouncementScrollsAcrossTheHallAndIntoTheChat) {
    TestClient client;
    LogIn(client);
    client.servers().standIns().Announce("#Finals at eight!");
    const SceneObject& line = client.RunUntilShown("UIAnnouncement/Sprite/Message");
    const float start = client.PlaceOf(line).x;
    client.Run(5);
    client.Picture("announcement");
    EXPECT_GT(start, 1000);
    EXPECT_NEAR(client.PlaceOf(line).x, 640, 10);
    client.RunUntilGone("UIAnnouncement", 6);
    EXPECT_EQ(MainPlayer::Instance().WorldChatList.back().info->content, "Finals at eight!");
}

}  // namespace
}  // namespace hc
