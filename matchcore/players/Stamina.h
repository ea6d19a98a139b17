// What skills and sprints cost. After spending, a player waits for a second, then recovers; how fast depends on how
// much he has left.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PhRegainConfig;

class Stamina {
public:
    // The bar on the screen changes colour at these shares.
    static constexpr IM::Number fSufficientValue = IM::Number::Parts(0, 700);
    static constexpr IM::Number fInsufficientValue = IM::Number::Parts(0, 350);

    Stamina(const PhRegainConfig& stages, uint32_t maxStamina);

    void RecoverStamina(IM::Number deltaTime);
    // False, and nothing is paid, when there is not enough.
    bool ConsumeStamina(IM::Number value);
    void ResetStamina() { m_curStamina = m_maxStamina; }

    IM::Number m_maxStamina;
    IM::Number m_curStamina;
    bool m_bEnableRecover = true;

private:
    const PhRegainConfig& m_stages;
    bool m_recover = true;  // false while waiting
    IM::Number m_recoverWaitTime;
};

}  // namespace hc
