// Checks every standard popup and every screen of the login, in both languages and in four aspect ratios: all texts
// and buttons must be on the screen, and all texts must be easy to read. The screenshots are for people to look at.
#include <gtest/gtest.h>

#include "client/common/ISessionControl.h"
#include "client/common/LanguageConfig.h"
#include "client/common/Texts.h"
#include "client/ui/NativePopups.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/UIRoot.h"
#include "tests/rig/Contrast.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace CommonFunction;

// All shapes are 720 high, so only the width varies, from 960 (4:3) to 1680 (7:3). The names end
// up in the names of the pictures. Look() goes through them in this order and leaves the window in
// the last one, so taps after a Look() happen at 1280 x 720.
const std::pair<const char*, Vector2> kShapes[] = {
    {"long", {1600, 720}}, {"longest", {1680, 720}}, {"tall", {960, 720}}, {"wide", {1280, 720}}};

// Widgets in a scroll view or under a clipping panel are exempt, because they may rightly lie
// outside the window until they are scrolled into view. Any other widget needs a panel above it,
// as the panel is used without a check for null.
void ExpectInWindow(const Widget& widget) {
    if (widget.object().GetComponentAbove<ScrollView>() || widget.object().GetComponentAbove<Panel>()->isClipping())
        return;
    const UIRoot& root = *UIManager::Current()->m_uiRoot;
    // The widget's rectangle is in its own coordinates and must be mapped to those of the root
    // before the two can be compared. Two opposite corners are enough, since both rectangles have
    // sides parallel to the axes.
    const Rect place = MapRect(widget.rect(), widget.transform(), &root.transform());
    EXPECT_TRUE(root.rect().Contains({place.left, place.bottom}) && root.rect().Contains({place.right, place.top}))
        << widget.object().path();
}

// Checks whatever labels and buttons the world holds at this moment, not just those of the named
// screen. The name only serves the pictures, so callers must first close what they don't want
// measured.
void Look(TestClient& client, std::string_view name) {
    client.Run(0.3);
    for (const auto& [shape, size] : kShapes) {
        // Without the shape, failures in different shapes would look alike, because the path of
        // the object is the same in each.
        SCOPED_TRACE(shape);
        client.Resize(size);
        for (const Label* label : World::Instance().FindComponents<Label>()) {
            ExpectInWindow(*label);
            // Hidden labels have had their position checked by now, but contrast only matters for
            // text that is drawn.
            if (!label->isVisible()) continue;
            EXPECT_GE(ContrastOf(*label), 4.5) << label->object().path() << ": " << label->text();
        }
        for (const Button* button : World::Instance().FindComponents<Button>()) {
            ExpectInWindow(PartOf<Widget>(button->object(), "."));
        }
        // For example, "account-en-tall". Each Look() yields four pictures.
        client.Picture(Format("{0}-{1}-{2}", name, client.setup.language, shape));
    }
}

TEST(screens, Popups) {
    const ClickHandler any = [](SceneObject&) {};
    // The text is looked up when a popup is shown, not here, because the list is built before
    // there is a client with a language.
    const auto text = [] { return GetConstString("OUT_OF_SESSION"); };
    const std::pair<const char*, std::function<void()>> kPopups[] = {
        {"message", [&] { ShowPopupMsg(text()); }},
        {"question", [&] { ShowPopupMsgWithClose(text(), nullptr, any, any); }},
        {"rich", [&] { ShowRitchTip(text() + "\n" + text(), nullptr, any, any); }},
        {"switch-account", [&] { ShowRitchTip(text(), nullptr, any, any, {}, {}, true); }},
        {"invitation", [&] { ShowInviteMsg("1", "", "", text(), nullptr, any, any); }},
        {"tip", [&] { ShowTip(GetConstString("LOGIN_NO_NOTICE")); }},
        {"update", [&] { ShowUpdateTip(text()); }},
        {"pause", [&] { PopPauseDlg(nullptr, any, any); }},
        {"unlocked", [&] { UnlockRadiance::Show(GetConstString("TEAM_UPGRADE_TITLE")); }},
        {"level", [&] { InstantiateObject("Prefab/GUI/TeamUpgradePopup", &UIManager::Current()->BasePanel()); }},
        {"spinner", [&] { UIWait::Current()->ShowWait(true, 0, -1); }},
    };
    for (const char* language : {"en", "cn"}) {
        TestClient client({.language = language, .firstScene = "Startup"});
        client.RunUntilShown("FBLogin");
        for (const auto& [name, show] : kPopups) {
            show();
            Look(client, name);
            // A popup left open would be measured and pictured again together with the next one.
            UIManager::Current()->ClearPopups();
        }
    }
}

