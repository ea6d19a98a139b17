// The reliable datagram protocol of one conversation: takes bytes, exchanges datagrams with the other side, and gives
// the other side's bytes back in their order. One thread drives it; only Send may be called from anywhere.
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

    // `sizes` suit the kind of address that the datagrams go to.
    RcpEx(uint64_t convId, const ReliableDefines::Sizes& sizes, Output output);

    void Send(std::string_view bytes) { m_atomDataCache.Push(std::string(bytes)); }
    // Sends what is due.
    void Update(uint32_t tick);
    // Returns false when the other side says goodbye.
    bool Input(std::string_view datagram);
    // What the other side sent, as it was cut into packets: without regard to where its messages begin.
    std::optional<std::string> Recv() { return m_buffer.Get(); }

    // As of the last update.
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
