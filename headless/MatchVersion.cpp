#include "headless/MatchVersion.h"

#include <charconv>

#include "base/digest/Md5.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/RegisterMatchConfigs.h"

namespace hc {

namespace {

// The checksum of the engine's sources. The build updates it whenever one of them changes.
constexpr int64_t kEngineChecksum =
#include "headless/EngineSources.txt"
    ;

// Registers only the tables that a match reads.
class MatchTables : public ConfigManager::ICustomizer {
public:
    explicit MatchTables(ConfigBase::IConfigLoader& files) : m_files(files) {}

    ConfigContent LoadText(const std::string& fileName) override { return m_files.LoadText(fileName); }
    ConfigContent LoadBytes(const std::string& fileName) override { return m_files.LoadBytes(fileName); }
    void Clear() override {}
    void StartCoroutine(Routine) override {}
    void RegisterConfigs(ConfigManager& manager) override { RegisterMatchConfigs(manager); }
    void OnComplete() override {}

private:
    ConfigBase::IConfigLoader& m_files;
};

}  // namespace

int32_t MatchVersion(ConfigBase::IConfigLoader& files) {
    MatchTables matchTables(files);
    ConfigManager tables;  // not the program's own, which may be in use
    tables.Initialize(matchTables);
    std::string all = std::to_string(kEngineChecksum);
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
