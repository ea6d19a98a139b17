/*
 * Fills the stands from five shared meshes and a single material. AddCrowd first builds a mesh for
 * each Look: MakePerson lists five limbs, and AddLimb appends them one after the other to the same
 * vertices and indices. Then a number worked out from row and seat decides whether the seat is
 * taken and how its spectator is shifted, turned and dressed.
 */
#include "Crowd.h"

#include <cmath>
#include <vector>

#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

struct Look {
    Colour shirt;
    Colour skin = {0.86f, 0.62f, 0.46f, 1};
    Colour hair = {0.16f, 0.1f, 0.08f, 1};
};

// A part of the body: a capsule from one point to another. It is wider than deep if `flatness` is below 1.
struct Limb {
    // These are the centres of the round ends, so the shape reaches one radius further. The torso
    // begins at y 0.2 with a radius of 0.2 and so touches y 0, the seat.
    Vector3 from, to;
    float radiusFrom, radiusTo;
    Colour colour;
    float flatness = 1;
};

void AddLimb(Mesh& mesh, const Limb& limb) {
    constexpr int kRows = 9;
    constexpr int kColumns = 12;
    const Vector3 along = Normalized(limb.to - limb.from);
    const Quaternion turn = Quaternion::FromToRotation(Vector3::up, along);
    const float length = Distance(limb.from, limb.to);
    // The mesh may already hold other limbs, so the indices below count from here. Each limb adds
    // 10 rows of 13 vertices: the second one starts at 130.
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (int row = 0; row <= kRows; ++row) {
        // The rows of vertices form a capsule: a hemisphere, a straight part between the two middle rows, and another
        // hemisphere.
        const bool isEnd = row > kRows / 2;
        // Rows 0 to 4 go from -90 to 0 degrees. Row 5 has 0 degrees again, but at the other end,
        // hence the 1 subtracted; row 9 reaches 90.
        const float angle = (static_cast<float>(row - (isEnd ? 1 : 0)) / (kRows - 1) - 0.5f) * kPi;
        const float radius = isEnd ? limb.radiusTo : limb.radiusFrom;
        const float height = std::sin(angle) * radius + (isEnd ? length : 0);
        for (int column = 0; column <= kColumns; ++column) {
            const float round = 2 * kPi * static_cast<float>(column) / kColumns;
            const Vector3 out = {std::cos(round) * std::cos(angle), std::sin(angle), std::sin(round) * std::cos(angle)};
            Vertex vertex;
            vertex.position = limb.from + turn * Vector3{out.x * radius, height, out.z * radius * limb.flatness};
            // Flattening squeezes z, so the normal's z is divided by the same factor to stay
            // upright on the surface. `flatness` must not be 0. The factor 127 fits a length of 1
            // into signed bytes.
            const Vector3 normal = turn * Normalized(Vector3{out.x, out.y, out.z / limb.flatness}) * 127;
            vertex.normal = {static_cast<int8_t>(normal.x), static_cast<int8_t>(normal.y),
                             static_cast<int8_t>(normal.z)};
            vertex.colour = limb.colour;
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

std::shared_ptr<Mesh> MakePerson(const Look& look) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Spectator";
    const Limb limbs[] = {
        {{0, 0.2f, 0}, {0, 0.52f, 0}, 0.2f, 0.19f, look.shirt, 0.7f},
        {{-0.24f, 0.5f, 0.02f}, {-0.2f, 0.2f, 0.18f}, 0.065f, 0.055f, look.shirt},
        {{0.24f, 0.5f, 0.02f}, {0.2f, 0.2f, 0.18f}, 0.065f, 0.055f, look.shirt},
        {{0, 0.84f, 0}, {0, 0.9f, 0}, 0.115f, 0.12f, look.skin},
        {{0, 0.9f, -0.03f}, {0, 0.95f, -0.02f}, 0.125f, 0.11f, look.hair},
    };
    for (const Limb& limb : limbs) AddLimb(*mesh, limb);
    return mesh;
}

}  // namespace

// Fills most of 150 seats with five kinds of people.
void AddCrowd(SceneObject& page) {
    const Look looks[] = {
        {{0.75f, 0.2f, 0.2f, 1}},
        {{0.2f, 0.36f, 0.7f, 1}, {0.5f, 0.32f, 0.22f, 1}},
        {{0.85f, 0.83f, 0.78f, 1}, {0.95f, 0.74f, 0.58f, 1}, {0.75f, 0.55f, 0.25f, 1}},
        {{0.85f, 0.62f, 0.2f, 1}, {0.78f, 0.54f, 0.37f, 1}},
        {{0.25f, 0.28f, 0.36f, 1}, {0.95f, 0.74f, 0.58f, 1}, {0.4f, 0.2f, 0.1f, 1}},
    };
    std::vector<std::shared_ptr<Mesh>> meshes;
    for (const Look& look : looks) meshes.push_back(MakePerson(look));
    const auto material = std::make_shared<Material>();
    material->shader = "Toon/Basic";
    material->SetValue(Name("_Color"), {0.62f, 0.64f, 0.74f, 1});

    SceneObject& crowd = SceneObject::Create("Crowd", &page);
    for (int row = 0; row < 3; ++row) {
        for (int seat = 0; seat < 50; ++seat) {
            // The number looks random, but is the same in each run.
            const int chance = (seat * 37 + row * 61 + seat * seat * 11) % 97;
            // Row 0, seat 0 gives 0 and stays empty. Row 1, seat 0 gives 61: a shift of 0.14, a
            // turn of 183 degrees and the second look.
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

}  // namespace hc
