// Tests templates and copies: nested templates with changes, handles that lead into the copy, and errors that cost only
// the element that contains them.
#include <filesystem>

#include "StageTest.h"
#include "base/Files.h"
#include "stage/objects/Describe.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

// Shows what a template has turned into: when a Lamp is created, it logs its path, its brightness
// and the object its handle leads to. The tests add templates as text or files, instantiate them
// and compare this log, which also receives the error messages. Since OnCreated() already sees the
// members and handles from the XML, they must be set before it is called. The fixture describes
// Lamp's members and its function by name, so that XML and CallAll() can reach them.
class Lamp : public Component {
public:
    int brightness = 1;
    Colour colour;
    Ref<SceneObject> target;
    std::vector<Ref<Lamp>> others;

    void Blink(int times) { StageTest::Write(Format("{0} blinks {1} times", object().name, times)); }

protected:
    void OnCreated() override {
        StageTest::Write(Format("{0}: {1}, shows {2}", object().path(), brightness, target ? target->path() : "none"));
    }
};

class TemplateTest : public StageTest {
protected:
    TemplateTest() {
        // The fixture is constructed for each test, but the descriptions, the layer and the tag
        // are registered only once per process.
        static const bool once = [] {
            DescribeComponent<Lamp>("Lamp")
                .Member<&Lamp::brightness>("brightness")
                .Member<&Lamp::colour>("colour")
                .Member<&Lamp::target>("target")
                .Member<&Lamp::others>("others")
                .Function<&Lamp::Blink>("Blink", {"times"});
            Layer::Define("UI");
            Tag::Define("Door");
            return true;
        }();
        static_cast<void>(once);
    }
    // Leaves no templates to the next test. The base's destructor destroys the world only after
    // this.
    ~TemplateTest() override { Templates::Destroy(); }

    Templates& templates = Templates::Instance();
};

TEST_F(TemplateTest, NestedTemplatesWithChanges) {
    templates.Add("GUI/Light", R"(
        <object name="Light" layer="UI" scale="2">
            <Lamp brightness="3" target="Bulb/Glow"/>
            <object name="Bulb"><object name="Glow"/></object>
        </object>)");
    // Elements in a nested template change what is there or add to it. Right's first Lamp changes
    // the template's Lamp and keeps brightness 3; its second has no counterpart and is added.
    // "Bulb/Glow" is a path to an existing object, and Bulb gains the child Glass. Template names
    // ignore case.
    templates.Add("Hall", R"(
        <object name="Hall" tag="Door" position="1 2 3">
            <object name="Left" template="gui/light"><Lamp brightness="5"/></object>
            <object name="Right" template="GUI/Light" scale="1 2 3">
                <Lamp target=".."/>
                <Lamp brightness="9" colour="#FF0000" others="../Left; ."/>
                <object name="Bulb/Glow" active="false"/>
                <object name="Bulb"><object name="Glass"/></object>
            </object>
        </object>)");
    SceneObject* const hall = Instantiate("HALL");
    ASSERT_TRUE(hall);
    EXPECT_EQ(TakeLog(),
              "Hall(Clone)/Left: 5, shows Hall(Clone)/Left/Bulb/Glow\n"
              "Hall(Clone)/Right: 3, shows Hall(Clone)\n"
              "Hall(Clone)/Right: 9, shows none\n");
    EXPECT_EQ(hall->transform.position(), (Vector3{1, 2, 3}));
    const SceneObject& right = *hall->Find("Right");
    EXPECT_EQ(right.transform.localScale(), (Vector3{1, 2, 3}));
    EXPECT_EQ(right.layer, Layer("UI"));
    EXPECT_FALSE(right.Find("Bulb/Glow")->activeSelf());
    EXPECT_TRUE(right.Find("Bulb/Glass"));
    EXPECT_EQ(World::Instance().FindByTag("Door"), hall);

    // An object of the scene is copied in its current state, and the copy's handles lead into the copy.
    hall->Find("Left")->GetComponent<Lamp>()->brightness = 7;
    // The copy becomes a child of its own original, yet must not contain itself: exactly three
    // Lamps are logged. Brightness 7 instead of 5 shows that the object was copied, not its
    // template.
    SceneObject& copy = Instantiate(*hall, hall);
    EXPECT_EQ(TakeLog(),
              "Hall(Clone)/Hall(Clone)(Clone)/Left: 7, shows Hall(Clone)/Hall(Clone)(Clone)/Left/Bulb/Glow\n"
              "Hall(Clone)/Hall(Clone)(Clone)/Right: 3, shows Hall(Clone)/Hall(Clone)(Clone)\n"
              "Hall(Clone)/Hall(Clone)(Clone)/Right: 9, shows none\n");
    const Lamp& second = *copy.Find("Right")->GetComponents<Lamp>()[1];
    EXPECT_EQ(second.colour, (Colour{1, 0, 0, 1}));
    ASSERT_EQ(second.others.size(), 2u);
    EXPECT_EQ(&second.others[0]->object(), copy.Find("Left"));

    // The text "2" is converted to the parameter's type. The result counts the calls, one for each
    // Lamp on Right.
    EXPECT_EQ(copy.Find("Right")->CallAll("Blink", {"2"}), 2u);
    EXPECT_EQ(TakeLog(), "Right blinks 2 times\nRight blinks 2 times\n");
}

