/*
 * Serves one request for each accepted socket, with limits on time, on size and on the places of
 * an address. A thread first takes a place for the client's address, then lets the library read
 * and write through a Visitor, and gives the place back at the end. The threads share the list of
 * addresses, so they touch it only under the lock.
 */
#include "standin/wire/PatientServer.h"

#include <poll.h>

#include <algorithm>

#include "base/Clock.h"
#include "client/net/sockets/Endpoint.h"
#include "client/net/sockets/FileHandle.h"

namespace hc::standin {

namespace {

using namespace std::chrono_literals;

// A client as the library sees him. His request is short and comes soon, and he takes what he has asked for.
class Visitor : public httplib::Stream {
public:
    explicit Visitor(int socket) : m_socket(socket) {}

    bool is_readable() const override { return Wait(POLLIN, m_end); }
    // Each wait to write gets a new 5 seconds, whereas all reads share the deadline that was set
    // when the visitor was created.
    bool is_writable() const override { return Wait(POLLOUT, Clock::Now() + kPatience); }
    ssize_t read(char* bytes, size_t size) override {
        if (m_left == 0 || !is_readable()) return -1;
        // With 100 bytes left and room for 4096, this asks for 100, so that the total is never
        // exceeded.
        const ssize_t count = recv(m_socket, bytes, std::min(size, m_left), 0);
        if (count > 0) m_left -= static_cast<size_t>(count);
        return count;
    }
    ssize_t write(const char* bytes, size_t size) override {
        return is_writable() ? send(m_socket, bytes, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
    }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return m_socket; }

private:
    static constexpr auto kPatience = 5s;

    // In naps, since a test may move the clock.
    bool Wait(short what, Clock::Duration end) const {
        pollfd wait = {m_socket, what, 0};
        while (Clock::Now() < end) {
            // 0 means that the nap passed without an event, so the loop looks at the clock again.
            // A negative result ends the wait as a failure.
            if (const int ready = poll(&wait, 1, 50)) return ready > 0;
        }
        return false;
    }

    const int m_socket;
    const Clock::Duration m_end = Clock::Now() + kPatience;
    size_t m_left = 16'384;
};

}  // namespace

bool PatientServer::process_and_close_socket(socket_t accepted) {
    const FileHandle socket(accepted);
    sockaddr_storage remote{};
    socklen_t size = sizeof(remote);
    getpeername(accepted, reinterpret_cast<sockaddr*>(&remote), &size);
    const std::string address = KcpLink::Endpoint(remote).ToString();
    if (!Enter(address)) return false;
    Visitor visitor(accepted);
    bool isClosed = false;
    const bool isServed = process_request(visitor, true, isClosed, nullptr);
    shutdown(accepted, SHUT_RDWR);
    const std::lock_guard lock(m_lock);
    // Removes a single entry. erase(address) would also remove those of the client's other
    // connections.
    m_addresses.extract(address);
    return isServed;
}

bool PatientServer::Enter(const std::string& address) {
    const std::lock_guard lock(m_lock);
    // Counts and inserts under one lock, so that two threads can't both take the eighth place.
    if (m_addresses.count(address) >= kMostOfOneAddress) return false;
    m_addresses.insert(address);
    return true;
}

}  // namespace hc::standin
