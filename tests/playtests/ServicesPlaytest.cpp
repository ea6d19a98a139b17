// Tests the phone's services as the player meets them, and a phone that misbehaves.
#include <gtest/gtest.h>

#include <array>
#include <set>
#include <thread>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/common/ISessionControl.h"
#include "client/common/Scheduler.h"
#include "client/common/ServerTime.h"
#include "client/common/Texts.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PushConfig.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/WallTime.h"
#include "client/platform/movie/CGPlayer.h"
#include "client/platform/movie/MediaPlayer.h"
#include "client/platform/movie/VideoPlayer.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/privileges/PlatformPrivilegeManager.h"
#include "client/platform/publisher/PlatformSDK.h"
#include "client/platform/publisher/PlomLog.h"
#include "client/platform/publisher/SDKMod.h"
#include "client/platform/publisher/SDKStaticManager.h"
#include "client/platform/publisher/SDKUtils.h"
#include "client/platform/share/ScreenShotUtil.h"
#include "client/platform/share/ShareManager.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/platform/voice/VoiceToolBar.h"
#include "client/platform/voice/YaYaYunVoiceManager.h"
#include "client/ui/audio/AudioManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/AccountValues.h"
#include "schema/msg/Login.h"
#include "stage/device/Device.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/TextureWidget.h"
#include "standin/accounts/Account.h"
#include "tests/base/OtherUser.h"
#include "tests/playtests/FullDisk.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

using Calls = TestPhone::Calls;

// The script keeps the pack that the service hands to its callback in the global Rewarded, because
// a later RunScript can read a global but not a local of this call.
constexpr const char* kWatch = "require('Custom/Common/Services').WatchAdvert(1, function(pack) Rewarded = pack end)";
// The params field holds JSON as text inside the outer JSON, so the client has to parse twice
// before it finds the code.
constexpr const char* kWatched = R"({"adPat": 0, "adType": "1", "params": "{\"code\": 0}"})";
constexpr const char* kMovie = "StartMovie/CGPlayer";
constexpr const char* kSkip = "CGPlayer/BtnPassCG";

// Each test gets a fresh pair of client and phone. The client is declared first, so it exists
// before the phone is built and is still there when the phone is destroyed. Tests drive the
// client, then compare what the phone heard, usually by the name of the platform function.
class services : public testing::Test {
protected:
    // Plays the phone's side of a callback. Running the client until the message is delivered lets
    // the caller check its effect in the very next line.
    void Say(const char* object, const char* function, std::string text) {
        PhoneBridge::Instance().Send(object, function, std::move(text));
        client.RunUntilDelivered();
    }
    // Without this key the next start counts as the player's first, and the movie plays to him
    // again.
    void ForgetTheMovie() { Preferences::Instance().Delete(CGPlayer::kSeenKey); }
    // Waits until the widget is shown, then returns the pixels by value, so a picture taken
    // earlier stays as it was while the movie goes on.
    std::vector<uint8_t> PixelsOf(const char* path) {
        return client.RunUntilShown(path).GetComponent<TextureWidget>()->texture()->pixels();
    }

    TestClient client;
    TestPhone phone;
};

// --- adverts

TEST_F(services, RewardedAdvertsPayOnlyUpToTheirLimit) {
    LogIn(client);
    const MainPlayer& account = MainPlayer::Instance();
    const uint32_t gold = account.Gold(), diamonds = account.DiamondFree();
    // Four requests meet a limit of three adverts. Two pay gold and one pays diamonds, so the
    // totals below grow by 2 * 300 = 600 gold and 10 diamonds, and the fourth request shows no
    // advert.
    for (int i = 0; i < 4; ++i) {
        RunScript(kWatch);
        client.RunUntilDelivered();
    }
    EXPECT_EQ(phone.Heard("Adverts.showRewardAd"),
              (Calls{"0, halfcourt.gold", "0, halfcourt.gold", "0, halfcourt.diamonds"}));
    EXPECT_EQ(account.Gold(), gold + 600);
    EXPECT_EQ(account.DiamondFree(), diamonds + 10);
    EXPECT_EQ(RunScript("return Rewarded"), "4");

    // The used-up limit has to survive a restart and a new login, or a player could start the game
    // again for more rewards.
    client.Restart();
    LogIn(client);
    EXPECT_EQ(MainPlayer::Instance().GetNextAd(1), 0u);
}

TEST_F(services, AdvertPaysOnceDespiteLateDuplicateOrWrongCallbacks) {
    LogIn(client);
    const uint32_t gold = MainPlayer::Instance().Gold();
    // A silenced function gives no answer of its own, so the test decides which callbacks arrive,
    // when, and in which order.
    phone.Silence("Adverts.showRewardAd");
    RunScript(kWatch);
    // Each text has one wrong value for the advert that is waiting: code 1, adPat 1 or adType 0.
    // None of them may pay, and none may use up the request, since the right answer still has to
    // pay afterwards.
    for (const char* other : {R"({"adPat": 0, "adType": 1, "params": "{\"code\": 1}"})",
                              R"({"adPat": 1, "adType": 1, "params": "{\"code\": 0}"})",
                              R"({"adPat": 0, "adType": 0, "params": "{\"code\": 0}"})"}) {
        Say("AdManager", "AdManagerCallback", other);
    }
    // The right answer comes only after this wait, so the request must still be open six seconds
    // later.
    client.Run(6);
    EXPECT_EQ(MainPlayer::Instance().Gold(), gold);
    Say("AdManager", "AdManagerCallback", kWatched);
    // The first answer closes the request. The same text again finds nothing to pay, so the gold
    // grows by 300 and not by 600.
    Say("AdManager", "AdManagerCallback", kWatched);
    EXPECT_EQ(MainPlayer::Instance().Gold(), gold + 300);
}

// --- notifications and statistics

