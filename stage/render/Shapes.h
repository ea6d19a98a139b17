// Creates simple meshes. Each is one metre wide and centred at the origin, and its triangles face outwards.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "stage/draw/Mesh.h"

namespace hc::shapes {

std::shared_ptr<Mesh> Quad();   // upright; visible to a camera that looks along z
std::shared_ptr<Mesh> Plane();  // flat on the ground; visible from above
std::shared_ptr<Mesh> Cube();
std::shared_ptr<Mesh> Sphere();
std::shared_ptr<Mesh> Cylinder();             // 2 metres high
std::shared_ptr<Mesh> Capsule();              // 2 metres high
std::shared_ptr<Mesh> Ring(float thickness);  // lies flat; a tube of this thickness along a circle 1 metre wide

// Creates the mesh of this name, for example "Cube". Returns nullptr for an unknown name.
std::shared_ptr<Mesh> ByName(std::string_view name);

}  // namespace hc::shapes
