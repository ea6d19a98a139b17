// Describes MainPlayer for scripts. DescribeAccount() calls this function, which is long enough for its own file.
#pragma once

namespace hc {

void DescribeMainPlayer();

}  // namespace hc
