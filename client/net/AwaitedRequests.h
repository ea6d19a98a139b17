// The requests that wait for their answer. A stream loses what is under way when it breaks, so they are kept here,
// where the next connection finds them. Which requests wait, and for what, says the table of couplings. Main thread
// only.
#pragma once

#include <optional>
#include <vector>

#include "base/Singleton.h"
#include "client/net/ResendPack.h"

namespace hc {

class AwaitedRequests : public Singleton<AwaitedRequests> {
public:
    // False for a request that waits for nothing, and when one of its kind is waiting already. One that was sent again
    // gives way to a new one, since it may never be answered.
    bool Add(ResendPack request);
    // True when this message answered the last of them. Those that were sent again don't count: such a one may never be
    // answered, and the player doesn't wait for it any more.
    bool Answer(msg::MsgID answer);
    // After a reconnection: forgets those that must not be sent twice, and returns the others, which go on waiting.
    std::vector<ResendPack> TakeOver();

    void Remove(const ResendPack& request);
    bool Contains(const ResendPack& request) const;
    std::optional<ResendPack> last() const;
    void Clear() { m_requests.clear(); }

    uint32_t globalIndex = 0;  // of the next request

private:
    std::vector<ResendPack> m_requests;
};

}  // namespace hc
