// Reads meshes in the OBJ text format of modelling programs: "v", "vt", "vn" and "f" lines. Other lines are skipped.
// OBJ is right-handed and the game left-handed, so x is negated. A figure that faces along z in the file also faces
// along z in the game.
#pragma once

#include <memory>
#include <string_view>

namespace hc {

class Mesh;

// Throws FormatError for a damaged "v", "vt", "vn" or "f" line.
std::shared_ptr<Mesh> ReadObj(std::string_view text);

}  // namespace hc
