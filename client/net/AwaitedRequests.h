// Keeps the requests that await a response. A stream that breaks loses what is under way, so the next connection sends
// these requests again. The table MsgCouplingConfig lists which requests await a response, and which messages answer
// them. Main thread only.
#pragma once

#include <optional>
#include <vector>

#include "base/Singleton.h"
#include "client/net/ResendPack.h"

namespace hc {

class AwaitedRequests : public Singleton<AwaitedRequests> {
public:
    // Returns false if the request awaits no response, or if one with the same message id is already waiting. If that
    // one was sent again, a new request replaces it, since it may never be answered.
    bool Add(ResendPack request);
    // Removes the requests that `answer` answers. Returns true if there were any, and the player now waits for no
    // other. He doesn't wait for requests that were sent again, since they may never be answered.
    bool Answer(msg::MsgID answer);
    // Call this after a reconnection. Drops the requests that must not be sent twice. Returns the others, marked as
    // sent again; they also stay here.
    std::vector<ResendPack> TakeOver();

    void Remove(const ResendPack& request);
    bool Contains(const ResendPack& request) const;
    std::optional<ResendPack> last() const;
    void Clear() { m_requests.clear(); }

    uint32_t globalIndex = 0;  // index of the next request

private:
    std::vector<ResendPack> m_requests;
};

}  // namespace hc
