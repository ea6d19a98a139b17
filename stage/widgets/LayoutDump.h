// A screen's layout as text, for tests and for whoever wonders where a widget has gone. A line for each rectangle:
//
//     Window: 760 340 400 400, depth 3
//         Title: 780 690 360 40, depth 4, "Settings"
//
// left, bottom, width and height are in units, seen from the lower left corner of the screen.
#pragma once

#include <string>

namespace hc {

class UIRoot;

std::string DumpLayout(const UIRoot& root);

}  // namespace hc
