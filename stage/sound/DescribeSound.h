// Makes the components of sound known by name. The program calls it when it starts.
#pragma once

namespace hc {

void DescribeSound();

}  // namespace hc
