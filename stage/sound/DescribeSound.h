// Registers this module's classes for reflection, so that XML templates and scripts can use them by name. The program
// calls this function when it starts.
#pragma once

namespace hc {

void DescribeSound();

}  // namespace hc
