// Lets a player pass out of a layup or a dunk. The pass comes at a fixed moment of the clip, if he calls for it by
// then. Every other command is ignored.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PlayerState;
class SkillInstance;

class PassFromShot {
public:
    // Reads from the clip's combo key frame when the pass is made. If the clip has no such key frame, the time of the
    // state's previous clip still applies. At first there is none, so the player can't pass.
    void Begin(const PlayerState& state);
    // Call this before the state's own update. At the time of the pass, it makes the pass the player's pending skill.
    void Update(const PlayerState& state, IM::Number fDeltaTime);
    // Whether the player can still ask for a pass. Already true when the clip starts, since his command may arrive
    // late.
    bool MayStillPass(const PlayerState& state) const;
    void Clear() { passSkillInstance = nullptr; }

    SkillInstance* passSkillInstance = nullptr;

private:
    IM::Number eventPassTime;
};

}  // namespace hc
