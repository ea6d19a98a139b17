// Tests which object gets a touch, and how widgets react to it.
#include "WidgetsTest.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/SoundOutput.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/CentreOnChild.h"
#include "stage/widgets/DragDropItem.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/Toggle.h"
#include "stage/widgets/WrapContent.h"

namespace hc {
namespace {

// Logs all touches that an object gets.
class Feeler : public Component, public TouchTarget {
protected:
    // The object's name stands first in each entry, so a single log shows how the events of
    // several objects interleave, as in "A: up" followed by "B: gets A".
    void Note(const std::string& what) const { StageTest::Write(object().name + ": " + what); }
    void OnPress(bool isDown) override { Note(isDown ? "down" : "up"); }
    void OnClick() override { Note("click"); }
    void OnDragStart() override { Note("drag starts"); }
    void OnDrag(Vector2 delta) override { Note(Format("drag {0} {1}", delta.x, delta.y)); }
    void OnDragEnd() override { Note("drag ends"); }
    // The object that gets this call is the one below the finger, and the argument is the one
    // being dragged. So "B: below A" means that A is carried over B.
    void OnDragOver(SceneObject& dragged) override { Note("below " + dragged.name); }
    void OnDrop(SceneObject& dragged) override { Note("gets " + dragged.name); }
};

// The test puts the rules for overlapping objects in conflict. A higher panel beats a higher
// widget depth, so List with its depth of 99 still lies below the popup. Inside one panel the
// widget's depth decides, and an invisible widget gets no touch although it has the highest depth.
TEST_F(WidgetsTest, ATouchGoesToWhatCoversTheOthers) {
    SceneObject& root = Show(R"(
        <object name="Popup" layer="GUI"><Panel depth="10"/>
            <object name="Window"><Widget width="400" height="400"/><BoxCollider/></object>
            <object name="Ok"><Widget width="100" height="100" depth="1"/><BoxCollider/></object>
            <object name="Ghost"><Widget width="100" height="100" depth="2" alpha="0"/><BoxCollider/></object>
        </object>
        <object name="Page" layer="GUI"><Panel depth="1" isClipping="true" clipRegion="0 0 600 600"/>
            <object name="List"><Widget width="1000" height="1000" depth="99"/><BoxCollider/></object>
        </object>)");
    const UICamera& camera = *world.FindComponent<UICamera>();
    // Pick() may find nothing, so the result is tested before its collider is read. The word
    // "nobody" keeps this case comparable with the names of objects.
    const auto at = [&](Vector2 place) -> std::string {
        const auto hit = camera.Pick(OnScreen(place));
        return hit ? hit->collider->object().name : "nobody";
    };
    EXPECT_EQ(at({10, 10}), "Ok");
    // Ok is 100 wide and centred, so it ends at 50, while Window reaches 200. At 250, below, the
    // popup has ended too, but List reaches 500 and its panel shows it up to 300.
    EXPECT_EQ(at({150, 10}), "Window");
    EXPECT_EQ(at({250, 10}), "List");
    EXPECT_EQ(at({350, 10}), "nobody");  // clipped away
    // The sorting order outranks the depth of panels: with -1 the popup falls behind Page,
    // although its depth is still 10 against 1.
    root.Find("Popup")->GetComponent<Panel>()->sortingOrder = -1;
    EXPECT_EQ(at({10, 10}), "List");
}

// A sound that belonged to the tapped object would stop when the click handler deactivates the
// screen. The expected text therefore lists the sound under "Clicks" and not under the button's
// name.
TEST_F(WidgetsTest, ClickSoundContinuesAfterScreenCloses) {
    const auto tick = std::make_shared<AudioClip>();
    tick->name = "Tick";
    // The clip needs some length, because the output is read only after the tap is over and has to
    // find the sound still playing.
    tick->samples.resize(44100);
    Assets::Instance().Add("Tick", std::shared_ptr<const AudioClip>(tick));
    SceneObject::Create("Ears").AddComponent<AudioListener>();
    SceneObject& root = Show(R"(
        <object name="Close"><Widget/><BoxCollider/><Button/><ClickSound clip="Tick" volume="0.5"/></object>)");
    Button& button = *root.Find("Close")->GetComponent<Button>();
    // This handler runs within the click itself, so the screen is already inactive when the tap
    // ends. The subscription is kept in a variable so that it lasts through both taps.
    const Subscription closing = button.onClick.Add([&root](SceneObject&) { root.SetActive(false); });
    const auto click = [this] {
        Tap({0, 0});
        return SoundOutput::Instance().ToText();
    };
    // A disabled button makes no sound. This must be checked first, because the tap on the enabled
    // button closes the screen.
    button.set_enabled(false);
    EXPECT_EQ(click(), "");
    button.set_enabled(true);
    EXPECT_EQ(click(), "Clicks: Tick, volume 0.5\n");
    // The world goes first, so that no object or listener in it outlives the sound output.
    World::Destroy();
    SoundOutput::Destroy();
}

// The log fixes the order of events as well as their number. A click follows the "up", and a drag
// replaces the click. When a drag ends, the target hears of the drop before the dragged object
// hears that its drag is over.
TEST_F(WidgetsTest, AFingerClicksOrDrags) {
    SceneObject& root = Show(R"(
        <object name="A" position="-200 0 0"><Widget/><BoxCollider/></object>
        <object name="B" position="200 0 0"><Widget/><BoxCollider/></object>)");
    for (SceneObject* object : root.children()) object->AddComponent<Feeler>();
    Tap({-200, 0});
    EXPECT_EQ(TakeLog(), "A: down\nA: up\nA: click\n");
    Press({-200, 0});
    MoveTo({-195, 0});  // not far enough for a drag
    // The drag starts here and reports 45, the way from -195 to -150. The 5 units before it were
    // too few for a drag and aren't added later. The next step reports 350, from -150 to 200.
    MoveTo({-150, 0});
    MoveTo({200, 0});
    Release();
    EXPECT_EQ(TakeLog(),
              "A: down\nA: drag starts\nA: drag 45 0\nA: drag 350 0\nB: below A\nA: up\nB: gets A\nA: drag ends\n");
    // At a low frame rate, the touch and the first movement may arrive in the same frame.
    input.TouchDown(1, OnScreen({-200, 0}));
    // There was no frame between the touch and this movement. The touch must still begin on A at
    // -200, so the whole 400 units count as a drag of A, and B is only what lies below it.
    MoveTo({200, 0});
    Release();
    EXPECT_EQ(TakeLog(), "A: down\nA: drag starts\nA: drag 400 0\nB: below A\nA: up\nB: gets A\nA: drag ends\n");
    // A second finger is ignored, and a finger that the device cancels clicks nothing.
    Press({-200, 0});
    // The second finger lands on B, but the log has no entry of B, neither for its press nor for a
    // click.
    input.TouchDown(2, OnScreen({200, 0}));
    Frame();
    // The second argument marks the touch as cancelled by the device. A still gets its "up", so it
    // doesn't stay pressed, but no click follows.
    input.TouchUp(1, true);
    Frame();
    EXPECT_EQ(TakeLog(), "A: down\nA: up\n");
    Press({-200, 0});
    // Destroys the tree one level above root while the finger is still down. A hears the "up"
    // during its own destruction, so a handler for it may run at that time.
    root.parent()->DestroyNow();
    EXPECT_EQ(TakeLog(), "A: down\nA: up\n") << "The end of a scene must not click what a finger rests on.";
}

// The finger moves by half a millimetre, 1 and 2 mm on a 5-inch phone, and then across the object.
TEST_F(WidgetsTest, TapOfATremblingFingerCounts) {
    // The third column has one word for each of the four distances below. A lone button clicks
    // even after the longest one. If something could use the drag, 17.4 units are still a click
    // and 34.8 are a drag. Without a button, 17.4 units are already a drag.
    const std::tuple<const char*, const char*, const char*> kCases[] = {
        {"a button", "<Button/>", "click, click, click, click"},
        {"a button in a list", "<Button/><DragToScroll/>", "click, click, drag, drag"},
        {"a button that can be dragged", "<Button/><DragDropItem/>", "click, click, drag, drag"},
        {"a button whose drags are heard", "<Button/><EventListener/>", "click, click, drag, drag"},
        {"a button that can't be dragged now", "<Button/><DragDropItem enabled='false'/>",
         "click, click, click, click"},
        {"no button", "", "click, drag, drag, drag"},
    };
    for (const auto& [name, components, expected] : kCases) {
        SceneObject& root = Show(Format(R"(
            <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 400 200"/><ScrollView/>
                <object name="It"><Widget width="400" height="200"/><BoxCollider/>{0}</object>
            </object>)",
                                        components));
        SceneObject& it = *root.Find("List/It");
        // The feeler overrides the drag functions in every case, yet the lone button still clicks
        // after 300 units. So overriding them isn't enough to make an object count as one that can
        // be dragged.
        it.AddComponent<Feeler>();
        // Declared outside the condition, so that the subscription lasts through all four
        // movements and not just to the end of the inner block.
        Subscription drags;
        if (auto* const listener = it.GetComponent<EventListener>()) {
            drags = listener->onDrag.Add([](SceneObject&, Vector2) {});
        }
        std::string done;
        for (const float way : {8.7f, 17.4f, 34.8f, 300.0f}) {
            // The object reaches from -200 to 200. A finger that starts at -150 ends at 150 even
            // after the longest way, so a click never fails because the finger has left the
            // object.
            Press({-150, 0});
            MoveTo({way - 150, 0});
            Release();
            const std::string log = TakeLog();
            done += done.empty() ? "" : ", ";
            // The two searches are independent. A movement that caused both would give "clickdrag"
            // and one that caused neither would leave an empty entry, so both mistakes make the
            // comparison fail.
            if (log.find("click") != log.npos) done += "click";
            if (log.find("drag starts") != log.npos) done += "drag";
        }
        EXPECT_EQ(done, expected) << name;
        // Removes this case's objects at once. Otherwise they would lie in the same place as those
        // of the next case and could take its touches.
        root.parent()->DestroyNow();
    }
}

// Buttons like seats, whose players are swapped by a drag: their only handler is the one for drops.
TEST_F(WidgetsTest, ButtonCanBeDroppedOnAnother) {
    SceneObject& root = Show(R"(
        <object name="A" position="-200 0 0"><Widget/><BoxCollider/><Button/><EventListener/></object>
        <object name="B" position="200 0 0"><Widget/><BoxCollider/><Button/><EventListener/></object>)");
    // The subscriptions are collected here because they must outlive the loop: the drop happens
    // after it.
    std::vector<Subscription> drops;
    for (SceneObject* seat : root.children()) {
        auto& listener = *seat->GetComponent<EventListener>();
        const auto swap = [](const SceneObject& place, const SceneObject& dragged) {
            Write(place.name + " gets " + dragged.name);
        };
        drops.push_back(listener.onDrop.Add(swap));
    }
    // Neither button has a handler for drags, and a button alone would treat a long movement as a
    // possible click. The handler for drops must therefore be enough to let A be dragged.
    Press({-200, 0});
    MoveTo({200, 0});
    Release();
    EXPECT_EQ(TakeLog(), "B gets A\n");
}

// Somebody may push a match's stick while a dialogue waits for a tap anywhere.
TEST_F(WidgetsTest, PushAcrossAFullScreenButtonIsNoTap) {
    // A button that fills the screen must be stricter than others. In a smaller button a finger
    // may tremble by 17 units and still click, but here even 13 units count as a push.
    SceneObject& root = Show(R"(
        <object name="Anywhere" layer="GUI"><BoxCollider size="1920 1080 1"/><Button/></object>)");
    root.GetComponent<UIRoot>()->set_designHeight(1260);  // as on a 4:3 screen, which the button doesn't quite fill
    int clicks = 0;
    const Subscription clicked =
        root.Find("Anywhere")->GetComponent<Button>()->onClick.Add([&clicks](SceneObject&) { ++clicks; });
    // The first way would be a tap on an ordinary button, the second is clearly a push. Both stay
    // within the button, so leaving it can't be the reason why no click comes.
    for (const float way : {13.0f, 90.0f}) {
        Press({-500, -300});
        MoveTo({way - 500, -300});
        Release();
    }
    EXPECT_EQ(clicks, 0);
    // Shows that the button does work for a finger that rests, so the zero above isn't the result
    // of a button that never clicks.
    Tap({-500, -300});
    EXPECT_EQ(clicks, 1);

    // A high card doesn't fill the screen, so it also takes the tap of a trembling finger.
    root.Find("Anywhere")->GetComponent<BoxCollider>()->size = {500, 1080, 1};
    // The same 13 units as above now count, because the collider is only 500 wide. What matters is
    // the size of the area, not the kind of button.
    Press({0, 0});
    MoveTo({13, 0});
    Release();
    EXPECT_EQ(clicks, 2);
}

// The state and isPressed() answer different questions. isPressed() stays true as long as a finger
// that began on the button is down. The state is Pressed only while lifting the finger would also
// cause a click.
TEST_F(WidgetsTest, ButtonLooksPressedOnlyWhileTheFingerWouldClickIt) {
    SceneObject& root = Show(R"(
        <object name="Ok"><Widget width="200"/><BoxCollider/><Button/><PressScale/></object>
        <object name="List" layer="GUI" position="0 300 0"><Panel isClipping="true" clipRegion="0 0 200 200"/><ScrollView/>
            <object name="Row"><Widget width="200" height="200"/><BoxCollider/><Button/><DragToScroll/></object>
        </object>)");
    // A later part of the test holds two fingers on one button. With a single touch, the second
    // finger would be ignored.
    world.FindComponent<UICamera>()->multiTouch = true;
    Button& ok = *root.Find("Ok")->GetComponent<Button>();
    int clicks = 0;
    const Subscription clicked = ok.onClick.Add([&clicks](SceneObject&) { ++clicks; });
    // The ten frames let the colour and the scale settle before they are read. The last of the
    // three words tells whether the button is smaller than normal, which only the button with
    // PressScale can be.
    const auto look = [this](const Button& button) {
        for (int i = 0; i < 10; ++i) Frame();
        return Format("{0} {1} {2}", button.state(), button.isPressed(), button.transform().localScale().x < 1);
    };
    // The button reaches to 100, so 95 is just inside. If it shrank to nine tenths, its edge would
    // move to 90 and the finger would be outside. Without care the button would then grow, be
    // pressed again, and flicker.
    Press({95, 0});
    EXPECT_EQ(look(ok), "Pressed True True") << "The finger stays on the edge of a button that shrinks.";
    MoveTo({150, 0});
    EXPECT_EQ(look(ok), "Normal True False");
    // Enabling the button again while the finger is down must not make it look pressed, because
    // the finger is still outside at 150. It does count as held again.
    ok.set_enabled(false);
    ok.set_enabled(true);
    EXPECT_EQ(look(ok), "Normal True False");
    // A finger that comes back to the button makes it clickable again, so the release below gives
    // the one click that is counted.
    MoveTo({95, 0});
    EXPECT_EQ(look(ok), "Pressed True True");
    Release();
    EXPECT_EQ(look(ok), "Normal False False");
    EXPECT_EQ(clicks, 1);

    // One of two fingers slides off.
    Press({0, 0});
    input.TouchDown(2, OnScreen({50, 0}));
    // Moves the first finger away, while the second one still rests at 50. The button has to look
    // pressed as long as one finger could click it.
    MoveTo({150, 0});
    EXPECT_EQ(look(ok), "Pressed True True");
    Release();
    input.TouchUp(2);
    Frame();

    // The list scrolls with the finger, so the button stays below it.
    const Button& row = *root.Find("List/Row")->GetComponent<Button>();
    Press({0, 300});
    EXPECT_EQ(look(row), "Pressed True False");
    // Row moves up with the finger, so the finger never leaves it. The state still returns to
    // Normal, because the 30 units have become a drag of the list and the release won't click.
    MoveTo({0, 330});
    EXPECT_EQ(look(row), "Normal True False");
    Release();
}

// Wherever the copy ends, the next drag must look the same.
TEST_F(WidgetsTest, ButtonStaysDarkWhileItsCopyIsDragged) {
    SceneObject& root = Show(R"(
        <object name="Place" position="400 0 0"><Widget width="200"/><BoxCollider/></object>
        <object name="Card"><Widget width="200"/><BoxCollider/><Button/><DragDropItem cloneOnDrag="true"/></object>)");
    const Button& card = *root.Find("Card")->GetComponent<Button>();
    const auto stateAfterFading = [&] {
        for (int i = 0; i < 10; ++i) Frame();
        return card.state();
    };
    // The four ends are another object, an empty place, the card itself, and a point far outside
    // the screen. Each one ends the drag in another way, and the card is tested again from the
    // start after each.
    for (const Vector2 end : {Vector2{400, 0}, {0, 300}, {5, 0}, {0, 5000}}) {
        Press({0, 0});
        // This step starts the drag. Without it, the end at 5 would be so close to the start that
        // the touch would remain a click and no copy would appear.
        MoveTo({60, 0});
        MoveTo(end);
        EXPECT_EQ(stateAfterFading(), ButtonState::Pressed);
        // The copy is expected at the end of the list, as the newest button. The check against the
        // card would fail if no copy had been made. The copy must not look pressed, though it
        // comes from a pressed button.
        const auto copy = world.FindComponents<Button>().back();
        EXPECT_NE(copy, &card);
        EXPECT_EQ(copy->state(), ButtonState::Normal);
        Release();
        // The card has to return to Normal after each end. Otherwise the next round would begin
        // with a card that is already dark and would prove nothing.
        EXPECT_EQ(stateAfterFading(), ButtonState::Normal);
    }
}

// Handlers added in code take the place of the calls named in the layout: the first tap logs
// nothing about "Nothing". Handlers of the EventListener run after those of the button and don't
// depend on them.
TEST_F(WidgetsTest, ClickHandlersRunInOrderDespiteError) {
    SceneObject& root = Show(R"(
        <object name="Ok"><Widget/><BoxCollider/><Button clickCalls="Nothing ..; MakePixelPerfect"/><EventListener/></object>)");
    SceneObject& ok = *root.Find("Ok");
    Button& button = *ok.GetComponent<Button>();
    const Subscription first = button.onClick.Add([](SceneObject& object) { Write("first " + object.name); });
    // The error is caught and logged with the object's path and component. It doesn't reach the
    // frame, and the listener behind it still runs.
    const Subscription second = button.onClick.Add([](SceneObject&) { throw Error("second fails"); });
    const Subscription listener = EventListener::Get(ok).onClick.Set([](SceneObject&) { Write("listener"); });
    Tap({0, 0});
    EXPECT_EQ(TakeLog(), "first Ok\nUI/Root/Ok (Button), touched: second fails\nlistener\n");

    // Without handlers in code, the button makes the calls from the layout. ".." names the parent,
    // which is why the message speaks of UI/Root. A function that doesn't exist is logged and
    // doesn't stop the listener.
    button.onClick.Clear();
    Tap({0, 0});
    EXPECT_EQ(TakeLog(), "UI/Root: no component has a function \"Nothing\".\nlistener\n");

    Press({0, 0});
    EXPECT_TRUE(button.isPressed());
    // The button is disabled between press and release. It drops its pressed state at once and
    // makes no calls when the finger is lifted. The listener isn't part of the button, so it still
    // gets the click.
    button.set_enabled(false);
    EXPECT_FALSE(button.isPressed());
    EXPECT_EQ(button.state(), ButtonState::Disabled);
    Release();
    EXPECT_EQ(TakeLog(), "listener\n");
}

TEST_F(WidgetsTest, TappedToggleStaysOnAndSliderSnapsToSteps) {
    SceneObject& root = Show(R"(
        <object name="Easy" position="-300 0 0"><Widget/><BoxCollider/><Toggle group="1" value="true"/></object>
        <object name="Hard" position="300 0 0"><Widget/><BoxCollider/><Toggle group="1"/></object>
        <object name="Volume" position="0 300 0"><Widget width="400" height="40"/><BoxCollider/><Slider steps="5"/></object>)");
    const Toggle& easy = *root.Find("Easy")->GetComponent<Toggle>();
    const Toggle& hard = *root.Find("Hard")->GetComponent<Toggle>();
    // Hard turns Easy off because both are in group 1. The second tap would turn off a toggle
    // without a group.
    Tap({300, 0});
    Tap({300, 0});  // one toggle of a group always stays on
    EXPECT_FALSE(easy.value());
    EXPECT_TRUE(hard.value());

    Slider& volume = *root.Find("Volume")->GetComponent<Slider>();
    std::string values;
    // Collects each reported value, so the test also sees a report that shouldn't have come, such
    // as one for a movement within the same step.
    const Subscription change = volume.onChange.Add([&](float value) { values += Format("{0} ", value); });
    // Five steps allow 0, 0.25, 0.5, 0.75 and 1 on a bar from -200 to 200. The finger at -190
    // gives 0.025 and so 0, which is no change. At 10 it gives 0.525 and at 20 it gives 0.55; both
    // become 0.5, which is reported once.
    Press({-190, 300});
    MoveTo({10, 300});
    MoveTo({20, 300});
    // The finger is now far to the right of the slider and also below it. The slider keeps
    // following the finger that began on it, and its value is limited to 1.
    MoveTo({900, 0});
    Release();
    EXPECT_EQ(values, "0.5 1 ");
}

TEST_F(WidgetsTest, AFieldTakesWhatIsTyped) {
    SceneObject& root = Show(R"(
        <object name="Name"><Widget width="300"/><BoxCollider/><Input placeholder="Your name" characterLimit="5"/>
            <object name="Text"><Label width="280" height="40"/></object>
        </object>)");
    const Input& field = *root.Find("Name")->GetComponent<Input>();
    const Label& label = *root.Find("Name/Text")->GetComponent<Label>();
    // Sends the text and then the keys before a single frame runs, so the field has to handle them
    // in the order in which they came.
    const auto type = [&](const char* text, std::initializer_list<Key> keys = {}) {
        input.TextTyped(text);
        for (const Key key : keys) input.KeyChanged(key, true);
        Frame();
        return field.value();
    };
    // No field has the focus yet. The text must be dropped and not kept for the field that is
    // tapped next.
    EXPECT_EQ(type("nobody listens"), "");
    EXPECT_EQ(label.text(), "Your name");
    Tap({0, 0});
    EXPECT_TRUE(input.wantsText);
    EXPECT_EQ(type("李[FF0000]\n"), "李[FF0");  // at most five characters; a colour code is plain text
    EXPECT_EQ(label.text(), "李[FF0");
    // Home and Delete remove the first character, and End and Backspace the last, which leaves
    // "[FF". Left then puts the caret between the two letters F, where the next line inserts its
    // character.
    EXPECT_EQ(type("", {Key::Home, Key::Delete, Key::End, Key::Backspace, Key::Left}), "[FF");
    EXPECT_EQ(type("小"), "[F小F");
    // At a low frame rate, several keys and typed text may arrive in the same frame.
    for (int i = 0; i < 2; ++i) input.KeyChanged(Key::Backspace, true);
    // The caret stands behind the Chinese character. Two Backspaces remove it and the F before it,
    // the typed character follows "[", and Delete removes the F behind it. In another order, the
    // result would differ.
    EXPECT_EQ(type("大", {Key::Delete}), "[大");
    // A tap outside takes the focus away. The field keeps its value, and the text typed afterwards
    // doesn't reach it.
    Tap({0, 500});
    EXPECT_FALSE(input.wantsText);
    EXPECT_EQ(type("x"), "[大");
    // A screen that closes also ends the input of text.
    Tap({0, 0});
    root.SetActive(false);
    EXPECT_FALSE(input.wantsText);
}

TEST_F(WidgetsTest, CaretStandsWhereTheNextLetterAppears) {
    SceneObject& root = Show(R"(
        <object name="Name"><Widget width="300"/><BoxCollider/><Input/>
            <object name="Text"><Label pivot="Left" width="280" height="40"/></object>
        </object>)");
    const Label& label = *root.Find("Name/Text")->GetComponent<Label>();
    // The layout has no object of this name. The field has made it below its label, so it must
    // exist as soon as the layout is shown.
    const Transform& caret = root.Find("Name/Text/Caret")->transform;
    const auto placeAfter = [&](const char* typed) {
        input.TextTyped(typed);
        Frame();
        return caret.localPosition().x;
    };
    Tap({0, 0});
    // A comma at the end of a text takes only half the width of a character, but a full one if a
    // character follows. The caret has to stand where that next character will begin, not where
    // the text ends now.
    const float place = placeAfter("好，");
    placeAfter("你");
    // PlaceOf() is given an offset in bytes, here six for two characters of three bytes each. It
    // tells where the character typed last begins, which must be where the caret stood before.
    EXPECT_NEAR(label.PlaceOf(std::string_view("好，").size()).x, place, 1);
    // A longer text scrolls, so that the caret stays in the field.
    for (int i = 0; i < 20; ++i) EXPECT_LE(placeAfter("好，"), label.rect().right);
    // On its way back, it stands at the right edge until the text begins in the field.
    for (int i = 0; i < 20; ++i) {
        // Typing an empty text just runs the frame that handles the key. After the 20 steps, 23 of
        // the 43 characters still lie before the caret, so the text hasn't yet moved back to its
        // beginning.
        input.KeyChanged(Key::Left, true);
        EXPECT_GT(placeAfter(""), label.rect().right - 2 * label.fontSize());
    }
}

TEST_F(WidgetsTest, TypingReplacesTheSelectedText) {
    SceneObject& root = Show(R"(
        <object name="Name"><Widget width="300"/><BoxCollider/><Input characterLimit="8"/>
            <object name="Text"><Label width="280" height="40"/></object>
        </object>)");
    Input& field = *root.Find("Name")->GetComponent<Input>();
    const auto type = [&](const char* text) {
        input.TextTyped(text);
        Frame();
        return field.value();
    };
    // The value fills the limit of eight characters. "Ana" can be entered only because the
    // selected text is removed before the limit is applied.
    field.set_value("Heron211");
    field.SelectAll();
    Tap({0, 0});  // the first touch only opens the keyboard; the text stays selected
    EXPECT_EQ(type("Ana"), "Ana");
    // The selection is gone once it has been replaced, so this letter is added behind the text
    // instead of replacing it.
    EXPECT_EQ(type("s"), "Anas");

    input.KeyChanged(Key::Control, true);
    input.KeyChanged(Key::A, true);
    Frame();
    input.KeyChanged(Key::Control, false);
    // Shift goes down before a capital letter is typed. Neither this nor the release of Control
    // may drop the selection.
    input.KeyChanged(Key::Shift, true);
    EXPECT_EQ(type("Bo"), "Bo");
    input.KeyChanged(Key::Control, true);
    input.KeyChanged(Key::A, true);
    // At the end of the frame Control is no longer held. The field therefore has to go by whether
    // it was down when A came, not by its state when the frame is handled.
    input.KeyChanged(Key::Control, false);  // in the same long frame
    Frame();
    EXPECT_EQ(type("Al"), "Al");
    // Control went up before A went down, and goes down again after it.
    input.KeyChanged(Key::Control, true);
    input.KeyChanged(Key::Control, false);
    input.KeyChanged(Key::A, true);
    input.TextTyped("a");
    input.KeyChanged(Key::A, false);
    input.KeyChanged(Key::Control, true);
    // Here A came while Control was up, so it selects nothing and the letter is added to the text.
    // Control is down when the frame runs, which must not matter either.
    EXPECT_EQ(type(""), "Ala");
    input.KeyChanged(Key::Control, false);
    // Backspace shows whether something was selected after all. It removes just the last letter,
    // where a selection would have vanished as a whole.
    input.KeyChanged(Key::Backspace, true);
    EXPECT_EQ(type(""), "Al");

    field.SelectAll();
    UICamera::Current()->Select(nullptr);
    field.Select();
    EXPECT_EQ(type("i"), "Ali") << "A field that loses the focus forgets its selection.";

    Tap({0, 0});
    field.SelectAll();
    Tap({0, 0});
    // Only the length is compared, because the place of the new letter depends on where the tap
    // put the caret. Four characters prove that the letter was inserted; replacing the selection
    // would leave one.
    EXPECT_EQ(type("b").size(), 4u) << "The second touch sets the caret.";
    UICamera::Current()->Select(nullptr);
    field.Select();
    field.SelectAll();
    Tap({0, 0});
    EXPECT_EQ(type("c").size(), 5u) << "So does the first one if the field already had the focus.";
    field.SelectAll();
    input.KeyChanged(Key::Backspace, true);
    EXPECT_EQ(type(""), "");
    field.set_value("Heron");
    field.SelectAll();
    // The word being composed takes the place of the selected text on the screen even before it is
    // finished.
    input.compositionText = "ni";
    Frame();
    EXPECT_EQ(root.Find("Name/Text")->GetComponent<Label>()->text(), "ni");
}

TEST_F(WidgetsTest, TextFieldShowsInputMethodComposition) {
    SceneObject& root = Show(R"(
        <object name="Name"><Widget width="300"/><BoxCollider/><Input placeholder="Your name" characterLimit="6"/>
            <object name="Text"><Label width="280" height="40"/></object>
        </object>
        <object name="Secret" position="0 300 0"><Widget width="300"/><BoxCollider/><Input kind="Password"/>
            <object name="Text"><Label width="280" height="40"/></object>
        </object>)");
    const Input& field = *root.Find("Name")->GetComponent<Input>();
    // Sets the unfinished word, runs one frame and returns what the label shows. This may differ
    // from the field's value, which doesn't contain the unfinished word.
    const auto shows = [&](const char* name, const char* unfinished) {
        input.compositionText = unfinished;
        Frame();
        return root.Find(name)->Find("Text")->GetComponent<Label>()->text();
    };
    Tap({0, 0});
    EXPECT_EQ(shows("Name", "ni"), "ni");
    // The caret's place is reported in screen coordinates, so it is compared with the field's
    // centre on the screen. Its head must be higher than its foot, with y growing upwards.
    EXPECT_LT(Length(input.caretFoot - OnScreen({0, 0})), 200);
    EXPECT_GT(input.caretHead.y, input.caretFoot.y);
    EXPECT_EQ(shows("Name", ""), "Your name");
    input.TextTyped("李a");
    // Moves the caret between the two characters. The unfinished word must appear there and not at
    // the end, while the value stays as it was.
    input.KeyChanged(Key::Left, true);
    EXPECT_EQ(shows("Name", "xiao"), "李xiaoa");
    EXPECT_EQ(field.value(), "李a");
    // If the player taps something else, the field keeps the word that the input method was still composing. The next
    // field must not get this word, too.
    Tap({0, 300});
    // The word is inserted at the caret and makes the text exactly six characters long, which is
    // the limit.
    EXPECT_EQ(field.value(), "李xiaoa");
    EXPECT_EQ(input.compositionText, "");
    // A password field ignores a word that the input method is still composing. The field shows only dots, so the
    // player wouldn't notice which word he enters.
    EXPECT_EQ(shows("Secret", "公开赛"), "");
    Tap({0, 0});
    EXPECT_EQ(root.Find("Secret")->GetComponent<Input>()->value(), "");
    // The word is still unfinished when the screen is deactivated. It must be cleared, or a field
    // that opens later would get it.
    shows("Name", "abc");
    root.SetActive(false);
    EXPECT_EQ(input.compositionText, "");
}

TEST_F(WidgetsTest, AListIsFlungAndSpringsBack) {
    SceneObject& root = Show(R"(
        <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 300 400"/><ScrollView/>
            <object name="Content"><Widget width="300" height="2000" pivot="Top"/><BoxCollider/><DragToScroll/></object>
        </object>)");
    ScrollView& view = *root.Find("List")->GetComponent<ScrollView>();
    const Panel& panel = view.panel();
    // Tells how far the list has moved up from its beginning. It is 0 at rest, positive further
    // down the list, and negative if the list has been pulled past its beginning.
    const auto passed = [&] { return panel.rect().top * -1 + view.bounds().top; };
    // Taken before the first touch, so that the comparison further down covers dragging, flinging
    // and springing back.
    const int built = panel.buildCount();
    EXPECT_EQ(passed(), 0);

    Press({0, -100});
    // Ten steps of 20 units make 200, and the list has to follow them exactly. As the finger is
    // lifted without a pause, the list keeps its speed.
    for (float y = -100; y < 100; y += 20) MoveTo({0, y + 20});
    EXPECT_NEAR(passed(), 200, 0.01f);
    Release();
    for (int i = 0; i < 200; ++i) Frame();
    EXPECT_GT(passed(), 400);  // the list continued to scroll
    // After the list has come to rest, another frame may not move it by even a fraction. It rests
    // on a whole unit.
    const float rest = passed();
    Frame();
    EXPECT_EQ(passed(), rest);
    EXPECT_EQ(rest, std::round(rest));

    // A tap stops the list, even if the finger that flung it moved and was lifted in the same frame.
    view.ResetPosition();
    Press({0, -100});
    for (float y = -100; y < 100; y += 20) MoveTo({0, y + 20});
    // The last movement and the release reach the same frame. The list must still be flung by
    // them, and the tap that follows must still stop it.
    input.TouchMoved(1, OnScreen({0, 140}));
    Release();
    Frame();
    Tap({0, 0});
    const float stopped = passed();
    for (int i = 0; i < 50; ++i) Frame();
    EXPECT_NEAR(passed(), stopped, 1);

    view.ResetPosition();
    Press({0, 0});
    MoveTo({0, -90});  // once the list is past its beginning, it moves only a third as far as the finger
    MoveTo({0, -180});
    // A list that followed the finger exactly would be at -180. The bounds leave room for the
    // resistance without fixing its exact amount.
    EXPECT_LT(passed(), -50);
    EXPECT_GT(passed(), -180);
    Frame();
    Release();
    for (int i = 0; i < 100; ++i) Frame();
    EXPECT_NEAR(passed(), 0, 0.6f);
    EXPECT_EQ(panel.buildCount(), built);  // scrolling hasn't rebuilt the mesh

    // The list also springs back if its content is replaced during the drag.
    Press({0, 0});
    MoveTo({0, -90});
    MoveTo({0, -180});
    SceneObject& content = *root.Find("List/Content");
    // The copy is made before the original is destroyed, so the list is never empty. The original
    // was the object that the finger held, and it can no longer tell the list that the drag has
    // ended.
    Instantiate(content, content.parent());
    content.DestroyNow();
    // The finger is still down during these frames. The list must begin to spring back by itself
    // and not wait for the release.
    for (int i = 0; i < 100; ++i) Frame();
    EXPECT_NEAR(passed(), 0, 0.6f);
    Release();
}

TEST_F(WidgetsTest, ScrollBarAndListStayInSync) {
    SceneObject& root = Show(R"(
        <object name="Bar" position="200 0 0"><Widget width="20" height="400"/><BoxCollider/><ScrollBar direction="TopToBottom"/></object>
        <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 300 400"/><ScrollView verticalBar="../Bar"/>
            <object name="Rows"><Grid cellsPerLine="1" cellHeight="100"/></object>
        </object>)");
    SceneObject& rows = *root.Find("List/Rows");
    ScrollBar& bar = *root.Find("Bar")->GetComponent<ScrollBar>();
    const auto add = [&](int count) {
        for (int i = 0; i < count; ++i) rows.GetComponent<Grid>()->AddChild(SceneObject::Create("Row", &root));
        for (SceneObject* row : rows.children()) {
            // The loop also meets the rows from an earlier call, which already have their widget
            // and must not get a second one.
            if (!row->GetComponent("Widget")) row->AddComponent("Widget");
        }
        // Two frames give the grid, the list and the bar time to take over the new rows one after
        // another.
        Frame();
        Frame();
    };
    ScrollView& view = *root.Find("List")->GetComponent<ScrollView>();
    add(8);
    view.ResetPosition();
    // Eight rows of 100 make 800 units, of which the view shows 400, so the bar has half its
    // length. The other 400 can be scrolled, and moving by 100 of them gives 0.25. With 16 rows, a
    // quarter is visible.
    EXPECT_FLOAT_EQ(bar.barSize(), 0.5f);
    EXPECT_EQ(bar.value(), 0);
    view.MoveRelative({0, 100});
    EXPECT_FLOAT_EQ(bar.value(), 0.25f);
    add(8);
    EXPECT_FLOAT_EQ(bar.barSize(), 0.25f);
    Press({200, 0});  // the bar's middle comes under the finger
    EXPECT_NEAR(bar.value(), 0.5f, 0.01f);
    // The finger goes beyond the end of the bar at -200, so the value stops at 1. Sixteen rows are
    // 1600 units long and 400 are visible, which leaves 1200 to scroll.
    MoveTo({200, -400});
    // The list has scrolled by 1200 units to its end. Before that, ResetPosition() had moved it up by 150 units,
    // because its first row began that far below the top of the view.
    EXPECT_EQ(root.Find("List")->transform.localPosition().y, 1200 + 150);
    Release();
}

// The player taps a button three times. His first click changes the screen, and so does a server's message a moment
// later.
TEST_F(WidgetsTest, RepeatedTapOnJustChangedButtonIsIgnored) {
    using Change = void (*)(SceneObject&);
    const Change nothing = [](SceneObject&) {};
    const Change close = [](SceneObject& screen) { screen.Find("Buy")->SetActive(false); };
    const Change cover = [](SceneObject& screen) { screen.Find("Mask")->SetActive(true); };
    const Change uncover = [](SceneObject& screen) { screen.Find("Mask")->SetActive(false); };
    // Static, like the helpers below. The changes are plain function pointers, so their lambdas
    // can't capture anything and may use only static variables.
    static const auto write = [](SceneObject& screen, const char* button, const char* words) {
        screen.Find(button)->Find("Text")->GetComponent<Label>()->set_text(words);
    };
    // Makes the lower button look like the same button built anew: the old one disappears, and the
    // other one takes its name as well as new words.
    static const auto showNext = [](SceneObject& screen, const char* words) {
        screen.Find("Buy")->SetActive(false);
        write(screen, "Pay", words);
        screen.Find("Pay")->name = "Buy";
    };
    const Change rename = [](SceneObject& screen) { write(screen, "Buy", "Sell"); };
    const Change showThree = [](SceneObject& screen) { write(screen, "Buy", "Claim (3 left)"); };
    const Change showTwo = [](SceneObject& screen) { write(screen, "Buy", "Claim (2 left)"); };
    const Change talk = [](SceneObject& screen) { screen.Find("Talk")->SetActive(true); };
    const Change showTwin = [](SceneObject& screen) { showNext(screen, "Buy"); };
    const Change showTwoAnew = [](SceneObject& screen) { showNext(screen, "Claim (2 left)"); };
    const Change showSeat = [](SceneObject& screen) { write(screen, "Buy", "1"); };
    const Change showNextSeat = [](SceneObject& screen) { showNext(screen, "2"); };
    // Unlike showNext, this leaves the lower button its own name. So it stands for a different
    // button that happens to appear in the same place.
    static const auto showRow = [](SceneObject& screen, const char* words) {
        screen.Find("Buy")->SetActive(false);
        write(screen, "Pay", words);
    };
    const Change showFirstRow = [](SceneObject& screen) { write(screen, "Buy", "Buy 500"); };
    const Change showNextRow = [](SceneObject& screen) { showRow(screen, "Buy 500"); };
    const Change showDearerRow = [](SceneObject& screen) { showRow(screen, "Buy 800"); };
    const Change showIcon = [](SceneObject& screen) { write(screen, "Buy", ""); };
    const Change showNextIcon = [](SceneObject& screen) { showRow(screen, ""); };
    const Change showPrice = [](SceneObject& screen) { write(screen, "Buy", "1,050"); };
    // The first change runs within the first click, the second one right after the first tap, like
    // an answer from a server. The last number tells how many of three taps must count.
    struct Case {
        const char* what;
        Change byClick, byServer;
        double pause;
        size_t clicks;
    };
    // A pause of 0.6 gives one click where the button has become another, because an ignored tap
    // starts the wait again. The third tap comes 1.2 seconds after the first, but only 0.6 after
    // the second. With 0.7, each tap has waited long enough.
    const Case cases[] = {
        {"a button that stays, as in a match", nothing, nothing, 0.05, 3},
        {"a counter, which shows another number", rename, nothing, 0.05, 3},
        {"a button that says something else with the answer", nothing, rename, 0.6, 1},
        {"the same, and he looks at it", nothing, rename, 0.7, 3},
        {"a counter, which shows another number with the answer", showThree, showTwo, 0.05, 3},
        {"the same, in a list that is filled anew", showThree, showTwoAnew, 0.3, 3},
        {"a price", showSeat, showPrice, 0.05, 3},
        {"a seat in the place of another", showSeat, showNextSeat, 0.6, 1},
        {"the next row of a list, which moves up and says the same", showFirstRow, showNextRow, 0.3, 3},
        {"the next row, which has another price", showFirstRow, showDearerRow, 0.6, 1},
        {"an icon in the place of another", showIcon, showNextIcon, 0.6, 1},
        {"a popup with a button below it", close, nothing, 0.6, 1},
        {"the same, and he looks at that", close, nothing, 0.7, 3},
        {"one page after another, by a double click", nothing, showTwin, 0.2, 2},
        {"the same, and he taps on", nothing, showTwin, 0.3, 3},
        {"a talk, through which he hammers", talk, nothing, 0.3, 3},
        {"an order, by a double click", cover, uncover, 0.2, 2},
        {"one order after another", cover, uncover, 0.3, 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SceneObject& root = Show(R"(
            <object name="Screen" layer="GUI"><Panel/>
                <object name="Pay"><Widget width="100" height="100"/><BoxCollider/><Button/>
                    <object name="Text"><Label text="Pay"/></object></object>
                <object name="Buy"><Widget width="100" height="100" depth="1"/><BoxCollider/><Button/>
                    <object name="Text"><Label text="Buy"/></object></object>
                <object name="Mask" active="false"><Widget width="900" height="900" depth="2"/><BoxCollider/></object>
                <object name="Talk" active="false"><Widget width="90" height="90" depth="3"/><BoxCollider/>
                    <object name="Text"><Label/></object></object>
            </object>)");
        SceneObject& screen = *root.Find("Screen");
        // Taken before any change, because some of them rename this button to "Buy". A later
        // search by name could find the wrong one.
        SceneObject& below = *screen.Find("Pay");
        size_t clicks = 0;
        // Both buttons share this handler, so it doesn't matter which one gets a tap. The change
        // by the click happens just once, also if the next click lands on the other button.
        const auto count = [&](SceneObject&) {
            if (++clicks == 1) c.byClick(screen);
        };
        const Subscription buying = EventListener::Get(*screen.Find("Buy")).onClick.Add(count);
        SceneObject& speech = *screen.Find("Talk");
        // The talk shows new words after each click. Hammering through it must still work,
        // although its text differs at every tap.
        const Subscription talking = EventListener::Get(speech).onClick.Add(
            [&](SceneObject&) { speech.Find("Text")->GetComponent<Label>()->set_text(Format("Line {0}", ++clicks)); });
        const Subscription paying = EventListener::Get(below).onClick.Add(count);
        for (int tap = 0; tap < 3; ++tap) {
            Tap({0, 0});
            if (tap == 0) c.byServer(screen);
            // The pause runs from one tap to the next, so the 0.04 seconds of the tap itself are
            // taken off. For 0.6 this leaves ten frames of 0.056 seconds.
            for (int frame = 0; frame < 10; ++frame) Frame((c.pause - 0.04) / 10);
        }
        EXPECT_EQ(clicks, c.clicks);
        // A tap on another position counts without a delay.
        below.transform.set_localPosition({100, 0, 0});
        // The lower button has been moved out from under the other one. This tap follows the last
        // one closely, so it would be ignored if the wait applied to the whole screen and not to
        // the place.
        Tap({100, 0});
        EXPECT_EQ(clicks, c.clicks + 1);
        root.parent()->DestroyNow();
    }
}

// A frame lasts 0.3 seconds, so nobody knows when the second tap came.
TEST_F(WidgetsTest, DoubleClickInASlowFrameOrdersOnce) {
    SceneObject& root = Show(R"(
        <object name="Buy"><Widget width="100" height="100"/><BoxCollider/><Button/><Label text="Buy"/></object>
        <object name="Mask" active="false"><Widget width="900" height="900" depth="2"/><BoxCollider/></object>)");
    size_t clicks = 0;
    // The click covers the button until the order is answered. The mask is removed again before
    // the second tap, so the mask itself doesn't keep that tap away.
    const Subscription buying = EventListener::Get(*root.Find("Buy")).onClick.Add([&](SceneObject&) {
        ++clicks;
        root.Find("Mask")->SetActive(true);
    });
    Tap({0, 0});
    root.Find("Mask")->SetActive(false);
    input.TouchDown(1, OnScreen({0, 0}));
    // Measured by frames, the second tap seems to come 0.3 seconds after the first, which would be
    // enough for a second order. It may have come much earlier within the frame, so it has to
    // count as part of a double click.
    Frame(0.3);
    Release();
    EXPECT_EQ(clicks, 1u);
}

// The player taps twice. The first tap closes a window or a row of a list, and the next one takes its place.
TEST_F(WidgetsTest, AButtonWithTheSameWordsIsReadOnlyInTheSameWindow) {
    // In the first case, A and B are panels directly below the base, so they are two windows and
    // the second tap is ignored. In the others they share an object between them and the base,
    // like rows of a list, so the second tap counts. That object needs no panel.
    const std::pair<const char*, size_t> cases[] = {
        {R"(<object name="Base" layer="GUI"><Panel/>
            <object name="A" layer="GUI"><Panel/>{0}</object>
            <object name="B" layer="GUI"><Panel/>{1}</object></object>)",
         1},
        {R"(<object name="Base" layer="GUI"><Panel/><object name="List" layer="GUI"><Panel/>
            <object name="A" layer="GUI"><Panel/>{0}</object>
            <object name="B" layer="GUI"><Panel/>{1}</object></object></object>)",
         2},
        {R"(<object name="Base" layer="GUI"><Panel/><object name="ScreenWithoutPanel" layer="GUI">
            <object name="A" layer="GUI"><Panel/>{0}</object>
            <object name="B" layer="GUI"><Panel/>{1}</object></object></object>)",
         2},
    };
    // The two buttons have different names but the same words. So the test depends on what the
    // player reads, not on what the objects are called.
    constexpr const char* kButton = R"(<object name="{0}"><Widget width="100" height="100"/><BoxCollider/><Button/>
        <Label text="Continue"/></object>)";
    for (const auto& [windows, expected] : cases) {
        SceneObject& root = Show(Format(windows, Format(kButton, "Continue"), Format(kButton, "OK")));
        SceneObject& next = *root.FindDeep("B");
        next.SetActive(false);
        size_t clicks = 0;
        const Subscription first = EventListener::Get(*root.FindDeep("Continue")).onClick.Add([&](SceneObject&) {
            ++clicks;
            // Destroy() and not DestroyNow(), because the handler is still running for a button
            // inside A.
            root.FindDeep("A")->Destroy();
            next.SetActive(true);
        });
        const Subscription second =
            EventListener::Get(*next.FindDeep("OK")).onClick.Add([&](SceneObject&) { ++clicks; });
        Tap({0, 0});
        // The pause is too long for a double click but shorter than the time after which any tap
        // counts. So only the windows decide about the result.
        for (int i = 0; i < 15; ++i) Frame();
        Tap({0, 0});
        EXPECT_EQ(clicks, expected) << windows;
        root.parent()->DestroyNow();
    }
}

