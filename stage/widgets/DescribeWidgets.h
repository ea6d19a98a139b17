// Makes widgets, panels and all that can be touched known to templates.
#pragma once

namespace hc {

void DescribeWidgets();

}  // namespace hc
