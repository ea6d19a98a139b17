/*
 * Keeps the requests that still await a response, so that they can be sent again after a
 * reconnection. MsgCouplingConfig decides which requests are kept, which messages answer them and
 * which may be repeated. Add() stores a request, Answer() removes it, and TakeOver() marks the
 * rest as sent again and returns those to send.
 */
#include "client/net/AwaitedRequests.h"

#include <algorithm>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MsgCouplingConfig.h"

namespace hc {
namespace {

// Returns the row of MsgCouplingConfig for a request, or nullptr if the request awaits no response.
const MsgCouplingConfig::Item* CouplingOf(msg::MsgID request) {
    const auto* table = ConfigManager::Instance().TryGetConfig<MsgCouplingConfig>();
    return table ? table->mapMsgs.Find(request) : nullptr;
}

}  // namespace

void ResendPack::Clear() {
    AwaitedRequests::Instance().globalIndex = 0;
}

bool AwaitedRequests::Add(ResendPack request) {
    if (!CouplingOf(request.msgID)) return false;
    const auto waiting = std::ranges::find(m_requests, request.msgID, &ResendPack::msgID);
    if (waiting != m_requests.end()) {
        // At most one request of each ID waits. A new one replaces only one that was sent again; a
        // repeated one replaces none.
        if (request.isSentAgain || !waiting->isSentAgain) return false;
        m_requests.erase(waiting);
    }
    request.index = globalIndex++;
    m_requests.push_back(std::move(request));
    return true;
}

bool AwaitedRequests::Answer(msg::MsgID answer) {
    const size_t answered = std::erase_if(m_requests, [&](const ResendPack& request) {
        const auto* coupling = CouplingOf(request.msgID);
        return coupling && std::ranges::count(coupling->responses, answer) > 0;
    });
    // True only if this message answered something and no first-time request still waits. An empty
    // list counts too.
    return answered > 0 && std::ranges::all_of(m_requests, &ResendPack::isSentAgain);
}

std::vector<ResendPack> AwaitedRequests::TakeOver() {
    std::erase_if(m_requests, [](const ResendPack& request) {
        const auto* coupling = CouplingOf(request.msgID);
        return coupling && !coupling->resendOnReconn;
    });
    // Marked before copying, so that the stored requests and the returned ones agree.
    for (ResendPack& request : m_requests) request.isSentAgain = true;
    std::vector<ResendPack> again = m_requests;
    std::erase_if(again, [](const ResendPack& request) { return !CouplingOf(request.msgID); });
    return again;
}

void AwaitedRequests::Remove(const ResendPack& request) {
    // Compares the index and not the message ID, since a later request may have the same ID.
    std::erase_if(m_requests, [&](const ResendPack& other) { return other.index == request.index; });
}

bool AwaitedRequests::Contains(const ResendPack& request) const {
    return std::ranges::count(m_requests, request.index, &ResendPack::index) > 0;
}

std::optional<ResendPack> AwaitedRequests::last() const {
    return m_requests.empty() ? std::nullopt : std::optional(m_requests.back());
}

}  // namespace hc
