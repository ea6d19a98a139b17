/*
 * Keeps a stamina pool that RecoverStamina() refills over time and ConsumeStamina() drains, with
 * an expense restarting the wait before recovery.
 */
#include "matchcore/players/Stamina.h"

#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/fixmath/Math.h"

namespace hc {

using IM::Number;

Stamina::Stamina(const PhRegainConfig& stages, uint32_t maxStamina)
    : m_maxStamina(Number::FromInt(maxStamina)), m_curStamina(m_maxStamina), m_stages(stages) {}

void Stamina::RecoverStamina(Number deltaTime) {
    if (!m_bEnableRecover) return;
    if (!m_recover) {
        m_recoverWaitTime += deltaTime;
        // The call that ends the wait only switches recovery on; stamina first rises on the next
        // call.
        if (m_recoverWaitTime <= Number::one) return;
        m_recover = true;
        m_recoverWaitTime = Number::zero;
        return;
    }
    const Number ratio = m_curStamina / m_maxStamina;
    for (const auto& [_, stage] : m_stages.stages) {
        // A stage includes its lower bound value1 but not its upper bound value2.
        if (ratio < stage.value1 || ratio >= stage.value2) continue;
        m_curStamina += stage.regain * deltaTime;
        break;
    }
    m_curStamina = IM::Math::Clamp(m_curStamina, Number::zero, m_maxStamina);
}

bool Stamina::ConsumeStamina(Number value) {
    // A cost of about zero succeeds without restarting the wait.
    if (Number::Approximately(value, Number::zero)) return true;
    if (m_curStamina < value) return false;
    m_curStamina = IM::Math::Clamp(m_curStamina - value, Number::zero, m_maxStamina);
    m_recover = false;
    m_recoverWaitTime = Number::zero;
    return true;
}

}  // namespace hc
