#include "client/app/ClientTables.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "matchcore/engine/RegisterMatchConfigs.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

std::vector<std::string> TablesOf(void (*list)(ConfigManager&)) {
    FakeLoader loader;
    loader.registerConfigs = list;
    ConfigManager::Instance().Initialize(loader);
    std::vector<std::string> tables;
    for (int32_t i = 0; i < static_cast<int32_t>(EnumConfigGroup::Count); ++i) {
        const auto group = static_cast<EnumConfigGroup>(i);
        for (const ConfigBase* table : ConfigManager::Instance().group(group).configs)
            tables.push_back(Format("{0} {1}", group, table->typeName()));
    }
    DestroySingletons();
    return tables;
}

// The client registers the match engine's tables in the same order as programs without a window. Otherwise a match
// could differ between them.
TEST(ClientTablesTest, ClientRegistersMatchEngineTablesInSameOrder) {
    const std::vector<std::string> ofEngine = TablesOf(RegisterMatchConfigs);
    std::vector<std::string> ofClient = TablesOf(RegisterClientTables);
    std::erase_if(ofClient, [&](const std::string& table) { return std::ranges::count(ofEngine, table) == 0; });
    EXPECT_EQ(ofClient, ofEngine);
}

}  // namespace
}  // namespace hc
