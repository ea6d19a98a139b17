// Distinguishes the content's files from those that editors create beside them.
#pragma once

#include <filesystem>

namespace hc {

// Returns whether this file is hidden, such as Emacs' lock ".#NAME" or vim's ".NAME.swp". The first is a broken
// symbolic link, so reading it would fail.
inline bool IsHidden(const std::filesystem::path& file) {
    return file.filename().string().starts_with('.');
}

}  // namespace hc