// After a button has changed, a tap on it counts only if the previous tap was at least 0.65 seconds ago. A flick in
// between isn't a tap, so it doesn't prolong this time.
TEST_F(WidgetsTest, AFlickThroughAListIsNoTap) {
    // The button reaches 50 units from its centre. The flick of 200 leaves it and becomes a drag,
    // while the 20 units of the thumb stay on it.
    const std::pair<float, size_t> ways[] = {{200, 2}, {20, 1}};  // a flick, and a tap by a trembling thumb
    for (const auto& [length, expected] : ways) {
        SceneObject& root = Show(R"(
            <object name="Buy"><Widget width="100" height="100"/><BoxCollider/><Button/><Label text="Buy"/></object>)");
        size_t clicks = 0;
        const Subscription buying = EventListener::Get(*root.Find("Buy")).onClick.Add([&](SceneObject&) { ++clicks; });
        Tap({0, 0});
        root.Find("Buy")->GetComponent<Label>()->set_text("Sell");
        // These frames and the later ones together exceed the 0.65 seconds, but the later ones
        // alone don't. So the last tap counts only if the touch in between hasn't started the time
        // anew.
        for (int i = 0; i < 20; ++i) Frame();
        Press({0, 0});
        MoveTo({0, length});
        Release();
        for (int i = 0; i < 15; ++i) Frame();
        Tap({0, 0});
        EXPECT_EQ(clicks, expected) << length;
        root.parent()->DestroyNow();
    }
}

