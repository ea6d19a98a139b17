// The common helpers that load something: the roles' portraits, and pictures and bundles from the web.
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

// A role's row names a portrait as "atlas/sprite". The names throw RangeError for one without "/".
Loaded<Atlas> GetRoleIconAtlas(uint32_t roleId);
Loaded<Atlas> GetRoleBustAtlas(uint32_t roleId);
std::string GetRoleIconName(uint32_t roleId);
std::string GetRoleBustIconName(uint32_t roleId);

// What a fetch brings: a picture for object type 0, a bundle for type 1, and neither when it fails. The bundle ends
// when the callback returns.
struct Fetched {
    Loaded<Texture> texture;
    AssetBundle* bundle = nullptr;
};
// Only where players have portraits on the web: with the login of a social network, or on a developer's machine.
// Elsewhere nobody is called. Runs on the component, if there is one.
void StartWWWCoroutine(Component* component, std::string url, std::function<void(const Fetched&)> callback,
                       int objectType);
ImageFormat GetImageType(std::string_view bytes);
bool ByteArrayContais(std::string_view data, std::string_view prefix);

}  // namespace CommonFunction

namespace GameUtils {
void LoadTextureByWWW(std::string_view path, Component& component, std::function<void(Loaded<Texture>)> callback);
}

}  // namespace hc
