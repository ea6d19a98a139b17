/*
 * Checks how UIManager stacks forms, blocks clicks, scales the root and clears the base panel, and
 * how a scene trigger ends. The Forms fixture makes three hidden forms and listens for changes of
 * the active form. It joins what is shown and what was heard into one string, so a test can
 * compare both after each step. Reading that string empties the record of changes.
 */
#include "client/ui/SceneParts.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/touch/BoxCollider.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/Widget.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

class Forms : public AtLogin, public UIManager::FormChangeListener {
protected:
    // The forms and the record are constructed before this body runs, so the listener is added
    // only once it can handle events.
    Forms() { screens().AddFormChangeListener(*this); }

    static UIForm& Make(std::string name) {
        SceneObject& object = SceneObject::Create(std::move(name), &screens().BasePanel());
        // A form starts out hidden, so it appears in Seen() only after a test has shown it.
        object.SetActive(false);
        object.AddComponent<Panel>();
        return object.AddComponent<UIForm>();
    }
    // Returns the names of the forms that are shown, and the changes since the last call, as "old>new".
    std::string Seen() {
        std::string shown;
        for (const UIForm* form : {&a, &b, &c}) shown += form->object().activeSelf() ? form->object().name : "";
        // For example, "c ->a a>b" means that c is shown and that the active form went from none
        // to a, then to b.
        return shown + std::exchange(m_heard, {});
    }
    void OnActiveFormChanged(const UIManager::ActiveFormChangedEvent& event) override {
        const auto name = [](const UIForm* form) { return form ? form->object().name : "-"; };
        m_heard += Format(" {0}>{1}", name(event.old), name(event.active));
    }

    UIForm& a = Make("a");
    UIForm& b = Make("b");
    UIForm& c = Make("c");

private:
    std::string m_heard;
};

TEST_F(Forms, OnlyTheTopOfAStackIsShown) {
    // Showing c twice gives one change and one place in the stack: when c is hidden below, a
    // follows and not c again.
    for (UIForm* form : {&a, &b, &c, &c}) screens().ShowUIForm(*form);
    EXPECT_EQ(Seen(), "c ->a a>b b>c");
    // Hiding a form below the top removes it without an event.
    screens().HideUIForm(b);
    EXPECT_EQ(Seen(), "c");
    screens().HideUIForm(c);
    EXPECT_EQ(Seen(), "a c>a");
    screens().HideAllNonModal();
    EXPECT_EQ(Seen(), " a>-");
}

TEST_F(Forms, ModalFormCoversNormalFormWithoutHidingIt) {
    screens().ShowUIForm(a);
    screens().ShowUIFormModal(b);
    EXPECT_EQ(Seen(), "ab ->a a>b");
    EXPECT_GT(PartOf<Panel>(b.object(), ".").depth, PartOf<Panel>(a.object(), ".").depth);
    // A second modal form does hide the first one, while the normal form a stays visible below.
    // Hiding c brings b back, as the events "c>b b>a" show.
    screens().ShowUIFormModal(c);
    EXPECT_EQ(Seen(), "ac b>c");
    screens().HideUIForm(c);
    screens().HideUIForm(b);
    EXPECT_EQ(Seen(), "a c>b b>a");
}

TEST_F(Forms, ClicksAreBlockedForAMomentAfterTheLastHasGone) {
    screens().ShowUIForm(a);
    client.Frame();
    // The form is destroyed without HideUIForm, so the manager must notice the loss itself. Clicks
    // are still blocked after 0.07 seconds but no longer after 0.17.
    a.object().Destroy();
    client.Run(0.07);
    EXPECT_FALSE(screens().IsUIActived());
    EXPECT_TRUE(screens().IsBlockingClick());
    client.Run(0.1);
    EXPECT_FALSE(screens().IsBlockingClick());
}

using Root = AtLogin;

TEST_F(Root, DesignHeightDependsOnAspectRatio) {
    screens().BasePanel();
    // Portrait and landscape give the same height. A longer screen gets a smaller one and a
    // squarer screen a larger one.
    const std::pair<Vector2, int> kCases[] = {
        {{1920, 1080}, 1080}, {{2340, 1080}, 983}, {{1080, 2340}, 983}, {{1024, 768}, 1260}};
    for (const auto& [screen, height] : kCases) {
        client.Resize(screen);
        EXPECT_EQ(screens().m_uiRoot->designHeight(), height);
    }
}

