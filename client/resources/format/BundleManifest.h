// For each bundle, all others that it depends on, directly or not. As a text it has a line for each bundle that
// depends on any: its name, and after tabs theirs.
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