// Starts at the login choice and closes both windows again, the register window first, so that the
// caller can go on from the login choice.
void LookAtTheAccountWindow(TestClient& client) {
    client.Tap("FBLogin/normal");
    Look(client, "account");
    ChooseOtherAccount(client, "Window/regBtn");
    Look(client, "register");
    client.Tap("reg/ButtonClose");
    client.Tap("UIInputAccount(Clone)/close");
}

// Expects a message box to be open, and dismisses it with the first tap.
void LookAtTheServers(TestClient& client) {
    client.Tap("PopupMessage/Window/OK");
    Look(client, "start");
    client.Tap("Server/Choose");
    Look(client, "servers");
    client.Tap("Area1");
    client.Tap("TopLeft/ButtonNotice");
    Look(client, "notice");
    client.Tap("NoticePopup(Clone)/Window/Button");
}

TEST(screens, LoginScreens) {
    for (const char* language : {"en", "cn"}) {
        TestSetup setup = {.language = language, .firstScene = "CheckVersion"};
        // Appends eleven areas, "Pier 2" to "Pier 12", to give the server list many entries to lay
        // out.
        for (int area = 2; area <= 12; ++area) setup.servers.areas.push_back(Format("Pier {0}", area));
        TestClient client(setup);
        client.RunUntilShown("UILoading(Clone)", 30);
        // Look() would let the client run on before its first picture, and the loading screen
        // could be gone by then.
        client.Picture(Format("loading-{0}", language));
        LogIn(client);
        client.servers().standIns().Announce(GetConstString("LOGIN_MOTTO"));
        client.Run(4);
        Look(client, "announcement");

        ISessionControl::Current()->ReturnToLogin();
        client.RunUntilShown("FBLogin");
        Look(client, "choice");
        // Must be set before the next login, which is to meet a closed platform. The notice comes
        // from the table of texts, so it is in the language under test.
        client.servers().standIns().set_state({.isOpen = false, .notice = GetConstString("STR_LOADING_TIPS_1")});
        client.Run(5);
        client.Tap("Account/logout");
        LookAtTheAccountWindow(client);
        ChooseOtherAccount(client, "FBLogin/googleBtn");
        LookAtTheServers(client);
        // With its loading component disabled, the screen stays as it is while Look() goes through
        // the shapes.
        UIManager::Current()->CreateUI("UISwitchLoading")->GetComponent<SceneLoading>()->set_enabled(false);
        Look(client, "switch");
    }
}

// Other tables of texts have fewer tips than ours.
TEST(screens, EveryTipOfSwitchLoadingScreenHasAText) {
    TestClient client;
    EnterHall(client);
    for (const char* const key : {"STR_LOADING_TIPS_27", "STR_LOADING_TIPS_28"})
        ConfigManager::GetConfig<LanguageConfig>()->constStringConfig.Erase(key);
    // One screen shows just one tip, so many are created to make it likely that a choice of an
    // erased key would turn up.
    for (int i = 0; i < 200; ++i) {
        SceneObject* const screen = UIManager::Current()->CreateUI("UISwitchLoading");
        ASSERT_NE(screen->Find("Point/Tip1")->GetComponent<Label>()->text().substr(0, 4), "STR_");
        screen->DestroyNow();
    }
}

}  // namespace
}  // namespace hc
