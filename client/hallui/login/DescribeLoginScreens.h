// Registers the login screens and the announcements for reflection, so that XML templates and scripts can use them by
// name.
#pragma once

namespace hc {

void DescribeLoginScreens();

}  // namespace hc
