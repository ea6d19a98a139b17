// A person who leaves his player alone for a moment is played by the computer until he does something, in modes that
// want it. (That a player goes on defending by himself is another thing: AutoDefenseTakeOver.)
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class Player;
struct TurnInput;

class IdleTakeOver {
public:
    // With what the person does in this update.
    void Update(Player& player, const TurnInput& input, IM::Number deltaTime);

    bool inTakeOver = false;
    IM::Number uncontrolTime;  // since he last did something
};

}  // namespace hc
