// Registers this module's classes for reflection, so that templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribeUI();

// DescribeUI() calls these two. The first one registers components for templates, the second one managers and
// functions for scripts.
void DescribeScreens();
void DescribeServices();

}  // namespace hc
