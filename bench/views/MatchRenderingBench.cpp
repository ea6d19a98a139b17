// Measures running matches and the hall in the whole client, including the drawing at 1280 by 720. Four cores without a
// graphics card (`taskset -c 0-3`) should reach 60 frames a second, which is twice the game's frame rate. On a machine
// with a graphics card, set LIBGL_ALWAYS_SOFTWARE=1, so that the card isn't used. A frame should have fewer than
// 200,000 triangles.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>

#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchData.h"
#include "stage/device/Device.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Window.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Passes draw lists on to the real backend, and counts their triangles.
class CountingBackend : public IDrawBackend {
public:
    explicit CountingBackend(IDrawBackend& backend) : m_backend(backend) {}

    void Show(const DrawList& list) override {
        mostTriangles = std::max(mostTriangles, list.CountTriangles());
        m_backend.Show(list);
    }
    Picture Read(const Texture* target) override { return m_backend.Read(target); }

    size_t mostTriangles = 0;

private:
    IDrawBackend& m_backend;
};

// Measures the client's frames. Calls `prepare` before each.
void MeasureFrames(benchmark::State& state, TestClient& client, const std::function<void()>& prepare) {
    Window window("Benchmark", 1280, 720, Window::Kind::Hidden);
    CountingBackend backend(window.backend());
    World::Instance().drawBackend = &backend;
    const auto frame = [&] {
        prepare();
        client.Frame();
        glFinish();
    };
    frame();  // builds the shaders

    for (auto _ : state) frame();
    state.counters["frames"] = {static_cast<double>(state.iterations()), benchmark::Counter::kIsRate};
    state.counters["most_triangles"] = static_cast<double>(backend.mostTriangles);
    state.SetLabel(Device::Instance().graphics);
}

void MatchFrameWithRendering(benchmark::State& state) {
    const auto scene = static_cast<uint32_t>(state.range(0));
    TestClient client;
    GameMatch& match =
        StartOfflineMatch(client, {.seconds = 600, .change = [&](auto& data) { data.scene_id = scene; }});
    RunUntilPlaying(client);
    MeasureFrames(state, client, [&] { LetComputerSteer(match); });
}
BENCHMARK(MatchFrameWithRendering)
    ->ArgName("scene")
    ->DenseRange(1, 2)
    ->Iterations(600)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

void HallFrameWithRendering(benchmark::State& state) {
    TestClient client;
    EnterHall(client);
    client.Run(2);  // the hall's first greeting
    MeasureFrames(state, client, [] {});
}
BENCHMARK(HallFrameWithRendering)
    ->Iterations(600)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hc
