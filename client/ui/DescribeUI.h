// Makes this room's classes known by name, to templates and scripts.
#pragma once

namespace hc {

void DescribeUI();

// Its parts: the components that templates carry, and the managers and functions that scripts call.
void DescribeScreens();
void DescribeServices();

}  // namespace hc
