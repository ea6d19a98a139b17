// A screen's layout as text, for tests and for debugging. Each rectangle has a line:
//
//     Window: 760 340 400 400, depth 3
//         Title: 780 690 360 40, depth 4, "Settings"
//
// The numbers are left, bottom, width and height, in units from the lower left corner of the screen.
#pragma once

#include <string>

namespace hc {

class UIRoot;

std::string DumpLayout(const UIRoot& root);

}  // namespace hc
