// Registers this module's classes for reflection, so that scripts can use them by name.
#pragma once

namespace hc {

void DescribeHallTables();

}  // namespace hc
