/*
 * Builds people out of capsules, either with a skeleton or as one stiff piece. MakeBody lists the
 * limbs of a standing player, and AddLimb turns each into vertices that carry the numbers of one
 * or two bones. AddFigure creates an object for each entry of kBones, nested like the skeleton,
 * and binds the mesh to them; Bend then turns one of these objects by name. The table kBones ties
 * it all together: its order gives the bone numbers, and its places serve both the mesh and the
 * objects.
 */
#include "Figure.h"

#include <array>
#include <cmath>
#include <string>

#include "stage/draw/Material.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

struct BoneSpot {
    const char* name;
    // The index of the parent in kBones, or -1 for the root. A parent must stand before its
    // children, because AddFigure creates the objects in this order.
    int parent;
    // The joint's place in the figure's space, not relative to the parent.
    Vector3 place;
};
// MakeBody refers to these entries by number: 1 is the chest, 2 the head, 3 and 5 the arms, 7 and
// 9 the legs, each followed by its lower part. Insert a bone in between and those numbers must
// change too.
constexpr std::array<BoneSpot, 11> kBones = {{
    {"Hips", -1, {0, 0.98f, 0}},
    {"Chest", 0, {0, 1.2f, 0}},
    {"Head", 1, {0, 1.56f, 0}},
    {"LeftArm", 1, {-0.23f, 1.44f, 0}},
    {"LeftHand", 3, {-0.27f, 1.16f, 0}},
    {"RightArm", 1, {0.23f, 1.44f, 0}},
    {"RightHand", 5, {0.27f, 1.16f, 0}},
    {"LeftLeg", 0, {-0.11f, 0.92f, 0}},
    {"LeftShin", 7, {-0.12f, 0.5f, 0}},
    {"RightLeg", 0, {0.11f, 0.92f, 0}},
    {"RightShin", 9, {0.12f, 0.5f, 0}},
}};

// A part of the body: round, from one point to another, wider than deep if `flatness` is below 1. Near its beginning
// it bends with the bone before its own.
struct Limb {
    Vector3 from, to;
    float radiusFrom, radiusTo;
    int bone;
    Colour colour;
    float flatness = 1;
    // The bone that shares the first half of the limb, or -1 if the limb follows `bone` alone.
    int boneBefore = -1;
};

void AddLimb(Mesh& mesh, const Limb& limb) {
    constexpr int kRows = 9;
    constexpr int kColumns = 12;
    const Vector3 along = Normalized(limb.to - limb.from);
    const Quaternion turn = Quaternion::FromToRotation(Vector3::up, along);
    const float length = Distance(limb.from, limb.to);
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (int row = 0; row <= kRows; ++row) {
        // Half a ball, the straight part between two rows, and half a ball again.
        const bool isEnd = row > kRows / 2;
        // Row 2 lies at -45 degrees on the first half ball, row 7 at 45 on the second. Rows 4 and
        // 5 both lie at 0, one at each end, and the straight part spans the gap.
        const float angle = (static_cast<float>(row - (isEnd ? 1 : 0)) / (kRows - 1) - 0.5f) * kPi;
        const float radius = isEnd ? limb.radiusTo : limb.radiusFrom;
        const float height = std::sin(angle) * radius + (isEnd ? length : 0);
        // The last column repeats the place of the first, so the triangles close the ring without
        // wrapping their indices.
        for (int column = 0; column <= kColumns; ++column) {
            const float round = 2 * kPi * static_cast<float>(column) / kColumns;
            const Vector3 out = {std::cos(round) * std::cos(angle), std::sin(angle), std::sin(round) * std::cos(angle)};
            Vertex vertex;
            vertex.position = limb.from + turn * Vector3{out.x * radius, height, out.z * radius * limb.flatness};
            const Vector3 normal = turn * Normalized(Vector3{out.x, out.y, out.z / limb.flatness}) * 127;
            vertex.normal = {static_cast<int8_t>(normal.x), static_cast<int8_t>(normal.y),
                             static_cast<int8_t>(normal.z)};
            vertex.colour = limb.colour;
            // Only rows 0 to 4 are shared, which keeps the joint closed when it bends. The two
            // weights always add up to 255: 155 and 100, or 255 and 0.
            const bool isShared = limb.boneBefore >= 0 && !isEnd;
            // Without a bone before, -1 would turn into 255 as a byte, so 0 is stored instead; its
            // weight is 0.
            vertex.bones = {static_cast<uint8_t>(limb.bone), static_cast<uint8_t>(std::max(limb.boneBefore, 0))};
            vertex.weights = {static_cast<uint8_t>(isShared ? 155 : 255), static_cast<uint8_t>(isShared ? 100 : 0)};
            mesh.vertices.push_back(vertex);
        }
    }
    constexpr uint32_t kWidth = kColumns + 1;
    for (uint32_t row = 0; row < kRows; ++row) {
        for (uint32_t column = 0; column < kColumns; ++column) {
            const uint32_t corner = first + row * kWidth + column;
            for (const uint32_t step : {0u, kWidth, 1u, 1u, kWidth, kWidth + 1}) mesh.indices.push_back(corner + step);
        }
    }
}

