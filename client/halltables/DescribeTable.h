// Helpers that register a table or its row type for reflection. Scripts can then create empty objects of both.
#pragma once

#include <string_view>

#include "base/ClassInfo.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

template <class Table>
ClassInfo::Description<Table, ConfigBase> DescribeTable(std::string_view name) {
    return ClassInfo::Describe<Table, ConfigBase>(name).ForScripts().template Constructor<>();
}

template <class Row>
ClassInfo::Description<Row> DescribeRow(std::string_view name) {
    return ClassInfo::Describe<Row>(name).ForScripts().template Constructor<>();
}

// DescribeHallTables() calls these. Each has its own file.
void DescribeGoodsTables();
void DescribeGrowthTables();
void DescribeProgressTables();

}  // namespace hc
