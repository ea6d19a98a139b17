// Lets a player pass out of a layup or a dunk. The pass comes at a fixed moment of the clip, if the player has given
// the pass command by then. Every other command is ignored.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PlayerState;
class SkillInstance;

class PassFromShot {
public:
    // Reads the time of the pass from the combo key frame of the state's clip. If the clip has none, the time from an
    // earlier clip still applies. The first call finds no key frames, because the state collects them only in its first
    // update (see PlayerState::FindComboWindows). So nobody can pass out of his first layup or his first dunk.
    void Begin(const PlayerState& state);
    // Call this before the state's own update. At the time of the pass, it makes the pass the player's pending skill.
    void Update(const PlayerState& state, IM::Number fDeltaTime);
    // Whether a pass command would still be in time. True from the start of the clip until the time of the pass.
    bool MayStillPass(const PlayerState& state) const;
    void Clear() { passSkillInstance = nullptr; }

    SkillInstance* passSkillInstance = nullptr;

private:
    IM::Number eventPassTime;
};

}  // namespace hc
