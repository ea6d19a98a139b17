// Calculates the retransmission time-out: how long to wait for an acknowledgement before a packet is sent again. It
// follows the measured round trips. Times are in milliseconds.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace KcpLink {

class ReliableRtoCalc {
public:
    void Update(uint32_t rtt) {
        const double difference = rtt - m_srtt;
        m_srtt += difference / 8;
        m_rttval += (std::abs(difference) - m_rttval) / 4;
        m_rto = static_cast<uint32_t>(std::clamp(m_srtt + 4 * m_rttval + 0.5, double{MIN_RTO}, double{MAX_RTO}));
    }

    uint32_t rto() const { return m_rto; }
    // Returns the time-out of the next attempt, with back-off: it is longer than the previous one by half of rto().
    // `previous` is 0 if the packet was never sent.
    uint32_t NextRto(uint32_t previous) const {
        return previous == 0 ? m_rto : std::min(previous + std::max(m_rto / 2, 1u), MAX_RTO);
    }

private:
    static constexpr uint32_t MIN_RTO = 20;
    static constexpr uint32_t MAX_RTO = 3000;

    uint32_t m_rto = 200;
    double m_srtt = 0;       // smoothed round trip time
    double m_rttval = 0.75;  // smoothed deviation of the round trip time
};

}  // namespace KcpLink