TEST_F(services, RemindersAreScheduledAsPhoneNotifications) {
    LogIn(client);
    // This is a reference to the phone's own list, so it grows as more reminders are scheduled.
    // The differences in size below depend on that.
    const Calls& heard = phone.Heard("Notifications.schedule");
    // Adds whole days to the wall time and keeps only the date, so the expected texts move along
    // with the day on which the test runs.
    const auto day = [](int ahead) { return WallTime::Text(WallTime::Now() + ahead * kDay, "%Y-%m-%d"); };
    ASSERT_GE(heard.size(), 6u);
    const std::string evening =
        "fireDate@" + day(6) + " 19:00:00@alertBody@The lights are on at the harbour court.@userInfoKey@1@";
    EXPECT_EQ(std::ranges::count(heard, evening), 1);

    // These errors come from the invalid reminders below: the time "abc", the date "soon", and the
    // entry marked as online.
    client.log().ExpectError("Try Parse first win time abc faile");
    client.log().ExpectError("Parse firedate error");
    client.log().ExpectError("online push is not supported");
    // The number after each reminder is how many notifications it must add. Type 1 covers seven
    // days from today: midnight has already passed today, which leaves 6, while 23:59:59 is still
    // to come, which makes 7. Type 3 names one date, so yesterday gives 0 and tomorrow 1. Type 2
    // gives none.
    const std::pair<PushItem, size_t> kCases[] = {
        {{7, 1, "0", "00:00:00", 0, "early"}, 6},    {{7, 1, "0", "23:59:59", 0, "late"}, 7},
        {{7, 3, day(-1), "12:00:00", 0, "past"}, 0}, {{7, 3, day(1), "12:00:00", 0, "dated"}, 1},
        {{7, 3, "soon", "", 0, "no date"}, 0},       {{7, 5, "", "60", 1, "online"}, 0},
        {{7, 2, "", "60", 0, "no type"}, 0},         {{7, 5, "", "abc", 0, "delayed"}, 1},
    };
    for (const auto& [reminder, count] : kCases) {
        const size_t before = heard.size();
        ThirdPartManager::SetPush(reminder);
        EXPECT_EQ(heard.size() - before, count) << reminder.content;
    }
    // The last case, "delayed", is scheduled for tomorrow although its time "abc" can't be read.
    // An unreadable delay costs an error in the log but not the reminder.
    EXPECT_TRUE(heard.back().starts_with("fireDate@" + day(1))) << heard.back();
    EXPECT_TRUE(heard.back().ends_with("@alertBody@delayed@userInfoKey@7")) << heard.back();
}

TEST_F(services, GoingToBackgroundSchedulesNotificationForRestedPlayers) {
    LogIn(client);
    const Calls& heard = phone.Heard("Notifications.schedule");
    const size_t before = heard.size();
    client.GoToBackground(10);
    EXPECT_EQ(heard.size(), before) << "They are fresh.";
    // The change is made on the server and reaches the client as a message, so the client must run
    // until it is delivered before it can reckon with the new value.
    client.servers().Change([](standin::Account& account) { account.info.hp -= 2; });
    client.RunUntilDelivered();
    // Two points were taken off and each takes 300 seconds to come back, so the notification is
    // due 600 seconds from now. The text stops at the minute, which leaves the seconds out of the
    // comparison.
    const std::string rested = WallTime::Text(WallTime::Now() + 2 * 300, "%Y-%m-%d %H:%M");
    // Going to the background twice with the same state must not schedule the same notification
    // twice, hence the single new entry below.
    for (int i = 0; i < 2; ++i) client.GoToBackground(10);
    ASSERT_EQ(heard.size(), before + 1);
    EXPECT_TRUE(heard.back().starts_with("fireDate@" + rested)) << heard.back();
    EXPECT_NE(heard.back().find("Your players are rested."), std::string::npos);
}

TEST_F(services, AnalyticsCountEachStepFromLoginToHall) {
    LogIn(client);
    // A count of exactly 1 catches both a step that isn't reported and one that is reported again,
    // for example when a scene is entered twice.
    for (const char* event : {"enter_loginScene", "begin_getServerList", "getServerList_succeed", "enter_hallScene"}) {
        EXPECT_EQ(std::ranges::count(phone.Heard("Analytics.count"), event), 1) << event;
    }
    ASSERT_EQ(phone.Heard("Analytics.countWithProperty").size(), 1u);
    EXPECT_TRUE(phone.Heard("Analytics.countWithProperty")[0].starts_with(R"(loginToHallTime, {"deltaTime":")"));
    EXPECT_EQ(phone.Heard("Analytics.signIn").at(0), MainPlayer::Instance().AccountID());
    // Once loginToHallTime has been sent, asking for the same pair of events yields -1 instead of
    // a duration.
    EXPECT_EQ(RunScript("return SDKManager.UmengSdk.Instance:getDeltaTime('enter_loginScene', 'enter_hallScene')"),
              "-1");
    ISessionControl::Current()->ReturnToLogin();
    EXPECT_EQ(phone.Heard("Analytics.signOff").size(), 1u);
}

TEST_F(services, ReconnectSchedulesRemindersAgain) {
    LogIn(client);
    const size_t before = phone.Heard("Notifications.schedule").size();
    // Cutting the connection makes the client reconnect by itself. The test compares with the
    // number from before the cut, because the login has already scheduled reminders.
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return phone.Heard("Notifications.schedule").size() > before; }, 2, "the reminders");
}

// --- sharing

TEST_F(services, AScreenshotForSharingIsAPngOfTheScreen) {
    LogIn(client);
    client.Run(1);
    // The callback gets nil if there is no picture. The script turns that into 'none', so that the
    // test can tell a failed screenshot from a callback that hasn't run.
    RunScript("SDKStaticManager.Screenshot(function(path) Shot = path or 'none' end)");
    client.Frame();
    const bool hasWindow = World::Instance().drawBackend != nullptr;  // with --images or --flashes
    // Both outcomes are right, depending on how the tests were started: with something to draw on
    // there is a path, and without it there must be 'none'.
    EXPECT_EQ(RunScript("return Shot") == "none", !hasWindow);

    client.OpenWindow();
    // The picture is taken while a frame is drawn, so the file exists only after the frame that
    // follows.
    RunScript("require('Custom/Common/Services').ShareScreen()");
    client.Frame();
    const std::filesystem::path file = *std::filesystem::directory_iterator(client.home() / "Picture");
    const Picture shot = Picture::Decode(ReadFile(file).value());
    EXPECT_EQ(std::pair(shot.width, shot.height), std::pair(1280, 720));
    // Pixels take four bytes, red, green, blue and alpha. More than a thousand pixels of the cream
    // colour FFF4E0 show that the picture isn't blank. Every alpha byte must be 0xFF, or other
    // programs would show the shared picture partly transparent.
    size_t cream = 0, opaque = 0;
    for (size_t i = 0; i < shot.pixels.size(); i += 4) {
        cream += shot.pixels[i] == 0xFF && shot.pixels[i + 1] == 0xF4 && shot.pixels[i + 2] == 0xE0;
        opaque += shot.pixels[i + 3] == 0xFF;
    }
    EXPECT_GT(cream, 1000u);
    EXPECT_EQ(opaque, shot.pixels.size() / 4);
    if (const auto& folder = playtestSettings().pictures; !folder.empty())
        WriteFile(folder / "shared.png", shot.ToPng());
}

