// Lets the computer play for a person who holds a button, but hasn't moved the stick for half a second. It ends when he
// moves the stick or lets go. GameMatch::EnableTakeOver() must return true for this, which no mode does at present.
// AutoDefenseTakeOver, which only defends, works independently.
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
    IM::Number uncontrolTime;  // seconds without input, except while a pass flies to him
};

}  // namespace hc
