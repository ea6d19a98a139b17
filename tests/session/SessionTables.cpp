#include <gtest/gtest.h>

#include "headless/DataFolder.h"

namespace hc {

namespace {

// The game's tables, for all tests of the program.
class SessionTables : public testing::Environment {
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

const auto* const s_tables = testing::AddGlobalTestEnvironment(new SessionTables);

}  // namespace

}  // namespace hc
