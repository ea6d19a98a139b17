// Tests how the client starts, changes scenes, survives a fault, comes back from the background, and quits.
#include <gtest/gtest.h>

#include <cstdlib>

#include "client/common/Scheduler.h"
#include "client/common/ServerTime.h"
#include "client/common/Texts.h"
#include "client/ui/NativePopups.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Widget.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/Login.h"
#include "tests/rig/PackageCopy.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Returns what follows the heading in each log line that begins with it. The texts are joined with commas, for example
// "main thread, log level" for the heading "Starting: ".
std::string Steps(TestClient& client, std::string_view heading) {
    std::string steps;
    for (const std::string& line : client.log().LinesWith(heading)) {
        steps += (steps.empty() ? "" : ", ") + line.substr(heading.size());
    }
    return steps;
}

void LeaveAMatchForTheHall(TestClient& client) {
    SceneManager::Instance().ChangeScene("Game");
    UIManager::Current()->JumpToUI("Hall");
    client.Frame();
    client.Picture("switch");
    client.RunUntil([] { return SceneManager::Instance().NowSceneName == "Hall"; }, 2, "the hall");
    EXPECT_EQ(client.TextOf("UISwitchLoading(Clone)/Point/Num"), "100%");
    client.RunUntilGone("UISwitchLoading(Clone)", 1);
}

void AnswerAPopupOverAForm(TestClient& client) {
    UIManager& screens = *UIManager::Current();
    UIMessageBox& form = PartOf<UIMessageBox>(*screens.CreateUI("UIMessageBox"), ".");
    UIMessageBox::mInstance = form;
    form.txtMsg->set_text("A form.");
    screens.ShowUIFormModal(form);
    client.Frame();
    CommonFunction::ShowPopupMsg("A popup over it.");
    client.Run(0.3);
    client.Picture("popup-over-form");
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilGone("PopupMessage", 1);
    client.Tap("UIMessageBox(Clone)/Window/OK");
}

std::string PlayFromStartToEnd() {
    TestClient client({.firstScene = "Startup"});
    client.RunUntilShown("UILogin(Clone)/FBLogin");
    EXPECT_EQ(
        Steps(client, "Starting: "),
        "main thread, server configuration, log level, login limiter, frame object, log adapter and debug drawer, "
        "object pools, tables, game system, match factory, login manager, wiring");
    client.Run(2);
    LogIn(client);
    LeaveAMatchForTheHall(client);
    client.Run(2);
    AnswerAPopupOverAForm(client);
    client.Quit();
    EXPECT_EQ(Steps(client, "Quitting: "),
              "guide, heartbeats, login limiter and voice, threads, game system, preferences");
    EXPECT_EQ(client.log().Count("Game quits normally."), 1u);
    return client.Tell();
}

// Some editors write a byte order mark at the start of a text.
TEST(start, TextsMayBeginWithByteOrderMark) {
    const TemporaryFolder folder;
    const PackageCopy package(folder / "data");
    for (const char* const file : {"url/serverconfig.txt", "conststring_en.txt"})
        package.Write(file, "\xEF\xBB\xBF" + package.Read(file));
    package.Pack();
    setenv("HC_DATA", package.folder().c_str(), 1);
    TestClient client;
    unsetenv("HC_DATA");
    LogIn(client);
    EXPECT_EQ(CommonFunction::GetConstString("STR_LOADING_TIPS_26"), "No match is lost before the buzzer.");
}

TEST(start, SecondRunInSameProcessBehavesLikeFirst) {
    const std::string story = PlayFromStartToEnd();
    size_t at = 0;
    for (const char* line : {"scene Startup", "screen UILogin", "music Loginbgm", "screen UILoading", "scene Hall",
                             "screen UISwitchLoading", "music ", "form UIMessageBox",
                             "popup PopupMessage: A popup over it.", "form none"}) {
        at = story.find(line, at);
        ASSERT_NE(at, story.npos) << line << " is missing, or out of order:\n" << story;
    }
    EXPECT_EQ(PlayFromStartToEnd(), story);
}

TEST(start, BoxOfVersionCheckIsNeverEmpty) {
    TestClient client;
    for (int frame = 0; Scenes::Instance().active() != "Startup"; ++frame) {
        const SceneObject* const box = World::Instance().Find("VersionUpdate/Update");
        if (box && box->GetComponent<Widget>()->finalAlpha() > 0) {
            EXPECT_NE(client.TextOf("VersionUpdate/Update"), "") << frame;
        }
        client.Frame();
    }
}

TEST(start, FrameRateIsUncappedWhileTablesLoad) {
    TestClient client;
    const World& world = World::Instance();
    int tables = 0, waits = 0;
    const auto isInHall = [&] {
        const bool isReading = ConfigManager::Instance().IsParsing();
        tables += isReading;
        waits += isReading && !world.isUncapped;
        return Scenes::Instance().active() == "Hall";
    };
    client.RunUntil(isInHall, 30, "the hall");
    EXPECT_GT(tables, 100);
    // The client starts to read the tables when the platform has answered EnterPlat, in the middle of a frame. This one
    // frame still waits for its usual length, because `isUncapped` is set at the beginning of a frame.
    EXPECT_LE(waits, 1);
    EXPECT_FALSE(world.isUncapped);
}

TEST(start, AFaultInOneStageSkipsOnlyTheRestOfThatFrame) {
    TestClient client({.firstScene = "Startup"});
    client.RunUntilShown("FBLogin");
    int lastStages = 0;
    Scheduler::Instance().AddUpdator({.run = [&] { ++lastStages; }});
    ServerTime::Instance().set_mTime(0);

    // This makes the audio manager fail when it next tidies up, in the middle of a frame's update.
    AudioManager::Instance().m_narratorChannel()->GetAudioSource(0)->DestroyNow();
    client.log().ExpectError("EngineFramework");
    client.Run(4);
    EXPECT_EQ(client.log().Count("Error: "), 1u);
    ServerTime::Instance().Advance(0.01);
    EXPECT_EQ(ServerTime::Instance().mTime(), 4);  // the stages before the fault ran in every frame
    EXPECT_EQ(lastStages, 4 * 30 - 1);
}

TEST(start, MoreThanTenMinutesInTheBackgroundEndTheSession) {
    TestClient client;
    LogIn(client);
    client.clock().SetDateForward(std::chrono::hours(24));  // only the date changes, which must not count
    client.GoToBackground(600);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    client.GoToBackground(600.01);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("OUT_OF_SESSION"));
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilShown("FBLogin");
}

}  // namespace
}  // namespace hc
