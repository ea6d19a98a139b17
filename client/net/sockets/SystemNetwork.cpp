#include "client/net/sockets/SystemNetwork.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <mutex>
#include <thread>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/net/sockets/ConnectRace.h"
#include "client/net/sockets/SegmentSize.h"

namespace hc {
namespace {

constexpr size_t kReadSize = 4096;
constexpr size_t kMaxDatagram = 2000;
constexpr int kDatagramBuffer = 262144;  // bytes that the system buffers in each direction

// When the system checks whether the other side of a silent stream still exists. Without this, a player could wait for
// ever in the queue of a login server, because neither side sends anything there.
constexpr int kIdleSeconds = 30;
constexpr int kSecondsBetweenProbes = 10;
constexpr int kProbes = 3;

void SetOption(const FileHandle& socket, int level, int option, int value) {
    setsockopt(socket.get(), level, option, &value, sizeof(value));
}

FileHandle OpenSocket(int family, int kind) {
    return FileHandle(socket(family, kind | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
}

bool WouldBlock() {
    return errno == EAGAIN || errno == EINTR;
}

// Returns the address and port of a socket's own end, or of the other one with getpeername().
Endpoint AddressOf(const FileHandle& socket, int (*read)(int, sockaddr*, socklen_t*) = getsockname) {
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    read(socket.get(), reinterpret_cast<sockaddr*>(&address), &size);
    return Endpoint(address);
}

// Returns whether this device has the address. It keeps the address while the link is down.
bool HasAddress(const Endpoint& address) {
    const FileHandle probe = OpenSocket(address.family(), SOCK_DGRAM);
    const auto withAnyPort = Endpoint::Parse(address.ToString(), 0);
    return bind(probe.get(), withAnyPort->address(), withAnyPort->size()) == 0 || errno != EADDRNOTAVAIL;
}

// Returns the address from which this device reaches the remote one, or an empty string if it can't. A route isn't
// enough, because it may remain when the device has lost its own address there. Sends nothing, because this only
// connects a datagram socket.
//
// Returns only the first half of an IPv6 address, which identifies the network. A device often gets more addresses in
// the same network. The system then prefers the latest, but the others continue to work.
std::string SourceFor(const Endpoint& remote) {
    const FileHandle probe = OpenSocket(remote.family(), SOCK_DGRAM);
    if (connect(probe.get(), remote.address(), remote.size()) != 0) return {};
    const Endpoint source = AddressOf(probe);
    if (!source.isRoutable()) return {};
    if (source.family() == AF_INET) return source.ToString();
    const auto& bytes = reinterpret_cast<const sockaddr_in6*>(source.address())->sin6_addr.s6_addr;
    return {bytes, bytes + sizeof(bytes) / 2};
}

// The system can't cancel a look-up, so a detached thread runs it. The thread may outlive everything but `onEnd`.
void LookUpInBackground(const std::string& host, uint16_t port, int family, Resolver::OnEnd onEnd) {
    std::thread([=] {
        addrinfo hints{};
        hints.ai_family = family;
        hints.ai_socktype = SOCK_STREAM;  // otherwise each address is returned once per socket type
        addrinfo* found = nullptr;
        std::vector<Endpoint> addresses;
        if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) == 0) {
            for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
                sockaddr_storage address{};
                std::memcpy(&address, entry->ai_addr, entry->ai_addrlen);
                addresses.emplace_back(address);
            }
            freeaddrinfo(found);
        }
        onEnd(std::move(addresses));
    }).detach();
}

// A socket that connects to one address.
class ConnectingSocket {
public:
    explicit ConnectingSocket(const Endpoint& remote) : socket(OpenSocket(remote.family(), SOCK_STREAM)) {
        LimitSegments(socket.get());
        SetOption(socket, IPPROTO_TCP, TCP_NODELAY, 1);
        SetOption(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
        SetOption(socket, IPPROTO_TCP, TCP_KEEPIDLE, kIdleSeconds);
        SetOption(socket, IPPROTO_TCP, TCP_KEEPINTVL, kSecondsBetweenProbes);
        SetOption(socket, IPPROTO_TCP, TCP_KEEPCNT, kProbes);
        m_hasBegun = connect(socket.get(), remote.address(), remote.size()) == 0 || errno == EINPROGRESS;
    }

    Stream::State Advance() const {
        if (!m_hasBegun) return Stream::State::refused;
        pollfd wait = {socket.get(), POLLOUT, 0};
        if (poll(&wait, 1, 0) <= 0) return Stream::State::connecting;
        int error = 0;
        socklen_t size = sizeof(error);
        getsockopt(socket.get(), SOL_SOCKET, SO_ERROR, &error, &size);
        return error == 0 ? Stream::State::open : Stream::State::refused;
    }

    FileHandle socket;

private:
    bool m_hasBegun;
};

class SystemStream : public Stream {
public:
    explicit SystemStream(std::unique_ptr<HostLookup> lookup) : m_lookup(std::move(lookup)) {}
    SystemStream(FileHandle accepted, const Endpoint& remote)
        : m_remote(remote.ToString()), m_socket(std::move(accepted)), m_state(State::open) {
        SetOption(m_socket, IPPROTO_TCP, TCP_NODELAY, 1);
    }

