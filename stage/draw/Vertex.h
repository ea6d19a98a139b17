// The vertex format of all meshes: figures, courts, widgets and particles. So every mesh can be drawn with every
// material.
#pragma once

#include <array>
#include <cstdint>

#include "stage/maths/Colour.h"

namespace hc {

// Particles are billboards: quads that turn towards the camera. All vertices of a quad have the position of its centre,
// and uv2 is the offset to the corner, along the camera's right and up. A particle with a normal is a streak that is
// stretched along its normal. Its vertices lie on the centre line, and uv2.x is the distance to the edge.
struct Vertex {
    Vector3 position;
    Vector2 uv;   // from the texture's top left corner
    Vector2 uv2;  // position in the lightmap; in particles, an offset from `position` (see the comment on Vertex)
    Colour32 colour;
    std::array<int8_t, 3> normal = {};    // each component times 127
    uint8_t page = 0;                     // index into the call's textures
    std::array<uint8_t, 4> bones = {};    // indices into the mesh's bones
    std::array<uint8_t, 4> weights = {};  // add up to 255; all 0 if the mesh has no bones
};

}  // namespace hc
