// Plays fifty matches in one process, as in a long evening. The number of objects and timers and the used memory must
// not grow. Nothing is drawn, so this doesn't measure decoded textures or the graphics driver.
#include <gtest/gtest.h>
#include <malloc.h>

#include "base/Files.h"
#include "base/Format.h"
#include "client/account/MainPlayer.h"
#include "client/common/Scheduler.h"
#include "client/resources/loader/CResource.h"
#include "client/script/LuaScriptMgr.h"
#include "stage/objects/World.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {
namespace {

size_t ObjectsIn(const std::vector<SceneObject*>& objects) {
    size_t count = objects.size();
    for (const SceneObject* object : objects) count += ObjectsIn(object->children());
    return count;
}

struct ResourceUsage {
    size_t objects, templates, timers;
    double scriptKilobytes, heapMegabytes;
};

ResourceUsage MeasureUsage(TestClient& client) {
    client.Tell();
    client.log().Clear();
    World& world = World::Instance();
    LuaScriptMgr& scripts = *LuaScriptMgr::Instance();
    scripts.DoString("jit.flush()");  // otherwise the used memory would grow with each newly compiled Lua path
    scripts.LuaGC();
    const struct mallinfo2 heap = mallinfo2();
    const ResourceUsage usage{
        .objects = ObjectsIn(world.objects()),
        .templates = ObjectsIn(world.templateRoot().children()),
        .timers = Scheduler::Instance().timerCount(),
        .scriptKilobytes = scripts.DoString("return collectgarbage('count')").front().As<double>(),
        .heapMegabytes = static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6};
    client.Note(Format("{0} objects, {1} in templates, {2} timers, scripts {3:F0} kB, heap {4:F1} MB", usage.objects,
                       usage.templates, usage.timers, usage.scriptKilobytes, usage.heapMegabytes));
    return usage;
}

ResourceUsage PlayAndReturn(TestClient& client, uint32_t seed) {
    std::vector<uint32_t> squad;
    for (const msg::FightRole& member : MainPlayer::Instance().SquadInfo) squad.push_back(member.role_id);
    StartOfflineMatch(client, {.roles = squad, .seconds = 5, .seed = seed});
    RunUntilOver(client);
    client.RunUntilScene("Hall", 30);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Run(3);
    return MeasureUsage(client);
}

void ExpectNoLeaks(TestClient& client) {
    LogIn(client);
    PlayAndReturn(client, 1);
    const ResourceUsage second = PlayAndReturn(client, 2);
    ResourceUsage last = second;
    for (uint32_t match = 3; match <= 50; ++match) last = PlayAndReturn(client, match);

    EXPECT_EQ(last.objects, second.objects);
    EXPECT_EQ(last.timers, second.timers);
    // Templates that only some matches need are loaded late, and kept.
    EXPECT_LE(last.templates, second.templates + 100);
    EXPECT_LE(last.scriptKilobytes, second.scriptKilobytes + 16);
    EXPECT_LE(last.heapMegabytes, second.heapMegabytes + 5);
}

TEST(evening, FiftyMatchesLeakNoMemoryOrObjects) {
    TestClient client({.framesPerSecond = 10});
    ExpectNoLeaks(client);
}

// Reads everything from bundles, as on a device whose updates have replaced the whole package.
TEST(evening, FiftyMatchesFromBundlesLeakNoMemoryOrObjects) {
    TestClient client({.framesPerSecond = 10});
    client.RunUntilScene("Startup");
    WriteBundles(MakeAssetBundles(ProgramFolder() / "../data"), client.home());
    client.Restart();
    ExpectNoLeaks(client);
    EXPECT_TRUE(Loader::CResource::Instance().CacheList().Contains("atlas/ui"));
}

}  // namespace
}  // namespace hc
