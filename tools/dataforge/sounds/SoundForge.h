// Synthesises all sounds and music of the game. The table in SoundForge.cpp lists them, with the loudness of each in a
// match. To add a sound, add a line there.
#pragma once

#include <filesystem>

namespace hc {

// Deletes the folder, then writes all sounds there. Each run writes the same bytes.
void WriteSounds(const std::filesystem::path& folder);

}  // namespace hc
