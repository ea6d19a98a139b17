// Registers the animated widgets for reflection, so that templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribeAnimatedWidgets();

}  // namespace hc
