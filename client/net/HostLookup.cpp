/*
 * Parses a literal address at once, and hands a name to a detached thread that calls
 * getaddrinfo(). The thread and the HostLookup share a State, which lives until both have let go
 * of it.
 */
#include "client/net/HostLookup.h"

#include <netdb.h>

#include <condition_variable>
#include <cstring>
#include <mutex>
#include <thread>

namespace hc {
namespace {

std::optional<KcpLink::Endpoint> Resolve(const std::string& host, uint16_t port, int family) {
    addrinfo hints{};
    hints.ai_family = family;
    hints.ai_socktype = SOCK_STREAM;  // or every address would come once for each kind of socket
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return std::nullopt;
    sockaddr_storage address{};
    // Takes only the first address found. sockaddr_storage has room for any family.
    std::memcpy(&address, found->ai_addr, found->ai_addrlen);
    freeaddrinfo(found);
    return KcpLink::Endpoint(address);
}

}  // namespace

struct HostLookup::State {
    std::mutex lock;
    std::condition_variable ended;
    bool isDone = false;
    std::optional<KcpLink::Endpoint> endpoint;
};

HostLookup::HostLookup(const std::string& host, uint16_t port, int family) : m_state(std::make_shared<State>()) {
    if ((m_state->endpoint = KcpLink::Endpoint::Parse(host, port))) {
        m_state->isDone = true;
        return;
    }
    std::thread([state = m_state, host, port, family] {
        // Done before locking, or Wait() would block for as long as the look-up takes.
        auto endpoint = Resolve(host, port, family);
        const std::lock_guard lock(state->lock);
        state->endpoint = std::move(endpoint);
        state->isDone = true;
        state->ended.notify_all();
    }).detach();
}

bool HostLookup::Wait(std::chrono::milliseconds time) const {
    std::unique_lock lock(m_state->lock);
    // Returns at once if the look-up has already ended, so a time of 0 just polls.
    return m_state->ended.wait_for(lock, time, [&] { return m_state->isDone; });
}

const std::optional<KcpLink::Endpoint>& HostLookup::endpoint() const {
    // Takes no lock, so call this only after Wait() has returned true; the thread no longer writes
    // the endpoint then.
    return m_state->endpoint;
}

}  // namespace hc
