/*
 * Opens popups, message boxes and tips on the base panel, taps their buttons and checks what is
 * shown, what is called back and when the window goes. Windows are found by their path in the
 * scene, where an instance of a template bears the suffix (Clone). Much depends on lifetime: a
 * callback may run just before or just after its window is destroyed, and references of type Ref
 * turn false once their object is gone.
 */
#include "client/ui/NativePopups.h"
#include "client/ui/Placeholders.h"
#include "client/ui/ScreenParts.h"
#include "stage/objects/Templates.h"
#include "stage/widgets/Sprite.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

using NativePopups = AtLogin;

TEST_F(NativePopups, NewPopupReplacesOldOneAndClosesWhenAnswered) {
    // Held as a Ref because opening the second popup destroys this one, and a plain reference
    // would dangle.
    const Ref<PopupMessage> old = Open<PopupMessage>("NativePopup");
    PopupMessage& popup = Open<PopupMessage>("NativePopup");
    screens().BringPanelForward(&popup.object());
    int answers = 0;
    popup.set_message("Again?");
    popup.set_okLabel("Sure");
    popup.set_onOKClick([&](SceneObject&) { ++answers; });
    // An empty label hides the button altogether, as checked below.
    popup.set_cancelLabel("");
    client.Frame();
    EXPECT_FALSE(old);
    EXPECT_EQ(client.TextOf("Window/Message") + client.TextOf("Window/OK"), "Again?Sure");
    EXPECT_FALSE(client.IsShown("NativePopup(Clone)/Window/Cancel"));
    client.Tap("NativePopup(Clone)/Window/OK");
    client.RunUntilGone("NativePopup(Clone)", 1);
    EXPECT_EQ(answers, 1);
}

TEST_F(NativePopups, CancelAndCloseButtonsBothCancel) {
    for (const char* button : {"Cancel", "Close"}) {
        SCOPED_TRACE(button);
        PopupMessage& popup = Open<PopupMessage>("NativePopup");
        screens().BringPanelForward(&popup.object());
        popup.set_message("Leave?");
        popup.set_okLabel("Leave");
        popup.set_cancelLabel("Stay");
        std::string answer;
        // The callback reads the message from the popup itself, so the popup must still exist
        // while it runs.
        popup.set_onCancelClick([&](SceneObject&) { answer = popup.message() + " No."; });
        EXPECT_EQ(client.TextOf("NativePopup(Clone)/Window/OK/Text"), "Leave");
        client.Tap(Format("NativePopup(Clone)/Window/{0}", button));
        EXPECT_EQ(answer, "Leave? No.");
        // The popup has to be gone before the next round opens one under the same path.
        client.RunUntilGone("NativePopup(Clone)", 1);
    }
}

TEST_F(NativePopups, TheMessageBoxShowsOneMessageAfterTheOther) {
    UIMessageBox& box = Open<UIMessageBox>("UIMessageBox");
    // The box is opened directly here, so its static instance is set by hand.
    UIMessageBox::mInstance = box;
    for (const char* text : {"first", "second"}) box.qMsg.emplace_back().txt = text;
    screens().ShowUIFormModal(box);
    box._ShowOneMsg();
    // Answering the first message brings up the second in the same window, without another call of
    // _ShowOneMsg.
    client.Tap("UIMessageBox(Clone)/Window/OK");
    EXPECT_EQ(client.TextOf("UIMessageBox(Clone)/Window/Message"), "second");
    client.Tap("UIMessageBox(Clone)/Window/Cancel");
    // The last message stays current after its answer, so its result can still be read, although
    // the box is no longer active.
    EXPECT_EQ(box.mCurMsg->result, UIMessageBox::eResult::cancel);
    EXPECT_FALSE(screens().IsUIActived());
}

