// Lists of names, as a tool that builds packages may keep them beside its work. The game reads none of them.
#pragma once

#include <string>
#include <vector>

namespace hc {

struct DependItem {
    std::string name;
    std::vector<std::string> list;
};

struct StringHolder {
    std::vector<std::string> content;
    std::vector<DependItem> dependencies;
    std::vector<std::string> ResourceList;
    std::vector<std::string> AssetBundleList;
};

}  // namespace hc
