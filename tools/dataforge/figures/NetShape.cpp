/*
 * Computes the net directly from formulas, without sculpting. MakeVertex places a point on a
 * narrowing tube by row and column and shares it between two neighbouring bones. MakeNet makes the
 * tube twice, facing out and in, and joins the points into triangles. The ring is at height 0, and
 * the net hangs down from it.
 */
#include "tools/dataforge/figures/NetShape.h"

#include <array>
#include <cmath>

namespace hc {

namespace {

struct NetBone {
    const char* name;
    float height;  // how far the bone is below the ring, in metres
};
// Must stay in order from top to bottom with different heights, because MakeVertex divides by the
// distance between neighbours. The last height is also the net's length.
constexpr std::array<NetBone, 3> kBones = {{{"NetTop", 0}, {"NetMiddle", 0.2f}, {"NetEnd", 0.42f}}};
constexpr float kTopRadius = 0.238f, kEndRadius = 0.125f;
constexpr int kRows = 9, kColumns = 24;
constexpr float kTextureRepeats = 6;  // how often the texture repeats around the ring

Vertex MakeVertex(int row, int column, float side) {
    const float down = static_cast<float>(row) / kRows;
    const float around = static_cast<float>(column) / kColumns;
    // The net narrows quickly at first.
    const float radius = kEndRadius + (kTopRadius - kEndRadius) * (1 - down) * (1 - down * 0.35f);
    const float angle = 2 * kPi * around;
    const float height = kBones.back().height * down;
    Vertex vertex;
    vertex.position = {std::cos(angle) * radius, -height, std::sin(angle) * radius};
    // A normal is stored in signed bytes, so 120 stands for nearly full length. `side` turns it
    // inwards for the inner tube.
    vertex.normal = {static_cast<int8_t>(std::cos(angle) * 120 * side), 0,
                     static_cast<int8_t>(std::sin(angle) * 120 * side)};
    vertex.uv = {around * kTextureRepeats, down};
    // The upper of the two bones between which the point hangs. Row 6 is at 0.28, below NetMiddle,
    // so its bones are 1 and 2. Its part is 0.08 / 0.22, which gives the weights 162 and 93.
    const uint8_t upper = height < kBones[1].height ? 0 : 1;
    const float part = (height - kBones[upper].height) / (kBones[upper + 1].height - kBones[upper].height);
    const auto lowerWeight = static_cast<uint8_t>(Clamp01(part) * 255 + 0.5f);
    vertex.bones = {upper, static_cast<uint8_t>(upper + 1)};
    // Subtracting keeps the sum at exactly 255 in spite of rounding.
    vertex.weights = {static_cast<uint8_t>(255 - lowerWeight), lowerWeight};
    return vertex;
}

}  // namespace

std::shared_ptr<Mesh> MakeNet() {
    auto mesh = std::make_shared<Mesh>();
    for (const NetBone& bone : kBones) {
        // The matrix leads from the net's space to the bone's. A bone hangs at -height, so moving
        // up by its height brings it to the origin.
        mesh->bones.push_back({bone.name, Matrix4::Compose({0, bone.height, 0}, {}, Vector3::one)});
    }
    // The net has two sides, because its inside is visible through the holes.
    for (const float side : {1.0f, -1.0f}) {
        const auto first = static_cast<uint32_t>(mesh->vertices.size());
        for (int row = 0; row <= kRows; ++row) {
            // The last column lies on the first, but its texture coordinate is 6 instead of 0.
            // With shared vertices, the texture would run backwards across the last square.
            for (int column = 0; column <= kColumns; ++column) mesh->vertices.push_back(MakeVertex(row, column, side));
        }
        constexpr uint32_t kWidth = kColumns + 1;
        for (uint32_t row = 0; row < kRows; ++row) {
            for (uint32_t column = 0; column < kColumns; ++column) {
                const uint32_t corner = first + row * kWidth + column;
                const std::array<uint32_t, 4> square = {corner, corner + 1, corner + kWidth + 1, corner + kWidth};
                // Two triangles per square. The inner tube takes the corners in reverse, which
                // turns its triangles to face inwards.
                for (const size_t i : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(square[side > 0 ? i : 3 - i]);
            }
        }
    }
    return mesh;
}

}  // namespace hc
