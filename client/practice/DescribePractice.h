// Registers this module's classes for reflection, so that XML templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribePractice();

}  // namespace hc
