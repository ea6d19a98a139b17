// Reads the meshes that drawing programs write as plain text ("v", "vt", "vn" and "f" lines); other lines are skipped.
// There, x runs the other way, so that a figure which looks along z looks along z here, too.
#pragma once

#include <memory>
#include <string_view>

namespace hc {

class Mesh;

// Throws FormatError.
std::shared_ptr<Mesh> ReadObj(std::string_view text);

}  // namespace hc
