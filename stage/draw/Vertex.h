// The vertex format of all meshes: figures, courts, widgets and particles. So every mesh can be drawn with every
// material.
#pragma once

#include <array>
#include <cstdint>

#include "stage/maths/Colour.h"

namespace hc {

// Particles are billboards: they turn towards the camera. Their vertices lie at the centre, and uv2 leads from there to
// the corner, along the camera's right and up. A particle with a normal is a streak along that: its vertices lie on the
// centre line, and uv2.x leads to the edge.
struct Vertex {
    Vector3 position;
    Vector2 uv;   // from the texture's top left corner
    Vector2 uv2;  // for a lightmap, or for particles as above
    Colour32 colour;
    std::array<int8_t, 3> normal = {};    // 127 is 1
    uint8_t page = 0;                     // index into the call's textures
    std::array<uint8_t, 4> bones = {};    // indices into the mesh's bones
    std::array<uint8_t, 4> weights = {};  // add up to 255; all 0 if the mesh has no bones
};

}  // namespace hc
