// Tests the loading of scenes, and the preferences that a device stores.
#include <filesystem>
#include <fstream>

#include "StageTest.h"
#include "stage/objects/Describe.h"
#include "stage/objects/Templates.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "stage/render/Assets.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/GreyBackend.h"

namespace hc {
namespace {

// Steps scene loads frame by frame and checks what they replace, keep, report and log, then checks
// that stored preferences survive closing and reopening their file. The fixture describes a
// component whose attributes can name an object or a material, and adds a template that uses it.
// Scene tests start a load, and WaitFor runs frames until it ends. The instances of Scenes and
// Assets are shared by the whole process, so the fixture destroys them after each test.
class Door : public Component {
public:
    Ref<SceneObject> leadsTo;
    std::shared_ptr<Material> material;
};

class PlayScenesTest : public StageTest {
protected:
    PlayScenesTest() {
        // The constructor runs for each test, but the initialiser of a local static runs once per
        // process, so the component isn't described a second time.
        static const bool once = [] {
            DescribeComponent<Door>("Door").HC_MEMBERS(Door, leadsTo, material);
            return true;
        }();
        static_cast<void>(once);
        Templates::Instance().Add("Hall", R"(<object name="Hall">
            <object name="Entry"><Door leadsTo="../Court/Middle"/></object>
            <object name="Court"><object name="Middle"/></object>
        </object>)");
    }
    ~PlayScenesTest() override {
        Scenes::Destroy();
        Assets::Destroy();
    }

    // Runs at most 20 frames, so a load that never ends fails the test instead of hanging it.
    // Progress may stay the same from one frame to the next, but mustn't fall.
    void WaitFor(const SceneLoad& load) {
        float last = 0;
        for (int i = 0; i < 20 && !load.isDone; ++i) {
            world.Frame(0.02);
            EXPECT_GE(load.progress, last);
            last = load.progress;
        }
        EXPECT_TRUE(load.isDone);
    }

    World& world = World::Instance();
};

TEST_F(PlayScenesTest, LoadedSceneReplacesAllButPersistentObjects) {
    SceneObject::Create("Old").AddComponent<Witness>();
    SceneObject::Create("Popup").staysAcrossScenes = true;
    Scenes& scenes = Scenes::Instance();
    const Subscription heard =
        scenes.loaded.Add([&](const std::string& name, SceneMode mode) { Write(Format("{0} {1}", name, mode)); });
    TakeLog();

    const auto load = scenes.Load("Hall");
    // Load only begins the work. The old scene stays until frames have run.
    EXPECT_NE(world.Find("Old"), nullptr);
    WaitFor(*load);
    EXPECT_EQ(load->progress, 1);
    EXPECT_EQ(scenes.active(), "Hall");
    EXPECT_EQ(world.Find("Old"), nullptr);
    EXPECT_NE(world.Find("Popup"), nullptr);
    // A reference within the template now leads to an object of the scene.
    EXPECT_EQ(world.Find("Entry")->GetComponent<Door>()->leadsTo, Ref<SceneObject>(world.Find("Middle")));
    // Old still gets two updates while the new scene loads, is disabled before it is destroyed,
    // and is gone by the time the listener hears of the new scene.
    EXPECT_EQ(TakeLog(), "Old: started\nOld: update\nOld: update\nOld: disabled\nOld: destroyed\nHall Single\n");
}

TEST_F(PlayScenesTest, ScenesLoadOneByOneAndMissingSceneIsSkipped) {
    Scenes& scenes = Scenes::Instance();
    scenes.names = {"Startup", "Hall"};
    const auto first = scenes.Load("Hall");
    const auto missing = scenes.Load("Nowhere");
    const auto second = scenes.Load("Hall", SceneMode::Additive);
    // Loads finish in the order in which they were requested, so waiting for the last one also
    // covers the first two.
    WaitFor(*second);
    EXPECT_TRUE(first->isDone && !first->hasFailed);
    EXPECT_TRUE(missing->hasFailed);
    EXPECT_EQ(scenes.IndexOf(scenes.active()), 1);
    // One Entry comes from the first load, and one from the additive load, which keeps what is
    // there.
    size_t entries = 0;
    for (const SceneObject* object : world.objects()) entries += object->name == "Entry";
    EXPECT_EQ(entries, 2);
    EXPECT_NE(TakeLog().find("Nowhere"), std::string::npos);
}

TEST_F(PlayScenesTest, PreloadedTexturesAreUsedAndDamagedOneIsLogged) {
    GreyBackend screen;
    world.drawBackend = &screen;
    const Picture oak{2, 1, {1, 2, 3, 255, 4, 5, 6, 255}};
    const std::pair<const char*, std::string> files[] = {
        {"Oak.png", oak.ToPng()},
        {"Oak.material", R"(<material _MainTex="Oak"/>)"},
        {"Rotten.png", oak.ToPng().substr(0, 45)},
        {"Rotten.material", R"(<material _MainTex="Rotten"/>)"},
    };
    for (const auto& [name, content] : files) Assets::Instance().Override(name, std::make_shared<std::string>(content));
    Templates::Instance().Add("House",
                              R"(<object name="House"><object name="Front"><Door material="Oak"/></object></object>)");
    Templates::Instance().Add("Ruin",
                              R"(<object name="Ruin"><object name="Back"><Door material="Rotten"/></object></object>)");

    WaitFor(*Scenes::Instance().Load("House"));
    EXPECT_EQ(world.Find("Front")->GetComponent<Door>()->material->texture(Name("_MainTex"))->pixels(), oak.pixels);
    EXPECT_EQ(TakeLog(), "");
    WaitFor(*Scenes::Instance().Load("Ruin"));
    EXPECT_NE(TakeLog().find("The picture is damaged"), std::string::npos);
    // The world holds a plain pointer to the local back end, so it must let go before the test
    // returns.
    world.drawBackend = nullptr;
}

TEST(Preferences, AreRestoredAfterRestart) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder / "preferences";
    Preferences& preferences = Preferences::Instance();
    preferences.Open(file);
    EXPECT_EQ(preferences.GetInt("JoyMove", 3), 3);
    preferences.SetInt("JoyMove", -1);
    preferences.SetFloat("Btn_1_x", 0.1f);
    // Tabs, line breaks and backslashes could be mistaken for the file's own separators, so key
    // and value must both come back unchanged.
    preferences.SetText("a\tkey\\n", "two\nlines\r\\ and\ta tab");
    preferences.SetText("gone", "x");
    preferences.Delete("gone");
    preferences.Save();

    // Without this, the values could come from memory instead of the file. The first reference
    // mustn't be used from here on.
    Preferences::Destroy();
    Preferences& next = Preferences::Instance();
    next.Open(file);
    EXPECT_EQ(next.GetInt("JoyMove"), -1);
    EXPECT_EQ(next.GetFloat("Btn_1_x"), 0.1f);
    EXPECT_EQ(next.GetText("a\tkey\\n"), "two\nlines\r\\ and\ta tab");
    // The entry holds text, so asking for a number gives the fallback.
    EXPECT_EQ(next.GetInt("a\tkey\\n", 7), 7);
    EXPECT_FALSE(next.Has("gone"));
    // Comes before the temporary folder is removed at the end of the test.
    Preferences::Destroy();
}

}  // namespace
}  // namespace hc
