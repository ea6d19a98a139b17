// A copy of the game's data package, for tests with other content. Each file is a link to the game's own until a test
// replaces it.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace hc {

class PackageCopy {
public:
    // Replaces everything in `folder`.
    explicit PackageCopy(std::filesystem::path folder);
    const std::filesystem::path& folder() const { return m_folder; }

    // These functions take a path within the package, such as "art/Prefab/GUI/Tip.xml". Remove() also removes folders.
    std::string Read(const std::filesystem::path& file) const;
    void Write(const std::filesystem::path& file, std::string_view content) const;
    void Remove(const std::filesystem::path& file) const;

    // Packs the scripts, tables and texts into the bundles from which a client starts. Call this after all changes.
    void Pack() const;

private:
    std::filesystem::path m_folder;
};

}  // namespace hc
