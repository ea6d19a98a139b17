#include "stage/touch/KeyFinger.h"

namespace hc {

void KeyFinger::FollowKeys(const TouchInput& input, const UICamera& camera) {
    const bool wasPressed = input.WasPressed(key);
    // A key that is pressed while the finger is down was released in between. So the finger is lifted first, and lands
    // again.
    if (wasPressed) Lift();
    if (!isDown() && (wasPressed || input.IsHeld(key))) Land(camera);
    if (!input.IsHeld(key)) Lift();
}

}  // namespace hc
