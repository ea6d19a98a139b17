// Connects to a server that may have several addresses. Begins with the first one, and with the next one when that has
// been silent for a moment, or at once when it refuses. The first connection that is accepted wins. Until then, earlier
// attempts continue: on a slow line, each of them takes longer than that moment.
//
// An `Attempt` connects to one address. Its Advance() returns whether it is still `connecting`, `refused` or `open`.
#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "client/net/sockets/Network.h"

namespace hc {

template <class Attempt>
class ConnectRace {
public:
    static constexpr std::chrono::milliseconds kSilence{250};
    using Begin = std::function<Attempt(const Endpoint& address)>;

    ConnectRace(const std::vector<Endpoint>& addresses, Begin begin)
        : m_addresses(addresses.begin(), addresses.end()), m_begin(std::move(begin)) {}

    // Continues all attempts, and begins the next one if it is due. Returns `refused` once all addresses have failed.
    Stream::State Advance() {
        while (!IsWon()) {
            if (m_addresses.empty() && m_attempts.empty()) return Stream::State::refused;
            if (m_addresses.empty() || Clock::Now() < m_nextBegin) return Stream::State::connecting;
            m_attempts.push_back(m_begin(m_addresses.front()));
            m_addresses.pop_front();
            m_nextBegin = Clock::Now() + kSilence;
        }
        return Stream::State::open;
    }

    // Call this when Advance() has returned `open`.
    Attempt TakeWinner() { return std::move(m_attempts.front()); }
    // Returns nullptr if no attempt is left.
    const Attempt* latest() const { return m_attempts.empty() ? nullptr : &m_attempts.back(); }

private:
    // Continues the attempts. When one wins, drops the others.
    bool IsWon() {
        for (auto attempt = m_attempts.begin(); attempt != m_attempts.end();) {
            const Stream::State state = attempt->Advance();
            if (state == Stream::State::open) {
                std::swap(*attempt, m_attempts.front());
                m_attempts.erase(m_attempts.begin() + 1, m_attempts.end());
                return true;
            }
            if (state == Stream::State::refused) m_nextBegin = {};
            attempt = state == Stream::State::refused ? m_attempts.erase(attempt) : attempt + 1;
        }
        return false;
    }

    std::deque<Endpoint> m_addresses;  // not tried yet
    const Begin m_begin;
    std::vector<Attempt> m_attempts;
    Clock::Duration m_nextBegin{};
};

}  // namespace hc
