// Registers widgets, panels and touchable components for reflection, so that XML templates and scripts can use them
// by name.
#pragma once

namespace hc {

void DescribeWidgets();

}  // namespace hc
