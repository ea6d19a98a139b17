// Files from an update, which replace the files of the same name in the program's folders. Code that reads XML
// templates, images, clips or sounds looks here before it looks in the folders, so that a name means the same file
// everywhere.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Singleton.h"

namespace hc {

class FileOverrides : public Singleton<FileOverrides> {
public:
    // Returns the content of a file such as "gui/tip.xml", or nullopt. Names are in lower case. When the results
    // change, call Templates::ForgetFiles and Assets::ForgetAll, since both classes cache what they have read.
    std::function<std::optional<std::string>(const std::string& name)> read;

    std::optional<std::string> Read(const std::string& name) const { return read ? read(name) : std::nullopt; }
};

}  // namespace hc
