// Registers this module's classes and functions for reflection, so that scripts can use them by name.
#pragma once

namespace hc {

void DescribeCommon();

}  // namespace hc
