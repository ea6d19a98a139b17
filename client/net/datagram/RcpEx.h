// The reliable datagram protocol of one conversation. It carries a stream of bytes in each direction, complete and in
// order. One thread drives it; only Send() and set_convId() may be called from any thread.
#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "client/net/datagram/ReliableBuffer.h"
#include "client/net/datagram/ReliableFlusher.h"
#include "client/net/datagram/SwitchQueue.h"

namespace KcpLink {

class RcpEx {
public:
    using Output = std::function<void(std::string_view datagram)>;

    // `sizes` are IPV4_SIZES or IPV6_SIZES, depending on the other side's address.
    RcpEx(uint64_t convId, const ReliableDefines::Sizes& sizes, Output output);

    void Send(std::string_view bytes) { m_atomDataCache.Push(std::string(bytes)); }
    // Sends what is due. `tick` is the clock in milliseconds.
    void Update(uint32_t tick);
    // Reads a received datagram. Returns false if the other side has ended the conversation.
    bool Input(std::string_view datagram);
    // Returns the payload of the next packet, or nullopt if it hasn't arrived. A packet may begin or end in the middle
    // of a message.
    std::optional<std::string> Recv() { return m_buffer.Get(); }

    // Returns about how many bytes the other side hasn't acknowledged yet. Bytes passed to Send() are included only
    // from the next Update() on.
    size_t unconfirmed() const { return m_buffer.unconfirmed(); }
    void set_convId(uint64_t convId) { m_convId = convId; }

private:
    void Finish(std::string& datagram);

    std::atomic<uint64_t> m_convId;
    Output m_output;
    ReliableBuffer m_buffer;
    ReliableFlusher m_flusher;
    SwitchQueue<std::string> m_atomDataCache;
    uint32_t m_current = 0;  // the clock at the last update
};

}  // namespace KcpLink
