// Packs sprites into one picture, and writes the list by which the stage finds them again (stage/widgets/Atlas.h).
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "stage/draw/Picture.h"

namespace hc {

struct LooseSprite {
    std::string name;
    Picture picture;
    std::string borders;  // "left right top bottom"; empty for one that isn't sliced
};

struct PackedAtlas {
    Picture picture;
    std::string list;
};

// Throws Error for borders that don't fit their sprite, and for more than a texture can hold.
PackedAtlas PackAtlas(std::vector<LooseSprite> sprites);

// Each folder below `drawings` that holds SVG files becomes an atlas below `atlases`. Their pictures, drawn already,
// have the same paths below `pictures`. The pictures below `photos` have no drawing, and join them.
void WriteAtlases(const std::filesystem::path& drawings, const std::filesystem::path& pictures,
                  const std::filesystem::path& photos, const std::filesystem::path& atlases);

}  // namespace hc
