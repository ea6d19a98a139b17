// Dispatches each received packet to the callbacks that are registered for its message id. A MsgHandler outlives
// connections, so callbacks stay registered through a reconnection. Main thread only.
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

    // Registers a callback. Callbacks for the same message run in the order in which they were registered.
    Subscription RegisterHandler(msg::MsgID id, Handle handle) { return m_dict[id].Add(std::move(handle)); }
    void UnregisterHandler(msg::MsgID id, Subscription& handle);
    // Returns whether a callback was ever registered for this message.
    bool HasHandler(msg::MsgID id) const { return m_dict.contains(id); }

    // Returns true if the packet's message has callbacks and all of them ran. If one throws, that is logged, and the
    // packet's remaining callbacks are skipped.
    bool HandleMsg(const PackPtr& pack);
    // If this returns true, it has kept the packet, and HandleMsg() does nothing with it. Whoever sets this must pass
    // the packet to HandleMsg() again later.
    std::function<bool(const PackPtr&)> keep;

    // Returns whether messages with this id arrive so often that they aren't logged.
    static bool IsFrequent(msg::MsgID id);

protected:
    // Registers a callback for as long as this MsgHandler lives.
    void Register(msg::MsgID id, Handle handle) { m_fixed.push_back(RegisterHandler(id, std::move(handle))); }

private:
    std::string m_strId;  // name of this MsgHandler in the log
    std::unordered_map<msg::MsgID, Event<const PackPtr&>> m_dict;
    std::vector<Subscription> m_fixed;
};

}  // namespace hc