// The second tap of the double click hits the popup that the first one has just opened. Normally,
// a tap beside a field takes the focus from it. Here it must not, or the typed name would be lost.
TEST_F(WidgetsTest, DoubleClickDoesntTakeFocusFromOpenedTextField) {
    SceneObject& root = Show(R"(
        <object name="Screen" layer="GUI"><Panel/>
            <object name="Invite"><Widget width="100" height="100"/><BoxCollider/></object>
            <object name="Popup" active="false"><Widget width="900" height="900" depth="1"/><BoxCollider/>
                <object name="Name" position="0 300 0"><Widget width="300" depth="2"/><BoxCollider/><Input/></object>
            </object>
        </object>)");
    SceneObject& popup = *root.Find("Screen/Popup");
    Input& field = *popup.Find("Name")->GetComponent<Input>();
    const Subscription inviting = EventListener::Get(*root.Find("Screen/Invite")).onClick.Add([&](SceneObject&) {
        popup.SetActive(true);
        field.Select();
    });
    Tap({0, 0});
    Tap({0, 0});
    input.TextTyped("Ann");
    Frame();
    EXPECT_EQ(field.value(), "Ann");
}

TEST_F(WidgetsTest, PagesComeToRestInTheMiddle) {
    SceneObject& root = Show(R"(
        <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 400 200"/><ScrollView movement="Horizontal"/>
            <object name="Pages"><Grid cellWidth="300"/><CentreOnChild/>
                <object name="a"><Widget width="280"/><BoxCollider/><DragToScroll/></object>
                <object name="b"><Widget width="280"/><BoxCollider/><DragToScroll/></object>
                <object name="c"><Widget width="280"/><BoxCollider/><DragToScroll/></object>
            </object>
        </object>)");
    for (int i = 0; i < 50; ++i) Frame();
    SceneObject& pages = *root.Find("List/Pages");
    CentreOnChild& centre = *pages.GetComponent<CentreOnChild>();
    EXPECT_EQ(centre.centred(), pages.Find("a"));
    // Added only after the list has settled on its first page, so that this first arrival isn't
    // logged.
    const Subscription finished = centre.onFinished.Add([] { Write("arrived"); });
    Press({0, 0});
    // Six steps of 30 move the list by 180 units. Page a is then 180 to the left of the middle and
    // page b 120 to the right, so b is nearer and gets centred.
    for (float x = 0; x > -180; x -= 30) MoveTo({x - 30, 0});
    for (int i = 0; i < 10; ++i) Frame();  // the finger rests: no flick
    Release();
    for (int i = 0; i < 50; ++i) Frame();
    EXPECT_EQ(centre.centred(), pages.Find("b"));
    EXPECT_EQ(TakeLog(), "arrived\n");
    EXPECT_NEAR(pages.Find("b")->transform.position().x, 0, 1e-5f);
}

