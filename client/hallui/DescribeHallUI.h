// Registers this module's classes for reflection, so that templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribeHallUI();
// Registers only the slot machine, for the gallery.
void DescribeSlotMachine();

}  // namespace hc
