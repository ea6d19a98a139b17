// Whole files at once, for programs and the loaders that they hand in. Nothing in play reads a file.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace hc {

// None when the file can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Replaces the whole file, and makes its folder; throws Error when that fails.
void WriteFile(const std::filesystem::path& path, std::string_view content);
// The same, but under another name first: whenever the device is switched off, the old file is there or the new one.
void ReplaceFile(const std::filesystem::path& path, std::string_view content);
// The folder of the running program, under which the game's data is found.
std::filesystem::path ProgramFolder();

}  // namespace hc
