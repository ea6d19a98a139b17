// The account as scripts see it: a part of DescribeAccount, long enough for a file of its own.
#pragma once

namespace hc {

void DescribeMainPlayer();

}  // namespace hc
