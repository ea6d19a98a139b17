// Lists for each bundle all others on which it depends, directly or indirectly. The text form has one line for each
// bundle that depends on others: its own name and the names of these others, separated by tabs.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct BundleManifest {
    static constexpr const char* kAssetName = "manifest.txt";  // in the bundle "Android"

    static BundleManifest Read(std::string_view text);
    std::string ToText() const;
    std::vector<std::string> GetAllDependencies(const std::string& bundleName) const;

    std::map<std::string, std::vector<std::string>> dependencies;
};

}  // namespace hc
