// The one vertex format: figures, courts, widgets and particles all use it, so that anything can be drawn with
// anything.
#pragma once

#include <array>
#include <cstdint>

#include "stage/maths/Colour.h"

namespace hc {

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
