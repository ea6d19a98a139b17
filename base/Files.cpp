#include "base/Files.h"

#include <array>
#include <fstream>

#include "base/Errors.h"

namespace hc {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::string content;
    std::array<char, 16384> block;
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
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    file.close();
    if (!file) throw Error("Can't write the file " + path.string());
}

void ReplaceFile(const std::filesystem::path& path, std::string_view content) {
    std::filesystem::path next = path;
    next += ".new";
    WriteFile(next, content);
    std::error_code error;
    std::filesystem::rename(next, path, error);
    if (error) throw Error("Can't replace the file " + path.string());
}

std::filesystem::path ProgramFolder() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

}  // namespace hc
