// A sprite atlas: many small images in one texture. Widgets name an atlas, which Assets loads, and a sprite in it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"

namespace hc {

class Texture;

struct AtlasSprite {
    int x = 0, y = 0;  // upper left corner, in pixels from that of the texture
    int width = 0, height = 0;
    // Widths of the borders that keep their size when the sprite is sliced.
    int left = 0, right = 0, top = 0, bottom = 0;
};

class Atlas {
public:
    Atlas(std::string atlasName, std::shared_ptr<const Texture> atlasTexture)
        : name(std::move(atlasName)), texture(std::move(atlasTexture)) {}

    // Parses a text with a line for each sprite: its name, a tab, then x, y, width and height. A sprite that can be
    // sliced adds its left, right, top and bottom border. Throws FormatError.
    void ReadSprites(std::string_view text);

    const std::string name;
    const std::shared_ptr<const Texture> texture;
    OrderedMap<std::string, AtlasSprite> sprites;
};

}  // namespace hc
