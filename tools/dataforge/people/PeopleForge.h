// Writes the people of data/people: faces and clothes as pictures, the templates that the tables name, portraits and
// icons, and those who watch. It needs the meshes that WriteFigures has put into the package.
#pragma once

#include <filesystem>

#include "tools/dataforge/pose/ClipReader.h"

namespace hc {

struct PeopleFolders {
    std::filesystem::path source;
    std::filesystem::path art;       // of the package
    std::filesystem::path sprites;   // for portraits and icons, by their atlases
    std::filesystem::path drawings;  // kept from one run to the next
};

void WritePeople(const PeopleFolders& folders, const pose::ClipReader& clips);

}  // namespace hc
