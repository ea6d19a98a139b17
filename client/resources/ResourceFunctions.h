// Functions that load the roles' portraits, and images and bundles from the web.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/EnumNames.h"
#include "client/resources/Asset.h"

namespace hc {

class AssetBundle;
class Component;

enum class ImageFormat { Tiff, Png, Jpg, Gif, Unknown };
HC_ENUM_NAMES(ImageFormat, Tiff, Png, Jpg, Gif, Unknown)

namespace CommonFunction {

// The table of roles refers to a portrait as "atlas/sprite". These functions return the atlas, or the sprite's name.
Loaded<Atlas> GetRoleIconAtlas(uint32_t roleId);
Loaded<Atlas> GetRoleBustAtlas(uint32_t roleId);
// These two functions throw MissingError if there is no such role, and RangeError if its portrait in the table has no
// "/".
std::string GetRoleIconName(uint32_t roleId);
std::string GetRoleBustIconName(uint32_t roleId);

// The result of StartWWWCoroutine(): a texture if `objectType` is 0, or a bundle if it is 1. Both are nullptr after an
// error. The bundle is destroyed when the callback returns.
struct Fetched {
    Loaded<Texture> texture;
    AssetBundle* bundle = nullptr;
};
// Downloads `url` in a coroutine of `component`, or of the Scheduler if `component` is nullptr. Does nothing, and never
// calls `callback`, if the player hasn't logged in through a social network. Developers can always download.
void StartWWWCoroutine(Component* component, std::string url, std::function<void(const Fetched&)> callback,
                       int objectType);
ImageFormat GetImageType(std::string_view bytes);
bool ByteArrayContais(std::string_view data, std::string_view prefix);

}  // namespace CommonFunction

namespace GameUtils {
void LoadTextureByWWW(std::string_view path, Component& component, std::function<void(Loaded<Texture>)> callback);
}

}  // namespace hc
