/*
 * Opens message boxes, tips, dialogs and the wait spinner in a running client, taps them, lets
 * time pass and checks what is left on screen. Callbacks made by the fixture append words to one
 * string, which thus tells which handlers ran and in what order. Popups are counted by name among
 * the base panel's children or reached by a path below it. The spinner tests use the same fixture
 * under another name.
 */
#include "client/ui/Popups.h"

#include "client/common/TagDef.h"
#include "client/script/LuaComponent.h"
#include "client/session/Client.h"
#include "client/ui/UIWait.h"
#include "stage/objects/Templates.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/UICamera.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

using namespace CommonFunction;

class Popups : public AtLogin {
protected:
    // Matches by prefix, so "PopupMessage" also counts "PopupMessage1". Deeper descendants of the
    // base panel are not counted.
    static long CountOf(std::string_view name) {
        return std::ranges::count_if(screens().BasePanel().children(),
                                     [name](const SceneObject* child) { return child->name.starts_with(name); });
    }
    // The handler appends instead of assigning, so an unwanted extra call shows up in `said`. It
    // holds `this` and must not run after the test has ended.
    ClickHandler Says(std::string word) {
        return [this, word](SceneObject&) { said += word; };
    }

    std::string said;
};

TEST_F(Popups, UniqueMessageBoxReplacesOpenOneAndItsCallbacks) {
    ShowPopupMsg("first", nullptr, Says("first"));
    client.Frame();
    ShowPopupMsg("second", nullptr, Says("second"));
    EXPECT_EQ(CountOf("PopupMessage"), 1);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "second");
    client.Tap("PopupMessage/Window/OK");
    EXPECT_EQ(said, "second");
    // With false as the last argument, a call leaves open boxes alone. The total of 2 also shows
    // that the tapped box has gone.
    for (int i = 0; i < 2; ++i) ShowPopupMsg("more", nullptr, {}, {}, {}, {}, false);
    EXPECT_EQ(CountOf("PopupMessage"), 2);
}

TEST_F(Popups, CrossSceneMessageBoxIsNotReplaced) {
    SceneObject& end = ShowPopupMsg("You are offline", nullptr, Says("login"))->object();
    end.tag = Tag(TagDef::CrossScene);
    client.Frame();
    SceneObject& news = ShowPopupMsg("News")->object();
    ASSERT_NE(&news, &end);
    // "News" has no callback, so the only word must come from the older box, which is still there
    // to be tapped.
    client.Tap(*news.Find("Window/OK"));
    client.Tap(*end.Find("Window/OK"));
    EXPECT_EQ(said, "login");
}

TEST_F(Popups, MessageBoxCallbackMayOpenAnotherMessageBox) {
    ShowPopupMsg("first", nullptr, [](SceneObject&) { ShowPopupMsg("second"); });
    client.Tap("PopupMessage/Window/OK");
    // Gives the first box time to finish closing, which must not take away the box that its
    // callback opened.
    client.Run(0.5);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "second");
}

TEST_F(Popups, QuestionHasConfirmAndCancelButtons) {
    ShowPopupMsg("Sure?", nullptr, Says("yes"), Says("no"));
    client.Frame();
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/OK"), "Confirm");
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Cancel"), "Cancel");
    client.Tap("PopupMessage1/Window/Cancel");
    EXPECT_EQ(said, "no");
    EXPECT_EQ(CountOf("PopupMessage"), 0);
}

