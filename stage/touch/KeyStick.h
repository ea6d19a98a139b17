// Simulates a thumb on a stick, moved by W, A, S and D or by the arrow keys. It lands on the centre of its object, and
// moves from there in the keys' direction.
#pragma once

#include "stage/touch/SimulatedTouch.h"

namespace hc {

class KeyStick : public SimulatedTouch {
public:
    float reach = 100;  // distance from the centre, in the object's units
    // If the code that reads the stick divides the circle into sectors, clockwise from straight up, set this to their
    // number. A key's direction could lie on the border between two sectors, so the thumb is then turned by half a
    // sector. 0: no sectors.
    int sectors = 0;

protected:
    void FollowKeys(const TouchInput& input, const UICamera& camera) override;

private:
    Vector2 PlaceFor(Vector2 direction) const;
};

}  // namespace hc
