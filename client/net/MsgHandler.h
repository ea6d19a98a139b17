// Brings each received packet to those who asked for its message. Main thread only. Handlers outlive connections, so
// what is registered here stays through a reconnection.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "client/net/Pack.h"

namespace hc {

class MsgHandler {
public:
    using Handle = std::function<void(const PackPtr&)>;

    explicit MsgHandler(std::string id) : m_strId(std::move(id)) {}
    virtual ~MsgHandler() = default;

    // Callbacks of one message run in order of registering.
    Subscription RegisterHandler(msg::MsgID id, Handle handle) { return m_dict[id].Add(std::move(handle)); }
    void UnregisterHandler(msg::MsgID id, Subscription& handle);

    // True when all callbacks of the packet's message ran. One that fails is logged and ends this packet only.
    bool HandleMsg(const PackPtr& pack);

    // Of those that come many times a second.
    static bool IsFrequent(msg::MsgID id);

protected:
    // For callbacks that stay as long as the handler does.
    void Register(msg::MsgID id, Handle handle) { m_fixed.push_back(RegisterHandler(id, std::move(handle))); }

private:
    std::string m_strId;  // for the log
    std::unordered_map<msg::MsgID, Event<const PackPtr&>> m_dict;
    std::vector<Subscription> m_fixed;
};

}  // namespace hc
