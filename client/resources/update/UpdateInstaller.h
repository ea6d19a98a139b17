// Installs the files of an update's archive into the game's data folder: all of them, or none.
//
// First everything is checked and unpacked below "update/". Then one small file, the journal, commits the new version.
// After that, files are only renamed and deleted; these steps are idempotent. If the program is killed before the
// journal is written, it still has the old version. If it is killed later, its next start completes the installation.
// The same holds for a loss of power, since each step is synced to disk before the next.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

class ZipReader;

class UpdateInstaller {
public:
    explicit UpdateInstaller(std::filesystem::path persistentFolder) : m_home(std::move(persistentFolder)) {}

    // The folder for downloaded archives. It is deleted after each update.
    std::filesystem::path workFolder() const { return m_home / "update"; }

    // Checks and unpacks the archive, and writes the journal. Throws if the archive is missing or damaged, if it
    // contains a forbidden name, or if the disk is full. Before it throws, it deletes the files that it has unpacked.
    // `onProgress` gets the share of entries that are done, from 0 to 1.
    void Unpack(const std::filesystem::path& archive, int32_t resVersion, const std::function<void(float)>& onProgress);
    // Completes the update for which there is a journal. Returns the version that is now installed, or nullopt if there
    // is no valid journal.
    std::optional<int32_t> Complete();

private:
    using Names = std::vector<std::filesystem::path>;

    std::filesystem::path unpackedFolder() const { return workFolder() / "unpacked"; }
    std::filesystem::path journalFile() const { return workFolder() / "journal.txt"; }
    std::filesystem::path versionFile() const;

    std::filesystem::path CheckedName(std::string_view name, const std::filesystem::path& below = {}) const;
    Names CheckEntries(const ZipReader& zip) const;
    void WriteEntry(const ZipReader& zip, size_t index, const std::filesystem::path& name) const;
    std::string ReadObsoleteFiles() const;
    // Syncs `top` to disk, and all folders below it that contain files of the update.
    void SyncFolders(const std::filesystem::path& top) const;
    void MoveIntoPlace() const;
    void DelUnUseFile(std::string_view name) const;

    std::filesystem::path m_home;
};

}  // namespace hc
