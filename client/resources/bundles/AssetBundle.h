// A bundle: several resource files in one zip. Loading a bundle reads all its files, so that damage is detected
// immediately. A bundle loads only texts itself. All other assets, such as XML templates and textures, are loaded by
// the stage, which reads each file once and shares it among all who name its path. So these assets remain valid when
// the bundle is destroyed.
//
// The stage looks for the file "gui/tip.xml" in the bundle "gui/tip.ab", even if that bundle isn't loaded
// (ReadBundledFile). A bundle from elsewhere, such as the web, registers its files with the stage as long as it exists.
// They then replace other files with the same names.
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
    // These return nullptr if the file is missing or isn't a valid bundle. The latter is logged, with `origin` or the
    // file's path.
    static std::unique_ptr<AssetBundle> LoadFromFile(const std::filesystem::path& file);
    // By default, a file's name determines its kind. Otherwise all files are of the kind `kind`.
    static std::unique_ptr<AssetBundle> LoadFromMemory(std::string_view bytes, std::string_view origin,
                                                       AssetKind kind = AssetKind::Any);
    ~AssetBundle();

    // Finds an asset by its full name in the bundle ("assets/tmpcopy/lua_txt/main.lua.bytes"), by its file name, or by
    // its file name without the extension. Names are case-insensitive. Returns an empty Asset if there is none.
    Asset LoadAsset(std::string_view name, AssetKind kind = AssetKind::Any) const;
    // Returns the first asset whose file name without the extension is exactly `name`.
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

// Reads a file such as "gui/tip.xml" from the bundle of the path "gui/tip". Returns nullopt if no bundle has the file,
// or while CCommonPath's IS_DEV is set.
std::optional<std::string> ReadBundledFile(const std::string& name);

}  // namespace hc
