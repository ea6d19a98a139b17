/*
 * Requests scene changes and checks which of them are accepted, which scene names are recorded and
 * which objects survive. An accepted request is not yet a finished one, so the tests run the
 * client on before they look at the result. Each test begins in the scene "Startup". The last two
 * tests repeat random choices of the loading screen often enough to see their whole range.
 */
#include <set>

#include "client/common/LanguageConfig.h"
#include "client/ui/SceneManager.h"
#include "client/ui/SceneParts.h"
#include "client/ui/UILoadingOld.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/Templates.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Label.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

using SceneChange = AtLogin;

TEST_F(SceneChange, IsRefusedForTheSameSceneAndDuringAnother) {
    SceneManager& scenes = SceneManager::Instance();
    EXPECT_FALSE(scenes.ChangeScene("Startup"));
    EXPECT_FALSE(scenes.ChangeScene(""));
    const auto load = scenes.LoadSceneAsync("Welcome");
    EXPECT_FALSE(scenes.ChangeScene("Hall"));
    client.RunUntil([&] { return load->isDone; }, 2);
    EXPECT_EQ(load->progress, 1);
    EXPECT_EQ(scenes.BeforeSceneName + ">" + scenes.NowSceneName, "Startup>Welcome");
}

TEST_F(SceneChange, IntoAMatchLoadsNothing) {
    SceneManager& scenes = SceneManager::Instance();
    // Takes what the client has told so far, so that the search below sees only what the change
    // into the match adds.
    client.Tell();
    EXPECT_TRUE(scenes.ChangeScene("Game"));
    client.Run(1);
    EXPECT_EQ(client.Tell().find("scene"), std::string::npos);
    // This starts a change to "Hall", which is why the next request is refused.
    EXPECT_TRUE(scenes.FromMatchToUI("Hall"));
    EXPECT_FALSE(scenes.ChangeScene("Game"));
}

TEST_F(SceneChange, FailureKeepsOldSceneAndAllowsOtherChanges) {
    SceneManager& scenes = SceneManager::Instance();
    client.log().ExpectError("Nowhere");
    scenes.ChangeScene("Nowhere");
    client.Run(1);
    EXPECT_EQ(scenes.NowSceneName, "Startup");
    EXPECT_TRUE(scenes.IsCanChangeScene("Hall"));
}

TEST_F(SceneChange, SecondRequestInSameFrameIsRefused) {
    SceneManager& scenes = SceneManager::Instance();
    EXPECT_TRUE(scenes.ChangeScene("Welcome"));
    // The current scene is still "Startup" here, so it is the pending request that causes the
    // refusal.
    EXPECT_FALSE(scenes.ChangeScene("Welcome"));
    client.Run(1);
    EXPECT_EQ(scenes.BeforeSceneName + ">" + scenes.NowSceneName, "Startup>Welcome");
}

TEST_F(SceneChange, GoToReloadsSameSceneAndWaitsForRunningLoad) {
    SceneManager& scenes = SceneManager::Instance();
    // The scene's name stays the same during a reload. Only the loss of this object shows that the
    // scene was really built anew.
    const Ref<SceneObject> old = SceneObject::Create("old");
    scenes.GoTo("Startup");
    client.RunUntil([&] { return !old; }, 2, "the scene anew");
    client.RunUntilScene("Startup");
    scenes.LoadSceneAsync("Hall");
    scenes.GoTo("Welcome");
    client.RunUntilScene("Welcome");
}

TEST_F(SceneChange, InstanceNeverReturnsDestroyedManager) {
    SceneManager& old = SceneManager::Instance();
    old.Destroy();
    EXPECT_NE(&SceneManager::Instance(), &old);
    // Lets the old manager's destruction finish, which must not unregister its successor.
    client.Frame();
    EXPECT_TRUE(SceneManager::Existing());
}

TEST_F(SceneChange, DestroysObjectsExceptThoseMarkedAsPersistent) {
    Templates::Instance().Add("Lamp", R"(<object name="Lamp">
        <MeshRenderer/><SceneObjParameter lightmapIndex="2" lightmapScaleOffset="0.5 0.5 0 0.5"/></object>)");
    const Ref<SceneObject> lamp = CommonFunction::InstantiateObject(Templates::Instance().Find("Lamp"), nullptr);
    // The renderer gets its lightmap values from the SceneObjParameter beside it when the template
    // is instantiated.
    EXPECT_EQ(PartOf<Renderer>(*lamp, ".").lightmapIndex, 2);
    const Ref<SceneObject> kept = SceneObject::Create("kept");
    kept->AddComponent<DontDestory>();
    client.Frame();
    SceneManager::Instance().ChangeScene("Welcome");
    client.RunUntilScene("Welcome");
    EXPECT_TRUE(kept && !lamp);
}

TEST_F(SceneChange, LoadingBackgroundIsChosenByWeightWithLastOneLessOften) {
    // The last of several entries counts one less than its weight: "c:1" is never drawn, while
    // "b:2" still is. A single entry is drawn even with weight 1. A setting that is empty or has
    // malformed entries gives an empty name.
    const std::pair<const char*, std::set<std::string>> kCases[] = {
        {"a:0&b:3&c:1", {"b"}}, {"a:1", {"a"}}, {"a:1&b:2", {"a", "b"}}, {"", {""}}, {"a&b:x", {""}}};
    for (const auto& [setting, expected] : kCases) {
        std::set<std::string> drawn;
        for (int draw = 0; draw < 100; ++draw) drawn.insert(ChooseLoadingBackground(setting));
        EXPECT_EQ(drawn, expected) << setting;
    }
}

TEST_F(SceneChange, LoadingScreenShowsOnlyTipsThatTableHas) {
    LanguageTexts& texts = ConfigManager::GetConfig<LanguageConfig>()->constStringConfig;
    // With these texts gone, a screen that still picked one of their keys would show the bare key,
    // which starts with "STR_".
    for (const char* ownTip : {"STR_LOADING_TIPS_27", "STR_LOADING_TIPS_28"}) texts.Erase(ownTip);
    for (int i = 0; i < 100; ++i) {
        SceneObject& screen = *screens().CreateUI("UISwitchLoading");
        EXPECT_FALSE(PartOf<Label>(screen, "Point/Tip1").text().starts_with("STR_"));
        screen.DestroyNow();
    }
}

}  // namespace
}  // namespace hc
