// The interface to the network: streams, datagrams, host look-ups and web requests. Network::Current() is the machine's
// network, or a MemoryNetwork while one exists. The client uses this interface, and so do the local servers in
// `standin/`, which replace the online servers. So they all run unchanged on either network.
//
// Sockets never block, except in Wait() and WaitForAny(). One thread may receive on a socket while another sends.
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

// Thrown if this program can't use an address or a port. The message includes the text of `errno`.
class PortError : public Error {
public:
    PortError(const std::string& address, uint16_t port);
};

class Socket {
public:
    virtual ~Socket() = default;

    // Waits until the socket is ready, but at most this long. Returns immediately if the network is a MemoryNetwork.
    void Wait(Clock::Duration atMost) const;
    // Waits until at least one of the sockets is ready. Returns for each socket whether it may be ready.
    static std::vector<bool> WaitForAny(std::span<const Socket* const> sockets, Clock::Duration atMost);

protected:
    struct Interest {
        int handle = -1;  // file descriptor
        bool wantsToWrite = false;
    };
    virtual Interest interest() const { return {}; }
};

// One end of a stream connection. The destructor hangs up.
class Stream : public Socket {
public:
    enum class State { connecting, refused, open, ended };

    // Continues to connect, and sends bytes that are still queued. Returns the new state.
    virtual State Advance() = 0;
    // Sends the bytes, or queues what the system doesn't accept yet. Does nothing unless the stream is open.
    virtual void Send(std::string_view bytes) = 0;
    // Returns some of the bytes that have arrived, or an empty string. If the other side hangs up, the state changes to
    // `ended` only after all bytes have been read.
    virtual std::string Receive() = 0;
    // Hangs up, and ends a Wait() on another thread.
    virtual void Shutdown() = 0;

    // Returns whether the host's name is still being looked up. Until then, no server has been asked to connect.
    virtual bool isLookingUp() const { return false; }
    // Returns whether this device still has the address from which it has connected. Without it, the stream is dead,
    // although it reports no error.
    virtual bool hasAddress() const { return true; }
    // Identifies the network over which this device would connect to the other side now. The stream itself may use
    // another one. Empty if the device can't reach the other side, or if the stream isn't open.
    virtual std::string route() const { return {}; }
    // Returns the number of queued bytes, which the system hasn't accepted yet.
    virtual size_t unsent() const = 0;
    // Returns the address of the other side, but only for an accepted connection.
    virtual std::string remote() const { return {}; }
    // Returns why the stream ended, or an empty string if the other side simply hung up.
    virtual std::string error() const = 0;
};

class StreamListener : public Socket {
public:
    // Returns the next connection, or nullptr if no client is waiting.
    virtual std::unique_ptr<Stream> Accept() = 0;
    virtual uint16_t port() const = 0;
};

struct Datagram {
    Endpoint remote;
    std::string bytes;
};

class DatagramPort : public Socket {
public:
    // Throws Error if the system refuses the datagram.
    virtual void Send(const Endpoint& remote, std::string_view bytes) = 0;
    // Returns nullopt if nothing has arrived. Throws Error if the socket is broken.
    virtual std::optional<Datagram> Receive() = 0;
    // Ends a Wait() on another thread.
    virtual void Shutdown() = 0;
    virtual uint16_t port() const = 0;
};

// The look-up of a host's addresses. It may be destroyed at any time.
class HostLookup {
public:
    virtual ~HostLookup() = default;
    // Returns the host's addresses as soon as they are known, and nullopt until then. Returns an empty list if there is
    // no such host. Don't call this again afterwards.
    virtual std::optional<std::vector<Endpoint>> Take() = 0;
};

// Status and headers of a web server's response.
struct WebHead {
    int status = 0;
    int64_t contentLength = -1;  // bytes in the body; -1 if the server doesn't say
    bool hasContentRange = false;
    std::string contentEncoding{};
};

// Thrown if a web server responds with an error status.
class WebStatusError : public Error {
public:
    explicit WebStatusError(int failure)
        : Error("The requested URL returned error: " + std::to_string(failure)), status(failure) {}
    int status;
};

struct WebRequest {
    std::string url;
    std::optional<int64_t> from{};  // requests only the bytes from this position on
    bool isHttp10 = false;
    std::chrono::seconds atMost{};  // time limit for the whole transfer; 0: no limit while data keeps coming
    std::function<void(const WebHead& head)> onHead{};
    std::function<void(std::string_view bytes)> onBody{};  // called for each piece of the body
};

class Network {
public:
    static Network& Current();
    virtual ~Network() = default;

    // `host` is an address or a name. A name is looked up as an address of this `family` (AF_INET, AF_INET6). If it has
    // several addresses, connects to one that accepts.
    virtual std::unique_ptr<Stream> Connect(const std::string& host, uint16_t port, int family) = 0;
    // Port 0 stands for any free port. Listen() and Bind() throw Error if the address or the port can't be used.
    virtual std::unique_ptr<StreamListener> Listen(const std::string& address, uint16_t port) = 0;
    virtual std::unique_ptr<DatagramPort> Bind(const std::string& address, uint16_t port) = 0;

    virtual std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family) = 0;
    // Returns the address at which this device can reach a host, followed by "&&ipv4" or "&&ipv6".
    virtual std::string GetIPv6(const std::string& host) { return host + "&&ipv4"; }

    // Sends a web request, and waits until the transfer is complete. So don't call this on the main thread. Follows a
    // few redirects, but none from https to http. Throws Error for an error status, a body that ends early, a long
    // silence, and a stop request. Exceptions from callbacks pass through.
    virtual void Get(const WebRequest& request, std::stop_token stop = {}) = 0;

    // Returns how long a thread that serves sockets should pause between two steps. This is 0 if Wait() really waits.
    virtual Clock::Duration pause() const = 0;
};

}  // namespace hc
