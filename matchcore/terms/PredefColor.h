// The colours in which the match asks its Debugger to draw. Plain numbers, as the Debugger takes them.
#pragma once

namespace hc {

struct PredefColor {
    enum Code : int { Black, Blue, Clear, Cyan, Gray, Green, Grey, Magenta, Red, White, Yellow };
};

inline constexpr float kMarkerSize = 0.2f;  // metres

}  // namespace hc
