// The package while it is checked: its files, its texts, and the report of what is missing. The client's own code loads
// templates and assets, so the report also has every error that the game would log about them.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/Debug.h"
#include "client/common/LanguageConfig.h"
#include "client/resources/format/ResourceFile.h"
#include "stage/objects/World.h"
#include "tools/datacheck/checks/SourceTable.h"

namespace hc::datacheck {

// A file as its author knows it: "art/Kit/Button.xml", "RoleBase.txt".
struct SourceFile {
    explicit SourceFile(const PackagedFile& file);

    SourceLocation AtOffset(size_t offset) const;

    std::string name;
    std::string text;
};

class Package : private ILogger, private IDrawBackend {
public:
    Package(const std::filesystem::path& folder, Report& problems);
    ~Package() override;

    const std::vector<PackagedFile>& files() const { return m_files; }
    // Returns nullptr if there is no such file.
    const PackagedFile* Find(std::string_view path, AssetKind kind) const;
    // Returns a table. If it is missing, returns one without rows, because another check already reports that.
    SourceTable TableOf(std::string_view name) const;
    // Loads an asset. Errors are added to the report.
    Asset Load(const PackagedFile& file);

    // These report a problem at `place` if the asset, sprite or text is missing. An empty name is ignored.
    void Require(const SourceLocation& place, AssetKind kind, std::string_view path);
    void RequireSprite(const SourceLocation& place, std::string_view atlas, std::string_view sprite);
    void RequireText(const SourceLocation& place, std::string_view key);
    // Returns the text in each language that has it.
    std::vector<std::string> TextsOf(std::string_view key) const;
    // The texts of each language, with the name of its file.
    const std::vector<std::pair<std::string, LanguageTexts>>& languages() const { return m_languages; }

    Report& report;

private:
    void ReadTexts();

    bool enabled() const override { return true; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view message) override;

    // Draws nothing. But without a draw backend, images wouldn't be decoded, and damaged ones wouldn't be found.
    void Show(const DrawList&) override {}
    Picture Read(const Texture*) override;

    std::vector<PackagedFile> m_files;
    std::vector<std::pair<std::string, LanguageTexts>> m_languages;
    const PackagedFile* m_loading = nullptr;
};

}  // namespace hc::datacheck
