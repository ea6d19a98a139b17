// Fault injection for tests. Depending on the seed, a server's messages to a client overtake each other, arrive up to
// three seconds late, are split, or arrive twice. Only messages with the same id keep their order. Responses also lose
// the fields that only repeat the request. The client must cope with all this, because other servers may do it,
// although the stand-ins never do by themselves.
#pragma once

#include <map>
#include <optional>
#include <random>
#include <string>
#include <utility>

#include "client/net/Pack.h"
#include "client/net/sockets/DelayQueue.h"

namespace hc::standin {

struct FaultOptions {
    uint32_t seed = 0;                                       // 0: no faults except `late`
    std::map<msg::MsgID, std::chrono::milliseconds> late{};  // messages with a fixed delay, whatever the seed

    bool isNone() const { return seed == 0 && late.empty(); }
};

class FaultInjector {
public:
    explicit FaultInjector(FaultOptions kind) : m_kind(std::move(kind)), m_random(std::mt19937(m_kind.seed)()) {}

    // Queues a message. `request` is the packet that it answers, or nullptr.
    void Put(msg::MsgID id, const std::string& body, const Pack* request);
    // Returns the next message that is due, or nullopt.
    std::optional<std::pair<msg::MsgID, std::string>> Take();
    bool empty() const;

private:
    NetworkConditions QualityFor(msg::MsgID id) const;

    const FaultOptions m_kind;
    std::map<msg::MsgID, DelayQueue<std::string>> m_underWay;
    std::minstd_rand m_random;
};

}  // namespace hc::standin
