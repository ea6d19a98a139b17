#include "client/resources/bundles/AssetBundle.h"

#include "base/Debug.h"
#include "base/Files.h"
#include "base/zip/Zip.h"
#include "client/resources/FileRequest.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/format/BundleMap.h"
#include "stage/objects/Templates.h"
#include "stage/render/Assets.h"

namespace hc {

using Loader::BundleMap::kAssetPrefix;

struct AssetBundle::Entry {
    ResourceFile file;
    std::string lowerName;
    std::shared_ptr<const std::string> content;
    mutable Ref<SceneObject> original;  // of a template that was read

    bool IsCalled(std::string_view name) const {
        const std::string_view withEnding = FileNameOf(lowerName);
        const size_t ending = file.fileName.size() - file.path.size();
        return name == lowerName || name == withEnding || name == withEnding.substr(0, withEnding.size() - ending);
    }

    void ShowToStage() const {
        if (file.kind == AssetKind::Template) {
            Templates::Instance().Add(file.path, *content);
        } else if (file.kind != AssetKind::TextAsset) {
            Assets::Instance().Cover(file.fileName, content);
        }
    }

    // When the program ends, the stage may have gone first.
    void HideFromStage() const {
        if (file.kind == AssetKind::Template) {
            if (Templates* const templates = Templates::Existing()) templates->Remove(file.path);
        } else if (file.kind != AssetKind::TextAsset) {
            if (Assets* const assets = Assets::Existing()) assets->Uncover(file.fileName, content);
        }
    }
};

AssetBundle::AssetBundle() = default;

AssetBundle::~AssetBundle() {
    for (const Entry& entry : m_entries) entry.HideFromStage();
}

std::unique_ptr<AssetBundle> AssetBundle::LoadFromFile(const std::filesystem::path& file) {
    const std::optional<std::string> bytes = ReadFile(FileOfAddress(file.native()));
    return bytes ? LoadFromMemory(*bytes, file.native()) : nullptr;
}

std::unique_ptr<AssetBundle> AssetBundle::LoadFromMemory(std::string_view bytes, std::string_view origin) {
    std::vector<Entry> entries;
    try {
        const ZipReader zip = ZipReader::OfBytes(bytes);
        for (size_t i = 0; i < zip.count(); ++i) {
            const std::string name = zip.name(i);
            entries.push_back({ResourceFile(name), ToLower(name), std::make_shared<std::string>(zip.Read(i)), {}});
        }
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("The bundle {0} is damaged: {1}", origin, error.what());
        return nullptr;
    }
    std::unique_ptr<AssetBundle> bundle(new AssetBundle());
    bundle->m_entries = std::move(entries);
    for (const Entry& entry : bundle->m_entries) entry.ShowToStage();
    return bundle;
}

Asset AssetBundle::Load(const Entry& entry) const {
    if (entry.file.kind == AssetKind::TextAsset) return entry.file.AsText(*entry.content);
    Asset asset = LoadFromStage(entry.file);
    entry.original = asset.As<SceneObject>();
    return asset;
}

Asset AssetBundle::LoadAsset(std::string_view name, AssetKind kind) const {
    std::string wanted = ToLower(name);
    if (wanted.starts_with(kAssetPrefix)) wanted.erase(0, kAssetPrefix.size());
    for (const Entry& entry : m_entries) {
        if ((kind == AssetKind::Any || kind == entry.file.kind) && entry.IsCalled(wanted)) return Load(entry);
    }
    return {};
}

Loaded<TextAsset> AssetBundle::LoadText(std::string_view name) const {
    return LoadAsset(name, AssetKind::TextAsset).As<TextAsset>();
}

std::vector<Asset> AssetBundle::LoadAllAssets() const {
    std::vector<Asset> assets;
    for (const Entry& entry : m_entries) {
        if (Asset asset = Load(entry)) assets.push_back(std::move(asset));
    }
    return assets;
}

std::vector<std::string> AssetBundle::GetAllAssetNames() const {
    std::vector<std::string> names;
    for (const Entry& entry : m_entries) names.push_back(entry.lowerName);
    return names;
}

void AssetBundle::DestroyTemplates() {
    for (const Entry& entry : m_entries) {
        if (entry.original) entry.original->DestroyNow();
    }
}

}  // namespace hc