// A device may ignore a request for the resolution that it already has. So each request for the same resolution differs
// from the previous one by a pixel in width.
TEST_F(Root, RepeatedResolutionRequestChangesWidthByOnePixel) {
    client.Resize({2340, 1080});
    // The width follows the screen's shape and not the 1280 passed in: 720 * 2340 / 1080 = 1560.
    // The Resize call plays the device that grants the request.
    for (const float width : {1561, 1560, 1561}) {
        screens().SetDesignContentScale(1280, 720);
        EXPECT_EQ(World::Instance().resolution, (Vector2{width, 720}));
        client.Resize(World::Instance().resolution);
    }
}

TEST_F(Root, FrameRateIsCorrectAfterZeroLengthFrame) {
    // A rate taken as one divided by the frame's length would be infinite here and spoil the
    // average.
    World::Instance().Frame(0);
    for (int second = 0; second < 3; ++second) {
        client.Run(1);
        EXPECT_NEAR(screens().AvgFPS(), 30, 0.01);
    }
}

TEST_F(Root, ClearingKeepsOnlyCameraAndCrossSceneObjects) {
    SceneObject& base = screens().BasePanel();
    SceneObject::Create("Stays", &base).tag = Tag("CrossScene");
    SceneObject::Create("Goes", &base);
    // Sits next to the base panel and not in it, and must be cleared as well.
    SceneObject::Create("Beside", base.parent());
    screens().DestroyBasePanelObjects();
    EXPECT_TRUE(client.IsShown("Stays") && client.IsShown("Camera"));
    EXPECT_FALSE(client.IsShown("Goes") || client.IsShown("Beside"));
}

TEST_F(Forms, BringingWidgetForwardRaisesChildrenButNotNestedPanels) {
    const auto make = [](SceneObject& parent, int depth) -> Widget& {
        Widget& widget = SceneObject::Create("widget", &parent).AddComponent<Widget>();
        widget.set_depth(depth);
        return widget;
    };
    screens().ShowUIForm(a);
    Widget& card = make(a.object(), 3);
    Widget& face = make(card.object(), 4);
    Widget& cover = make(a.object(), 9);
    // Form b has a panel of its own, so its widgets are ordered separately although they now lie
    // below the card.
    b.object().SetParent(&card.object());
    Widget& apart = make(b.object(), -7);

    UIManager::BringWidgetForward(card.object());
    // Depths are dealt out anew from 0: the cover drops from 9 to 0, and the card and its face
    // follow with 1 and 2. The card's minimum depth is then 1, since the -7 inside the nested
    // panel is left out.
    EXPECT_EQ((std::vector{cover.depth(), card.depth(), face.depth(), apart.depth()}), (std::vector{0, 1, 2, -7}));
    EXPECT_EQ(UIManager::GetMinDepth(card.object()), 1);
}

TEST_F(Forms, FormSlidingOutIsHiddenAfterASecondUnlessShownAgain) {
    ClipPlayer& roller = a.object().AddComponent<ClipPlayer>();
    for (const char* name : {"UIRollInL", "UIRollOutR"}) roller.AddClip(std::make_shared<Clip>(), name);
    for (const bool comesBack : {true, false}) {
        screens().ShowUIForm(a);
        screens().HideUIForm(a, ShowHideDirection::right);
        client.Run(0.5);
        EXPECT_TRUE(a.object().activeSelf());
        // Showing the form again must cancel the pending hide. Otherwise the form would vanish
        // half a second later, during the run below.
        if (comesBack) screens().ShowUIForm(a, ShowHideDirection::left);
        client.Run(1);
        EXPECT_EQ(a.object().activeSelf(), comesBack);
    }
}

TEST_F(Forms, ClearingRootWorksIfOneFormDestroysAnother) {
    struct Owner : Component {
        Ref<SceneObject> owned;
        // Destroys b at once, in the middle of the clearing of the base panel. The clearing must
        // cope with children that vanish meanwhile and still reach c.
        void OnDestroyed() override { owned->DestroyNow(); }
    };
    screens().ShowUIForm(a);
    a.object().AddComponent<Owner>().owned = b.object();
    const Ref<UIForm> last = c;
    screens().DestroyBasePanelObjects();
    EXPECT_FALSE(last);
}

using Triggers = AtLogin;

TEST_F(Triggers, TriggerIsDestroyedWhenItsListenerReturnsTrue) {
    const Ref<SceneObject> target = SceneObject::Create("target");
    target->AddComponent<BoxCollider>();
    target->AddComponent<SceneTrigger>().onTrigger = [](SceneObject&, SceneObject& who) {
        return who.name == "player";
    };
    for (const char* name : {"ball", "player"}) {
        // In the second round, this shows that the ball, for which the listener returned false,
        // left the target in place.
        EXPECT_TRUE(target);
        SceneObject::Create(name).AddComponent<BoxCollider>();
        client.Run(0.2);
    }
    EXPECT_FALSE(target);
}

}  // namespace
}  // namespace hc
