/*
 * Turns a zip into a list of entries, one for each file, from which the bundle's lookups are
 * answered. LoadFromFile() only reads the bytes and passes them to LoadFromMemory(), which reads
 * the whole zip before it registers anything with the stage. An entry's `content` decides who
 * serves it. With content, the entry is either a text or registered with the stage until the
 * bundle is destroyed. Without it, the stage gets the file through ReadBundledFile(), which opens
 * the zip by its path, independently of loaded bundles.
 */
#include "client/resources/bundles/AssetBundle.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/zip/Zip.h"
#include "client/resources/FileRequest.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/format/BundleMap.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "stage/objects/Templates.h"
#include "stage/render/Assets.h"

namespace hc {

using Loader::CCommonPath;
using Loader::BundleMap::kAssetPrefix;

// A text entry always has content, since LoadFromMemory() drops the content only of other kinds.
// Load() relies on this and dereferences it without a check.
struct AssetBundle::Entry {
    ResourceFile file;
    std::string lowerName;
    std::shared_ptr<const std::string> content;  // nullptr for a file that the stage finds by itself

    // `name` must be in lower case already, as LoadAsset() makes it. For "gui/tip.xml" with the
    // path "gui/tip", the extension has 11 - 7 = 4 characters, so "gui/tip.xml", "tip.xml" and
    // "tip" match, but "gui/tip" doesn't.
    bool HasName(std::string_view name) const {
        const std::string_view withExtension = FileNameOf(lowerName);
        const size_t extensionLength = file.fileName.size() - file.path.size();
        return name == lowerName || name == withExtension ||
               name == withExtension.substr(0, withExtension.size() - extensionLength);
    }

    void RegisterWithStage() const {
        if (!content) return;
        if (file.kind == AssetKind::Template) {
            Templates::Instance().Add(file.path, *content);
        } else if (file.kind != AssetKind::TextAsset) {
            Assets::Instance().Override(file.fileName, content);
        }
    }

