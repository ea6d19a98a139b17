/*
 * Connects the reliable buffer to the datagrams of one conversation. Update() moves the bytes
 * queued by Send() into the buffer and lets it send through the flusher, which passes datagrams to
 * Finish() on their way to the output. Input() strips the frame and gives the rest to the buffer.
 */
#include "client/net/datagram/RcpEx.h"

#include <utility>

#include "base/Crc16.h"
#include "base/LittleEndian.h"

using namespace KcpLink::ReliableDefines;

namespace KcpLink {
namespace {

// The two sides may use different values here, because receivers drop duplicates, and packets beyond their own window.
constexpr uint16_t MAX_WINDOW = 64;
constexpr size_t REDUNDANT = 2;

}  // namespace

RcpEx::RcpEx(uint64_t convId, const Sizes& sizes, Output output)
    : m_convId(convId)
    , m_output(std::move(output))
    , m_buffer(MAX_WINDOW, sizes.maxPacketLength)
    , m_flusher(sizes, [this](std::string& datagram) { Finish(datagram); }) {}

void RcpEx::Update(uint32_t tick) {
    m_current = tick;
    for (const std::string& bytes : m_atomDataCache.Switch()) m_buffer.Put(bytes);
    m_buffer.Update(tick, m_flusher, REDUNDANT);
}

void RcpEx::Finish(std::string& datagram) {
    std::string id;
    hc::AppendLittleEndian(id, m_convId.load());
    // The id goes in before the checksum is computed, so that the checksum covers it.
    datagram.replace(0, CONVERSATION_SIZE, id);
    hc::AppendLittleEndian(datagram, hc::Crc16::Of(datagram));
    m_output(datagram);
}

bool RcpEx::Input(std::string_view datagram) {
    constexpr size_t frame = CONVERSATION_SIZE + TRAILER_SIZE;
    // A bare frame without contents ends the conversation; anything shorter is ignored.
    if (datagram.size() == frame) return false;
    if (datagram.size() > frame) {
        m_buffer.Input(m_current, datagram.substr(CONVERSATION_SIZE, datagram.size() - frame));
    }
    return true;
}

}  // namespace KcpLink