TEST_F(TemplateTest, InvalidElementDoesntAffectRestOfTemplate) {
    templates.Add("Faulty", R"(<object name="Faulty" layer="Nowhere" size="3">
        <Lmap/>
        <Lamp brightness="much" target="Missing"/>
        <object name="Inner" template="Faulty"/>
        <object name="Sound"><Lamp brightness="4"/></object>
    </object>)");
    // Invalid XML, in contrast, costs the whole template.
    templates.Add("Torn", "<object name=\"Torn\">\n<Lamp>");
    EXPECT_TRUE(Instantiate("Faulty"));
    EXPECT_FALSE(Instantiate("Torn"));
    EXPECT_EQ(TakeLog(),
              "Template faulty, line 1, Faulty: There is no layer \"Nowhere\".\n"
              "Template faulty, line 1, Faulty: Transform has no member size.\n"
              "Template faulty, line 2, Faulty: There is no component class Lmap.\n"
              "Template faulty, line 3, Faulty: Not a number: \"much\"\n"
              "Template Faulty is part of itself.\n"
              "Template faulty, line 4, Faulty: The child Inner is left out.\n"
              "Template faulty, line 3, Faulty: There is no object \"Missing\".\n"
              "Faulty(Clone): 1, shows none\n"
              "Faulty(Clone)/Sound: 4, shows none\n"
              "Template torn, line 2, not valid XML: Start-end tags mismatch\n");
}

// The XML reader converts the text to UTF-8, which is longer. So an error's offset lies beyond the file's end.
TEST_F(TemplateTest, AnErrorInALatin1FileIsLogged) {
    templates.Add("Latin", R"(<?xml version="1.0" encoding="ISO-8859-1"?><!--)" + std::string(1 << 20, '\xE9') +
                               R"(--><object name="Latin" size="3"/>)");
    EXPECT_TRUE(Instantiate("Latin"));
    EXPECT_EQ(TakeLog(), "Template latin, line 1, Latin: Transform has no member size.\n");
}

TEST_F(TemplateTest, AChangedFileIsSeenAtOnce) {
    namespace fs = std::filesystem;
    const TemporaryFolder folder;
    // Explicit ages make the file times differ, however quickly the test writes.
    const auto write = [&](const char* name, const char* text, int age) {
        WriteFile(folder / name, text);
        fs::last_write_time(folder / name, fs::file_time_type::clock::now() - std::chrono::hours(age));
    };
    write("Outer.xml", R"(<object name="Outer"><object name="In" template="Sub/Inner"/></object>)", 3);
    write("Sub/Inner.xml", R"(<object name="Inner"><object name="Old"/></object>)", 2);
    templates.AddFolder(folder.path());
    EXPECT_TRUE(Instantiate("outer")->Find("In/Old"));
    // The new text is as long as the old, so the size doesn't reveal the change, only the time
    // does. Outer.xml itself stays unchanged.
    write("Sub/Inner.xml", R"(<object name="Inner"><object name="New"/></object>)", 1);
    EXPECT_TRUE(Instantiate("outer")->Find("In/New"));
}

}  // namespace
}  // namespace hc
