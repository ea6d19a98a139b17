/*
 * Makes a copy of the game's data that a playtest can change. The copy has real folders, but its
 * files are links to the originals, so it takes little time and space. Write() puts a real file in
 * place of a link, and Pack() builds the start packages from the result.
 */
#include "tests/rig/PackageCopy.h"

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {

namespace fs = std::filesystem;

PackageCopy::PackageCopy(fs::path folder) : m_folder(std::move(folder)) {
    // Deletes whatever the folder held, so it must be one that is used for nothing else.
    fs::remove_all(m_folder);
    const fs::path game = fs::canonical(ProgramFolder() / "../data");
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(game)) {
        const fs::path place = m_folder / entry.path().lexically_relative(game);
        fs::create_directories(entry.is_directory() ? place : place.parent_path());
        if (!entry.is_directory()) fs::create_symlink(entry.path(), place);
    }
}

std::string PackageCopy::Read(const fs::path& file) const {
    std::optional<std::string> content = ReadFile(m_folder / file);
    if (!content) throw MissingError(Format("The package has no file {0}.", file.string()));
    return std::move(*content);
}

// Removes the link first. Otherwise the game's own file would change.
void PackageCopy::Write(const fs::path& file, std::string_view content) const {
    Remove(file);
    WriteFile(m_folder / file, content);
}

void PackageCopy::Remove(const fs::path& file) const {
    // Removes a link itself, not the file it points to. A missing file is no error, so Write() can
    // also add new ones.
    fs::remove_all(m_folder / file);
}

// Call this after the changes, because the packages contain the files as they are now.
void PackageCopy::Pack() const {
    for (const auto& [name, bytes] : MakeStartPackages(m_folder)) Write("streaming/Android/" + name, bytes);
}

}  // namespace hc
