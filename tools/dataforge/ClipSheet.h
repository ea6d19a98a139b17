// Draws clips as an image for their author: the skeleton at twelve moments of each clip, from the player's right side
// and from the front. Right limbs are red, left ones blue. The floor has a tick every half metre, so that steps are
// visible.
#pragma once

#include <filesystem>
#include <vector>

#include "tools/dataforge/pose/Clip.h"

namespace hc {

void WriteClipSheet(const std::vector<const pose::Clip*>& clips, const std::filesystem::path& file);

}  // namespace hc
