/*
 * Installs one object as the client's logger and draw backend, so that loading an asset through
 * the client's own code turns its errors into entries of the report. The constructor lists the
 * files, sets up the client and reads the language texts; the queries and checks then work on that
 * list and those texts. Load notes the current file in m_loading, and LogError falls back on it
 * when a message doesn't tell its own place. The setup is global and the destructor takes it down
 * again, so only one such object should exist at a time.
 */
#include "tools/datacheck/package/Package.h"

#include <algorithm>

#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/app/DescribeClient.h"
#include "client/common/TagDef.h"
#include "client/resources/PackagedResources.h"
#include "stage/draw/Picture.h"
#include "stage/text/Font.h"
#include "stage/widgets/Atlas.h"

namespace hc::datacheck {

namespace {

std::string SourceName(const PackagedFile& file) {
    if (file.path.starts_with("config/")) return std::string(FileNameOf(file.fileName));
    return file.path.starts_with("lua/") ? ReplaceAll(file.fileName, "lua/", "scripts/") : "art/" + file.fileName;
}

std::string_view WordFor(AssetKind kind) {
    switch (kind) {
        case AssetKind::Template:
            return "template";
        case AssetKind::Atlas:
            return "atlas";
        case AssetKind::Texture:
            return "picture";
        case AssetKind::AudioClip:
            return "sound";
        case AssetKind::Clip:
            return "clip";
        default:
            return "file";
    }
}

}  // namespace

SourceFile::SourceFile(const PackagedFile& file) : name(SourceName(file)), text(ReadFile(file.location).value_or("")) {}

SourceLocation SourceFile::AtOffset(size_t offset) const {
    return {name, 1 + static_cast<size_t>(std::ranges::count(std::string_view(text).substr(0, offset), '\n')), {}};
}

Package::Package(const std::filesystem::path& folder, Report& problems)
    : report(problems), m_files(ListPackage(folder)) {
    // The logger comes first, so that errors logged by the steps below reach the report. LogError
    // can already run here, because report and m_files are initialised before the body.
    Debug::set_logger(this);
    TagDef::Define();
    DescribeClient();
    Fonts::Instance().AddFolder(ProgramFolder() / "../fonts");
    PackagedResources::Instance().Open(folder);
    World::Instance().drawBackend = this;
    ReadTexts();
}

Package::~Package() {
    // The logger is removed last, so errors logged while the client is torn down are still
    // reported.
    World::Destroy();
    DestroySingletons();
    Debug::set_logger(nullptr);
}

void Package::ReadTexts() {
    for (const PackagedFile& file : m_files) {
        if (!file.path.starts_with("config/conststring_") || !file.fileName.ends_with(".txt")) continue;
        const SourceFile source(file);
        const LanguageTexts texts = ReadLanguageTexts(source.text, TextColumn::Last);
        // A file without texts is kept out of m_languages. Otherwise RequireText would report each
        // key as missing from it.
        if (!texts.empty()) {
            ReportLostRow(report, source.name, source.text);
            m_languages.emplace_back(source.name, texts);
        } else if (report.CountIn(source.name) == 0) {
            report.Add({source.name, 1, {}},
                       "This file has no texts. Save it as UTF-8 without a byte order mark, with CR LF line ends, and "
                       "with tabs between the columns.");
        }
    }
}

// Ignores case in the path, but the kind must match too. The result points into m_files, which
// doesn't change after construction, so it stays valid as long as the package.
const PackagedFile* Package::Find(std::string_view path, AssetKind kind) const {
    const std::string wanted = ToLower(path);
    const auto found = std::ranges::find_if(
        m_files, [&](const PackagedFile& file) { return file.kind == kind && ToLower(file.path) == wanted; });
    return found == m_files.end() ? nullptr : &*found;
}

SourceTable Package::TableOf(std::string_view name) const {
    const PackagedFile* const file = Find(Format("config/{0}", name), AssetKind::TextAsset);
    if (!file) return {Format("{0}.txt", name), ""};
    const SourceFile source(*file);
    return {source.name, source.text};
}

Asset Package::Load(const PackagedFile& file) {
    m_loading = &file;
    Asset asset = PackagedResources::Instance().Load(file.path, file.kind);
    m_loading = nullptr;
    return asset;
}

// Reports an error. The message about a template begins with its position, "Template kit/button, line 3, ...", because
// the template may have been loaded as a part of another.
void Package::LogError(std::string_view message) {
    constexpr std::string_view kTemplate = "Template ";
    constexpr std::string_view kLine = "line ";
    const auto parts = Split(message, ", ");
    const bool hasPlace = parts.size() > 2 && parts[0].starts_with(kTemplate) && parts[1].starts_with(kLine);
    if (const PackagedFile* const file =
            hasPlace ? Find(parts[0].substr(kTemplate.size()), AssetKind::Template) : nullptr) {
        const SourceLocation place{SourceName(*file), ParseOr<uint32_t>(parts[1].substr(kLine.size())), {}};
        report.Add(place, "{0}", message.substr(static_cast<size_t>(parts[2].data() - message.data())));
    } else {
        report.Add({m_loading ? SourceName(*m_loading) : "art", 0, {}}, "{0}", message);
    }
}

Picture Package::Read(const Texture*) {
    return {};
}

void Package::Require(const SourceLocation& place, AssetKind kind, std::string_view path) {
    if (!path.empty() && !Find(path, kind)) report.Add(place, "There is no {0} \"{1}\".", WordFor(kind), path);
}

void Package::RequireSprite(const SourceLocation& place, std::string_view atlas, std::string_view sprite) {
    if (sprite.empty()) return;
    // A missing atlas is reported here, once. Then there is no sheet below, so the sprite isn't
    // reported as well.
    Require(place, AssetKind::Atlas, atlas);
    const PackagedFile* const file = Find(atlas, AssetKind::Atlas);
    const Loaded<Atlas> sheet = file ? Load(*file).As<Atlas>() : nullptr;
    if (sheet && !sheet->sprites.Contains(sprite)) {
        report.Add(place, "There is no sprite \"{0}\" in \"{1}\".", sprite, atlas);
    }
}

// Adds one problem for each language that lacks the text.
void Package::RequireText(const SourceLocation& place, std::string_view key) {
    for (const auto& [file, texts] : m_languages) {
        if (!key.empty() && !texts.Contains(key)) report.Add(place, "There is no text \"{0}\" in {1}.", key, file);
    }
}

std::vector<std::string> Package::TextsOf(std::string_view key) const {
    std::vector<std::string> found;
    for (const auto& [file, texts] : m_languages) {
        if (const std::string* const text = texts.Find(key)) found.push_back(*text);
    }
    return found;
}

}  // namespace hc::datacheck
