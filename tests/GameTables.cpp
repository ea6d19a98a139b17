// Linked into each test program that hc_tests() creates with TABLES. Loads the game's tables once, before the first
// test.
#include <gtest/gtest.h>

#include <memory>

#include "headless/DataFolder.h"

namespace hc {

namespace {

class GameTables : public testing::Environment {
public:
    void SetUp() override {
        m_data = std::make_unique<DataFolder>();
        ASSERT_FALSE(m_data->PathOf("Common").empty()) << "No game data in " << m_data->folder();
        m_data->LoadAll();
    }
    void TearDown() override { m_data.reset(); }

private:
    std::unique_ptr<DataFolder> m_data;
};

const auto* const s_tables = testing::AddGlobalTestEnvironment(new GameTables);

}  // namespace

}  // namespace hc
