// Writes the people of data/people: textures of faces and clothes, the templates that the tables name, portraits,
// icons, and spectators. Call WriteFigures() first, because it writes the meshes that are used here.
#pragma once

#include <filesystem>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

struct PeopleFolders {
    std::filesystem::path source;
    std::filesystem::path art;       // the package's folder of art
    std::filesystem::path sprites;   // portraits and icons, in a folder for each atlas
    std::filesystem::path drawings;  // rendered drawings, which the next run reuses
};

void WritePeople(const PeopleFolders& folders, const pose::ClipReader& clips);

}  // namespace hc
