// The one vertex format: figures, courts, widgets and particles all use it, so that anything can be drawn with
// anything.
#pragma once

#include <array>
#include <cstdint>

#include "stage/maths/Colour.h"

namespace hc {

// Particles turn to whoever looks. So their vertices stand on a line: in the middle, from where uv2 leads to the
// corner, to the camera's right and up; or, with a normal, on a streak along that, whose half width uv2.x is.
struct Vertex {
    Vector3 position;
    Vector2 uv;   // from the texture's top left corner
    Vector2 uv2;  // for a lightmap
    Colour32 colour;
    std::array<int8_t, 3> normal = {};    // 127 is 1
    uint8_t page = 0;                     // which of the call's textures it shows
    std::array<uint8_t, 4> bones = {};    // places in the call's list of bones
    std::array<uint8_t, 4> weights = {};  // together 255, or 0 for what has no bones
};

}  // namespace hc
