// Registers the classes of the 3D engine (module `stage`) and of all client modules for reflection, so that XML
// templates and scripts can use them by name.
#pragma once

namespace hc {

// Does nothing after the first call in a process, since registered classes are never removed.
void DescribeClient();

}  // namespace hc
