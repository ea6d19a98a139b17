/*
 * Reads from CGamePath's cache folder and keeps nothing between calls itself. Load() opens a
 * bundle and takes from it the asset named like the last part of the path.
 */
#include "client/resources/paths/CSyncLoader.h"

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/paths/CGamePath.h"
#include "client/resources/tables/CArchive.h"

namespace GameCore::CSyncLoader {

using namespace hc;

Asset Load(AssetKind kind, std::string_view resPath) {
    const auto bundle = AssetBundle::LoadFromFile(CGamePath::ResPath().append(resPath));
    Asset asset = bundle ? bundle->LoadAsset(FileNameOf(resPath)) : Asset();
    // An empty asset skips this check, so a missing file gives an empty result and not an
    // exception.
    if (asset && !asset.Is(kind)) throw ArgumentError(Format("{0} is no {1}.", resPath, EnumName(kind)));
    return asset;
}

Loaded<Texture> LoadTexture(std::string_view resPath) {
    // Load() uses the path as it is, so backslashes are replaced here.
    return Load<Texture>(CGamePath::Standardize(resPath));
}

std::optional<std::string> LoadString(std::string_view resPath) {
    std::optional<std::string> text = ReadFile(CGamePath::MakeFullPath(CGamePath::Standardize(resPath)));
    if (text && text->starts_with(kByteOrderMark)) text->erase(0, kByteOrderMark.size());
    return text;
}

}  // namespace GameCore::CSyncLoader
