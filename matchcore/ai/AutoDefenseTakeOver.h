// A person who presses the defence button hands his defending over: from then on his player defends by himself until
// the stick moves, and again when the stick was left alone for a while. This only decides when; the input dispatcher
// gives the command.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class GameMatch;

class AutoDefenseTakeOver {
public:
    explicit AutoDefenseTakeOver(GameMatch& match);

    // Defending by himself now.
    bool InTakeOver() const { return m_inTakeOver; }
    bool Enabled() const { return _enabled; }
    // On begins at once.
    void set_Enabled(bool value);
    // The stick was moved in this update.
    void SetControlled();
    // While his side defends, after SetControlled of the same update.
    void Update(IM::Number deltaTime);

private:
    GameMatch& _match;
    IM::Number MAX_UNCONTROL_TIME = IM::Number::half;  // seconds without the stick until it begins again
    bool m_inTakeOver = false;
    bool _enabled = false;
    bool _isControlled = false;
    IM::Number _uncontrolTime;
};

}  // namespace hc
