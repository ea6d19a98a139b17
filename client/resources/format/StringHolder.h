// Lists of names that a tool for building packages may store beside its results. The game doesn't read them.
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
