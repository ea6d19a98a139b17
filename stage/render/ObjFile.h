// Reads meshes in the OBJ text format of modelling programs: "v", "vt", "vn" and "f" lines. Other lines are skipped.
// OBJ is right-handed, so x is negated; a figure that looks along z there does so here, too.
#pragma once

#include <memory>
#include <string_view>

namespace hc {

class Mesh;

// Throws FormatError.
std::shared_ptr<Mesh> ReadObj(std::string_view text);

}  // namespace hc
