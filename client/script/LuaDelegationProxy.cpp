/*
 * Runs a list of script functions, in the order of their registration, whenever one native
 * callback fires.
 */
#include "client/script/LuaDelegationProxy.h"

#include <utility>

namespace hc {

void LuaDelegationProxy::Register(LuaFunction function) {
    if (!std::exchange(m_subscribed, true)) m_subscribe_func([this] { Trigger(); });
    m_actions.push_back(std::move(function));
}

void LuaDelegationProxy::Clear() {
    m_actions.clear();
    if (std::exchange(m_subscribed, false) && m_unsubscribe_func) m_unsubscribe_func([this] { Trigger(); });
}

void LuaDelegationProxy::Trigger() const {
    // Loops over a copy, because a function may call Register() or Clear() while it runs.
    for (const LuaFunction& action : std::vector(m_actions)) action.TryCall();
}

}  // namespace hc
