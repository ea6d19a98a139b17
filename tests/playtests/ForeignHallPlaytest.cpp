// A server's hall comes as a package that the client has never seen. The one in foreignhall/ was written from what
// scripts are promised alone, by somebody who didn't know ours, and reports each of its steps.
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

#include "base/Files.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

// The client's own boxes, with the scripts of that hall.
constexpr std::pair<const char*, const char*> kBoxes[] = {
    {"PopupMessage", R"(<object name="PopupMessage" template="Kit/Dialog">
        <LuaComponent scriptFile="Popup/PopupMessage"/><object name="Window/Close" active="false"/></object>)"},
    {"TipWithTween", R"(<object name="TipWithTween" layer="GUI"><Panel/><TipWithTween/>
        <LuaComponent scriptFile="Popup/PopupMessage"/></object>)"},
    {"UIPause", R"(<object name="UIPause" template="Kit/Popup"><LuaComponent scriptFile="Popup/UIPause"/></object>)"},
    {"ForeignCell", R"(<object name="ForeignCell" layer="GUI"><Sprite height="100"/>
        <object name="Words"><Label/><MultiLabel/></object></object>)"},
};

constexpr const char* kList = R"(
    <object name="{0}"><Panel isClipping="true" clipRegion="0 0 600 600"/><ScrollView movement="Vertical"/><{1}/>
        <object name="Grid"><Grid arrangement="Vertical" cellWidth="600" cellHeight="100"/></object></object>)";

// What its screens want to find in their layouts.
std::string PartsOf(std::string_view screen) {
    if (screen == "UIRoles") return R"(<object name="Preview"><ModelShowItem/></object>)";
    if (screen == "UIGuide") return R"(<object name="Tip" template="Prefab/GUI/GuideTip"><GuideTip/></object>)";
    if (screen == "UISquad") {
        return R"(<object name="Title"><Label/><MultiLabel/></object><object name="Radar"><MeshRenderer/><RadarItem/></object>
                  <object name="Icon"><Sprite/><UIDragDropItemEvent/></object>
                  <object name="Number"><Label/><TweenNumber/></object>
                  <object name="Flight"><AnimationResp/><BezierAnimator/></object>)";
    }
    if (screen == "UIWidgets") {
        return Format(kList, "Growing", "ScrollViewIncLoad") + Format(kList, "Spread", "ScrollViewAsyncLoadItem") +
               R"(<object name="Outside"><UICloseOnClick/></object><object name="Video"><VideoPlayer/><MediaPlayer/><object name="PlayBtn"/></object>
                  <object name="Holder"><SceneObjectPlaceholder/><WidgetPlaceholder/></object>
                  <object name="Strip"><DBG_0/><DBG_1/></object>)";
    }
    if (screen == "UIParts") {
        return R"(<object name="Tip" template="Prefab/GUI/GuideTip"><GuideTip/></object><object name="Words"><Label/></object>
                  <object name="Later" active="false"><SceneObjectPlaceholder/></object>
                  <object name="Thing"><MeshRenderer mesh="Shape/Cube" material="Court/planks"/><ShowProp/></object>)";
    }
    return {};
}

// The game's package, with other scripts and other layouts in it.
class ForeignPackage {
public:
    ForeignPackage() {
        const fs::path usual = fs::canonical(ProgramFolder() / "../data");
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(usual)) {
            const fs::path place = package() / fs::relative(entry.path(), usual);
            fs::create_directories(entry.is_directory() ? place : place.parent_path());
            if (!entry.is_directory()) fs::create_symlink(entry.path(), place);
        }
        fs::remove_all(package() / "lua/Custom");
        fs::copy(hall / "Custom", package() / "lua/Custom", fs::copy_options::recursive);
        for (const auto& [name, layout] : kBoxes) AddLayout(name, layout);
        for (const fs::directory_entry& script : fs::directory_iterator(hall / "Custom/UI")) {
            const std::string name = script.path().stem();
            AddLayout(
                name,
                Format(R"(<object name="{0}" layer="GUI"><Panel/><LuaComponent scriptFile="UI/{0}"/>{1}</object>)",
                       name, PartsOf(name)));
        }
        const Bundles packages = MakeStartPackages(package());
        for (const auto& [name, bytes] : packages) fs::remove(package() / "streaming/Android" / name);  // only a link
        WriteBundles(packages, package() / "streaming");
        setenv("HC_DATA", package().c_str(), 1);
    }
    ~ForeignPackage() { unsetenv("HC_DATA"); }

    fs::path package() const { return m_folder / "data"; }

private:
    void AddLayout(std::string_view name, const std::string& layout) const {
        const fs::path file = package() / Format("art/Prefab/GUI/{0}.xml", name);
        fs::remove(file);
        WriteFile(file, layout);
    }

    const fs::path hall = fs::path(PROJECT_FOLDER) / "tests/playtests/foreignhall";
    TemporaryFolder m_folder;
};

TEST(scripts, AHallThatTheClientHasNeverSeen) {
    const ForeignPackage package;
    TestClient client;
    client.log().AllowError("");  // it asks for much that isn't there
    LogIn(client);
    client.RunUntilShown("UIHall(Clone)");
    RunScript("RunAll()");
    client.Run(5);
    client.Picture("foreign");

    RunScript("StartPractice(10001)");
    RunUntilBegun(client);
    client.Run(5);

    const std::vector<std::pair<LuaValue, LuaValue>> steps = ScriptTable("Results")["list"].table().entries();
    EXPECT_GT(steps.size(), 900u);
    for (const auto& [number, step] : steps) {
        EXPECT_TRUE(step["ok"].isTrue()) << step["step"].ToString() << ": " << step["text"].ToString();
    }
}

}  // namespace
}  // namespace hc
