// Measures a running match in the whole client, including the drawing at 1280 by 720. Eight cores without a graphics
// card should reach 60 frames a second, which is twice the game's frame rate. On a machine with a graphics card,
// set LIBGL_ALWAYS_SOFTWARE=1, so that the card isn't used. A frame should have fewer than 200,000 triangles.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchData.h"
#include "stage/device/Device.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Window.h"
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

void MatchFrameWithRendering(benchmark::State& state) {
    const auto scene = static_cast<uint32_t>(state.range(0));
    TestClient client;
    GameMatch& match =
        StartOfflineMatch(client, {.seconds = 600, .change = [&](auto& data) { data.scene_id = scene; }});
    RunUntilPlaying(client);
    Window window("Benchmark", 1280, 720, Window::Kind::Hidden);
    CountingBackend backend(window.backend());
    World::Instance().drawBackend = &backend;
    const auto frame = [&] {
        LetComputerSteer(match);
        client.Frame();
        // Reading the image back waits until the graphics driver has finished it.
        benchmark::DoNotOptimize(backend.Read(nullptr));
    };
    frame();  // builds the shaders

    for (auto _ : state) frame();
    state.counters["frames"] = {static_cast<double>(state.iterations()), benchmark::Counter::kIsRate};
    state.counters["most_triangles"] = static_cast<double>(backend.mostTriangles);
    state.SetLabel(Device::Instance().graphics);
}
BENCHMARK(MatchFrameWithRendering)
    ->ArgName("scene")
    ->DenseRange(1, 2)
    ->Iterations(600)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hc
