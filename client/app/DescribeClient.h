// Registers every class of the stage and the client for reflection, so that templates and scripts can use them by name.
#pragma once

namespace hc {

// Only the first call in a process has an effect, since descriptions never change.
void DescribeClient();

}  // namespace hc
