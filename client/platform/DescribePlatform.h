// Makes this room's classes known by name, to templates and scripts.
#pragma once

namespace hc {

void DescribePlatform();
// Its second half: all but the login.
void DescribePhoneServices();

}  // namespace hc
