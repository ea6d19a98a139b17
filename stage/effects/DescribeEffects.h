// Makes the components of this folder known by name. The program calls it when it starts.
#pragma once

namespace hc {

void DescribeEffects();

}  // namespace hc
