// Out of a layup or a dunk, a player may still pass. A pass that is called for while the window of his clip is open
// waits for the window's end; every other command is swallowed.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PlayerState;
class SkillInstance;

class PassFromShot {
public:
    // Reads the window of the state's clip. A clip without one keeps that of the clip before, and a state that is entered
    // for the first time has none.
    void Begin(const PlayerState& state);
    // Before the state's own update. Leaves the pass, when it is time, as the pending skill.
    void Update(const PlayerState& state, IM::Number fDeltaTime);
    // Also before the window opens: a press is on its way for a while, and may arrive in time.
    bool MayStillPass(const PlayerState& state) const;
    void Clear() { passSkillInstance = nullptr; }

    SkillInstance* passSkillInstance = nullptr;

private:
    IM::Number eventPassTime;
};

}  // namespace hc
