// Tells the files of the content from those that editors create beside them.
#pragma once

#include <filesystem>

namespace hc {

// Returns whether an editor has hidden this file, such as ".#NAME" by Emacs or ".NAME.swp" by vim. The first is a
// symbolic link to nothing, so reading it would fail.
inline bool IsHidden(const std::filesystem::path& file) {
    return file.filename().string().starts_with('.');
}

}  // namespace hc
