// Measures calls between scripts and native code, in both directions, and the binding of all classes.
#include <benchmark/benchmark.h>

#include "base/ClassInfo.h"
#include "client/script/LuaBinder.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "tests/rig/TestClient.h"

namespace {

using namespace hc;

// Runs the statement in a loop within the script, so one call from native code is spread over
// 10,000 statements. KeepRunningBatch counts each as an iteration, so the reported time is for one
// statement and its share of the loop.
void ScriptToNative(benchmark::State& bench, const char* statement) {
    constexpr int kBatch = 10'000;
    TestClient client({.firstScene = "Startup"});
    client.RunUntilScene("Startup");
    // The statement can use `object` and `label`, which the returned function captures.
    const std::string text = Format(
        "local object = SceneObject.Create('Bench'); local label = object:AddComponent('Label')\n"
        "return function(count) for i = 1, count do {0} end end",
        statement);
    const LuaFunction loop = FirstOf(QXChunkDefine::scripts().DoString(text)).function();
    while (bench.KeepRunningBatch(kBatch)) loop.Call(kBatch);
}
BENCHMARK_CAPTURE(ScriptToNative, call, "object:SetActive(true)");
BENCHMARK_CAPTURE(ScriptToNative, callWithObjectResult, "object:Find('.')");
BENCHMARK_CAPTURE(ScriptToNative, readInherited, "local depth = label.depth");
BENCHMARK_CAPTURE(ScriptToNative, setText, "label.text = 'Halfcourt'");

// The script function is empty, so the time is that of the call itself, with a table and a number
// as arguments.
void NativeToScript(benchmark::State& bench) {
    TestClient client({.firstScene = "Startup"});
    client.RunUntilScene("Startup");
    const LuaFunction update =
        FirstOf(QXChunkDefine::scripts().DoString("return function(self, seconds) end")).function();
    const LuaTable self = ScriptTable("Scene");
    for (auto _ : bench) update.Call(self, 0.02);
}
BENCHMARK(NativeToScript);

// Measures binding all classes. The time includes destroying the old Lua state and creating a new one.
void BindAllClasses(benchmark::State& bench) {
    // No LuaFunction or LuaTable is held here, because each pass destroys the state that it would
    // belong to.
    TestClient client({.firstScene = "Startup"});
    for (auto _ : bench) {
        QXChunkDefine::scripts().Destroy();
        LuaBinder::Instance().BindTheRest(*QXChunkDefine::scripts().lua());
    }
    // Lets the time be related to the number of classes, which grows with the program.
    bench.counters["classes"] = static_cast<double>(ClassInfo::All().size());
}
BENCHMARK(BindAllClasses)->Unit(benchmark::kMillisecond);

}  // namespace
