// The file format of the game's figures: meshes with their bones. `dataforge` writes these files.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace hc {

class Mesh;

bool IsMeshFile(std::string_view content);
// Throws FormatError if the file is cut off, or if it refers to vertices or bones that it doesn't have.
std::shared_ptr<Mesh> ReadMeshFile(std::string_view content);
std::string WriteMeshFile(const Mesh& mesh);

}  // namespace hc
