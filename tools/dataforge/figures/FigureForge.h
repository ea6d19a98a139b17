// Writes what players are made of: bodies, heads, hair and garments as meshes, skins, and their clips.
#pragma once

#include <filesystem>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

void WriteFigures(const std::filesystem::path& art);
// Those that the `tables` give to a role or a position in place of another also stand in the folder of such clips.
void WriteBoneClips(const pose::ClipReader& reader, const std::filesystem::path& tables,
                    const std::filesystem::path& art);

}  // namespace hc
