// Some resource files in one: a zip, read into memory as a whole. While a bundle lives, the stage sees its templates,
// pictures and sounds in place of the packaged ones of the same paths; that is how the assets of one bundle find those
// of the bundles that it depends on. What was taken from it stays good after its end.
#pragma once

#include <filesystem>
#include <memory>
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
    Loaded<TextAsset> LoadText(std::string_view name) const;
    std::vector<Asset> LoadAllAssets() const;
    std::vector<std::string> GetAllAssetNames() const;

    // Ends the templates that were read from it. All other assets last as long as somebody holds them.
    void DestroyTemplates();

private:
    struct Entry;

    AssetBundle();
    Asset Load(const Entry& entry) const;

    std::vector<Entry> m_entries;
};

}  // namespace hc
