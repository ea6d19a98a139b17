// While its key is held, a finger lies on the middle of its object. A stroke that comes and goes between two frames is
// a tap.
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
