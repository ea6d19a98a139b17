// Colours for the markers that a match draws with its Debugger, which takes them as plain numbers.
#pragma once

namespace hc {

struct PredefColor {
    enum Code : int { Black, Blue, Clear, Cyan, Gray, Green, Grey, Magenta, Red, White, Yellow };
};

inline constexpr float kMarkerSize = 0.2f;  // metres

}  // namespace hc