std::shared_ptr<Mesh> MakeBody(const FigureLook& look) {
    const Colour white = {0.96f, 0.96f, 0.98f, 1};
    const Colour dark = {0.08f, 0.07f, 0.08f, 1};
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Figure";
    // Each matrix moves a vertex from the figure's space into that of the bone: a point at y 1.7
    // lies 0.14 above the head's joint at 1.56.
    for (const BoneSpot& bone : kBones)
        mesh->bones.push_back({bone.name, Matrix4::Place(-bone.place, {}, Vector3::one)});

    std::vector<Limb> limbs = {
        {{0, 1.02f, 0}, {0, 1.36f, 0}, 0.155f, 0.185f, 1, look.shirt, 0.7f, 0},
        {{0, 0.92f, 0}, {0, 1, 0}, 0.165f, 0.16f, 0, look.shirt, 0.75f},
        {{0, 1.45f, 0}, {0, 1.6f, 0}, 0.06f, 0.055f, 1, look.skin},
        {{0, 1.7f, 0.01f}, {0, 1.76f, 0}, 0.118f, 0.122f, 2, look.skin},
        {{0, 1.76f, -0.022f}, {0, 1.8f, -0.018f}, 0.128f, 0.118f, 2, look.hair},
        {{-0.05f, 1.725f, 0.112f}, {-0.05f, 1.75f, 0.114f}, 0.016f, 0.016f, 2, dark, 0.6f},
        {{0.05f, 1.725f, 0.112f}, {0.05f, 1.75f, 0.114f}, 0.016f, 0.016f, 2, dark, 0.6f},
    };
    for (const float side : {-1.0f, 1.0f}) {
        const int arm = side < 0 ? 3 : 5;
        const int leg = side < 0 ? 7 : 9;
        // Mirrors a point: the left side has negative x, so the limbs below are written once for
        // both.
        const auto at = [side](float x, float y, float z = 0) { return Vector3{side * x, y, z}; };
        limbs.push_back({at(0.19f, 1.42f), at(0.235f, 1.36f), 0.072f, 0.07f, arm, look.shirt, 1, 1});
        limbs.push_back({at(0.23f, 1.4f), at(0.27f, 1.17f), 0.054f, 0.045f, arm, look.skin});
        // The joint called a hand is at the elbow, at y 1.16, so it carries the forearm as well as
        // the fist. Likewise the shin's joint is the knee.
        limbs.push_back({at(0.27f, 1.16f), at(0.28f, 0.94f), 0.046f, 0.036f, arm + 1, look.skin, 1, arm});
        limbs.push_back({at(0.28f, 0.89f), at(0.28f, 0.84f), 0.046f, 0.04f, arm + 1, look.skin, 0.7f});
        limbs.push_back({at(0.1f, 0.9f), at(0.125f, 0.62f), 0.105f, 0.1f, leg, look.shirt, 1, 0});
        limbs.push_back({at(0.12f, 0.7f), at(0.12f, 0.5f), 0.07f, 0.058f, leg, look.skin});
        limbs.push_back({at(0.12f, 0.5f), at(0.12f, 0.22f), 0.058f, 0.044f, leg + 1, look.skin, 1, leg});
        limbs.push_back({at(0.12f, 0.24f), at(0.12f, 0.12f), 0.05f, 0.05f, leg + 1, white});
        // The shoe lies along z. Its heel has its centre at y 0.06 and a radius of 0.06, so it
        // stands on y 0.
        limbs.push_back({at(0.12f, 0.06f, -0.05f), at(0.125f, 0.055f, 0.14f), 0.06f, 0.055f, leg + 1, white});
    }
    for (const Limb& limb : limbs) AddLimb(*mesh, limb);
    return mesh;
}

}  // namespace

// All limbs name bone 0, but the mesh lists no bones. There are no legs, and y 0 is the seat.
std::shared_ptr<Mesh> MakeSpectator(const FigureLook& look) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Spectator";
    const Limb limbs[] = {
        {{0, 0.2f, 0}, {0, 0.52f, 0}, 0.2f, 0.19f, 0, look.shirt, 0.7f},
        {{-0.24f, 0.5f, 0.02f}, {-0.2f, 0.2f, 0.18f}, 0.065f, 0.055f, 0, look.shirt},
        {{0.24f, 0.5f, 0.02f}, {0.2f, 0.2f, 0.18f}, 0.065f, 0.055f, 0, look.shirt},
        {{0, 0.84f, 0}, {0, 0.9f, 0}, 0.115f, 0.12f, 0, look.skin},
        {{0, 0.9f, -0.03f}, {0, 0.95f, -0.02f}, 0.125f, 0.11f, 0, look.hair},
    };
    for (const Limb& limb : limbs) AddLimb(*mesh, limb);
    return mesh;
}

SceneObject& AddFigure(SceneObject& parent, const FigureLook& look) {
    SceneObject& figure = SceneObject::Create("Figure", &parent);
    std::array<SceneObject*, kBones.size()> bones;
    for (size_t i = 0; i < kBones.size(); ++i) {
        const BoneSpot& spot = kBones[i];
        bones[i] = &SceneObject::Create(spot.name, spot.parent < 0 ? &figure : bones[spot.parent]);
        // Places in kBones are absolute, but an object's is relative to its parent: the chest gets
        // 1.2 - 0.98 = 0.22. The plain difference is enough because no bone is turned at rest.
        bones[i]->transform.set_localPosition(spot.parent < 0 ? spot.place : spot.place - kBones[spot.parent].place);
    }
    MeshRenderer& body = figure.AddComponent<MeshRenderer>();
    body.mesh = MakeBody(look);
    body.material = std::make_shared<Material>();
    body.material->shader = "Toon/Basic";
    body.BindBones(figure);
    return figure;
}

// Sets the angles relative to the parent bone and replaces those of an earlier call. The name must
// be one in kBones, as the result of the search is used unchecked.
void Bend(SceneObject& figure, const char* bone, float x, float y, float z) {
    figure.FindDeep(bone)->transform.set_localEulerAngles({x, y, z});
}

}  // namespace hc
