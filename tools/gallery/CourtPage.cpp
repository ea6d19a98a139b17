// The court with its light and shadows, six figures, and a big screen that shows what a second camera sees.
#include <cmath>

#include "Figure.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/Shapes.h"

namespace hc {

namespace {

// Runs on the spot, so that the page isn't still.
class Jog : public Component {
public:
    float pace = 1;

protected:
    void OnUpdate(const StageTime& time) override {
        const float swing = std::sin(static_cast<float>(time.now) * 6 * pace);
        Bend(object(), "LeftLeg", -15 + 35 * swing);
        Bend(object(), "RightLeg", -15 - 35 * swing);
        Bend(object(), "LeftShin", 25 - 20 * swing);
        Bend(object(), "RightShin", 25 + 20 * swing);
        Bend(object(), "LeftArm", -35 * swing, 0, -12);
        Bend(object(), "RightArm", 35 * swing, 0, 12);
        Bend(object(), "LeftHand", -70);
        Bend(object(), "RightHand", -70);
    }
};

SceneObject& AddPlayer(SceneObject& page, const FigureLook& look, const Vector3& place, const Vector3& facing) {
    SceneObject& player = AddFigure(page, look);
    player.transform.set_localPosition(place);
    player.transform.set_forward(Vector3{facing.x - place.x, 0, facing.z - place.z});
    return player;
}

void Crouch(SceneObject& player, float depth) {
    Bend(player, "Hips", 18 * depth);
    Bend(player, "LeftLeg", -62 * depth, 0, -12);
    Bend(player, "RightLeg", -62 * depth, 0, 12);
    Bend(player, "LeftShin", 78 * depth);
    Bend(player, "RightShin", 78 * depth);
    player.FindDeep("Hips")->transform.set_localPosition({0, 0.98f - 0.14f * depth, -0.06f * depth});
}

// From the rim down to where the ball falls out.
std::shared_ptr<Mesh> MakeNet() {
    std::shared_ptr<Mesh> net = shapes::Cylinder();
    for (Vertex& vertex : net->vertices) {
        const float narrow = vertex.position.y < 0 ? 0.62f : 1.0f;
        vertex.position = {vertex.position.x * narrow, vertex.position.y, vertex.position.z * narrow};
    }
    // Without its two ends.
    net->indices.resize(net->indices.size() / 3);
    return net;
}

// Five kinds of people on a hundred and fifty seats.
void AddCrowd(SceneObject& page) {
    const FigureLook looks[] = {
        {{0.75f, 0.2f, 0.2f, 1}},
        {{0.2f, 0.36f, 0.7f, 1}, {0.5f, 0.32f, 0.22f, 1}},
        {{0.85f, 0.83f, 0.78f, 1}, {0.95f, 0.74f, 0.58f, 1}, {0.75f, 0.55f, 0.25f, 1}},
        {{0.85f, 0.62f, 0.2f, 1}, {0.78f, 0.54f, 0.37f, 1}},
        {{0.25f, 0.28f, 0.36f, 1}, {0.95f, 0.74f, 0.58f, 1}, {0.4f, 0.2f, 0.1f, 1}},
    };
    std::vector<std::shared_ptr<Mesh>> meshes;
    for (const FigureLook& look : looks) meshes.push_back(MakeSpectator(look));
    const auto material = std::make_shared<Material>();
    material->shader = "Toon/Basic";
    material->SetValue(Name("_Color"), {0.62f, 0.64f, 0.74f, 1});

    SceneObject& crowd = SceneObject::Create("Crowd", &page);
    for (int row = 0; row < 3; ++row) {
        for (int seat = 0; seat < 50; ++seat) {
            // Scattered, but alike each time.
            const int chance = (seat * 37 + row * 61 + seat * seat * 11) % 97;
            if (chance < 12) continue;
            SceneObject& person = SceneObject::Create("Person", &crowd);
            const float lean = static_cast<float>(chance % 9) * 0.02f;
            person.transform.set_local(
                {(static_cast<float>(seat) - 24.5f) * 0.56f + lean, 0.62f + 0.6f * row, 8.35f + 1.0f * row},
                Quaternion::Euler(0, 180 + 3.0f * (chance % 11 - 5), 0), Vector3::one);
            MeshRenderer& body = person.AddComponent<MeshRenderer>();
            body.mesh = meshes[chance % meshes.size()];
            body.material = material;
            body.castsShadows = false;
        }
    }
}

void AddBigScreen(SceneObject& page) {
    const auto picture = std::make_shared<Texture>("Replay", 960, 540);
    page.FindDeep("Replay camera")->GetComponent<Camera>()->target = picture;
    page.FindDeep("Screen")->GetComponent<MeshRenderer>()->OwnMaterial().SetTexture(Name("_MainTex"), picture);
}

}  // namespace

void FillCourt(SceneObject& page) {
    const Colour red = {0.88f, 0.16f, 0.14f, 1};
    const Colour blue = {0.12f, 0.36f, 0.86f, 1};
    const Colour fair = {0.95f, 0.74f, 0.58f, 1};
    const Colour tan = {0.78f, 0.54f, 0.37f, 1};
    const Colour brown = {0.45f, 0.28f, 0.19f, 1};
    const Colour blond = {0.83f, 0.62f, 0.28f, 1};
    const Vector3 basket = {0, 0, 5.4f};

    SceneObject& shooter = AddPlayer(page, {red, tan}, {-1.6f, 0.35f, 1.2f}, basket);
    Bend(shooter, "LeftArm", -150, 0, 14);
    Bend(shooter, "RightArm", -158, 0, -10);
    Bend(shooter, "RightHand", -28);
    Bend(shooter, "LeftHand", -34);
    Bend(shooter, "LeftShin", 24);
    Bend(shooter, "RightShin", 34);

    SceneObject& guard = AddPlayer(page, {blue, brown}, {-1.0f, 0, 2.3f}, {-1.6f, 0, 1.2f});
    Crouch(guard, 0.45f);
    Bend(guard, "LeftArm", -150, 0, -14);
    Bend(guard, "RightArm", -70, 0, 40);

    AddPlayer(page, {red, fair, blond}, {3.4f, 0, 2.2f}, basket).AddComponent<Jog>();
    SceneObject& chaser = AddPlayer(page, {blue, fair}, {2.7f, 0, 3.3f}, {3.4f, 0, 2.2f});
    Crouch(chaser, 0.7f);
    Bend(chaser, "LeftArm", -40, 0, -65);
    Bend(chaser, "RightArm", -40, 0, 65);

    AddPlayer(page, {red, brown}, {-4.4f, 0, 3.9f}, {-1.6f, 0, 1.2f}).AddComponent<Jog>().pace = 0.8f;
    SceneObject& centre = AddPlayer(page, {blue, tan, blond}, {0.9f, 0, 4.4f}, {-1.6f, 0, 1.2f});
    Crouch(centre, 0.6f);
    Bend(centre, "LeftArm", -30, 0, -75);
    Bend(centre, "RightArm", -30, 0, 75);

    page.FindDeep("Net")->GetComponent<MeshRenderer>()->mesh = MakeNet();
    AddBigScreen(page);
    AddCrowd(page);
}

}  // namespace hc