// Four children take turns: a shows the rows 0, 4 and 8, b shows 1 and 5, and so on. The handler
// runs only for a child that has got another row, so it is the place to fill in its content.
TEST_F(WidgetsTest, EndlessListReusesItsChildrenForNewRows) {
    SceneObject& root = Show(R"(
        <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 300 250"/><ScrollView/>
            <object name="Rows"><WrapContent itemSize="100" lastRow="20"/>
                <object name="a"><Widget width="300"/></object><object name="b"><Widget width="300"/></object>
                <object name="c"><Widget width="300"/></object><object name="d"><Widget width="300"/></object>
            </object>
        </object>)");
    ScrollView& view = *root.Find("List")->GetComponent<ScrollView>();
    WrapContent& rows = *root.Find("List/Rows")->GetComponent<WrapContent>();
    const Subscription fill = rows.onInitializeItem.Add(
        [](SceneObject& child, int, int row) { Write(Format("{0} shows {1}", child.name, row)); });
    view.MoveRelative({0, 120});
    EXPECT_EQ(TakeLog(), "");
    view.MoveRelative({0, 100});
    EXPECT_EQ(TakeLog(), "a shows 4\n");
    // One large step can carry a child over more than one round. Here each child is told only the
    // row at which it ends.
    view.MoveRelative({0, 400});
    EXPECT_EQ(TakeLog(), "a shows 8\nb shows 5\nc shows 6\nd shows 7\n");
    // The steps before add up to 620, so this returns to the beginning. Child a goes from row 8
    // straight to row 0 and isn't asked to show row 4 on the way.
    view.MoveRelative({0, -620});
    EXPECT_EQ(TakeLog(), "a shows 0\nb shows 1\nc shows 2\nd shows 3\n");
}

