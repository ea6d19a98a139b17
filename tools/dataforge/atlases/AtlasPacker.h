// Packs sprites into an atlas: one texture, and the list of its sprites for the 3D engine (stage/widgets/Atlas.h).
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "stage/draw/Picture.h"

namespace hc {

struct LooseSprite {
    std::string name;
    Picture picture;
    std::string borders;  // "left right top bottom"; empty if the sprite isn't sliced
};

struct PackedAtlas {
    Picture picture;
    std::string list;
};

// Throws Error if borders don't fit their sprite, or if the sprites don't fit into one texture.
PackedAtlas PackAtlas(std::vector<LooseSprite> sprites);

// Makes an atlas in `atlases` from each folder of SVG files in `drawings`. `pictures` must contain the rendered
// drawings, with the same relative paths. `photos` has images without a drawing, which are added to the atlas of the
// same folder.
void WriteAtlases(const std::filesystem::path& drawings, const std::filesystem::path& pictures,
                  const std::filesystem::path& photos, const std::filesystem::path& atlases);

}  // namespace hc
