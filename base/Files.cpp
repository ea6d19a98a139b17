/*
 * Reads, writes and replaces whole files and flushes them to disk. ReplaceFile() drives an
 * AtomicFileWriter, which fills a temporary file beside the target and then renames it over the
 * target, so a reader finds the old content or the new, not a mixture. Its descriptor also records
 * the state: until Finish() sets it to -1, the destructor closes and deletes the temporary file.
 */
#include "base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <fstream>
#include <system_error>
#include <utility>

#include "base/Errors.h"

namespace hc {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string content;
    // The size is just a hint for the allocation; the loop decides how much is read.
    if (const auto size = std::filesystem::file_size(path, error); !error) content.reserve(size);
    std::array<char, 16384> block;
    // A short last block fails the stream but still counts its bytes, so the count is tested:
    // 20000 bytes arrive as 16384, 3616 and 0.
    while (file.read(block.data(), block.size()).gcount() > 0) {
        content.append(block.data(), static_cast<size_t>(file.gcount()));
    }
    if (file.bad()) return std::nullopt;
    return content;
}

void WriteFile(const std::filesystem::path& path, std::string_view content) {
    std::error_code error;
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), error);
    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    // Tells a failed write from a failed opening: a partly written file is removed, but one that
    // couldn't be opened stays.
    const bool isOpen = file.is_open();
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    // Closing flushes the buffer, so a full disk may show up only here, before the test.
    file.close();
    if (file) return;
    if (isOpen) std::filesystem::remove(path, error);
    throw Error("Can't write the file " + path.string());
}

// ---- replacing files

AtomicFileWriter::AtomicFileWriter(std::filesystem::path path, FileAccess access)
    : m_path(std::move(path)), m_tempPath(m_path.string() + ".new") {
    std::error_code folderError;
    std::error_code ignored;
    if (m_path.has_parent_path()) std::filesystem::create_directories(m_path.parent_path(), folderError);
    std::filesystem::remove(m_tempPath, ignored);  // left over if the program was killed
    const mode_t usual = S_IRUSR | S_IWUSR;
    // O_EXCL refuses an existing file, so the file is new and gets the permissions given here,
    // less the process's umask.
    m_file = open(m_tempPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC,
                  access == FileAccess::Owner ? usual : usual | S_IRGRP | S_IROTH);
    if (m_file < 0 && errno == ENOENT && folderError) errno = folderError.value();  // why there is no folder
    if (m_file < 0) Fail();
}

AtomicFileWriter::~AtomicFileWriter() {
    if (m_file < 0) return;
    close(m_file);
    std::error_code ignored;
    std::filesystem::remove(m_tempPath, ignored);
}

void AtomicFileWriter::Write(std::string_view block) {
    // One call may accept only part of the block, so the rest goes round again; an interrupted
    // call is repeated.
    while (!block.empty()) {
        const ssize_t written = write(m_file, block.data(), block.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) Fail();
        block.remove_prefix(static_cast<size_t>(written));
    }
}

void AtomicFileWriter::Finish() {
    // Syncing must precede the rename, or a power failure could leave the final name on incomplete
    // content. If either fails, the descriptor stays set and the destructor cleans up.
    if (fsync(m_file) != 0 || std::rename(m_tempPath.c_str(), m_path.c_str()) != 0) Fail();
    close(std::exchange(m_file, -1));
    // Syncs the folder too, since the rename is a change to the folder, not to the file.
    SyncFolder(m_path.has_parent_path() ? m_path.parent_path() : ".");
}

void AtomicFileWriter::Fail() const {
    // Takes the reason from errno, so call it directly after the failed call.
    throw Error("Can't write the file " + m_path.string() + ": " + std::generic_category().message(errno));
}

void ReplaceFile(const std::filesystem::path& path, std::string_view content, FileAccess access) {
    AtomicFileWriter file(path, access);
    file.Write(content);
    file.Finish();
}

void MakeNameFree(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::path other = path;
    // If "a" and "a.1" exist, "a" becomes "a.2". If the name is free already, the loop doesn't run
    // and nothing is renamed.
    for (int number = 1; std::filesystem::exists(other, ignored); ++number) {
        other = path.string() + "." + std::to_string(number);
    }
    if (other != path) std::filesystem::rename(path, other, ignored);
}

void SyncFile(const std::filesystem::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // Keeps the error number before close() can change it.
    const int error = file < 0 || fsync(file) != 0 ? errno : 0;
    if (file >= 0) close(file);
    if (error != 0) throw Error("Can't sync the file " + path.string() + ": " + std::generic_category().message(error));
}

void SyncFolder(const std::filesystem::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);  // errors are ignored, since not every file system supports this
    close(folder);
}

std::filesystem::path ProgramFolder() {
    // The link names the running executable, so the result doesn't depend on the working
    // directory. Throws if the link can't be read.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

}  // namespace hc
