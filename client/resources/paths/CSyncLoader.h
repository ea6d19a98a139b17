// Reads texts, and bundles with a single asset, from the game core's folder on the device. Returns an empty result if
// the file is missing.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "client/resources/Asset.h"

namespace GameCore::CSyncLoader {

// Loads the asset in the bundle "res/" + resPath. Throws ArgumentError if it is of another kind.
hc::Asset Load(hc::AssetKind kind, std::string_view resPath);
template <class T>
hc::Loaded<T> Load(std::string_view resPath) {
    return Load(hc::KindOfAsset<T>(), resPath).template As<T>();
}
hc::Loaded<hc::Texture> LoadTexture(std::string_view resPath);
// Returns the file's text without a byte-order mark.
std::optional<std::string> LoadString(std::string_view resPath);

}  // namespace GameCore::CSyncLoader