    // When the program ends, the stage's singletons may be destroyed before the bundle. Then nothing is left to remove.
    void UnregisterFromStage() const {
        if (!content) return;
        if (file.kind == AssetKind::Template) {
            if (Templates* const templates = Templates::Existing()) templates->Remove(file.path);
        } else if (file.kind != AssetKind::TextAsset) {
            if (Assets* const assets = Assets::Existing()) assets->RemoveOverride(file.fileName, content);
        }
    }
};

namespace {

// Returns the name of a file in a bundle. In some bundles, all names begin as in the bundle map.
std::string NameInBundle(const ZipReader& zip, size_t index) {
    std::string name = zip.name(index);
    if (ToLower(name).starts_with(kAssetPrefix)) name.erase(0, kAssetPrefix.size());
    return name;
}

}  // namespace

// Defined here, where Entry is complete, because the header only declares it and the vector of
// entries needs the full type.
AssetBundle::AssetBundle() = default;

AssetBundle::~AssetBundle() {
    for (const Entry& entry : m_entries) entry.UnregisterFromStage();
}

std::unique_ptr<AssetBundle> AssetBundle::LoadFromFile(const std::filesystem::path& file) {
    const std::optional<std::string> bytes = ReadFile(FileOfAddress(file.native()));
    return bytes ? LoadFromMemory(*bytes, file.native()) : nullptr;
}

std::unique_ptr<AssetBundle> AssetBundle::LoadFromMemory(std::string_view bytes, std::string_view origin,
                                                         AssetKind kind) {
    // Only a file that ReadBundledFile() would look into can be left to the stage. While IS_DEV is
    // set, that function finds nothing, so the content must be kept and registered.
    const bool isFoundByPath = !CCommonPath::Instance().IS_DEV() && CCommonPath::IsBundleFile(origin);
    std::vector<Entry> entries;
    try {
        const ZipReader zip = ZipReader::OfBytes(bytes);
        for (size_t i = 0; i < zip.count(); ++i) {
            const std::string name = NameInBundle(zip, i);
            Entry entry{ResourceFile(name), ToLower(name), nullptr};
            // Has to come before `isStages` is worked out, so that a caller who asks for texts
            // gets the content of every file, whatever its extension.
            if (kind != AssetKind::Any) entry.file.kind = kind;
            std::string content = zip.Read(i);  // also reads files that aren't kept, to detect damage early
            const bool isStages = isFoundByPath && entry.file.kind != AssetKind::TextAsset;
            if (!isStages) entry.content = std::make_shared<std::string>(std::move(content));
            entries.push_back(std::move(entry));
        }
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("The bundle {0} is damaged: {1}", origin, error.what());
        VersionUpdateManager::RepairAtNextStart(origin, bytes);
        return nullptr;
    }
    std::unique_ptr<AssetBundle> bundle(new AssetBundle());
    bundle->m_entries = std::move(entries);
    // Registers only after the whole zip has been read, so a damaged bundle leaves nothing behind
    // in the stage. The bundle owns the entries by now, and its destructor removes what is
    // registered here.
    for (const Entry& entry : bundle->m_entries) entry.RegisterWithStage();
    return bundle;
}

Asset AssetBundle::Load(const Entry& entry) {
    return entry.file.kind == AssetKind::TextAsset ? entry.file.AsText(*entry.content) : LoadFromStage(entry.file);
}

Asset AssetBundle::LoadAsset(std::string_view name, AssetKind kind) const {
    std::string wanted = ToLower(name);
    if (wanted.starts_with(kAssetPrefix)) wanted.erase(0, kAssetPrefix.size());
    // The first match in the order of the zip wins. Files such as "a/tip.xml" and "b/tip.png"
    // share the short name "tip", so it takes `kind` or a longer name to tell them apart.
    for (const Entry& entry : m_entries) {
        if ((kind == AssetKind::Any || kind == entry.file.kind) && entry.HasName(wanted)) return Load(entry);
    }
    return {};
}

Asset AssetBundle::LoadNamed(std::string_view name, AssetKind kind) const {
    const auto entry = std::ranges::find_if(m_entries, [&](const Entry& one) {
        return one.file.name() == name && (kind == AssetKind::Any || kind == one.file.kind);
    });
    return entry == m_entries.end() ? Asset() : Load(*entry);
}

Loaded<TextAsset> AssetBundle::LoadText(std::string_view name) const {
    return LoadAsset(name, AssetKind::TextAsset).As<TextAsset>();
}

std::vector<Asset> AssetBundle::LoadAllAssets() const {
    std::vector<Asset> assets;
    for (const Entry& entry : m_entries) {
        // Entries whose asset turns out empty are skipped, so the result can be shorter than that
        // of GetAllAssetNames().
        if (Asset asset = Load(entry)) assets.push_back(std::move(asset));
    }
    return assets;
}

std::vector<std::string> AssetBundle::GetAllAssetNames() const {
    std::vector<std::string> names;
    for (const Entry& entry : m_entries) names.push_back(entry.lowerName);
    return names;
}

std::optional<std::string> ReadBundledFile(const std::string& name) {
    if (CCommonPath::Instance().IS_DEV()) return std::nullopt;
    const std::string file = CCommonPath::GetAbFullPath(ResourceFile(name).path);
    if (!CCommonPath::Exists(file)) return std::nullopt;
    try {
        const ZipReader zip = ZipReader::OfFile(file);
        for (size_t i = 0; i < zip.count(); ++i) {
            // `name` must be in lower case, since only the name from the zip is converted.
            if (ToLower(NameInBundle(zip, i)) == name) return zip.Read(i);
        }
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("The bundle {0} can't be read: {1}", file, error.what());
        // The file may only be unreadable for a moment. If it is damaged, LoadFromFile() has it repaired.
        AssetBundle::LoadFromFile(file);
    }
    return std::nullopt;
}

}  // namespace hc
