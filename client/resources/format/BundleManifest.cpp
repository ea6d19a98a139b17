/*
 * Converts the manifest between its text form and a map from each bundle to the names it needs.
 * Lookups return such a list as it stands, without following it further.
 */
#include "client/resources/format/BundleManifest.h"

#include "base/Text.h"

namespace hc {

BundleManifest BundleManifest::Read(std::string_view text) {
    BundleManifest manifest;
    for (const std::string_view line : Split(text, '\n')) {
        const auto names = Split(line, '\t');
        // A line without a tab, such as the empty one after the last line break, adds no entry.
        if (names.size() > 1) manifest.dependencies[std::string(names[0])].assign(names.begin() + 1, names.end());
    }
    return manifest;
}

std::string BundleManifest::ToText() const {
    std::string text;
    for (const auto& [bundle, needed] : dependencies) {
        if (needed.empty()) continue;
        text += bundle;
        for (const std::string& name : needed) text += '\t' + name;
        text += '\n';
    }
    return text;
}

std::vector<std::string> BundleManifest::GetAllDependencies(const std::string& bundleName) const {
    const auto found = dependencies.find(bundleName);
    return found == dependencies.end() ? std::vector<std::string>() : found->second;
}

}  // namespace hc
