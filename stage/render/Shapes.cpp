/*
 * Computes the vertices and triangles of simple meshes from two building blocks. AddSquare makes
 * the flat shapes and the cube's sides, while AddGrid bends a grid of rows and columns into the
 * round ones through a function that places each vertex. Both append to the mesh, so a shape can
 * consist of several parts. Front faces are clockwise, so the directions passed to AddSquare and
 * the course of a grid's rows and columns decide which side is visible.
 */
#include "stage/render/Shapes.h"

#include <cmath>

namespace hc::shapes {

namespace {

Vertex MakeVertex(const Vector3& position, const Vector3& normal, Vector2 uv) {
    Vertex vertex;
    vertex.position = position;
    vertex.uv = vertex.uv2 = uv;
    const Vector3 n = Normalized(normal) * 127;
    // Rounding matters, because a cast alone would cut 126.99 down to 126.
    vertex.normal = {static_cast<int8_t>(std::lround(n.x)), static_cast<int8_t>(std::lround(n.y)),
                     static_cast<int8_t>(std::lround(n.z))};
    return vertex;
}

// Adds a flat square. `right` and `up` lead from its centre to two of its sides, as seen from its front.
void AddSquare(Mesh& mesh, const Vector3& middle, const Vector3& right, const Vector3& up) {
    // For right = x and up = y this points along -z, towards a camera that looks along z. Its
    // length doesn't matter, since MakeVertex normalizes it.
    const Vector3 normal = Cross(up, right);
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.push_back(MakeVertex(middle - right - up, normal, {0, 1}));
    mesh.vertices.push_back(MakeVertex(middle - right + up, normal, {0, 0}));
    mesh.vertices.push_back(MakeVertex(middle + right + up, normal, {1, 0}));
    mesh.vertices.push_back(MakeVertex(middle + right - up, normal, {1, 1}));
    // Indices count from the mesh's first vertex, so the second square of a cube gets 4 5 6 and 4
    // 6 7.
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + corner);
}

// Adds a grid of vertices. `at` returns each vertex, given its row and its column as numbers from 0 to 1.
void AddGrid(Mesh& mesh, int rows, int columns, const std::function<Vertex(float, float)>& at) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    // Both loops include their upper limit. In a round shape the last column lies on the first,
    // but has the texture coordinate 1 instead of 0, so the image doesn't run backwards across the
    // seam.
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column)
            mesh.vertices.push_back(at(static_cast<float>(row) / rows, static_cast<float>(column) / columns));
    }
    const auto width = static_cast<uint32_t>(columns) + 1;
    for (uint32_t row = 0; row < static_cast<uint32_t>(rows); ++row) {
        for (uint32_t column = 0; column < static_cast<uint32_t>(columns); ++column) {
            // Each cell becomes two triangles. With 24 columns a row has 25 vertices, so the first
            // cell gives 0 1 25 and 1 26 25. This is clockwise if, seen from the front, rows lead
            // down and columns lead right.
            const uint32_t corner = first + row * width + column;
            for (const uint32_t index :
                 {corner, corner + 1, corner + width, corner + 1, corner + width + 1, corner + width})
                mesh.indices.push_back(index);
        }
    }
}

// Returns a point on a level circle around the y axis. A turn of 0 lies along x, and 0.25 lies
// along z.
Vector3 Around(float turn, float height, float radius) {
    const float angle = turn * 2 * kPi;
    return {std::cos(angle) * radius, height, std::sin(angle) * radius};
}

// Returns a sphere whose upper and lower halves are moved `apart` metres from each other.
std::shared_ptr<Mesh> Ball(const char* name, float apart) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = name;
    constexpr int kRows = 16;
    AddGrid(*mesh, kRows, 24, [&](float down, float turn) {
        const float angle = down * kPi;
        const Vector3 normal = Around(turn, std::cos(angle), std::sin(angle));
        // The middle row, 8 of 16, counts as part of the lower half. For a capsule, the strip
        // between rows 7 and 8 is thus stretched into its side.
        const float shift = (down < 0.5f ? 0.5f : -0.5f) * apart;
        return MakeVertex(normal * 0.5f + Vector3::up * shift, normal, {turn, down});
    });
    return mesh;
}

}  // namespace

std::shared_ptr<Mesh> Quad() {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Quad";
    AddSquare(*mesh, {}, Vector3::right * 0.5f, Vector3::up * 0.5f);
    return mesh;
}

std::shared_ptr<Mesh> Plane() {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Plane";
    AddSquare(*mesh, {}, Vector3::right * 0.5f, Vector3::forward * 0.5f);
    return mesh;
}

std::shared_ptr<Mesh> Cube() {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Cube";
    const Vector3 x = Vector3::right * 0.5f;
    const Vector3 y = Vector3::up * 0.5f;
    const Vector3 z = Vector3::forward * 0.5f;
    // In each call, the cross product of the last two arguments points the same way as the first,
    // so every side faces outwards. Swapping a sign would turn that side inwards.
    AddSquare(*mesh, -z, x, y);
    AddSquare(*mesh, z, -x, y);
    AddSquare(*mesh, x, z, y);
    AddSquare(*mesh, -x, -z, y);
    AddSquare(*mesh, y, x, z);
    AddSquare(*mesh, -y, x, -z);
    return mesh;
}

std::shared_ptr<Mesh> Sphere() {
    return Ball("Sphere", 0);
}

std::shared_ptr<Mesh> Capsule() {
    // Halves that are 1 metre apart, plus the sphere's own height of 1 metre, make 2 metres.
    return Ball("Capsule", 1);
}

std::shared_ptr<Mesh> Cylinder() {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Cylinder";
    AddGrid(*mesh, 1, 24, [](float down, float turn) {
        return MakeVertex(Around(turn, 1 - 2 * down, 0.5f), Around(turn, 0, 1), {turn, down});
    });
    for (const float height : {1.0f, -1.0f}) {
        AddGrid(*mesh, 1, 24, [&](float out, float turn) {
            // The upper lid's rows run from the centre to the edge, and the lower lid's from the
            // edge to the centre. This reversal makes the lower one face down. The lids have their
            // own vertices, because their normals differ from those of the side.
            const Vector3 edge = Around(turn, 0, (height > 0 ? out : 1 - out) * 0.5f);
            return MakeVertex(edge + Vector3::up * height, Vector3::up * height, {edge.x + 0.5f, 0.5f - edge.z});
        });
    }
    return mesh;
}

std::shared_ptr<Mesh> Ring(float thickness) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Ring";
    AddGrid(*mesh, 10, 32, [&](float round, float turn) {
        const float angle = round * 2 * kPi;
        // Around the tube, the rows go from the inside over the top to the outside and back
        // underneath. The minus sign sets this direction, without which the triangles would face
        // into the tube.
        const Vector3 normal = Around(turn, std::sin(angle), -std::cos(angle));
        // The circle runs through the middle of the tube, so a thickness of 0.05 gives an outer
        // radius of 0.525.
        return MakeVertex(Around(turn, 0, 0.5f) + normal * (thickness / 2), normal, {turn, round});
    });
    return mesh;
}

// Names must match exactly, including capitals. Each call builds a new mesh, so a caller that
// needs a shape often should keep it.
std::shared_ptr<Mesh> ByName(std::string_view name) {
    if (name == "Quad") return Quad();
    if (name == "Plane") return Plane();
    if (name == "Cube") return Cube();
    if (name == "Sphere") return Sphere();
    if (name == "Cylinder") return Cylinder();
    if (name == "Capsule") return Capsule();
    if (name == "Ring") return Ring(0.05f);
    return nullptr;
}

}  // namespace hc::shapes
