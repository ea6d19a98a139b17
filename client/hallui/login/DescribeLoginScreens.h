// Makes the login's screens and the announcements known by name.
#pragma once

namespace hc {

void DescribeLoginScreens();

}  // namespace hc