    State Advance() override {
        const std::lock_guard lock(m_lock);
        if (m_state == State::connecting) Connect();
        Flush();
        return m_state;
    }

    void Send(std::string_view bytes) override {
        const std::lock_guard lock(m_lock);
        if (m_state != State::open) return;
        m_unsent += bytes;
        Flush();
    }

    std::string Receive() override {
        const std::lock_guard lock(m_lock);
        if (m_state != State::open) return {};
        std::array<char, kReadSize> buffer;
        const ssize_t count = recv(m_socket.get(), buffer.data(), buffer.size(), 0);
        if (count > 0) return {buffer.data(), static_cast<size_t>(count)};
        if (count < 0 && WouldBlock()) return {};
        if (count < 0) m_error = std::strerror(errno);
        m_state = State::ended;
        return {};
    }

    void Shutdown() override {
        const std::lock_guard lock(m_lock);
        shutdown(handle(), SHUT_RDWR);
        m_state = State::ended;
    }

    bool isLookingUp() const override {
        const std::lock_guard lock(m_lock);
        return m_state == State::connecting && !m_race;
    }
    bool hasAddress() const override {
        const std::lock_guard lock(m_lock);
        return m_state != State::open || HasAddress(AddressOf(m_socket));
    }
    std::string route() const override {
        const std::lock_guard lock(m_lock);
        return m_state == State::open ? SourceFor(AddressOf(m_socket, getpeername)) : "";
    }
    size_t unsent() const override {
        const std::lock_guard lock(m_lock);
        return m_unsent.size();
    }
    std::string remote() const override { return m_remote; }
    std::string error() const override {
        const std::lock_guard lock(m_lock);
        return m_error;
    }

private:
    Interest interest() const override {
        const std::lock_guard lock(m_lock);
        return {handle(), m_state == State::connecting || !m_unsent.empty()};
    }
    // Returns the socket, or that of the latest attempt to connect; -1 if there is none.
    int handle() const {
        const ConnectingSocket* const latest = m_state == State::connecting && m_race ? m_race->latest() : nullptr;
        return latest ? latest->socket.get() : m_socket.get();
    }

    void Connect() {
        if (!m_race) {
            const auto addresses = m_lookup->Take();
            if (!addresses) return;
            m_race.emplace(*addresses, [](const Endpoint& remote) { return ConnectingSocket(remote); });
        }
        m_state = m_race->Advance();
        if (m_state == State::open) m_socket = m_race->TakeWinner().socket;
    }

    // Sends the queued bytes. If this fails, the state stays `open`, so that Receive() can still read the other side's
    // last bytes. Receive() then ends the stream.
    void Flush() {
        while (m_state == State::open && !m_unsent.empty()) {
            const ssize_t count = send(m_socket.get(), m_unsent.data(), m_unsent.size(), MSG_NOSIGNAL);
            if (count < 0 && WouldBlock()) return;
            if (count < 0) {
                m_error = std::strerror(errno);
                shutdown(m_socket.get(), SHUT_RDWR);
            }
            m_unsent.erase(0, count < 0 ? std::string::npos : static_cast<size_t>(count));
        }
    }