// The player's home folder usually contains his name, and others may see his screen.
TEST_F(services, MessageAboutScreenshotHidesHomeFolder) {
    // A slash at the end of the home folder must not change the result. "/home/ann2" begins with
    // the same letters as "/home/ann" but is another folder, so it stays whole. A home of "/" or
    // none at all shortens nothing.
    const struct {
        const char* home;
        const char* path;
        const char* shown;
    } cases[] = {
        {"/home/ann", "/home/ann/Picture/1.png", "~/Picture/1.png"},
        {"/home/ann/", "/home/ann/Picture/2.png", "~/Picture/2.png"},
        {"/home/ann", "/home/ann2/Picture/3.png", "/home/ann2/Picture/3.png"},
        {"/", "/Picture/4.png", "/Picture/4.png"},
        {nullptr, "/home/ann/Picture/5.png", "/home/ann/Picture/5.png"},
    };
    LogIn(client);
    // Replaces the script's table with two functions: Screenshot answers at once with the path in
    // Shot, and SharePhoto keeps the path it is given. So no picture is taken and the test chooses
    // the path.
    RunScript(R"(SDKStaticManager = {Screenshot = function(answer) answer(Shot) end,
                                     SharePhoto = function(_, _, path) Shared = path end})");
    const char* const setting = std::getenv("HOME");
    // The text must be copied before the loop, because setenv and unsetenv may invalidate the
    // pointer from getenv. After that the pointer only tells whether HOME was set.
    const std::string usual = setting ? setting : "";
    for (const auto& c : cases) {
        c.home ? setenv("HOME", c.home, 1) : unsetenv("HOME");
        // Takes away what was told before, so that the text read further down belongs to this case
        // alone.
        client.Tell();
        RunScript(Format("Shot = '{0}' require('Custom/Common/Services').ShareScreen()", c.path));
        client.Frame();
        const std::string told = client.Tell();
        EXPECT_NE(told.find(Format("saved:\n{0}\n", c.shown)), std::string::npos) << told;
        // Only the message is shortened. The sharing function still needs the real path, since "~"
        // means nothing to the file system.
        EXPECT_EQ(RunScript("return Shared"), c.path);
    }
    // The environment belongs to the whole process, so later tests would otherwise run with the
    // last case's missing HOME.
    setting ? setenv("HOME", usual.c_str(), 1) : unsetenv("HOME");
}

TEST_F(services, ScreenAreaAndTextureAreSavedAsFilesForSharing) {
    LogIn(client);
    client.Run(1);
    client.OpenWindow();
    const auto pictureOf = [](const std::string& path) { return Picture::Decode(ReadFile(path).value()); };
    const Picture whole =
        pictureOf(RunScript("return SDKStaticManager.ScreenShotArea(LuaUIManager.Camera, 0, 0, 1920, 1080)"));
    const Picture part =
        pictureOf(RunScript("return SDKStaticManager.ScreenShotArea(LuaUIManager.Camera, 300, 200, 400, 100)"));
    // The script gives the middle of the area, measured from the middle of the screen with y
    // upwards, while Part counts from the top left corner. So x is 960 + 300 - 400 / 2 = 1060 and
    // y is 540 - 200 - 100 / 2 = 290.
    EXPECT_TRUE(part.pixels == whole.Part(1060, 290, 400, 100).pixels);

    client.log().ExpectError("Court/none");
    std::vector<std::string> copies;
    // The second texture doesn't exist. Its callback must still come, with an empty path, or a
    // caller would wait forever.
    for (const char* texture : {"Court/ball", "Court/none"}) {
        SDKManager::ShareManager::CopyTextureToPath(texture, "ball.png",
                                                    [&](const std::string& path) { copies.push_back(path); });
    }
    client.Run(0.2);
    ASSERT_EQ(copies, (Calls{client.home() / "Picture/ball.png", ""}));
    std::optional<std::string> png;
    // Loading is a routine that the scheduler carries on from frame to frame, so png stays empty
    // until the client has run.
    Scheduler::Instance().StartRoutine(
        SDKManager::ShareManager::LoadFileTexture(copies[0], [&](const auto& bytes) { png = bytes; }));
    client.Run(0.2);
    // Compares decoded pixels and not the files, because the same picture can be packed into
    // different PNG bytes.
    EXPECT_TRUE(Picture::Decode(png.value()).pixels ==
                pictureOf(ProgramFolder() / "../data/art/Court/ball.png").pixels);

    // Clearing the cache removes the pictures but leaves this folder, so one entry remains.
    std::filesystem::create_directory(client.home() / "Picture/album");
    ScreenShotUtil::ClearPictureCachePath();
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(client.home() / "Picture"), {}), 1);
}

TEST_F(services, PublisherSdkIsCalledOnlyAfterInitialization) {
    LogIn(client);
    auto& publisher = RUKGame::PlatformSDK::Instance();
    phone.Silence("Activity.setGameInfo");
    // This call comes before Init and must not reach the phone. Only the second one appears in the
    // list below, where the empty player name has become "guest".
    publisher.SetGameInfo(1, "Ada", "7", "3", "0", "1", "Harbour");
    publisher.Init("Harbour");
    publisher.SetGameInfo(2, "", "7", "3", "0", "1", "Harbour");
    EXPECT_EQ(phone.Heard("Activity.setGameInfo"), Calls{"2, Harbour, 1, guest, 7, 3, 0"});
    phone.Silence("com.kelvane.tw.QXAndroidSDK.pay");
    publisher.PurchaseInfo("4.99", "2", "Crate", "330", "1", "", "", "", "3", "0");
    EXPECT_EQ(phone.Heard("com.kelvane.tw.QXAndroidSDK.pay"), Calls{"Crate, 330"});
    phone.Silence("Activity.login");
    publisher.Login();
    EXPECT_EQ(phone.Heard("Activity.login").size(), 1u);
    phone.Silence("Activity.exitGame");
    // "0" means failure, as in the sharing results further down, so only one of these two answers
    // may end the game.
    for (const char* result : {"1", "0"}) RUKGame::SDKMod::OnInitResult({{"result", result}});
    EXPECT_EQ(phone.Heard("Activity.exitGame").size(), 1u) << "Without its services the publisher ends the game.";

    const ShareActivity* const activity =
        ConfigManager::GetConfig<ShareActivityConfig>()->GetShareActivityConfigById(1);
    const std::string share = Format(
        "SDKStaticManager.Share({0}, '', function(ok, text) Shared = tostring(ok) .. text end)", activity->shareID);
    client.log().ExpectError("不是FB账号");
    // At this point no account of the publisher is logged in, so sharing is refused with the error
    // above. After Start and OnLoginResult the same script is accepted.
    RunScript(share);
    RUKGame::SDKMod::Instance().Start();
    RUKGame::SDKMod::OnLoginResult("", {{"id", "9"}}, "");
    RunScript(share);
    auto& news = RUKGame::SDKFunctions::Vescor::Instance();
    // The first result uses up the waiting callback. The second finds none, so Shared keeps
    // "true!" and isn't overwritten with "false!".
    for (const char* result : {"1", "0"}) news.OnFBShareInfo({{"result", result}, {"msg", "!"}});
    EXPECT_EQ(RunScript("return Shared"), "true!");
    RunScript(
        "SDKStaticManager.FB_Friend_Invitation(2, 'Halfcourt', 'Come and play', '9', "
        "function(ok, text) Invited = tostring(ok) .. text end)");
    news.OnFBFriendInvitation({{"result", "0"}, {"msg", "?"}});
    EXPECT_EQ(RunScript("return Invited"), "false?");
    // Starts out empty to tell "not answered" from "answered with false". The answer must come
    // within the call, as no frame runs before the check.
    std::optional<bool> isSent;
    SDKManager::ShareManager::Instance().SendToFriendWithUrl({}, [&](bool isDone, const auto&) { isSent = isDone; });
    EXPECT_EQ(isSent, false);
    // The picture's name "ball" is followed by "YWI=", which is "ab" in Base64.
    EXPECT_EQ(RunScript("return SDKStaticManager.GetShareResRandom(2).pic .. SDKStaticManager.GetStringToBase64('ab')"),
              "ballYWI=");
    // The digits come lowest first: 1000 = 31 * 32 + 8, which gives 8 and then V, the digit for
    // 31.
    EXPECT_EQ(RUKGame::SDKUtils::Convert10To32(1000), "8V");

    // The address of a file must be refused and logged, because only web pages may be opened from
    // a script.
    RunScript("SDKStaticManager.ShareURL(2, 3, '', '', function() end) SDKStaticManager.OpenUrl('file:///etc/passwd')");
    EXPECT_EQ(client.log().Count("Share url:https://halfcourt.example/android?from="), 1u);
    EXPECT_EQ(client.log().Count("Not the address of a web page"), 1u);
}

