// Tests SimulatedTouch: while a key is held, a simulated finger touches a button or the stick on the screen.
#include <cmath>

#include "WidgetsTest.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"

namespace hc {
namespace {

class SimulatedTouchTest : public WidgetsTest {
protected:
    SceneObject& root = Show(R"(
        <object name="Fire" position="300 0 0"><Widget/><BoxCollider/><Button/><KeyFinger key="J"/></object>
        <object name="Stick" position="-300 0 0"><Widget/><BoxCollider/><KeyStick reach="80" sectors="24"/></object>
        <object name="Popup" active="false"><Widget width="2000" height="2000" depth="9"/><BoxCollider/></object>)");
    Button& fire = *root.Find("Fire")->GetComponent<Button>();

    SimulatedTouchTest() { world.FindComponent<UICamera>()->multiTouch = true; }

    // Returns a digit for each of the next frames: "1" if the button is held.
    std::string Held(int frames) {
        std::string seen;
        for (int i = 0; i < frames; ++i) {
            Frame();
            seen += fire.isPressed() ? '1' : '0';
        }
        return seen;
    }
    // These return the positions where the finger is and where it touched down, relative to the middle of the stick.
    Vector2 thumb() const { return input.touches().at(0).position - OnScreen({-300, 0}); }
    Vector2 landing() const { return thumb() - world.FindComponent<UICamera>()->touch().way; }
};

TEST_F(SimulatedTouchTest, KeyRepeatDoesntPressButtonAgain) {
    int clicks = 0;
    const Subscription counting = fire.onClick.Add([&](SceneObject&) { ++clicks; });
    input.KeyChanged(Key::J, true);
    EXPECT_EQ(Held(2), "11");
    input.KeyChanged(Key::J, true);
    EXPECT_EQ(Held(2), "11");
    input.KeyChanged(Key::J, false);
    EXPECT_EQ(Held(2), "00");
    EXPECT_EQ(clicks, 1);

    // The key is pressed and released between two frames.
    input.KeyChanged(Key::J, true);
    input.KeyChanged(Key::J, false);
    EXPECT_EQ(Held(3), "100");
    EXPECT_EQ(clicks, 2);
}

TEST_F(SimulatedTouchTest, KeyIsIgnoredDuringTypingOrIfButtonIsUnavailable) {
    const std::vector<std::pair<const char*, std::function<void(bool)>>> hindrances = {
        {"typing", [&](bool is) { input.wantsText = is; }},
        {"switched off", [&](bool is) { fire.object().SetActive(!is); }},
        {"focus lost", [&](bool is) { is ? input.FocusLost() : input.KeyChanged(Key::J, true); }},
    };
    input.KeyChanged(Key::J, true);
    for (const auto& [name, hinder] : hindrances) {
        EXPECT_EQ(Held(1), "1") << name;
        hinder(true);
        EXPECT_EQ(Held(2), "00") << name;
        EXPECT_TRUE(input.touches().empty()) << name;
        hinder(false);
    }
    input.KeyChanged(Key::J, false);
    Held(3);
    root.Find("Popup")->SetActive(true);
    input.KeyChanged(Key::J, true);
    Frame();
    EXPECT_TRUE(input.touches().empty());
}

// When the stick disappears, the thumb on it must be lifted. Otherwise the next finger would continue the thumb's drag,
// and couldn't click.
TEST_F(SimulatedTouchTest, HidingStickEndsItsSimulatedTouch) {
    int clicks = 0;
    const Subscription counting = fire.onClick.Add([&](SceneObject&) { ++clicks; });
    input.KeyChanged(Key::W, true);
    Held(3);
    world.Frame(0.02);
    root.Find("Stick")->SetActive(false);  // after the frame's touches were read
    input.BeginFrame();
    Held(3);
    Press({300, 0});
    Release();
    EXPECT_EQ(clicks, 1);
}

TEST_F(SimulatedTouchTest, DirectionKeysMoveStickFromCentreIntoSector) {
    const std::vector<std::pair<std::vector<Key>, float>> cases = {
        {{Key::W}, 7.5f},    {{Key::Up, Key::D}, 52.5f},     {{Key::Right}, 97.5f}, {{Key::S, Key::D}, 142.5f},
        {{Key::S}, -172.5f}, {{Key::Down, Key::A}, -127.5f}, {{Key::Left}, -82.5f}, {{Key::W, Key::A}, -37.5f},
    };
    for (const auto& [keys, degrees] : cases) {
        // Even keys that are pressed and released between two frames move the stick.
        for (const Key key : keys) input.KeyChanged(key, true);
        for (const Key key : keys) input.KeyChanged(key, false);
        Frame();
        EXPECT_NEAR(Length(landing()), 0, 0.1);
        EXPECT_NEAR(Length(thumb()), 80, 0.1);
        EXPECT_NEAR(std::atan2(thumb().x, thumb().y) * kRadToDeg, degrees, 0.1);
        Frame(), Frame();
        EXPECT_TRUE(input.touches().empty());
    }
}

TEST_F(SimulatedTouchTest, ReenabledButtonIsPressedOnlyIfStillTouched) {
    Press({300, 0});
    fire.set_enabled(false);
    fire.set_enabled(true);
    EXPECT_TRUE(fire.isPressed());
    fire.set_enabled(false);
    Release();
    fire.set_enabled(true);
    EXPECT_FALSE(fire.isPressed());

    input.KeyChanged(Key::J, true);
    EXPECT_EQ(Held(1), "1");
    world.Frame(0.02);
    // Switching the button off ends its simulated touch. The frame's touches have already been read, and the next frame
    // no longer lists this touch. So no event says that the touch has ended. The button must be released nevertheless.
    fire.object().SetActive(false);
    fire.object().SetActive(true);
    input.KeyChanged(Key::J, false);
    input.BeginFrame();
    EXPECT_EQ(Held(1), "0");
}

}  // namespace
}  // namespace hc