// Logs the object on which it was dropped.
class Role : public DragDropItem {
protected:
    // Calls the base class first, which puts the item in its new place, and then logs. The surface
    // is null if nothing was hit, and source() is set only for a copy.
    void OnDragDropRelease(SceneObject* surface) override {
        DragDropItem::OnDragDropRelease(surface);
        StageTest::Write(object().name + " on " + (surface ? surface->name : "nothing") + (source() ? ", a copy" : ""));
    }
};

TEST_F(WidgetsTest, AnItemIsDroppedOnWhatLiesBelow) {
    SceneObject& root = Show(R"(
        <object name="Bench" position="-300 0 0"><Grid/></object>
        <object name="Guard" position="300 0 0"><Widget/><BoxCollider/><DropSurface/></object>)");
    SceneObject& bench = *root.Find("Bench");
    SceneObject& mika = SceneObject::Create("Mika", &bench);
    mika.AddComponent("BoxCollider");
    Role& role = mika.AddComponent<Role>();
    // The label gives the item something to draw, which the check of the draw list during the drag
    // relies on.
    mika.AddComponent<Label>().set_text("Mika");
    const auto drag = [&](Vector2 from, Vector2 to) {
        Press(from);
        // A first short step starts the drag before the finger jumps to its target.
        MoveTo(from + Vector2{30, 0});
        MoveTo(to);
        // While it is carried, the item is drawn by a panel of its own with a very high depth, so
        // that it isn't hidden by what it passes over. This has to be checked before the release
        // ends the drag.
        EXPECT_NE(world.drawList().ToText().find("UI/Root/Carried: order 0, queue 3000, depth 50000"),
                  std::string::npos);
        Release();
        return TakeLog();
    };
    EXPECT_EQ(drag({-300, 0}, {0, 300}), "Mika on nothing\n");
    // An item that is dropped on nothing returns to its former parent, and the grid puts it back
    // in its old place.
    EXPECT_EQ(mika.parent(), &bench);
    EXPECT_EQ(mika.transform.localPosition(), Vector3());
    role.cloneOnDrag = true;
    EXPECT_EQ(drag({-300, 0}, {300, 0}), "Mika(Clone) on Guard, a copy\n");
    EXPECT_EQ(mika.parent(), &bench);
    // The copy is removed after the drop although it hit a surface. The original never left the
    // bench.
    EXPECT_EQ(world.Find("Mika(Clone)"), nullptr);
    role.cloneOnDrag = false;
    EXPECT_EQ(drag({-300, 0}, {300, 0}), "Mika on Guard\n");
    EXPECT_EQ(mika.parent(), root.Find("Guard"));
}