TEST_F(services, ClientHandlesPublisherSdkCallbacks) {
    LogIn(client);
    RUKGame::SDKMod::Instance().Start();
    auto& news = RUKGame::SDKFunctions::Vescor::Instance();
    const SDKConfig& told = SDKConfig::Instance();
    news.OngetChannelId({{"channelName", "Pier"}});
    news.OnUISet({{"logout", "1"}, {"switch", "0"}});
    // The second version can't be read as a number and must not overwrite the first. 17.5 has an
    // exact float value, so the comparison below can be exact.
    for (const char* version : {"17.5", "?"}) news.OnDeviceInfo({{"osVersion", version}});
    EXPECT_EQ(told.channelName, "Pier");
    // Nothing was sent about the game center, so its button has to stay hidden.
    EXPECT_TRUE(told.bShowLogout && !told.bShowSwitch && !told.bShowGameCenter);
    EXPECT_EQ(told.iOSVersionCode, 17.5f);
    news.OnPay({{"result", "1"}, {"orderId", "A7"}});
    EXPECT_EQ(client.log().Count("Code=1 OrderId=A7"), 1u);

    news.OnSwitchAccout({{"result", "1"}});
    client.RunUntilShown("FBLogin");
    EXPECT_TRUE(told.IsSwitchAccountOk);
    LogIn(client);
    // The phone sends no fields with this callback, and the client must return to the login screen
    // all the same.
    news.OnLogout({});
    client.RunUntilShown("FBLogin");
    news.OnExitGame({});
    EXPECT_TRUE(World::Instance().wantsToQuit);
}

TEST_F(services, PublisherRecordsGoToAnalyticsOrLogByType) {
    using namespace PlomLog::PlomUtils;
    LogIn(client);
    PlomLog::PlomLogRoleItemUpdate item;
    item.itemId = "4001";
    item.itemCount = 2;
    // The same item is sent with three update types, yet one use and one buy are expected, so one
    // of the types must reach neither list.
    for (const char* kind : {"0", "1", "2"}) {
        item.updateType = kind;
        SendVescorLogRoleItemUpdate(&item);
    }
    EXPECT_EQ(phone.Heard("Analytics.use"), Calls{"4001, 2, 0"});
    EXPECT_EQ(phone.Heard("Analytics.buy"), Calls{"4001, 2, 0"});

    RUKGame::SDKUtils::Switches::Instance().IS_VESCOR_DEBUG_LOG = true;
    const PlomLog::PlomLogRolePropUpdate property{};
    const PlomLog::PlomLogRoleCardUpdate card{};
    const PlomLog::PlomLogRoleStage stage{};
    // Each of the three functions gets its own record, two of a foreign type and a null pointer,
    // twelve calls in all. Only the three matching calls may leave a trace: one count in the
    // analytics and two lines in the log. A function that cast without a check would read a
    // foreign record as its own.
    for (const auto send : {SendVescorLogRolePropUpdate, SendVescorLogRoleCardUpdate, SendVescorLogRoleStage}) {
        for (const auto* record : std::array<const PlomLog::PlomLogBaseData*, 4>{&property, &card, &stage, nullptr}) {
            send(record);
        }
    }
    EXPECT_EQ(std::ranges::count(phone.Heard("Analytics.count"), "VIP, 0"), 1);
    RUKGame::SDKMod::OnFBGetFriendList({{"result", "1"}, {"msg", "Ada"}});
    EXPECT_EQ(client.log().Count("[OnFBGetFriendList] = [Ada]"), 1u);
    const Calls lines = client.log().LinesWith("****:logId:");
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].find(R"([14]_logKey:[role-card-prop-update]_Json:{"cardId")"), std::string::npos) << lines[0];
    EXPECT_NE(lines[0].find(R"("propKey":"add","roleLevel":)"), std::string::npos) << lines[0];
    EXPECT_NE(lines[1].find("[1002]_logKey:[role-stage]"), std::string::npos) << lines[1];
}

// --- privileges

