// Some resource files in one: a zip, which is checked as a whole. Texts come out of the bundle itself; templates,
// pictures, clips and sounds are the stage's, which reads each once and hands it to all who name its path. So a bundle
// owns none of them, and what was taken from it stays good after its end.
//
// The stage finds a file in the bundle of its own path, loaded or not (ReadBundledFile). One from elsewhere, as from the
// web, shows its files to the stage while it lives, in place of others of the same names.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/resources/Asset.h"
#include "client/resources/format/ResourceFile.h"

namespace hc {

class AssetBundle {
public:
    // None when the file is missing, or no bundle; the latter is logged with `origin` or the file's path.
    static std::unique_ptr<AssetBundle> LoadFromFile(const std::filesystem::path& file);
    static std::unique_ptr<AssetBundle> LoadFromMemory(std::string_view bytes, std::string_view origin);
    ~AssetBundle();

    // By its whole name in the bundle ("assets/tmpcopy/lua_txt/main.lua.bytes"), its file name or its bare name, in any
    // case. None when there is no such asset.
    Asset LoadAsset(std::string_view name, AssetKind kind = AssetKind::Any) const;
    // The first of exactly that bare name.
    Asset LoadNamed(std::string_view name, AssetKind kind) const;
    Loaded<TextAsset> LoadText(std::string_view name) const;
    std::vector<Asset> LoadAllAssets() const;
    std::vector<std::string> GetAllAssetNames() const;

private:
    struct Entry;

    AssetBundle();
    static Asset Load(const Entry& entry);

    std::vector<Entry> m_entries;
};

// "gui/tip.xml" from the bundle of "gui/tip"; none while CCommonPath's IS_DEV is set, and when no bundle holds it.
std::optional<std::string> ReadBundledFile(const std::string& name);

}  // namespace hc
