// How a table and its rows begin their descriptions. Scripts may make empty ones of both.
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

// The room's descriptions, a file for each topic.
void DescribeGoodsTables();
void DescribeGrowthTables();
void DescribeProgressTables();

}  // namespace hc
