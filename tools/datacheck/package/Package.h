// The package while the names in it are checked: its files, its texts, and the report of what is named but not there.
// Templates and assets are read by the client's own code, so whatever the game would log of them comes to light.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/Debug.h"
#include "client/common/LanguageConfig.h"
#include "client/resources/format/ResourceFile.h"
#include "stage/objects/World.h"
#include "tools/datacheck/checks/Report.h"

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
    // None when there is no such file.
    const PackagedFile* Find(std::string_view path, AssetKind kind) const;
    // What goes wrong meanwhile is reported.
    Asset Load(const PackagedFile& file);

    // Each reports the place unless the thing is there. An empty name names nothing.
    void Require(const SourceLocation& place, AssetKind kind, std::string_view path);
    void WantSprite(const SourceLocation& place, std::string_view atlas, std::string_view sprite);
    void RequireText(const SourceLocation& place, std::string_view key);
    // In each language that has it.
    std::vector<std::string> TextsOf(std::string_view key) const;

    Report& report;

private:
    void ReadTexts();

    bool enabled() const override { return true; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view message) override;

    // Nobody looks at it. But without a screen pictures wouldn't be decoded, and the broken ones pass.
    void Show(const DrawList&) override {}
    Picture Read(const Texture*) override;

    std::vector<PackagedFile> m_files;
    std::vector<std::pair<std::string, LanguageTexts>> m_languages;  // with the names of their files
    const PackagedFile* m_loading = nullptr;
};

}  // namespace hc::datacheck
