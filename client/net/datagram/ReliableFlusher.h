// Packs commands into datagrams, as many as fit into each, and passes every full datagram to a callback.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "client/net/datagram/ReliableDefines.h"

namespace KcpLink {

class ReliableFlusher {
public:
    // `finish` is called with each datagram. It must fill in the conversation id, for which the first bytes are
    // reserved, and add the trailer.
    ReliableFlusher(const ReliableDefines::Sizes& sizes, std::function<void(std::string& datagram)> finish);

    void Start(const ReliableDefines::DatagramHead& head);
    void Ack(uint32_t sn, uint32_t ts);
    void Push(uint32_t sn, std::string_view payload);
    // Passes the last datagram to `finish`, unless it has no commands.
    void End();

    // Returns whether the datagram has room for another copy of an unacknowledged packet. `payload` is the number of
    // bytes in the packet's payload.
    bool HasRoomForCopy(size_t payload) const;

private:
    void Begin(uint8_t command, size_t size);
    bool HasCommands() const;

    const ReliableDefines::Sizes& m_sizes;
    std::function<void(std::string&)> m_finish;
    ReliableDefines::DatagramHead m_head;
    std::string m_datagram;
};

}  // namespace KcpLink
