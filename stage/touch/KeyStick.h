// A thumb on a stick, moved by W, A, S and D or by the arrows. It lands on the middle of its object, and goes from
// there in the keys' direction.
#pragma once

#include "stage/touch/SimulatedTouch.h"

namespace hc {

class KeyStick : public SimulatedTouch {
public:
    float reach = 100;  // from the middle, in its object's units
    // Into how many sectors, clockwise from straight up, the stick's reader divides the circle; 0 for none. The keys'
    // directions may be borders between two, where rounding would decide: the thumb lies half a sector further.
    int sectors = 0;

protected:
    void FollowKeys(const TouchInput& input, const UICamera& camera) override;

private:
    Vector2 PlaceFor(Vector2 direction) const;
};

}  // namespace hc
