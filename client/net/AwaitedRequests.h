// Keeps the requests that await a response. If a stream breaks, data in transit is lost, so the next connection sends
// these requests again, unless they must not be sent twice. The table MsgCouplingConfig lists which requests await a
// response, which messages answer them, and which may be sent again. Main thread only.
#pragma once

#include <optional>
#include <vector>

#include "base/Singleton.h"
#include "client/net/ResendPack.h"

namespace hc {

class AwaitedRequests : public Singleton<AwaitedRequests> {
public:
    // Stores a request. Returns false if it awaits no response, or if a request with the same message id is already
    // stored. But a new request replaces a stored one that was sent again, because the old one may never be answered.
    bool Add(ResendPack request);
    // Removes the requests to which `answer` is the response. Returns true if the wait spinner can be hidden: at least
    // one request was removed, and the player waits for no other response. He doesn't wait for responses to requests
    // that were sent again after a reconnection, because these may never be answered.
    bool Answer(msg::MsgID answer);
    // Call this after a reconnection. Drops the requests that must not be sent twice. Returns the others, marked as
    // sent again; they also stay here.
    std::vector<ResendPack> TakeOver();

    void Remove(const ResendPack& request);
    bool Contains(const ResendPack& request) const;
    std::optional<ResendPack> last() const;
    void Clear() { m_requests.clear(); }

    uint32_t globalIndex = 0;  // index that the next request gets

private:
    std::vector<ResendPack> m_requests;
};

}  // namespace hc