TEST_F(services, LaunchPrivilegesDependOnSocialPlatform) {
    LogIn(client);
    client.servers().Change([](standin::Account& account) {
        account.info.platform_privilege = msg::PlatformPrivilege{.privileges = {1, 2, 4, 3}};
    });
    client.Restart();
    client.RunUntilScene("Startup");
    // These values have to be set after the restart and before the login, because the login
    // request carries LoginPrivilege to the server, as the check of the request shows.
    RunScript(R"(local manager = PlatformPrivilegeManager
        manager.Platform, manager.LoginPrivilegeDovraFlag, manager.VipPrivilegeFlag = 2, true, true
        manager.LoginPrivilege = 2)");
    RunScript(Format("PlatformPrivilegeManager.OpenID = '{0}'", Device::Instance().id()));
    LogIn(client);
    const char* const kBoth = "return PlatformPrivilegeManager.LoginPrivilege .. PlatformPrivilegeManager.VipPrivilege";
    EXPECT_EQ(Decode<msg::VerifyCDKey>(client.servers().Heard(msg::MsgID::VerifyCDKeyID).back()).login_privilege, 2u);
    EXPECT_EQ(RunScript(kBoth), "24");
    RunScript("PlatformPrivilegeManager.FreshPrivilege(4, true)");
    EXPECT_EQ(MainPlayer::Instance().PlatformVipPrivilege(), 3u);
    // The order matters: 1 month raises the privilege from 3 to 4, and 0 must then bring it back
    // to 3.
    for (const auto& [months, privilege] : {std::pair(1, 4u), std::pair(0, 3u)}) {
        client.servers().Push(
            msg::MsgID::UpdatePlayerDataID,
            msg::UpdatePlayerData{.player_data = {{.name = static_cast<uint32_t>(msg::DataInfo::DataType::DOVRA_SVIP),
                                                   .value_type = msg::DataInfo::ValueType::VT_INT32,
                                                   .value_int = months}}});
        client.RunUntilDelivered();
        EXPECT_EQ(MainPlayer::Instance().PlatformVipPrivilege(), privilege) << months;
    }
    // Joins the indexes from 0 to 8 whose icon is shown. In Lua the number 0 counts as true, so
    // "and icon or ''" would keep index 0 as well.
    const char* const kIcons = R"(local shown = ''
        for icon = 0, 8 do shown = shown .. (PlatformPrivilegeManager.CheckLinkFlagByIndex(icon) and icon or '') end
        return shown)";
    EXPECT_EQ(RunScript(kIcons), "124567");
    RunScript("PlatformPrivilegeManager.Platform = 1");
    // The other platform hides icons 1 and 2 and shows 3, while 4 to 7 don't depend on the
    // platform.
    EXPECT_EQ(RunScript(kIcons), "34567");
    EXPECT_EQ(RunScript(kBoth), "03");
    EXPECT_EQ(RunScript("return GameSystem.Instance.PlatformPrivilegeConfig:GetPlatformPrivilegeDataByID(4).Novice"),
              "3");
}

TEST_F(services, HiddenRedDotReturnsAtFourInTheMorningServerTime) {
    // A whole number of days since 1970 is midnight UTC. Four hours earlier it is 20:00 UTC, which
    // is four in the morning where clocks are eight hours ahead.
    constexpr int64_t kFour = 20'000 * kDay - 4 * WallTime::kHour;
    // A dot that was never hidden must be shown.
    EXPECT_TRUE(PlatformPrivilegeManager::CheckRedDotInfoByKey("gift"));
    // Both times are seconds relative to kFour. A dot hidden a minute before four is back at 0.
    // One hidden exactly at four belongs to the new day, so it stays away until kDay - 1, returns
    // at kDay, and is still shown almost a day later.
    const std::tuple<int64_t, int64_t, bool> kCases[] = {{-60, -1, false}, {-60, 0, true},
                                                         {0, 1, false},    {0, kDay - 1, false},
                                                         {0, kDay, true},  {0, 2 * kDay - 1, true}};
    for (const auto& [marked, now, isShown] : kCases) {
        // SetRedDotInfoByKey takes its time from the server clock, so the clock is set before
        // marking and then moved to the moment of the check. Marking again in each round replaces
        // the previous case.
        ServerTime::Instance().set_mTime(kFour + marked);
        PlatformPrivilegeManager::SetRedDotInfoByKey("gift");
        ServerTime::Instance().set_mTime(kFour + now);
        EXPECT_EQ(PlatformPrivilegeManager::CheckRedDotInfoByKey("gift"), isShown) << marked << " " << now;
    }
}

TEST_F(services, StatisticsRequestEncodesLoginAndTokenIsNotLogged) {
    LogIn(client);
    ConfigManager::GetConfig<PlatformPrivilegeConfig>()->links.Find(8)->Link = "http://stats/news";
    MemoryNetwork& network = client.servers().network();
    network.Serve(80, [](const WebQuery&) { return WebPage{.body = R"({"code": 200, "data": "True"})"}; });
    // Without encoding, "&area=9" would become a parameter of its own. The expected request has
    // %26 for the ampersand, %3D for the equals sign, %20 for the space and the two UTF-8 bytes
    // %C3%A9 for the accented letter.
    SDKManager::LoginManager::Instance().open_id = "a&area=9 é";
    // A raw "#" would cut off the rest of the query and a raw "+" may be read as a space, so a
    // token with these characters shows whether it is encoded.
    SDKManager::LoginManager::Instance().accessToken = "SECRET+/#";
    RunScript("PlatformPrivilegeManager.RequestDataMore(function(hasNews) HasNews = hasNews end)");
    client.Run(0.3);
    EXPECT_EQ(RunScript("return HasNews"), "true");
    EXPECT_TRUE(network.webRequests().back().starts_with(
        "http://stats/news?acctype=ml&auth_openid=a%26area%3D9%20%C3%A9&access_token=SECRET%2B%2F%23&roleid="))
        << network.webRequests().back();
    // The request has to carry the token, but the log must not contain even its beginning.
    EXPECT_EQ(client.log().Count("SECRET"), 0u);
}

// --- voice

TEST_F(services, VoiceBarAppearsInVoiceRoomAndSwitchesMicAndSpeaker) {
    StartOfflineMatch(client);
    phone.Attach();
    RunUntilPlaying(client);
    EXPECT_FALSE(client.IsShown("Voice/Mic"));
    RunScript(
        "LuaHelper.SetSpeakerEnable(false) "
        "LuaHelper.JoinVoiceRoom(LuaHelper.GetVoiceUserId('101', '123'), LuaHelper.GetVoiceRoomId('123', 1, 7, 2))");
    client.RunUntilShown("Voice/SpeakerTip");
    // The user id is '101' and '123' joined, and the room id is '123' followed by the 1. The two
    // last arguments, 7 and 2, don't show up in it.
    EXPECT_EQ(phone.Heard("Voice.ChatSDKLogin"), Calls{"101123, 1231"});
    client.Picture("voice-off");

    client.Tap("Voice/Speaker");
    client.Tap("Voice/Mic");
    EXPECT_TRUE(client.IsShown("Mic/Icon") && client.IsShown("Speaker/Icon") && !client.IsShown("Mic/Icon2"));
    EXPECT_FALSE(client.IsShown("Voice/SpeakerTip"));
    client.Picture("voice-on");
    // The game's sound fades to 0.6 over several frames, so the test waits for it and allows a
    // small difference between floats.
    client.RunUntil([] { return std::abs(AudioManager::Instance().volume() - 0.6f) < 0.001f; }, 5, "a quieter game");

    YaYaYunVoiceManager::Instance().PauseRealVoiceByUserId("102123");
    YaYaYunVoiceManager::Instance().PlayRealVoiceByUserId("102123");
    EXPECT_EQ(phone.Heard("Voice.PausePlayRealAudioWithUserId"), Calls{"102123"});
    EXPECT_EQ(phone.Heard("Voice.StartPlayRealAudioWithUserId"), Calls{"102123"});

    client.GoToBackground(1);
    const Calls& microphone = phone.Heard("Voice.ChatMic");
    ASSERT_GE(microphone.size(), 3u);
    // The last three calls are the tap on the microphone, the pause in the background and the
    // return. Earlier calls may differ, so only the end of the list is compared.
    EXPECT_EQ(Calls(microphone.end() - 3, microphone.end()), (Calls{"true", "false", "true"}));

    RunScript("SDKStaticManager.LoginOut()");  // this ends the match and its HUD
    client.RunUntil([] { return AudioManager::Instance().volume() == 1; }, 5, "the whole volume");
    EXPECT_EQ(RunScript("return LuaHelper.isJoinedVoice()"), "false");

    RunScript("LuaHelper.JoinVoiceRoom('', '1231')");
    // Without a user id the client must make one up. The text up to the comma is that id, and
    // ParseOr gives 0 if it isn't a number, so one check covers an invalid id and one that isn't
    // positive.
    const std::string nameless = phone.Heard("Voice.ChatSDKLogin").back();
    EXPECT_GT(ParseOr<int64_t>(nameless.substr(0, nameless.find(','))), 0) << nameless;
}