    const std::string m_remote;
    mutable std::mutex m_lock;
    std::unique_ptr<HostLookup> m_lookup;
    std::optional<ConnectRace<ConnectingSocket>> m_race;  // nullopt until the addresses are known
    FileHandle m_socket;                                  // none before the state `open`
    State m_state = State::connecting;
    std::string m_unsent;  // bytes that the system hasn't accepted yet
    std::string m_error;
};

class SystemListener : public StreamListener {
public:
    SystemListener(const std::string& address, uint16_t port) : m_socket(OpenAt(address, port, SOCK_STREAM)) {}

    std::unique_ptr<Stream> Accept() override {
        sockaddr_storage remote{};
        socklen_t size = sizeof(remote);
        FileHandle client(
            accept4(m_socket.get(), reinterpret_cast<sockaddr*>(&remote), &size, SOCK_NONBLOCK | SOCK_CLOEXEC));
        return client ? std::make_unique<SystemStream>(std::move(client), Endpoint(remote)) : nullptr;
    }
    uint16_t port() const override { return PortOf(m_socket); }

private:
    Interest interest() const override { return {m_socket.get()}; }

    const FileHandle m_socket;
};

class SystemDatagrams : public DatagramPort {
public:
    SystemDatagrams(const std::string& address, uint16_t port) : m_socket(OpenAt(address, port, SOCK_DGRAM)) {
        SetOption(m_socket, SOL_SOCKET, SO_SNDBUF, kDatagramBuffer);
        SetOption(m_socket, SOL_SOCKET, SO_RCVBUF, kDatagramBuffer);
    }

    void Send(const Endpoint& remote, std::string_view bytes) override {
        if (sendto(m_socket.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL, remote.address(), remote.size()) < 0) {
            throw Error(std::strerror(errno));
        }
    }

    std::optional<Datagram> Receive() override {
        std::array<char, kMaxDatagram> buffer;
        sockaddr_storage remote{};
        socklen_t size = sizeof(remote);
        const ssize_t count =
            recvfrom(m_socket.get(), buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&remote), &size);
        if (count < 0 && !WouldBlock()) throw Error(std::strerror(errno));
        if (count <= 0) return std::nullopt;
        return Datagram{Endpoint(remote), {buffer.data(), static_cast<size_t>(count)}};
    }

    void Shutdown() override { shutdown(m_socket.get(), SHUT_RD); }
    uint16_t port() const override { return PortOf(m_socket); }

private:
    Interest interest() const override { return {m_socket.get()}; }

    const FileHandle m_socket;
};

}  // namespace

FileHandle OpenAt(const std::string& address, uint16_t port, int kind) {
    const std::optional<Endpoint> local = Endpoint::Parse(address, port);
    if (!local) throw ArgumentError(Format("{0} is no address.", address));
    FileHandle socket = OpenSocket(local->family(), kind);
    // Lets a restarted server bind while its old connections still time out.
    if (kind == SOCK_STREAM) SetOption(socket, SOL_SOCKET, SO_REUSEADDR, 1);
    if (bind(socket.get(), local->address(), local->size()) != 0 ||
        (kind == SOCK_STREAM && listen(socket.get(), SOMAXCONN) != 0)) {
        throw PortError(address, port);
    }
    return socket;
}

uint16_t PortOf(const FileHandle& socket) {
    return AddressOf(socket).port();
}

SystemNetwork::SystemNetwork(std::chrono::seconds webTimeout)
    : m_webTimeout(webTimeout), m_resolver(LookUpInBackground) {}

std::unique_ptr<Stream> SystemNetwork::Connect(const std::string& host, uint16_t port, int family) {
    return std::make_unique<SystemStream>(LookUp(host, port, family));
}

std::unique_ptr<StreamListener> SystemNetwork::Listen(const std::string& address, uint16_t port) {
    return std::make_unique<SystemListener>(address, port);
}

std::unique_ptr<DatagramPort> SystemNetwork::Bind(const std::string& address, uint16_t port) {
    return std::make_unique<SystemDatagrams>(address, port);
}

std::unique_ptr<HostLookup> SystemNetwork::LookUp(const std::string& host, uint16_t port, int family) {
    return m_resolver.LookUp(host, port, family);
}

}  // namespace hc
