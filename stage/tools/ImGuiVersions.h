// Code that depends on the version of Dear ImGui: Debian 12 has 1.86, Debian 13 has 1.90, and the next will have 1.92.
// All other code uses only what these three versions share.
#pragma once

#include <functional>

#include "stage/maths/Vector.h"

namespace hc::imgui {

// Passes the mouse and the keys of this frame to Dear ImGui, but no text. `place` is the position of the mouse or the
// finger, in pixels from the top left corner.
void TellInputs(Vector2 place, bool isTouched);

// Calls `window`. If that throws, ends the ImGui windows that it has left open, and rethrows.
void Guard(const std::function<void()>& window);

}  // namespace hc::imgui