TEST_F(services, HollinVoiceBarEnablesMicrophoneOnlyWithSpeaker) {
    // Builds by hand the children that the bar works with, before the component is added, as no
    // screen supplies them here.
    SceneObject& object = SceneObject::Create("Bar");
    for (const char* name : {"Mic", "Speaker"}) {
        SceneObject& button = SceneObject::Create(name, &object);
        for (const char* icon : {"Icon", "Icon2"}) SceneObject::Create(icon, &button);
    }
    HollinVoiceToolBar& bar = object.AddComponent<HollinVoiceToolBar>();
    // Neither switch was set before. Turning on the microphone must bring the speaker with it, and
    // turning off the speaker must take the microphone and its icon away.
    bar.set_micEable(true);
    EXPECT_TRUE(bar.speakerEable() && HollinVoiceManager::Instance().SpeakerEnable);
    bar.set_speakerEable(false);
    EXPECT_FALSE(bar.micEable() || object.Find("Mic/Icon")->activeInHierarchy());
}

TEST_F(services, ASpokenMessageIsUploadedAndPlayedBack) {
    client.RunUntilScene("Startup");
    YaYaYunVoiceManager& voice = YaYaYunVoiceManager::Instance();
    voice.StartRecordVoice();
    voice.StopRecordVoice();
    client.Run(0.1);
    EXPECT_EQ(voice.duration, 1000);
    // What is played must be the address that the upload returned, not the local recording.
    EXPECT_EQ(phone.Heard("Voice.AudioToolsPlayOnlineAudio"), Calls{voice.filePathUrl});
}

// --- reviews and crashes

TEST_F(services, ReviewPromptAppearsAtCertainLevelsUntilAnswered) {
    LogIn(client);
    // Half a second gives the window time to open. If it opens, it stays open after the check, so
    // the caller has to close it.
    const auto isAskedAt = [this](int level) {
        RunScript(Format("LuaHelper.TryTriggerAppCmt(1, {0})", level));
        client.Run(0.5);
        return client.IsShown("Window/Cancel");
    };
    EXPECT_FALSE(isAskedAt(4));
    ASSERT_TRUE(isAskedAt(5));
    client.Picture("review");
    client.Tap("Window/OK");
    client.RunUntilGone("Window/Cancel");
    EXPECT_EQ(phone.Heard("Activity.RequestReview").size(), 1u);
    client.Restart();
    LogIn(client);
    // The answer is kept across the restart, so a higher level must not ask again.
    EXPECT_FALSE(isAskedAt(11));
}

TEST_F(services, CrashesThatThePhoneHasKeptAreReportedOnce) {
    // The first entry has no time and must be skipped without losing the two after it, hence two
    // reports from three entries.
    std::string kept = R"([{"text": "no time"}, {"text": "SIGSEGV", "time": 1811851200},
                           {"text": "SIGSEGV", "time": 1811851260}])";
    phone.Replace("KeptCrashes.areKept", [] { return true; });
    // The functions hold kept by reference, so a list that the test assigns later is what the
    // client reads next.
    phone.Replace("KeptCrashes.read", [&] { return kept; });
    phone.Replace("KeptCrashes.removeAll", [&] { return kept = "[]"; });
    client.log().ExpectError("Ios CrashReport");
    client.RunUntilScene("Startup");
    const Calls& reports = phone.Heard("CrashReports.reportScriptException");
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_TRUE(reports[0].starts_with("Exception, Ios CrashReport reson:SIGSEGV,time:06/0")) << reports[0];

    // The client looks for crashes again while it runs. Text that is neither UTF-8 nor JSON must
    // add no report, but it must be removed like a good list, or it would be read forever.
    kept = "\xFF nonsense";
    client.Run(0.2);
    EXPECT_EQ(reports.size(), 2u);
    EXPECT_EQ(phone.Heard("KeptCrashes.removeAll").size(), 2u);
}

TEST_F(services, ACrashThatThePhoneCantDeleteIsReportedOnceAndHidesNoNewOne) {
    const std::string old = R"({"text": "SIGSEGV", "time": 1811851200})";
    std::string kept = "[" + old + "]";
    phone.Replace("KeptCrashes.areKept", [] { return true; });
    phone.Replace("KeptCrashes.read", [&] { return kept; });
    // Since deleting fails, the client reads the old crash again at its next search. It has to
    // remember by itself what it has already reported.
    phone.Replace("KeptCrashes.removeAll", []() -> PhoneValue { throw Error("read-only"); });
    client.log().ExpectError("Ios CrashReport");
    client.RunUntilScene("Startup");
    const Calls& reports = phone.Heard("CrashReports.reportScriptException");
    EXPECT_EQ(reports.size(), 1u);
    kept = "[" + old + R"(, {"text": "SIGABRT", "time": 1811851260}])";
    client.Run(1);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_NE(reports[1].find("SIGABRT"), std::string::npos) << reports[1];
    // One line for each of the two lists that couldn't be deleted, although the client searched
    // more often than that.
    EXPECT_EQ(client.log().Count("read-only"), 2u);

    // Between two searches of its folder, the phone believes that it has deleted them.
    for (const std::string& list : {std::string("[]"), kept, "[" + old + "]", kept}) {
        // The loop's list was copied before the first round, so the two entries made from kept
        // still hold both crashes after this assignment. An empty list in between must not make
        // the client forget which crashes it has reported.
        kept = list;
        client.Run(0.1);
    }
    EXPECT_EQ(reports.size(), 2u);
}

