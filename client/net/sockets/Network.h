// All that the game asks of a network: streams, datagrams, addresses of hosts and pages of the web. It is the machine's,
// unless a MemoryNetwork lives. Client and stand-in servers use nothing else, so both run unchanged on either.
//
// No socket ever waits, except where it is told to. One thread may receive on a socket while another sends.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Errors.h"
#include "client/net/sockets/Endpoint.h"

namespace hc {

using KcpLink::Endpoint;

// An address or a port that this program can't have. The system's last error says why.
class PortError : public Error {
public:
    PortError(const std::string& address, uint16_t port);
};

class Socket {
public:
    virtual ~Socket() = default;

    // Until there is something to do with it, at most this long. A socket in memory returns at once.
    void Wait(Clock::Duration atMost) const;
    // The same for many. Tells for each whether it is worth asking.
    static std::vector<bool> WaitForAny(std::span<const Socket* const> sockets, Clock::Duration atMost);

protected:
    struct Interest {
        int handle = -1;  // of the system
        bool wantsToWrite = false;
    };
    virtual Interest interest() const { return {}; }
};

// One end of a line. To destroy it hangs up.
class Stream : public Socket {
public:
    enum class State { connecting, refused, open, ended };

    // Moves on a connect, and bytes that wait for their turn to leave.
    virtual State Advance() = 0;
    // Takes all bytes; they leave in order. Nothing happens unless the line is open.
    virtual void Send(std::string_view bytes) = 0;
    // Some of what has arrived; empty when nothing has. A line counts as ended only once all of it was read.
    virtual std::string Receive() = 0;
    // Hangs up, and ends a Wait on another thread.
    virtual void Shutdown() = 0;

    // Bytes that the other side is too slow for.
    virtual size_t unsent() const = 0;
    // The address at the other end, for whoever has accepted the line.
    virtual std::string remote() const { return {}; }
    // Why the line ended, unless the other side simply hung up.
    virtual std::string error() const = 0;
};

class StreamListener : public Socket {
public:
    // None when nobody is waiting.
    virtual std::unique_ptr<Stream> Accept() = 0;
    virtual uint16_t port() const = 0;
};

struct Datagram {
    Endpoint remote;
    std::string bytes;
};

class DatagramPort : public Socket {
public:
    // Throws Error when the system refuses it.
    virtual void Send(const Endpoint& remote, std::string_view bytes) = 0;
    // None when nothing has arrived. Throws Error when the socket is broken.
    virtual std::optional<Datagram> Receive() = 0;
    // Ends a Wait on another thread.
    virtual void Shutdown() = 0;
    virtual uint16_t port() const = 0;
};

class HostLookup {
public:
    virtual ~HostLookup() = default;
    virtual bool isDone() const = 0;
    // Once it is done; none when there is no such host.
    virtual std::optional<Endpoint> endpoint() const = 0;
};

// What a web server says before the body.
struct WebHead {
    int status = 0;
    int64_t contentLength = -1;  // of the body that follows, when the server tells
    bool hasContentRange = false;
    std::string contentEncoding{};
};

// The server has answered, with a status of failure.
class WebStatusError : public Error {
public:
    explicit WebStatusError(int failure)
        : Error("The requested URL returned error: " + std::to_string(failure)), status(failure) {}
    int status;
};

struct WebRequest {
    std::string url;
    std::optional<int64_t> from{};  // asks for the bytes from here on
    bool isHttp10 = false;
    std::function<void(const WebHead& head)> onHead{};
    std::function<void(std::string_view bytes)> onBody{};  // piece by piece
};

class Network {
public:
    static Network& Current();
    virtual ~Network() = default;

    // The host may be a name. `family` is the kind of address that it shall stand for.
    virtual std::unique_ptr<Stream> Connect(const std::string& host, uint16_t port, int family) = 0;
    // Port 0 is any free one. Both throw Error when address or port can't be had.
    virtual std::unique_ptr<StreamListener> Listen(const std::string& address, uint16_t port) = 0;
    virtual std::unique_ptr<DatagramPort> Bind(const std::string& address, uint16_t port) = 0;

    virtual std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family) = 0;
    // How this device reaches a host: an address, "&&" and "ipv4" or "ipv6".
    virtual std::string GetIPv6(const std::string& host) { return host + "&&ipv4"; }

    // Returns when all has come, so it belongs on a thread beside the frames. Follows a few redirects, but none from
    // https to http. Throws Error on a status of failure, a body that ends early, a long silence, and a stop; what a
    // callback throws passes through.
    virtual void Get(const WebRequest& request, std::stop_token stop = {}) = 0;

    // For a thread that serves sockets, between two of its steps. Where sockets can wait, next to nothing.
    virtual Clock::Duration pause() const = 0;
};

}  // namespace hc