TEST_F(NativePopups, QueuedOnesTakeTurnsAndOneThatIsGoneIsSkipped) {
    for (const char* name : {"A", "B", "C"})
        SceneObject::Create(name, &screens().BasePanel()).AddComponent<UIPopuQueue>();
    client.Frame();
    EXPECT_TRUE(client.IsShown("A") && !client.IsShown("B") && !client.IsShown("C"));
    // B goes while it waits, and only then A. The turn must pass over the missing B to C, at once
    // and without a frame in between.
    PartOf(screens().BasePanel(), "B").DestroyNow();
    PartOf(screens().BasePanel(), "A").DestroyNow();
    EXPECT_TRUE(client.IsShown("C"));
}

TEST_F(NativePopups, TipsCloseAutomaticallyOrOnTouch) {
    Open<Tip>("Tip").Show("Well done", &screens().BasePanel());
    SceneObject::Create("Hint").AddComponent<UITips>();
    EXPECT_EQ(client.TextOf("TipLabel"), "Well done");
    client.RunUntilGone("TipLabel", 2);
    EXPECT_TRUE(client.IsShown("Hint"));
    // A movement of one unit is enough of a touch to close the hint, which had outlived the tip
    // that closes by time.
    client.Drag({5, 300}, {6, 300});
    EXPECT_FALSE(client.IsShown("Hint"));
}

TEST_F(NativePopups, CloseCallbackRunsAfterWindowIsDestroyed) {
    const Ref<SceneObject> popup = screens().CreateUI("TeamUpgradePopup");
    screens().BringPanelForward(popup.get());
    std::string heard;
    // The closure owns its 40 characters, more than common implementations keep inside the string
    // object, so they lie on the heap. If the closure were destroyed along with the window before
    // it ran to its end, they would be gone when copied. The answer "too early" would show that
    // the window still existed.
    PartOf<UICloseOnClick>(*popup, "Window").closeCallBack = [&, words = std::string(40, 'x')] {
        heard = popup ? "too early" : words;
    };
    client.Tap("Window/ButtonClose");
    EXPECT_EQ(heard, std::string(40, 'x'));
}

TEST_F(NativePopups, ButtonThatClosesItsWindowClicks) {
    for (const char* name : {"TeamUpgradePopup", "GuideIsKnowPanel"}) {
        screens().BringPanelForward(screens().CreateUI(name));
        client.Run(1);
        client.Tell();
        client.Tap("Window/ButtonClose");
        // The window vanishes within 0.1 seconds, so the click must be heard even though the
        // button that caused it no longer exists.
        client.RunUntilGone("Window/ButtonClose", 0.1);
        EXPECT_NE(client.Tell().find("sound Click"), std::string::npos) << name;
    }
}

TEST_F(NativePopups, PlaceholderPassesNameRectangleAndDepthToItsWidget) {
    Templates::Instance().Add("Holder", R"(<object name="Holder">
        <object name="Go" position="30 40 0"><Widget width="500" height="80" depth="3"/></object></object>)");
    SceneObject& holder =
        *CommonFunction::InstantiateObject(Templates::Instance().Find("Holder"), &screens().BasePanel());
    WidgetPlaceholder& placeholder = PartOf(holder, "Go").AddComponent<WidgetPlaceholder>();
    placeholder.templateObj = Templates::Instance().Find("Kit/Button");
    placeholder.Replace();
    client.Frame();
    const Sprite& button = PartOf<Sprite>(holder, "Go");
    // The button takes the place of the placeholder instead of standing beside it, and is found
    // under the old name, Go.
    EXPECT_EQ(holder.childCount(), 1u);
    EXPECT_EQ(button.transform().localPosition(), (Vector3{30, 40, 0}));
    EXPECT_EQ(std::tuple(button.width(), button.height(), button.depth()), std::tuple(500, 80, 3));
    // The label lies two above the button's depth of 3. If it kept a depth of its own regardless
    // of the placeholder, it could end up behind the button.
    EXPECT_EQ(PartOf<Widget>(holder, "Go/Text").depth(), 5);
}

}  // namespace
}  // namespace hc
