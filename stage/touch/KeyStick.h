// Simulates a thumb on a stick, moved by W, A, S and D or by the arrow keys. It lands on the centre of its object, and
// moves from there in the keys' direction.
#pragma once

#include "stage/touch/SimulatedTouch.h"

namespace hc {

class KeyStick : public SimulatedTouch {
public:
    float reach = 100;  // distance from the centre, in the object's units
    // The number of sectors into which the stick's reader divides the circle, clockwise from straight up; 0 for none. A
    // key's direction may be the border between two sectors, where rounding would decide. So the thumb is turned half a
    // sector further.
    int sectors = 0;

protected:
    void FollowKeys(const TouchInput& input, const UICamera& camera) override;

private:
    Vector2 PlaceFor(Vector2 direction) const;
};

}  // namespace hc
