// A picture of clips for their author: the skeleton at a dozen moments of each, from the player's right side and
// from the front. Right limbs are red, left ones blue; the floor has a tick every half metre, so that steps show.
#pragma once

#include <filesystem>
#include <vector>

#include "tools/dataforge/pose/Clip.h"

namespace hc {

void WriteClipSheet(const std::vector<const pose::Clip*>& clips, const std::filesystem::path& file);

}  // namespace hc
