// Meshes with their bones as files: what the game's figures come in. `dataforge` writes them.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace hc {

class Mesh;

bool IsMeshFile(std::string_view content);
// Throws FormatError for one that is cut off, or whose triangles name what isn't there.
std::shared_ptr<Mesh> ReadMeshFile(std::string_view content);
std::string WriteMeshFile(const Mesh& mesh);

}  // namespace hc
