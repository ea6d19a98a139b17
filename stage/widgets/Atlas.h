// Many small pictures in one texture. Widgets name an atlas, which Assets reads, and a sprite in it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"

namespace hc {

class Texture;

struct AtlasSprite {
    int x = 0, y = 0;  // of its upper left corner, from that of the texture
    int width = 0, height = 0;
    // What keeps its size when a sliced sprite grows.
    int left = 0, right = 0, top = 0, bottom = 0;
};

class Atlas {
public:
    Atlas(std::string atlasName, std::shared_ptr<const Texture> atlasTexture)
        : name(std::move(atlasName)), texture(std::move(atlasTexture)) {}

    // A line for each sprite: its name, a tab, then x, y, width, height, and if it can be sliced left, right, top,
    // bottom. Throws FormatError.
    void ReadSprites(std::string_view text);

    const std::string name;
    const std::shared_ptr<const Texture> texture;
    OrderedMap<std::string, AtlasSprite> sprites;
};

}  // namespace hc
