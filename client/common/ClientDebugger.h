// Adds a switch to the match's Debugger: whether defenders act. It is in this module because the guided one-on-one
// match in `practice` reads it. DebuggerEx in `debug` derives from this class.
#pragma once

#include "matchcore/terms/Debugger.h"

namespace hc {

class ClientDebugger : public Debugger {
public:
    // Returns whether defenders act. Always true if the installed debugger isn't a ClientDebugger.
    static bool IsDefenderActionEnabled() {
        const auto* const debugger = dynamic_cast<const ClientDebugger*>(&Debugger::Instance());
        return !debugger || debugger->m_bEnableDefenderAction;
    }

    void SetEnableDefenderAction(bool enable) final { m_bEnableDefenderAction = enable; }

    bool m_bEnableDefenderAction = true;
};

}  // namespace hc
