// A way to the client that keeps none of our habits, to try the client on. On one line, messages of one kind arrive in
// their order, and with a seed nothing else is sure: they overtake those of other kinds and come up to three seconds late,
// news comes in pieces and some of it twice, and no answer repeats what was asked.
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
    uint32_t seed = 0;                                       // 0: only what is named here is late
    std::map<msg::MsgID, std::chrono::milliseconds> late{};  // by so much, whatever the seed

    bool isNone() const { return seed == 0 && late.empty(); }
};

class FaultInjector {
public:
    explicit FaultInjector(FaultOptions kind) : m_kind(std::move(kind)), m_random(std::mt19937(m_kind.seed)()) {}

    // `request`: what it answers, if anything.
    void Put(msg::MsgID id, const std::string& body, const Pack* request);
    // The next one whose time has come.
    std::optional<std::pair<msg::MsgID, std::string>> Take();
    bool empty() const;

private:
    NetworkConditions QualityFor(msg::MsgID id) const;

    const FaultOptions m_kind;
    std::map<msg::MsgID, DelayQueue<std::string>> m_underWay;
    std::minstd_rand m_random;
};

}  // namespace hc::standin
