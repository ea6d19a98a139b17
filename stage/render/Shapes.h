// Simple bodies, made when they are asked for. Each is one metre across and has its middle at 0; triangles face
// outwards.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "stage/draw/Mesh.h"

namespace hc::shapes {

std::shared_ptr<Mesh> Quad();   // upright, seen by who looks along z
std::shared_ptr<Mesh> Plane();  // flat on the ground, seen from above
std::shared_ptr<Mesh> Cube();
std::shared_ptr<Mesh> Sphere();
std::shared_ptr<Mesh> Cylinder();             // 2 high
std::shared_ptr<Mesh> Capsule();              // 2 high
std::shared_ptr<Mesh> Ring(float thickness);  // lies flat; its tube is so thick

// None for another name than those above.
std::shared_ptr<Mesh> ByName(std::string_view name);

}  // namespace hc::shapes
