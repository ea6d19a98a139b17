// The switch that a client's debugger has beyond the match's. It lies low because the guided match asks for it; the
// debugger itself stands with the tools for developers.
#pragma once

#include "matchcore/terms/Debugger.h"

namespace hc {

class ClientDebugger : public Debugger {
public:
    // True, too, while the installed debugger is of another kind.
    static bool DoDefendersAct() {
        const auto* const debugger = dynamic_cast<const ClientDebugger*>(&Debugger::Instance());
        return !debugger || debugger->m_bEnableDefenderAction;
    }

    void SetEnableDefenderAction(bool enable) final { m_bEnableDefenderAction = enable; }

    bool m_bEnableDefenderAction = true;
};

}  // namespace hc
