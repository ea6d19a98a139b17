// Connects any number of script functions to an event that accepts only one native callback. It subscribes when the
// first function is registered, and passes each call on to all functions.
#pragma once

#include <functional>
#include <vector>

#include "client/script/LuaValue.h"

namespace hc {

class LuaDelegationProxy {
public:
    using SubscribeFunction = std::function<void(const std::function<void()>& trigger)>;

    explicit LuaDelegationProxy(SubscribeFunction subscribe, SubscribeFunction unsubscribe = {})
        : m_subscribe_func(std::move(subscribe)), m_unsubscribe_func(std::move(unsubscribe)) {}
    LuaDelegationProxy(const LuaDelegationProxy&) = delete;
    LuaDelegationProxy& operator=(const LuaDelegationProxy&) = delete;

    void Register(LuaFunction function);
    void Clear();
    int32_t GetLength() const { return static_cast<int32_t>(m_actions.size()); }

private:
    void Trigger() const;

    SubscribeFunction m_subscribe_func;
    SubscribeFunction m_unsubscribe_func;
    bool m_subscribed = false;
    std::vector<LuaFunction> m_actions;
};

}  // namespace hc
