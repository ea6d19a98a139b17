/*
 * Installs an archive in two phases that meet at the journal. Unpack() checks the names, unpacks
 * the entries, and writes the journal last: the version on its first line, then the obsolete
 * files. Complete() works from the journal and the unpacked folder alone, so it needs no state
 * from Unpack() and can run in a later process. It moves files, deletes the obsolete ones, records
 * the version, and then removes the journal.
 */
#include "client/resources/update/UpdateInstaller.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/zip/Zip.h"
#include "client/common/GlobalConst.h"
#include "client/resources/update/PackUtils.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

constexpr const char* kObsoleteList = "dell_list.txt";

// A path that ends in a slash has no file name: "a/b/" is a folder, "a/b" a file. An empty path
// counts as a folder, too.
bool IsFolderName(const fs::path& name) {
    return !name.has_filename();
}

[[noreturn]] void Refuse(std::string_view name, std::string_view reason) {
    throw FormatError(Format("The update names \"{0}\", which {1}.", name, reason));
}

}  // namespace

fs::path UpdateInstaller::versionFile() const {
    return m_home / GlobalConst::GamePlatPath / GlobalConst::ResVersionFileName;
}

// Returns the name relative to the game's data folder. Throws FormatError if it could lead out of the folder `below`.
fs::path UpdateInstaller::CheckedName(std::string_view name, const fs::path& below) const {
    // Backslashes are replaced first, so that ".." in "a\..\b" becomes a part of its own and is
    // found below.
    const fs::path given = ReplaceAll(name, "\\", "/");
    const bool hasDrive = name.size() > 1 && name[1] == ':';
    if (given.is_absolute() || hasDrive || name.find('\0') != name.npos) Refuse(name, "is no name below its folder");
    // Grows by one part per step, so each folder on the way is tested for being a link, not just
    // the last. Parts that don't exist yet pass.
    fs::path way = m_home / below;
    for (const fs::path& part : given) {
        if (part == "..") Refuse(name, "leads out of its folder");
        way /= part;
        if (fs::is_symlink(way)) Refuse(name, "leads through a link");
    }
    return (below / given).lexically_normal();
}

// Checks all names in the archive. Anything that could later prevent a file from being renamed into its place must be
// found now, while nothing has changed.
UpdateInstaller::Names UpdateInstaller::CheckEntries(const ZipReader& zip) const {
    Names names;
    for (size_t i = 0; i < zip.count(); ++i) {
        // Each entry gets a name, even a folder, because Unpack() uses the same index for the name
        // and the entry.
        const fs::path& name = names.emplace_back(CheckedName(zip.name(i)));
        if (name.empty()) continue;
        // Complete() deletes the work folder, and the journal lies in it, so no entry may be
        // installed there.
        if (*name.begin() == workFolder().filename()) Refuse(name.string(), "lies among the downloads");
        if (name.extension() == ".new") Refuse(name.string(), "is that of a file being written");
        if (!IsFolderName(name) && fs::is_directory(m_home / name)) Refuse(name.string(), "is a folder");
        // For "a/b/c.txt" this tests "a/b", then "a". The version file is compared by name because
        // it may not exist before Complete() writes it.
        for (fs::path above = name.parent_path(); !above.empty(); above = above.parent_path()) {
            const bool isFile = fs::is_regular_file(m_home / above) || m_home / above == versionFile();
            if (isFile) Refuse(name.string(), "lies below a file");
        }
    }
    return names;
}

// Writes each entry as a plain file, even if the archive marks it as a link.
void UpdateInstaller::WriteEntry(const ZipReader& zip, size_t index, const fs::path& name) const {
    const fs::path file = unpackedFolder() / name;
    // For a folder such as "a/b/", parent_path() is "a/b", so this already creates the folder
    // itself.
    fs::create_directories(file.parent_path());
    if (IsFolderName(name)) return;
    AtomicFileWriter unpacked(file);
    zip.Read(index, [&](std::string_view block) { unpacked.Write(block); });
    unpacked.Finish();
    Debug::LogFormat("Unpacked {0}", name.string());
}

// Returns the names of the obsolete files, which this update deletes, one per line. Ignores the lists of older updates,
// because the files in them may have been installed again since.
std::string UpdateInstaller::ReadObsoleteFiles() const {
    const fs::path folder = GlobalConst::GamePlatPath;
    Debug::LogFormat("version path=>{0}", (m_home / folder / kObsoleteList).string());
    const std::optional<std::string> list = ReadFile(unpackedFolder() / folder / kObsoleteList);
    if (!list) Debug::Log("没有需要删除的文件!!! dell_list.txt为空！");
    const std::string text = list.value_or("");
    std::string names;
    for (const std::string_view line : Split(text, '\n')) {
        std::string_view name = Trim(line);
        // A name of slashes only gives npos, which min() limits to the length. So "//a.txt"
        // becomes "a.txt", and "/" becomes empty and is skipped.
        name.remove_prefix(std::min(name.find_first_not_of("/\\"), name.size()));  // never leads to the root folder
        // The result includes `folder`, so the journal's names are relative to `m_home`, as
        // DelUnUseFile() expects.
        if (!name.empty()) names += CheckedName(name, folder).string() + '\n';
    }
    return names;
}

