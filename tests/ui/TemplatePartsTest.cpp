// Tests small components that templates use.
#include "client/common/Texts.h"
#include "client/ui/widgets/GuideTip.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Sprite.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

class TemplateParts : public AtLogin {
protected:
    // Registers `content` as the template "Test" and returns a new instance under the base panel,
    // after a frame in which its components can adjust it. Objects in `content` are found by paths
    // relative to the returned one. Instances from earlier calls stay where they are.
    SceneObject& Show(const std::string& content) {
        Templates::Instance().Add("Test", "<object name='Test'>" + content + "</object>");
        SceneObject& shown = *Instantiate("Test", &screens().BasePanel());
        client.Frame();
        return shown;
    }
};

TEST_F(TemplateParts, FitALongPhone) {
    // The figure shrinks by the ratio of the widths, 1920 / 2340 = 0.8205. The bar keeps about 68
    // percent of the screen's width in both cases.
    for (const auto& [screen, scale, width] :
         {std::tuple{Vector2{1920, 1080}, 1.0f, 1309}, {Vector2{2340, 1080}, 0.8205f, 1596}}) {
        client.Resize(screen);
        const SceneObject& test =
            Show("<object name='Figure'><UIAdapt/></object><object name='Bar'><Widget/><LoadBarAdaptive/></object>");
        EXPECT_NEAR(PartOf(test, "Figure").transform.localScale().y, scale, 1e-4);
        EXPECT_EQ(PartOf<Widget>(test, "Bar").width(), width);
    }
}

TEST_F(TemplateParts, FitEachNewShapeOfTheScreen) {
    client.Resize({1920, 1080});
    const SceneObject& test =
        Show("<object name='Figure' scale='0.5'><UIAdapt/></object><object name='Tweened'><UIAdapt/></object>");
    const Transform& figure = PartOf(test, "Figure").transform;
    Transform& tweened = PartOf(test, "Tweened").transform;
    // Stands for a scale set by other code, such as a tween. UIAdapt must then leave it alone at
    // each later resize.
    tweened.set_localScale({0.1f, 0.1f, 0.1f});
    // The factor applies to the template's own scale of 0.5: 0.5 * 1920 / 2700 = 0.3556. Returning
    // to 1920 must give 0.5 again, which would fail if each resize multiplied the previous result.
    for (const auto& [width, scale] :
         {std::pair(2340.0f, 0.4103f), {2700.0f, 0.3556f}, {1920.0f, 0.5f}, {2340.0f, 0.4103f}}) {
        client.Resize({width, 1080});
        client.Frame();
        EXPECT_NEAR(figure.localScale().y, scale, 1e-4) << width;
        EXPECT_EQ(tweened.localScale().y, 0.1f) << width;
    }
}

TEST_F(TemplateParts, LabelKeyIsTranslatedAndItsTextCanBeLogged) {
    // The path "." makes CheckUILabelText look at the label on its own object.
    SceneObject& test = Show("<Label text='BUTTON_OK'/><LabelReplace/><CheckUILabelText runGameObj='.'/>");
    EXPECT_EQ(client.TextOf("Test(Clone)"), "OK");
    test.CallAll("checkText");
    EXPECT_EQ(client.log().Count("I:0 text:OK path:"), 1u);
}

TEST_F(TemplateParts, ReturnButtonShowsPressedSpriteAndClipSpriteIsInvisible) {
    const SceneObject& test = Show(R"(
        <object name="Back" layer="GUI"><Sprite width="200" height="200"/><BoxCollider/><ReturnButton/></object>
        <object name="Shape" layer="GUI"><Sprite/><ClipSprite/></object>)");
    const Sprite& back = PartOf<Sprite>(test, "Back");
    client.FingerDown(0, client.PlaceOf(back.object()));
    client.Frame();
    EXPECT_EQ(back.spriteName(), "return_pressed");
    client.FingerUp(0);
    client.Frame();
    EXPECT_EQ(back.spriteName(), "return");
    EXPECT_FALSE(PartOf<Sprite>(test, "Shape").isVisible());
}

TEST_F(TemplateParts, SpaceKeyTapsButtonOfGuideTip) {
    GuideTip& tip =
        *Show("<GuideTip/><object name='Tip'><Label/></object><object name='Button'/>").GetComponent<GuideTip>();
    std::string tapped;
    // Both callbacks share one function that appends. The result "Button" therefore shows that the
    // key triggers just one of them, once, and that it passes the button.
    tip.onFirstButtonClick =
        tip.onFullscreenClick = [&](const SceneObject* part) { tapped += part ? part->name : "?"; };
    client.Press(Key::Space);
    EXPECT_EQ(tapped, "Button");
}

TEST_F(TemplateParts, ClickFromScriptSelectsInputField) {
    Input& field = PartOf<Input>(Show("<object name='Field'><Label/><Input/></object>"), "Field");
    CommonFunction::ClickInputer(&field);
    EXPECT_TRUE(field.isSelected());
}

}  // namespace
}  // namespace hc