TEST_F(services, CrashServiceGetsDigestInPlaceOfTheIdWithWhichAGuestLogsIn) {
    const Calls& users = phone.Heard("CrashReports.setUserId");
    client.RunUntilScene("Startup");
    client.Restart();
    phone.Attach();
    client.RunUntilScene("Startup");
    ASSERT_EQ(users.size(), 2u);
    // The digest has to be the same after a restart, or one player would be counted as several.
    EXPECT_EQ(users[0], users[1]);
    EXPECT_EQ(users[0].size(), 10u);
    // A mere piece of the id would also be ten characters long. This makes sure that the digest
    // isn't cut out of the id.
    EXPECT_EQ(Device::Instance().id().find(users[0]), std::string::npos);
}

// An update has broken a script, so its screen opens for nobody.
TEST_F(services, BrokenScriptIsReportedOnceWithItsPlace) {
    LogIn(client);
    const Calls& reports = phone.Heard("CrashReports.reportScriptException");
    client.log().ExpectError("The script of the screen UISquad has failed");
    struct Case {
        const char *script, *error;
        size_t count;  // of reports: a second one names the screen if its script can't be loaded
    };
    // The first script loads and fails in its second line when the screen is shown. The second has
    // a stray bracket in its third line, so it can't be loaded at all.
    const Case cases[] = {
        {"local Squad = Screen()\nfunction Squad:OnShow() Missing.call() end return Squad",
         "Hall/UISquad.lua:2: attempt to index global 'Missing'", 1},
        {"local Squad = Screen()\n\nreturn Squad)", "Hall/UISquad.lua:3: ", 2},
    };
    for (const auto& [script, error, count] : cases) {
        const size_t before = reports.size();
        client.log().ExpectError(error);
        AddScript("Custom/Hall/UISquad.lua", script);
        // The second tap runs into the same error again, which must not add a report.
        for (int i = 0; i < 2; ++i) {
            client.Tap(In("UIHall", "Ways/Squad"));
            client.Run(1);
        }
        ASSERT_EQ(reports.size(), before + count);
        EXPECT_NE(reports[before].find(error), std::string::npos) << reports[before];
        EXPECT_NE(reports[before].find("stack traceback:"), std::string::npos) << reports[before];
    }
}

TEST_F(services, ErrorsAreReportedOnceAndWithoutSecrets) {
    client.log().ExpectError("");
    // No scene runs yet, so the error has to be kept until reports can be sent.
    Debug::LogError("Before the first scene.");
    client.RunUntilScene("Startup");
    const Calls& reports = phone.Heard("CrashReports.reportScriptException");
    EXPECT_EQ(reports, Calls{"Error, Before the first scene., C++"});

    // Each error is logged on another thread.
    struct Case {
        std::vector<std::string> errors;
        Calls reported;
    };
    const std::string id = Device::Instance().id();
    // Texts that differ only in their numbers or memory addresses count as the same error, and the
    // first one is reported. The line number of a script does make a difference. Mail addresses
    // become a star, web addresses lose their query, and of the device's id only the first four
    // characters remain.
    const Case cases[] = {
        {{"Twice.", "Twice."}, {"Twice."}},
        {{"After 3 s at 0x7fa0b1", "After 14.5 s at 0x7fb0c2d3"}, {"After 3 s at 0x7fa0b1"}},
        {{"Hall/A.lua:3: nil", "Hall/A.lua:4: nil"}, {"Hall/A.lua:3: nil", "Hall/A.lua:4: nil"}},
        {{"Player Data mia.b+x@mail.example.org can't be saved."}, {"Player Data * can't be saved."}},
        {{"404: \"http://a.org/b?user=mia%40example.org&token=c\" at 5:00"}, {"404: \"http://a.org/b\" at 5:00"}},
        {{"Unknown: " + id}, {"Unknown: " + id.substr(0, 4) + "..."}},
    };
    for (const Case& one : cases) {
        const size_t before = reports.size();
        for (const std::string& error : one.errors) {
            // Joining at once keeps the order of the errors certain. The frame afterwards lets the
            // client pass on what the other thread has logged.
            std::thread([&] { Debug::LogError(error); }).join();
            client.Frame();
        }
        Calls expected;
        for (const std::string& text : one.reported) expected.push_back(Format("Error, {0}, C++", text));
        EXPECT_EQ(Calls(reports.begin() + before, reports.end()), expected);
    }
}

// Some servers accept a returning player who has only this id.
TEST_F(services, AReportHidesTheIdWithWhichAStoresAccountLogsIn) {
    client.log().AllowError("can't be saved");
    LogIn(client);
    RunScript("SDKStaticManager.LoginOut()");
    client.RunUntilScene("Startup");
    client.Run(1);
    client.Tap("Account/logout");
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilScene("Hall");

    // Writing to the home folder fails for as long as this object lives, so it must outlast the
    // wait for the report.
    const FullDisk full(client.home());
    // The account's id is part of the name of the data that can't be saved, so the error text
    // contains it. The report must have a star in its place.
    CustomPlayerPrefs::SetInt(SDKManager::LoginManager::Instance().open_id, "PlayerLevel", 9);
    const Calls& reports = phone.Heard("CrashReports.reportScriptException");
    client.RunUntil([&] { return !reports.empty(); }, 5, "the report");
    EXPECT_TRUE(reports[0].starts_with("Error, Player Data * can't be saved: ")) << reports[0];
}

// The phone's service fails, and logs that as an error, too.
TEST_F(services, AtMostAHundredErrorsAreReportedInARun) {
    client.log().ExpectError("");
    client.RunUntilScene("Startup");
    // Each report logs a new error, which would lead to another report without end if there were
    // no limit. The text grows by one letter per call because repeated texts aren't reported. The
    // lambda is mutable since it keeps that text between calls.
    phone.Replace("CrashReports.reportScriptException", [failure = std::string()]() mutable -> PhoneValue {
        Debug::LogError(failure += "f");
        return {};
    });
    std::string error;
    // Fifty different errors are too few to reach the limit, so the rest of the hundred must come
    // from the failing service itself.
    for (int i = 0; i < 50; ++i) Debug::LogError(error += "e");
    client.Run(10);
    EXPECT_EQ(phone.Heard("CrashReports.reportScriptException").size(), 100u);
}

// --- movies

TEST_F(services, TheMoviePlaysToItsEndAtTheFirstStartOnly) {
    ForgetTheMovie();
    client.RunUntilShown(kMovie);
    const double begin = Clock::Seconds();
    std::set<std::vector<uint8_t>> pictures;
    // Three pictures taken 0.9 seconds apart must all differ, which a frozen movie would not
    // manage. The set drops equal ones.
    for (int i = 1; i <= 3; ++i) {
        client.Run(0.9);
        pictures.insert(PixelsOf(kMovie));
        client.Picture(Format("movie-{0}", i));
    }
    EXPECT_EQ(pictures.size(), 3u);
    client.RunUntilScene("Startup");
    EXPECT_NEAR(Clock::Seconds() - begin, 3.8, 0.3);

    client.Restart();
    // The limit is well below the movie's length of about 3.8 seconds, so this start can't have
    // played it through.
    client.RunUntilScene("Startup", 1.5);
}

