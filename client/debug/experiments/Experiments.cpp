/*
 * Scrolls the tiles of a strip, draws a radar chart and holds an animated model in place. Tiles
 * and model are moved through their local positions, again and again as updates arrive. The chart
 * is built just once, in OnCreated(), so `count` must be set before then to have an effect.
 */
#include "client/debug/experiments/Experiments.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "stage/draw/Material.h"
#include "stage/draw/Mesh.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// Vertex 0 is the centre, and corner i is vertex i + 1 at 60 * i + 30 degrees. With six corners,
// the last triangle is (0, 1, 6), since (5 + 1) % 6 + 1 leads back to the first corner. A count of
// zero or less gives the centre alone, without triangles.
std::shared_ptr<Mesh> RadarMesh(int32_t count) {
    constexpr float kValues[] = {90, 70, 30, 90, 40, 80};
    const auto corners = static_cast<uint32_t>(std::clamp<int32_t>(count, 0, std::size(kValues)));
    const auto mesh = std::make_shared<Mesh>();
    mesh->vertices.emplace_back();
    for (uint32_t i = 0; i < corners; ++i) {
        const float angle = (60.0f * i + 30) * std::numbers::pi_v<float> / 180;
        mesh->vertices.emplace_back().position = Vector3{std::cos(angle), std::sin(angle), 0} * (kValues[i] * 3);
        // A triangle is only visible from the side on which its corners are in clockwise order.
        mesh->indices.insert(mesh->indices.end(), {0, (i + 1) % corners + 1, i + 1});
    }
    mesh->MarkChanged();
    return mesh;
}

}  // namespace

void ScrollingTile::set_y(uint32_t y) {
    const Vector3 place = transform().localPosition();
    transform().set_localPosition({place.x, static_cast<float>(y), place.z});
}

void ScrollingTile::MoveTo(float x) {
    const Vector3 place = transform().localPosition();
    transform().set_localPosition({x, place.y, place.z});
}

void ScrollingTile::OnUpdate(const StageTime&) {
    // With speed 1, the tile that starts at 0 gets to -1280 after 1280 updates and jumps to 1280,
    // just when the other tile arrives at 0. So the two stay one width apart.
    const float x = transform().localPosition().x - speed;
    MoveTo(x <= -kWidth ? kWidth : x);
}

void gameTest::OnCreated() {
    SceneObject& shape = SceneObject::Create("DrawWithMesh", &object());
    shape.layer = object().layer;
    shape.AddComponent<Widget>();
    MeshRenderer& renderer = shape.AddComponent<MeshRenderer>();
    renderer.mesh = RadarMesh(count);
    renderer.material = std::make_shared<Material>();
    renderer.material->shader = "Unlit/Color";
    renderer.material->renderQueue = Material::kBlendedQueue;
    renderer.material->isBlended = true;
    renderer.material->SetValue(Name("_Color"), {1, 0, 0, 0.3f});
}

void AnimationBlenderTester::OnCreated() {
    m_root = object().Find("root");
}

void AnimationBlenderTester::OnLateUpdate(const StageTime&) {
    if (m_root) m_root->transform.set_localPosition({});
}

}  // namespace hc
