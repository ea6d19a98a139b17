// Registers this module's classes for reflection, so that XML templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribePlatform();
// Registers all classes except those for the login. Called by DescribePlatform().
void DescribePhoneServices();

}  // namespace hc