void UpdateInstaller::Unpack(const fs::path& archive, int32_t resVersion,
                             const std::function<void(float)>& onProgress) {
    if (!fs::exists(archive)) throw MissingError("zip file is not exists!!!");
    try {
        const ZipReader zip = ZipReader::OfFile(archive);
        // All names are checked before the first file is written.
        const Names names = CheckEntries(zip);
        fs::remove_all(unpackedFolder());
        fs::create_directories(unpackedFolder());
        size_t files = 0;
        for (size_t i = 0; i < names.size(); ++i) {
            WriteEntry(zip, i, names[i]);
            if (!IsFolderName(names[i])) onProgress(static_cast<float>(++files) / static_cast<float>(names.size()));
        }
        // The unpacked names must be on disk before the journal exists, because Complete() relies
        // on them. ReadObsoleteFiles() runs before the journal is written, so a forbidden name in
        // the list still stops the update.
        SyncFolders(unpackedFolder());
        ReplaceFile(journalFile(), Format("{0}\n{1}", resVersion, ReadObsoleteFiles()));
    } catch (const std::exception&) {
        // This ignores errors, so a failed cleanup can't replace the exception that is thrown on.
        PackUtils::EmptyDirectory(unpackedFolder());
        throw;
    }
}

// A new file name is only safe on the disk once its folder has been synced, too.
void UpdateInstaller::SyncFolders(const fs::path& top) const {
    SyncFolder(m_home);
    SyncFolder(top);
    // Walks the unpacked folders even if `top` is `m_home`. MoveIntoPlace() leaves them behind
    // empty, so they still tell which folders received files: "unpacked/a" stands for "a" below
    // `top`.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(unpackedFolder())) {
        if (entry.is_directory()) SyncFolder(top / entry.path().lexically_relative(unpackedFolder()));
    }
}

void UpdateInstaller::MoveIntoPlace() const {
    // The list is taken before anything moves, since renaming would change the folders during the
    // walk. A folder comes before its content, so it exists in the target when its files arrive.
    // On a repeated run, only files not yet moved are listed.
    const std::vector<fs::path> unpacked(fs::recursive_directory_iterator(unpackedFolder()), {});
    for (const fs::path& from : unpacked) {
        const fs::path to = m_home / from.lexically_relative(unpackedFolder());
        if (fs::is_directory(from)) {
            fs::create_directories(to);
        } else {
            fs::rename(from, to);
            Debug::LogFormat("Installed {0}", to.string());
        }
    }
}

void UpdateInstaller::DelUnUseFile(std::string_view name) const {
    const fs::path file = m_home / name;
    Debug::LogFormat("dell file{0}", file.string());
    // With an error code, a missing file leads to a warning instead of an exception. That is
    // normal when Complete() repeats its work.
    std::error_code error;
    if (!fs::is_regular_file(file, error) || !fs::remove(file, error)) {
        Debug::LogWarningFormat("file is not exists:{0}", file.string());
    }
}

std::optional<int32_t> UpdateInstaller::Complete() {
    const std::optional<std::string> journal = ReadFile(journalFile());
    if (!journal) return std::nullopt;
    const std::vector<std::string_view> lines = Split(Trim(*journal), '\n');
    const auto resVersion = ParseNumber<int32_t>(lines.front());
    // If the first line is no number, nothing is installed, but the journal and the work folder
    // are still deleted.
    if (resVersion) {
        MoveIntoPlace();
        // Runs after the move, so a file that is both in the archive and in the list is gone
        // afterwards.
        for (size_t i = 1; i < lines.size(); ++i) DelUnUseFile(lines[i]);
        SyncFolders(m_home);
        // Written after the folders are synced, so the recorded version never runs ahead of the
        // files.
        ReplaceFile(versionFile(), lines.front());
    }
    // The journal goes first, and durably. If the unpacked folder went first, an interruption
    // could leave a journal for which MoveIntoPlace() finds no folder and throws.
    fs::remove(journalFile());
    SyncFolder(workFolder());
    PackUtils::EmptyDirectory(workFolder());
    return resVersion;
}

}  // namespace hc
