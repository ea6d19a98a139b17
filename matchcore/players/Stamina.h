// A player's stamina, which skills and sprints cost. One second after the last expense it begins to recover, at a rate
// that depends on how much is left.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

class PhRegainConfig;

class Stamina {
public:
    // The shares of the maximum at which the stamina bar changes colour.
    static constexpr IM::Number fSufficientValue = IM::Number::Parts(0, 700);
    static constexpr IM::Number fInsufficientValue = IM::Number::Parts(0, 350);

    Stamina(const PhRegainConfig& stages, uint32_t maxStamina);

    void RecoverStamina(IM::Number deltaTime);
    // Deducts stamina. Returns false, and deducts nothing, if there isn't enough.
    bool ConsumeStamina(IM::Number value);
    void ResetStamina() { m_curStamina = m_maxStamina; }

    IM::Number m_maxStamina;
    IM::Number m_curStamina;
    bool m_bEnableRecover = true;

private:
    const PhRegainConfig& m_stages;
    bool m_recover = true;  // false during the second after an expense
    IM::Number m_recoverWaitTime;
};

}  // namespace hc
