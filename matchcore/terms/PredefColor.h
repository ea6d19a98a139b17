// Colours for the markers that a match draws with its Debugger, whose functions take a colour as an int.
#pragma once

namespace hc {

struct PredefColor {
    enum Code : int { Black, Blue, Clear, Cyan, Gray, Green, Grey, Magenta, Red, White, Yellow };
};

inline constexpr float kMarkerSize = 0.2f;  // size of most markers, in metres

}  // namespace hc
