// Makes the small moving parts of screens known by name, to templates and scripts.
#pragma once

namespace hc {

void DescribeAnimatedWidgets();

}  // namespace hc
