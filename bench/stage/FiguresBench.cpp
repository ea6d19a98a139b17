// Measures a frame of a match on the stage, up to the finished list of draw calls: six players in motion, the court,
// and particles.
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "stage/draw/DrawList.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/figures/DescribeFigures.h"
#include "stage/figures/MeshTools.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/render/DescribeRendering.h"

namespace hc {
namespace {

// Adds a player who plays two animation clips at the same time: the whole body runs, and the upper body passes.
void AddPlayer(int number) {
    // The templates' folder must have been added before, since the result is used without a check.
    SceneObject& player = *Instantiate("Object/Player/body/body_slim");
    Wear(*Instantiate("Object/Player/head/head_needle/head_needle"), player);
    // The numbers 0 to 5 give x from -2.5 to 2.5: a row one unit apart, centred in front of the
    // camera.
    player.transform.set_localPosition({static_cast<float>(number) - 2.5f, 0, 8});
    ClipPlayer& clips = *player.GetComponent<ClipPlayer>();
    clips.AddClip(Assets::Instance().file<Clip>("Object/Player/tongyong-nv/animation/run_PG"));
    ClipState& pass = clips.AddClip(Assets::Instance().file<Clip>("Object/Player/tongyong-nv/animation/passR"));
    // The run stays on its default layer. The pass gets its own layer and a mask that starts at
    // the spine, so the legs keep running. It loops so that it doesn't end during the measurement.
    pass.layer = 1;
    pass.wrap = ClipWrap::Loop;
    pass.AddToMask(*player.FindDeep("Bip001 Spine1"));
    clips.Play("run_PG");
    clips.Play("passR");
}

// Each call creates a material of its own, so the ten systems share none. They loop, so there are
// particles to draw however long the benchmark runs.
void AddSparks() {
    ParticleSystem& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
    sparks.transform().set_localPosition({0, 1, 8});
    sparks.material = std::make_shared<Material>();
    sparks.material->renderQueue = Material::kBlendedQueue;
    sparks.material->isBlended = true;
    sparks.loops = true;
    sparks.burst = 20;
    sparks.lifetime = {1, 1};
}

void Match(benchmark::State& state) {
    DescribeRendering();
    DescribePlay();
    DescribeFigures();
    for (const char* tag : {"playground", "basketStand"}) Tag::Define(tag);
    // Relative to the program, so the benchmark can be started from any working directory.
    const std::filesystem::path art = ProgramFolder() / "../data/art";
    Templates::Instance().AddFolder(art);
    Assets::Instance().AddFolder(art);
    Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
    eye.transform().set_local({0, 4, -1}, Quaternion::Euler(15, 0, 0), Vector3::one);
    eye.farZ = 140;
    Instantiate("Harbour");
    for (int i = 0; i < 6; ++i) AddPlayer(i);
    for (int i = 0; i < 10; ++i) AddSparks();
    World& world = World::Instance();
    // One simulated second before the measurement, so that first-time work isn't measured and the
    // particles, which live for 1 s, have built up.
    for (int i = 0; i < 60; ++i) world.Frame(1 / 60.0);
    // The step is fixed, so the motion advances equally in each frame, however long computing it
    // takes.
    for (auto _ : state) world.Frame(1 / 60.0);

    // Counts the vertices in the last frame's draw calls. A mesh that is drawn by several calls
    // counts once for each.
    size_t vertices = 0;
    for (const DrawCall& call : world.drawList().calls()) vertices += call.mesh->vertices.size();
    state.counters["vertices"] = static_cast<double>(vertices);
    // The library may call this function several times, and each call must start with an empty
    // stage. The world goes first, since its objects use the assets.
    World::Destroy();
    Templates::Destroy();
    Assets::Destroy();
}
BENCHMARK(Match)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace hc
