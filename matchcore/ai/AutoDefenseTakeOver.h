// Decides when a person's player defends by himself: from a press of the defence button until the stick moves, and
// again after the stick was left alone for a while. InputDispatcher then gives the command to defend.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class GameMatch;

class AutoDefenseTakeOver {
public:
    explicit AutoDefenseTakeOver(GameMatch& match);

    // Whether the player defends by himself now.
    bool InTakeOver() const { return m_inTakeOver; }
    bool Enabled() const { return _enabled; }
    // Switching on makes him defend by himself immediately.
    void set_Enabled(bool value);
    // Call this if the stick was moved in this update.
    void SetControlled();
    // Call this in every update in which his team defends, after SetControlled().
    void Update(IM::Number deltaTime);

private:
    GameMatch& _match;
    IM::Number MAX_UNCONTROL_TIME = IM::Number::half;  // seconds without the stick until he defends by himself again
    bool m_inTakeOver = false;
    bool _enabled = false;
    bool _isControlled = false;
    IM::Number _uncontrolTime;
};

}  // namespace hc
