// Measures a frame of the stage, up to the finished list of draw calls. Drawing that list isn't included, since its
// cost depends on the graphics driver.
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/MeshRenderer.h"
#include "stage/text/Font.h"
#include "stage/widgets/DescribeWidgets.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/UIRoot.h"

namespace hc {
namespace {

class Spin : public Component {
protected:
    void OnUpdate(const StageTime& time) override {
        // The angle comes from the absolute time rather than from a step added in each frame, so
        // rounding errors don't build up.
        transform().set_localEulerAngles({0, static_cast<float>(time.now) * 90, 0});
    }
};

class Count : public Component {
protected:
    void OnUpdate(const StageTime& time) override {
        // The result of GetComponent isn't checked, so this component needs a Label on the same
        // object. AddWidgets adds the Label first.
        object().GetComponent<Label>()->set_text(Format("{0}", time.frame));
    }
};

// The two layer masks complement each other: the first camera leaves out the layer GUI, and the
// second takes nothing else. An object is therefore drawn by one of the cameras, not by both.
void AddCameras() {
    const Layer gui("GUI");
    SceneObject& eye = SceneObject::Create("Eye");
    eye.AddComponent<Camera>().layers = ~LayerMask(gui);
    eye.transform.set_local({0, 12, -30}, Quaternion::Euler(20, 0, 0), Vector3::one);
    Camera& widgets = SceneObject::Create("Widgets' eye").AddComponent<Camera>();
    widgets.isOrthographic = true;
    widgets.layers = gui;
    widgets.depth = 1;
}

// Adds objects in groups of ten. Every tenth group rotates.
void AddObjects(int count) {
    const auto material = std::make_shared<Material>();
    SceneObject* group = nullptr;
    for (int i = 0; i < count; ++i) {
        const bool isFirst = i % 10 == 0;
        SceneObject& object = SceneObject::Create("Object", isFirst ? nullptr : group);
        if (isFirst) group = &object;
        // The integer division gives the number of the group. Objects 230 to 239 are in group 23,
        // whose first object is at x = 3 * 2 - 20 = -14 and z = 2.3. Object 237 is 7 above it,
        // since its position is relative to this parent.
        const auto at = static_cast<float>(i / 10);
        object.transform.set_localPosition(isFirst ? Vector3{std::fmod(at, 20.0f) * 2 - 20, 0, at / 10}
                                                   : Vector3{0, static_cast<float>(i % 10), 0});
        MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.mesh = Assets::Instance().mesh(i % 3 ? "Shape/Cube" : "Shape/Sphere");
        renderer.material = material;
        // A multiple of 100 is also a multiple of 10, so the component lands on a group's parent
        // and turns the nine children with it.
        if (i % 100 == 0) object.AddComponent<Spin>();
    }
}

// Adds `count` widgets on four panels, in rows of a background, three icons and a text. One text in twenty gets a
// component that changes it in every frame.
void AddWidgets(int count) {
    const auto texture = std::make_shared<Texture>("Atlas", 256, 256);
    const auto atlas = std::make_shared<Atlas>("Atlas", texture);
    atlas->ReadSprites("frame\t0 0 64 64 16 16 16 16\nicon\t64 0 64 64\n");

    SceneObject& root = SceneObject::Create("UIRoot");
    root.layer = Layer("GUI");
    root.AddComponent<UIRoot>();
    SceneObject* panel = nullptr;
    for (int i = 0; i < count; ++i) {
        // A `count` from 1 to 3 would divide by zero here, and a larger one should be a multiple
        // of 4 to give exactly four panels. 1000 widgets start a panel at 0, 250, 500 and 750.
        if (i % (count / 4) == 0) {
            panel = &SceneObject::Create("Panel", &root);
            panel->layer = root.layer;
            panel->AddComponent<Panel>().depth = i;
        }
        SceneObject& object = SceneObject::Create("Widget", panel);
        object.layer = root.layer;
        // The rows start again on each panel, so the panels cover the same area. Of 1000 widgets,
        // number 257 is in row 7 / 5 = 1 and column 2, at x = 0 and y = -480.
        const auto row = static_cast<float>(i % (count / 4) / 5);
        object.transform.set_localPosition({static_cast<float>(i % 5) * 150 - 300, row * 20 - 500, 0});
        if (i % 5 == 4) {
            Label& label = object.AddComponent<Label>();
            label.set_text("Three points");
            // Such a number also leaves 4 when divided by 5, so this branch has just added the
            // Label that Count needs.
            if (i % 100 == 4) object.AddComponent<Count>();
        } else {
            Sprite& sprite = object.AddComponent<Sprite>();
            sprite.set_atlas(atlas);
            sprite.set_spriteName(i % 5 == 0 ? "frame" : "icon");
            sprite.set_type(i % 5 == 0 ? SpriteType::Sliced : SpriteType::Simple);
        }
    }
}

void Frame(benchmark::State& state) {
    DescribeRendering();
    DescribeWidgets();
    Fonts::Instance().Add("Text", ProgramFolder() / "../fonts/Text.ttc");
    AddCameras();
    if (state.range(0)) AddObjects(static_cast<int>(state.range(0)));
    if (state.range(1)) AddWidgets(static_cast<int>(state.range(1)));
    World& world = World::Instance();
    for (auto _ : state) world.Frame(1 / 60.0);

    size_t drawn = 0;
    for (const CameraView& camera : world.drawList().cameras()) drawn += camera.batches.size();
    state.counters["draw calls"] = static_cast<double>(drawn);
    // The benchmark library can call this function several times for one case. Without this line,
    // the objects of earlier calls would still be in the world and would be measured too.
    World::Destroy();
}
BENCHMARK(Frame)
    ->ArgNames({"objects", "widgets"})
    ->Args({3000, 0})
    ->Args({0, 1000})
    ->Args({3000, 1000})
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace hc
