// Makes the game's sounds and music from nothing but numbers. The table in SoundForge.cpp names them all, with how loud
// each is in a match: whoever wants another sound adds a line there.
#pragma once

#include <filesystem>

namespace hc {

// The same files each time.
void WriteSounds(const std::filesystem::path& folder);

}  // namespace hc
