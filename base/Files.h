// Whole files at once, for programs and the loaders that they hand in. Nothing in play reads a file. What changes while
// the game runs, and must be there at its next start, is an AutosavedFile (base/AutosavedFile.h).
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace hc {

// None when the file can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// For reports, and whatever else can be made again. Makes the folder; on failure throws Error, and leaves no half file.
void WriteFile(const std::filesystem::path& path, std::string_view content);

enum class FileAccess { All, Owner };

// For what can't be had again. Whenever the device is switched off, the old file is there or the new one. Makes the
// folder; throws Error when the disk refuses, and the old file is then still there.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, FileAccess access = FileAccess::All);

// The same for a content that comes piece by piece. One that isn't finished leaves nothing behind.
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
    const std::filesystem::path m_next;
    int m_file = -1;
};

// A new name is part of its folder: until that is on the disk too, a power cut brings the old file back.
void SyncFolder(const std::filesystem::path& folder);

// The folder of the running program, under which the game's data is found.
std::filesystem::path ProgramFolder();

}  // namespace hc