TEST_F(services, TheMovieCanBeSkippedAfterItsDelay) {
    // The player has seen this movie before, so he can skip it after 1 second instead of 5 (see CGPlayer.h).
    WriteFile(client.home() / "movies/gameMovie.txt", "movies/harbour.ogv\t3\t5\t1\r\n");
    client.RunUntilShown(kMovie);
    client.Run(0.9);
    EXPECT_FALSE(client.IsShown(kSkip));
    // Checked at 0.9 seconds and again by 1.1, the button has to appear at the 1 second for a
    // movie already seen, not at 5.
    client.RunUntilShown(kSkip, 0.2);
    EXPECT_EQ(client.TextOf(kSkip), "Skip");
    client.Tap(kSkip);
    client.RunUntilScene("Startup", 1);
}

TEST_F(services, AMovieThatIsMissingOrDamagedHoldsNobodyUp) {
    const std::string good = ReadFile(ProgramFolder() / "../data/streaming/movies/harbour.ogv").value();
    WriteFile(client.home() / "empty.ogv", "");
    // Leaves out the bytes between one eighth and one half of the file. It still starts like a
    // good movie, and the damage lies further on.
    WriteFile(client.home() / "holed.ogv", good.substr(0, good.size() / 8) + good.substr(good.size() / 2));
    client.log().ExpectError("code:MEDIA_ERROR_IO,extra:MEDIA_ERROR_UNKNOWN");
    client.log().ExpectError("code:MEDIA_ERROR_MALFORMED");
    for (const char* name : {"none.ogv", "empty.ogv", "holed.ogv"}) {
        WriteFile(client.home() / "movies/gameMovie.txt", Format("{0}\t0\t-1\t-1", name));
        client.Restart();
        // Each of the three files must let the player through in time. The check after the loop
        // expects one message for each of them.
        client.RunUntilScene("Startup", 2.5);
    }
    EXPECT_EQ(client.log().Count("播放视频出错"), 3u);
}

TEST_F(services, VideoInScreenPlaysOnlyAfterPlayButtonIsTapped) {
    SkipToHall(client);
    AddScreen("Cinema", "return Screen()", R"(<object name="Video">
        <TextureWidget width="640" height="360"/><VideoPlayer/><MediaPlayer/>
        <object name="PlayBtn" template="Kit/RoundButton"/></object>)");
    OpenScreen("Cinema").Find("Video")->GetComponent<MediaPlayer>()->Load("movies/harbour.ogv");
    client.Run(0.2);
    const std::vector<uint8_t> first = PixelsOf("Video");
    client.Run(0.2);
    // Loading alone shows a picture but must not start the movie, so nothing may change here.
    // Comparing inside EXPECT_TRUE keeps a failure from printing every byte of both pictures.
    EXPECT_TRUE(PixelsOf("Video") == first);
    client.Tap("Video/PlayBtn");
    client.Run(0.2);
    EXPECT_FALSE(PixelsOf("Video") == first);
    EXPECT_FALSE(client.IsShown("Video/PlayBtn"));
}

TEST_F(services, MovieIsInPackageIfGameMayNotLookIntoItsFolder) {
    std::filesystem::permissions(client.home(), std::filesystem::perms::none);
    {
        // File permissions don't stop a process with root rights, so the check runs as another
        // user. The block ends that before the permissions are restored.
        const OtherUser user;
        EXPECT_EQ(VideoPlayer::AddressOf("movies/harbour.ogv"), "movies/harbour.ogv");
    }
    std::filesystem::permissions(client.home(), std::filesystem::perms::owner_all);
}

// --- a phone that misbehaves

TEST_F(services, InvalidOrMissingPhoneResponsesDontBlockTheGame) {
    // Functions without a replacement now answer with text that isn't valid UTF-8, while the ones
    // listed below throw. Together they cover a phone that answers with garbage and one that
    // doesn't answer at all.
    phone.otherwise = [] { return std::string("\xFF?"); };
    for (const char* function : {"Analytics.count", "Notifications.schedule", "CrashReports.init", "Adverts.initSdk",
                                 "LoginPay.initSdk", "LoginPay.loginOut", "Activity.EnableTouchEvent"}) {
        phone.Replace(function, []() -> PhoneValue { throw Error("broken"); });
    }
    LogIn(client);
    const uint32_t gold = MainPlayer::Instance().Gold();
    RunScript(kWatch);
    RunScript("MainPlayer.Instance:Pay(1) LuaHelper.JoinVoiceRoom('', '1') LuaHelper.SetMicEnable(true)");
    client.Run(1);

    client.log().AllowError("解析回调错误");
    // The samples cover no text, a separator with nothing around it, invalid UTF-8, JSON of the
    // wrong shape, a number too large for an integer, a name without a value, and null.
    for (const char* nonsense : {"", "|", "\xFF\xFE", "[]", "{\"adPat\": {}}", "{\"pat\": 1e99}", "ChatMic|", "null"}) {
        PhoneBridge& bridge = PhoneBridge::Instance();
        bridge.Send("AdManager", "AdManagerCallback", nonsense);
        bridge.Send("VoiceSdk", "Answer", nonsense);
        bridge.Send("PlatformCallbackMessage", "PlatformCallback", nonsense);
        bridge.Send("PlatformCallbackMessage", "onAndroidPayResultSuccess", nonsense);
        // Neither this object nor this function exists, and the message must be dropped without
        // harm.
        bridge.Send("Nobody", "Nothing", nonsense);
        client.Run(0.1);
    }
    // The advert requested above is still unanswered, so this also shows that no garbled callback
    // was taken for its success.
    EXPECT_EQ(MainPlayer::Instance().Gold(), gold);

    // The phone works again.
    phone.otherwise = {};
    RunScript("MainPlayer.Instance:Pay(1)");
    // Exactly 60 means that this purchase went through and that the one made while the phone was
    // broken neither blocked it nor paid as well.
    client.RunUntil([] { return MainPlayer::Instance().DiamondBuy() == 60; }, 5, "the diamonds");

    SDKStaticManager::LoginOut();
    client.RunUntilShown("FBLogin");
    phone.Replace("LoginPay.login", []() -> PhoneValue { throw Error("broken"); });
    client.Tell();
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.Run(0.2);
    // A login that throws must end in a message to the player, or he would wait at the login
    // screen without knowing why.
    EXPECT_NE(client.Tell().find(CommonFunction::GetConstString("SDK_CONNECT_ERROR")), std::string::npos);
}

}  // namespace
}  // namespace hc
