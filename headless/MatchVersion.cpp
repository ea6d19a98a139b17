#include "headless/MatchVersion.h"

#include <charconv>

#include "base/digest/Md5.h"
#include "headless/DataFolder.h"

namespace hc {

namespace {

// The checksum of the engine's sources. The build updates it whenever one of them changes.
constexpr int64_t kEngineSources =
#include "headless/EngineSources.txt"
    ;

}  // namespace

int32_t MatchVersion() {
    const DataFolder data;
    ConfigManager& tables = ConfigManager::Instance();
    std::string all = std::to_string(kEngineSources);
    for (int32_t group = 0; group < static_cast<int32_t>(EnumConfigGroup::Count); ++group) {
        tables.LoadGroup(static_cast<EnumConfigGroup>(group));
    }
    for (const core::FileMD5& file : tables.GetMD5Map()) all += *file.md5;

    constexpr size_t kDigits = 5;  // so few that friends can read the number to each other
    const std::string digest = Md5Text(all);
    int32_t version = 0;
    std::from_chars(digest.data(), digest.data() + kDigits, version, 16);
    return version;
}

}  // namespace hc
