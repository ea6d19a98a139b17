// Lets the computer play for a person who holds a button, but hasn't moved the stick for half a second. The computer
// stops when he moves the stick or releases the button. This works only in modes for which GameMatch::EnableTakeOver()
// returns true; at present there are none. AutoDefenseTakeOver, which only defends, works independently.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class Player;
struct TurnInput;

class IdleTakeOver {
public:
    // Call this in every update, with the person's input.
    void Update(Player& player, const TurnInput& input, IM::Number deltaTime);

    bool inTakeOver = false;
    IM::Number uncontrolTime;  // seconds with a button held and the stick at rest, except while a pass flies to him
};

}  // namespace hc
