// Writes the players: their bodies, heads and clothes as meshes, the templates that put them together, and their clips.
#pragma once

#include <filesystem>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

void WriteFigures(const std::filesystem::path& art);
void WriteBoneClips(const pose::ClipReader& reader, const std::filesystem::path& art);

}  // namespace hc
