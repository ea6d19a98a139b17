// Registers this module's classes for reflection, so that XML templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribeHallUI();
// Registers only the class SlotMachine, for the program `tools/gallery`.
void DescribeSlotMachine();

}  // namespace hc
