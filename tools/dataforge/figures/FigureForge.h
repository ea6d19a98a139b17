// Writes the parts of the players' 3D models: meshes of bodies, heads, hair and garments, materials for the skin, and
// animation clips.
#pragma once

#include <filesystem>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

void WriteFigures(const std::filesystem::path& art);
// Writes all clips to the folder "animation". For some roles and positions, the `tables` replace clips by special ones,
// which are also written to the folder "SpecialAction".
void WriteBoneClips(const pose::ClipReader& reader, const std::filesystem::path& tables,
                    const std::filesystem::path& art);

}  // namespace hc
