// The court with its light and shadows, six figures, and a big screen that shows what a second camera sees.
#include "Crowd.h"
#include "Players.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/Shapes.h"

namespace hc {

namespace {

// Returns the basket's net: a tube that is narrower at the bottom.
std::shared_ptr<Mesh> MakeNet() {
    std::shared_ptr<Mesh> net = shapes::Cylinder();
    for (Vertex& vertex : net->vertices) {
        const float narrow = vertex.position.y < 0 ? 0.62f : 1.0f;
        vertex.position = {vertex.position.x * narrow, vertex.position.y, vertex.position.z * narrow};
    }
    // Removes the cylinder's two ends.
    net->indices.resize(net->indices.size() / 3);
    return net;
}

void AddBigScreen(SceneObject& page) {
    const auto picture = std::make_shared<Texture>("Replay", 960, 540);
    page.FindDeep("Replay camera")->GetComponent<Camera>()->target = picture;
    page.FindDeep("Screen")->GetComponent<MeshRenderer>()->OwnMaterial().SetTexture(Name("_MainTex"), picture);
}

}  // namespace

void FillCourt(SceneObject& page) {
    const Vector3 basket = {0, 0, 5.4f};
    const Vector3 shooter = {-1.6f, 0, 1.2f}, cutter = {3.4f, 0, 2.2f};
    AddPlayer(page, Role::Comet, shooter, basket).Freeze("shootMiddle", 0.87f);
    AddPlayer(page, Role::Badger, {-0.9f, 0, 2.4f}, shooter).Freeze("disturb", 0.4f);
    AddPlayer(page, Role::Sparrow, cutter, basket).Play("run_PG");
    AddPlayer(page, Role::Riddle, {2.5f, 0, 3.3f}, cutter).Play("defenseStand");
    AddPlayer(page, Role::Anvil, {-4.4f, 0, 3.9f}, shooter).Play("run_C");
    AddPlayer(page, Role::Beacon, {0.9f, 0, 4.4f}, shooter).Play("boxoutStand");

    page.FindDeep("Net")->GetComponent<MeshRenderer>()->mesh = MakeNet();
    AddBigScreen(page);
    AddCrowd(page);
}

}  // namespace hc
