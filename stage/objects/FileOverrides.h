// Files that come before all others of the same names, as an update brings them. Whoever reads templates, pictures,
// clips or sounds looks here first, so that a name stands for the same file wherever it is written.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Singleton.h"

namespace hc {

class FileOverrides : public Singleton<FileOverrides> {
public:
    // Gives the content of "gui/tip.xml"; names come in lower case. When its answers change, whatever was read before
    // has to be forgotten: see Templates and Assets.
    std::function<std::optional<std::string>(const std::string& name)> read;

    std::optional<std::string> Read(const std::string& name) const { return read ? read(name) : std::nullopt; }
};

}  // namespace hc
