// Registers every class of the stage and the client for reflection, so that templates and scripts can use them by name.
#pragma once

namespace hc {

// Does nothing after the first call in a process, since registered classes are never removed.
void DescribeClient();

}  // namespace hc
