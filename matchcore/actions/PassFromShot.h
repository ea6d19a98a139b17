// Lets a player pass out of a layup or a dunk. The pass comes at a fixed moment of the clip, if he calls for it by
// then. Every other command is ignored.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PlayerState;
class SkillInstance;

class PassFromShot {
public:
    // Reads the moment of the pass from the clip's combo key frame. A clip without one keeps the moment of the clip
    // before. A state that is entered for the first time has none yet, so he can't pass out of it.
    void Begin(const PlayerState& state);
    // Call this before the state's own update. When the moment has come, it makes the pass the player's pending skill.
    void Update(const PlayerState& state, IM::Number fDeltaTime);
    // Whether he may still call for a pass. True from the start of the clip, since a press takes a while to arrive.
    bool MayStillPass(const PlayerState& state) const;
    void Clear() { passSkillInstance = nullptr; }

    SkillInstance* passSkillInstance = nullptr;

private:
    IM::Number eventPassTime;
};

}  // namespace hc
