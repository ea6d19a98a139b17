// Makes this room's classes known by name, to templates and scripts.
#pragma once

namespace hc {

void DescribeCommon();

}  // namespace hc