TEST_F(Popups, ColouredMessagesAreShownAsTipsThatCloseAutomatically) {
    ShowPopupMsg("[FF0000]red[-]");
    ShowRitchTip("plain[-]");
    // A closing "[-]" alone does not turn a message into a tip, so the count below stays at 2.
    ShowPopupMsg("plain[-]");
    EXPECT_EQ(CountOf("TipWithTween"), 2);
    EXPECT_EQ(client.TextOf("TipWithTween(Clone)/Info"), "[FF0000]red[-]");
    client.Run(2.1);
    EXPECT_EQ(CountOf("TipWithTween"), 0);
    screens().ClearPopups();
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

TEST_F(Popups, TipWithoutScriptShowsMessage) {
    // This template has no script component, so ShowTip must fill in the text without one.
    Templates::Instance().Add("Prefab/GUI/TipWithTween", R"(
        <object name="TipWithTween" layer="GUI"><Panel/><TipWithTween/><TweenAlpha/>
            <object name="Title"><Label/></object><object name="Info"><Label/></object></object>)");
    ShowTip("[FF0000]red[-]");
    EXPECT_EQ(client.TextOf("TipWithTween(Clone)/Info"), "[FF0000]red[-]");
}

TEST_F(Popups, UpdateTipAndPauseDialogCallBackAndClose) {
    ShowUpdateTip("Update?", nullptr, Says("ok "), Says("cancel "));
    client.Tap("PopupUpdateTip(Clone)/Window/ButtonOK");
    PopPauseDlg(nullptr, Says("out"), Says("on"));
    client.Tap("UIPause(Clone)/Window/Continue");
    EXPECT_EQ(said, "ok on");
    EXPECT_EQ(CountOf("PopupUpdateTip") + CountOf("UIPause"), 0);
}

// A popup's script may also answer by itself, for example after a while. Then there is no clicked object.
TEST_F(Popups, ScriptMayCallHandlersWithoutClickedObject) {
    const auto answer = [](const LuaComponent* popup, const char* handler) { popup->Get(handler).function().Call(); };
    answer(ShowPopupMsg("Sure?", nullptr, Says("yes "), Says("no ")), "onCancelClick");
    answer(PopPauseDlg(nullptr, Says("out "), Says("on ")), "continueClicked");
    EXPECT_EQ(said, "no on ");
}

using Spinner = Popups;

TEST_F(Spinner, BlocksTapsAtOnceAndKeepsDelayAndTimeoutOfFirstCall) {
    // A delay of -1 makes the icon appear between 0.5 and 0.7 seconds. The second call's zero
    // delay would show it at once, so the first call's values stay in force. The spinner has to go
    // by 0.7 + 1.5 = 2.2 seconds, shortly after its timeout of 2.
    UIWait::Current()->ShowWait(true, -1, 2);
    UIWait::Current()->ShowWait(true, 0, -1);
    client.Run(0.5);
    EXPECT_EQ(UICamera::Current()->Pick({5, 5})->collider->object().path(), "UIWait/Mask");
    EXPECT_FALSE(client.IsShown("UIWait/Icon"));
    client.Run(0.2);
    EXPECT_TRUE(client.IsShown("UIWait/Icon"));
    client.RunUntilGone("UIWait", 1.5);
    EXPECT_EQ(CountOf("PopupMessage") + CountOf("TipWithTween"), 1);
}

TEST_F(Spinner, DelayAndTimeoutDoNotDependOnMatchSpeed) {
    // These time scales would freeze or rush a spinner that counted game time. The checks fall at
    // 0.4, 1.9 and 2.1 real seconds, around the delay of 0.5 and the timeout of 2.
    for (const float pace : {0.0f, 30.0f}) {
        Client::Current()->timeScale = pace;
        client.Frame();
        UIWait::Current()->ShowWait(true, 0.5f, 2);
        client.Run(0.4);
        EXPECT_FALSE(client.IsShown("UIWait/Icon")) << pace;
        client.Run(1.5);
        EXPECT_TRUE(client.IsShown("UIWait/Icon")) << pace;
        client.Run(0.2);
        EXPECT_FALSE(client.IsShown("UIWait")) << pace;
    }
}

// A wait spinner without a delay darkens the screen immediately. Otherwise the screen would flicker during a login,
// which shows several spinners, one after the other.
TEST_F(Spinner, AppearsImmediatelyIfDelayIsZero) {
    for (int wait = 0; wait < 2; ++wait) {
        UIWait::Current()->ShowWait(true, 0, -1);
        EXPECT_TRUE(client.IsShown("UIWait/Icon"));
        UIWait::Current()->StopWait();
    }
}

TEST_F(Spinner, SpinnerInShowOnlyModeTimesOutWithoutMessage) {
    UIWait::Current()->m_bJustShow = true;
    ShowWaitUI();
    client.RunUntilGone("UIWait", 5.2);
    EXPECT_EQ(CountOf("PopupMessage") + CountOf("TipWithTween"), 0);
    EXPECT_FALSE(UIWait::Current()->m_bJustShow);
}

}  // namespace
}  // namespace hc
