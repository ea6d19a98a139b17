// Reads and writes whole files. The match engine never does so: the program reads the tables' files, and passes their
// content to the engine. For data that changes while the game runs, and that its next start needs, use an AutosavedFile
// (base/AutosavedFile.h).
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace hc {

// Returns nullopt if the file can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Writes a file that can be created again, such as a report. Creates the folder if necessary. Throws Error on failure,
// and then leaves no partial file.
void WriteFile(const std::filesystem::path& path, std::string_view content);

enum class FileAccess { All, Owner };

// Writes a file whose data can't be recreated. Even after a power cut, the file has either its old content or the new
// one. Creates the folder if necessary. Throws Error on failure, and then keeps the old file.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, FileAccess access = FileAccess::All);

// Replaces a file as ReplaceFile does, but takes the content in several blocks. Call Finish() after the last one;
// without it, the old file stays as it is.
class AtomicFileWriter {
public:
    explicit AtomicFileWriter(std::filesystem::path path, FileAccess access = FileAccess::All);
    ~AtomicFileWriter();
    AtomicFileWriter(const AtomicFileWriter&) = delete;
    AtomicFileWriter& operator=(const AtomicFileWriter&) = delete;

    void Write(std::string_view block);
    void Finish();

private:
    [[noreturn]] void Fail() const;

    const std::filesystem::path m_path;
    const std::filesystem::path m_tempPath;
    int m_file = -1;
};

// Makes a file's name free: if the file exists, renames it to "NAME.1", or to the next number that is free.
void MakeNameFree(const std::filesystem::path& path);

// Flushes a file's content to the disk (fsync). Throws Error on failure. Without this, a power cut may empty a file
// that was renamed after it was written.
void SyncFile(const std::filesystem::path& path);

// Flushes a folder's directory entries to the disk (fsync). Until then, a power cut may undo the replacement of a file
// in it.
void SyncFolder(const std::filesystem::path& folder);

// Returns the folder that contains the running program. The game's data is in a folder beside that one.
std::filesystem::path ProgramFolder();

}  // namespace hc