// Touches are kept as a queue of events for the frames. A tap that begins and ends between two
// frames is spread over two of them, so that code which looks once per frame sees both ends.
TEST(TouchInputTest, NothingBetweenTwoFramesIsLost) {
    TouchInput& input = TouchInput::Instance();
    // The numbers shown aren't those of the device: its finger 77 becomes 0. Each touch takes the
    // lowest free number.
    const auto phases = [&input] {
        std::string text;
        for (const Touch& touch : input.touches()) text += Format("{0} {1}; ", touch.finger, EnumName(touch.phase));
        return text;
    };
    input.TouchDown(77, {1, 1});
    // The touch began in this frame, so its end is held back and appears only after the next
    // BeginFrame(). The same finger can therefore be down again under number 1 while touch 0 still
    // exists.
    input.TouchUp(77);
    input.TouchDown(77, {2, 2});  // the same finger again
    EXPECT_EQ(phases(), "0 Began; 1 Began; ");
    input.BeginFrame();
    EXPECT_EQ(phases(), "0 Ended; 1 Stationary; ");
    input.BeginFrame();
    // Touch 0 has ended and left the list, so its number is free again. The new touch is listed
    // behind the older touch 1, so the order is that of arrival and not of the numbers.
    input.TouchDown(78, {3, 3});
    EXPECT_EQ(phases(), "1 Stationary; 0 Began; ");
    input.BeginFrame();
    input.TouchMoved(78, {5, 3});
    // Disabling the input cancels both touches at once, and this replaces the movement just
    // reported. Widgets can thus let go of what they hold without a click.
    input.set_enabled(false);
    EXPECT_EQ(phases(), "1 Cancelled; 0 Cancelled; ");
    input.BeginFrame();
    // The input is still disabled, so a new touch is dropped, and the cancelled ones have left the
    // list as well.
    input.TouchDown(79, {3, 3});
    EXPECT_EQ(phases(), "");
    // Removes the instance with its disabled state, so that the next test begins with a new one.
    TouchInput::Destroy();
}

}  // namespace
}  // namespace hc
