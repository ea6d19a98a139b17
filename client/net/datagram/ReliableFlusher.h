// Packs commands into datagrams, as many as fit into each, and hands every full one on.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "client/net/datagram/ReliableDefines.h"

namespace KcpLink {

class ReliableFlusher {
public:
    // The receiver of datagrams fills in the conversation id, for which their first bytes are left free, and adds
    // the trailer.
    ReliableFlusher(const ReliableDefines::Sizes& sizes, std::function<void(std::string& datagram)> finish);

    void Start(const ReliableDefines::DatagramHead& head);
    void Ack(uint32_t sn, uint32_t ts);
    void Push(uint32_t sn, std::string_view payload);
    // Sends what is there, if there is anything beside the head.
    void End();

    // Whether an early copy of a packet is still worth its room.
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
