// A network simulator's queue: packets come out late, or get lost.
#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <random>

#include "base/Clock.h"

namespace hc {

struct NetworkConditions {
    double loss = 0;                     // probability that a datagram is lost
    std::chrono::milliseconds delay{};   // one-way delay
    std::chrono::milliseconds jitter{};  // the delay is up to this much longer or shorter
    size_t bytesPerSecond = 0;           // limit for each direction of a stream; 0: no limit

    bool isPerfect() const { return loss == 0 && delay.count() == 0 && jitter.count() == 0 && bytesPerSecond == 0; }
};

template <class T>
class DelayQueue {
public:
    // Adds a datagram, which may get lost, and may overtake others.
    void PutDatagram(T item, const NetworkConditions& quality, std::minstd_rand& random) {
        if (!IsLost(quality, random)) m_underWay.emplace(Arrival(quality, random), std::move(item));
    }

    // Adds a piece of a stream. A lost piece is sent again, so it arrives a round trip later. No piece overtakes an
    // earlier one.
    void PutInOrder(T item, const NetworkConditions& quality, std::minstd_rand& random) {
        Clock::Duration arrival = Arrival(quality, random);
        if (IsLost(quality, random)) arrival += 2 * quality.delay;
        if (!m_underWay.empty()) arrival = std::max(arrival, m_underWay.rbegin()->first);
        if (quality.bytesPerSecond == 0) {
            m_underWay.emplace(arrival, std::move(item));
            return;
        }
        // A long piece arrives in parts, as on a slow connection.
        constexpr size_t kPart = 256;
        for (size_t at = 0; at < item.size(); at += kPart) {
            T part = item.substr(at, kPart);
            const std::chrono::duration<double> time(static_cast<double>(part.size()) /
                                                     static_cast<double>(quality.bytesPerSecond));
            arrival += std::chrono::duration_cast<Clock::Duration>(time);
            m_underWay.emplace(arrival, std::move(part));
        }
    }

    // Returns the next item that has arrived, or nullopt.
    std::optional<T> Take() {
        if (m_underWay.empty() || m_underWay.begin()->first > Clock::Now()) return std::nullopt;
        return std::move(m_underWay.extract(m_underWay.begin()).mapped());
    }

    bool empty() const { return m_underWay.empty(); }
    void Clear() { m_underWay.clear(); }

private:
    static double Draw(std::minstd_rand& random) { return static_cast<double>(random()) / std::minstd_rand::max(); }
    static bool IsLost(const NetworkConditions& quality, std::minstd_rand& random) {
        return quality.loss > 0 && Draw(random) <= quality.loss;
    }
    static Clock::Duration Arrival(const NetworkConditions& quality, std::minstd_rand& random) {
        const auto time =
            std::chrono::duration_cast<Clock::Duration>(quality.delay + quality.jitter * (2 * Draw(random) - 1));
        return Clock::Now() + std::max(time, Clock::Duration::zero());
    }

    std::multimap<Clock::Duration, T> m_underWay;  // by time of arrival
};

}  // namespace hc
