// Many small pictures in one texture. Widgets name an atlas and a sprite in it; whoever loads atlases adds them here.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/ClassInfo.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"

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

class Atlases : public Singleton<Atlases> {
public:
    // In place of one with the same name. Widgets keep the one that they have.
    void Add(std::shared_ptr<const Atlas> atlas);
    void Remove(std::string_view name) { m_atlases.Erase(name); }
    std::shared_ptr<const Atlas> Find(std::string_view name) const;  // throws MissingError

private:
    OrderedMap<std::string, std::shared_ptr<const Atlas>> m_atlases;
};

template <>
struct TypeText<std::shared_ptr<const Atlas>> {
    static std::string Write(const std::shared_ptr<const Atlas>& atlas) { return atlas ? atlas->name : std::string(); }
    static std::shared_ptr<const Atlas> Read(std::string_view text) {
        return text.empty() ? nullptr : Atlases::Instance().Find(text);
    }
};

}  // namespace hc
