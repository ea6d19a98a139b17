// Whatever depends on the version of Dear ImGui: Debian 12 has 1.86, Debian 13 has 1.90, and the next will have 1.92.
// Everybody else uses only what the imgui.h of each of them has.
#pragma once

#include <functional>

#include "stage/maths/Vector.h"

namespace hc::imgui {

// What happens in the coming frame, apart from texts. `place` is in pixels from the top left corner.
void TellInputs(Vector2 place, bool isTouched);

// Whatever it has begun and left open when it throws is ended, and the exception goes on.
void Guard(const std::function<void()>& window);

}  // namespace hc::imgui
