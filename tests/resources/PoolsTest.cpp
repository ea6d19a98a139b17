/*
 * Exercises the object pools, the texture cache and a list that builds its items over several
 * frames. The fixture packages three small templates. The tests call the singletons directly, then
 * let frames pass before they look at destroyed, preloaded or newly created objects. Where an
 * object may be destroyed, a Ref is held, as it turns false then and a plain pointer wouldn't.
 */
#include "client/common/ClientStatus.h"
#include "client/resources/pools/AsyncItem.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/resources/pools/RenderCache.h"
#include "stage/draw/Texture.h"
#include "stage/play/Scenes.h"
#include "tests/resources/ResourcesTest.h"

namespace hc {
namespace {

using enum PoolLifeTime;

class Pools : public ResourcesTest {
protected:
    Pools() {
        Package({{"art/Spark.xml", R"(<object name="Spark"><object name="Tail"/></object>)"},
                 {"art/Tip.xml", R"(<object name="Tip" layer="GUI"/>)"},
                 {"art/Court.xml", R"(<object name="Court"/>)"}});
    }
    void LoadScene(SceneMode mode) {
        Scenes::Instance().Load("Court", mode);
        RunFor(0.2);
    }

    ObjectPoolManager& pools = ObjectPoolManager::Instance();
};

TEST_F(Pools, EachObjectHasOneUserAndIsReusedAfterRelease) {
    SceneObject* const first = pools.TryGetObject("Spark");
    SceneObject* const second = pools.TryGetObject("Spark");
    ASSERT_TRUE(first && second && first != second);
    EXPECT_FALSE(second->activeSelf());
    second->SetActive(true);
    pools.Release(second, "Spark");
    EXPECT_FALSE(second->activeSelf());
    EXPECT_EQ(second->parent(), &pools.UITransform());
    EXPECT_EQ(pools.TryGetObject("Spark", Free, 1, true), second);  // `isCreate` is true, so the copy stays free
    EXPECT_EQ(pools.TryGetObject("Spark"), second);

    // Null with a path makes a copy available again: `first` is handed out, though nobody has
    // released that copy itself.
    pools.Release(nullptr, "Spark");
    EXPECT_EQ(pools.TryGetObject("Spark"), first);
    pools.Release(first, "spark");  // no such pool, so all are searched
    EXPECT_EQ(pools.TryGetObject("Spark"), first);

    // An object that no pool has made isn't adopted. It is destroyed, which the Ref shows after
    // the next frame.
    const Ref<SceneObject> stranger = SceneObject::Create("Stranger");
    pools.Release(stranger.get(), "Spark");
    Frame();
    EXPECT_FALSE(stranger);
    EXPECT_EQ(pools.TryGetObject("None"), nullptr);
}

TEST_F(Pools, DestroyedObjectsAreNotReusedAfterSceneChange) {
    const Ref<SceneObject> forScene = pools.TryGetObject("Spark", Free, 2, true);
    const Ref<SceneObject> forGame = pools.TryGetObject("Spark", GameTime, 1, true);
    // Creates two copies of "Tip", one free and one in use. Both are in the scene, and are destroyed with it.
    const Ref<SceneObject> inUse = pools.TryGetObject("Tip", GameTime, 2);
    LoadScene(SceneMode::Additive);
    EXPECT_TRUE(forScene && inUse);

    // Unlike the additive load, this one replaces the scene and destroys what was in it. The copy
    // of "Spark" for GameTime survives and is still free, because `isCreate` left it unused.
    LoadScene(SceneMode::Single);
    EXPECT_FALSE(forScene || inUse);
    EXPECT_EQ(pools.TryGetObject("Spark", GameTime), forGame.get());
    EXPECT_TRUE(Ref<SceneObject>(pools.TryGetObject("Spark", Free)));
    EXPECT_EQ(pools.TryGetObject("Tip", GameTime), nullptr);
    // With its copies destroyed, the pool gives null until a release without an object makes it
    // usable again.
    pools.Release(nullptr, "Tip", GameTime);
    EXPECT_TRUE(Ref<SceneObject>(pools.TryGetObject("Tip", GameTime)));
}

TEST_F(Pools, ClearDestroysOnlyObjectsWithLifeTimeFree) {
    const Ref<SceneObject> free = pools.TryGetObject("Spark", Free);
    const Ref<SceneObject> forScene = pools.TryGetObject("Spark", OneScene);
    pools.set_DoNotDestroy(false);
    EXPECT_MENTIONS(Errors(), "not permitted");
    pools.Clear();
    Frame();
    EXPECT_FALSE(free);
    EXPECT_TRUE(forScene);
    EXPECT_TRUE(pools.TryGetObject("Spark", Free));
}

TEST_F(Pools, PreloadOneTemplatePerFrameAndNoneDuringSceneLoading) {
    OrderedMap<std::string, int> wanted;
    for (const char* path : {"Spark", "None", "Tip"}) wanted.InsertOrAssign(path, 3);
    std::string told;
    ClientStatus::Instance().CurrentSceneState = LoadSceneState::Loading;
    // The callback runs once a path, not once a copy: three copies add just one entry to `told`.
    // The path without a template uses up a frame of its own and passes null, written as '-'.
    pools.Instantiate(wanted, [&](const std::string& path, SceneObject* copy) { told += copy ? path : "-"; });
    RunFor(1);
    ClientStatus::Instance().CurrentSceneState = LoadSceneState::NotLoading;
    for (int frame = 0; frame < 3; ++frame) {
        told += '.';
        Frame();
    }
    EXPECT_EQ(told, ".Spark.-.Tip");
    EXPECT_MENTIONS(Errors(), "Unable to create resource: None");
    EXPECT_EQ(pools.UITransform().childCount(), 3u);
    EXPECT_EQ(pools.GUITransform().childCount(), 3u);

    pools.ClearAll();
    RunFor(0.2);
    EXPECT_EQ(pools.UITransform().childCount() + pools.GUITransform().childCount(), 0u);
}

TEST_F(Pools, ReparentedObjectTakesLayerOfNewParent) {
    SceneObject& panel = SceneObject::Create("Panel");
    panel.layer = Layer("GUI");
    UIRoots::Instance().basePanel = panel;
    SceneObject& spark = *pools.TryGetObject("Spark");
    pools.ResetParent(&spark, nullptr);
    // A null parent puts the object under the base panel, but the panel's layer isn't passed on to
    // the child.
    EXPECT_EQ(spark.child(0).layer, Layer("UI"));
    pools.ResetParent(&spark, &panel);
    EXPECT_EQ(spark.child(0).layer, Layer("GUI"));
    pools.ResetParent(&spark, nullptr);
    EXPECT_EQ(spark.parent(), &panel);
    // This parent has the default layer, which only the object itself takes: the child keeps GUI.
    pools.ResetParent(&spark, &SceneObject::Create("Floor"));
    EXPECT_EQ(spark.layer, Layer());
    EXPECT_EQ(spark.child(0).layer, Layer("GUI"));
}

TEST_F(Pools, TextureReleasedTwiceIsHandedOutOnlyOnce) {
    RenderCache& cache = RenderCache::Instance();
    const auto first = cache.GetTexture(4, 2);
    const auto second = cache.GetTexture(4, 2);
    // `first` is freed twice. If it were kept twice, it would come back as both the first and the
    // third texture of 4 by 2 below, and two users would share it.
    for (const auto& texture : {first, second, first}) cache.FreeTexture(texture);
    EXPECT_NE(cache.GetTexture(2, 4), first);
    const auto target = cache.GetRenderTexture(4, 2);
    EXPECT_NE(target, first);
    cache.FreeRenderTexture(target);
    EXPECT_EQ(cache.GetRenderTexture(4, 2), target);
    EXPECT_EQ(cache.GetTexture(4, 2), first);
    EXPECT_EQ(cache.GetTexture(4, 2), second);
    EXPECT_NE(cache.GetTexture(4, 2), first);
}

TEST_F(Pools, AsyncListCreatesOneItemPerFrame) {
    auto& list = SceneObject::Create("List").AddComponent<AsyncItem>();
    std::string told;
    list.OnLoadStart = [&] { told += '['; };
    list.OnLoadFinish = [&] { told += ']'; };
    list.OnCreateItem = [&](int index, Transform&) {
        told += std::to_string(index);
        // Removing the callback from inside itself has to be its last act. Indices 3 to 8 then
        // pass without a call, and the finish is still reported.
        if (index == 2) list.OnCreateItem = nullptr;
    };
    list.SetItemsCounter(9);
    for (int frame = 0; frame < 5; ++frame) {
        Frame();
        told += '.';
    }
    RunFor(0.25);
    EXPECT_EQ(told, "[.0.1.2..]");
}

}  // namespace
}  // namespace hc
