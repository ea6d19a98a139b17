// Registers this module's classes for reflection, so that templates and scripts can use them by name. The program calls
// it when it starts.
#pragma once

namespace hc {

void DescribeSound();

}  // namespace hc
