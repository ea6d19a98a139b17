// Installs the files of an update's archive into the device's folder: all of them, or none.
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

    // Where archives are downloaded to. Nothing in it outlasts an update.
    std::filesystem::path workFolder() const { return m_home / "update"; }

    // Up to the journal. Throws when the archive is damaged or names what it must not, or the disk is full; nothing of
    // it is left then. `onProgress` hears the share of the entries that are done.
    void Unpack(const std::filesystem::path& archive, int32_t resVersion, const std::function<void(float)>& onProgress);
    // From the journal on. Gives the version that is now installed; none when there was no journal.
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
    // Of what is unpacked, below `top`.
    void SyncFolders(const std::filesystem::path& top) const;
    void MoveIntoPlace() const;
    void DelUnUseFile(std::string_view name) const;

    std::filesystem::path m_home;
};

}  // namespace hc
