// Simulates a finger on the centre of its object while a key is held. A key that goes down and up between two frames
// causes a tap.
#pragma once

#include "stage/touch/SimulatedTouch.h"
#include "stage/touch/TouchInput.h"

namespace hc {

class KeyFinger : public SimulatedTouch {
public:
    Key key = Key::None;

protected:
    void FollowKeys(const TouchInput& input, const UICamera& camera) override;
};

}  // namespace hc
