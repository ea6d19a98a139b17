// Measures how long a frame's particles take, up to the finished list of draw calls.
#include <benchmark/benchmark.h>

#include "stage/effects/ParticleSystem.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"

namespace hc {
namespace {

// Each effect has twenty particles, whose size and transparency change during their life.
void Particles(benchmark::State& state) {
    SceneObject::Create("Eye").AddComponent<Camera>();
    const auto material = std::make_shared<Material>();
    material->renderQueue = Material::kBlendedQueue;
    material->isBlended = true;
    for (int i = 0; i < state.range(0) / 20; ++i) {
        ParticleSystem& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
        sparks.transform().set_localPosition({0, 0, 10});
        sparks.material = material;
        sparks.loops = true;
        sparks.burst = 20;
        sparks.lifetime = {1, 1};
        sparks.sizeOverLife = Curve::Read("0 0; 0.2 1; 1 0.5");
        sparks.alphaOverLife = Curve::Read("0 1; 0.6 1; 1 0");
    }
    World& world = World::Instance();
    for (int i = 0; i < 60; ++i) world.Frame(1 / 60.0);
    for (auto _ : state) world.Frame(1 / 60.0);
    World::Destroy();
}
BENCHMARK(Particles)->Arg(200)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace hc
