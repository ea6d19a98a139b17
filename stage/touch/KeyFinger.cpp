#include "stage/touch/KeyFinger.h"

namespace hc {

void KeyFinger::FollowKeys(const TouchInput& input, const UICamera& camera) {
    const bool wasPressed = input.WasPressed(key);
    // If the key is pressed again while the finger is down, it was released in between.
    if (wasPressed) Lift();
    if (!isDown() && (wasPressed || input.IsHeld(key))) Land(camera);
    if (!input.IsHeld(key)) Lift();
}

}  // namespace hc
