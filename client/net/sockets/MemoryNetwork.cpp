/*
 * Simulates streams, datagrams and web sites with queues in memory. The sockets share one Hub,
 * whose lock guards ports, lines and mailboxes. Connect() only creates a Line; the client's
 * Advance() later queues it at the listening Door, and Accept() wraps the same Line in the
 * server's End. From then on, each End writes into the other's queue and reads its own. Datagrams
 * go straight into the Mailbox of the target port, and Get() calls the site directly. The quality
 * applies when data is queued, but silence and address changes hold streams back when they are
 * read.
 */
#include "client/net/sockets/MemoryNetwork.h"

#include <array>
#include <atomic>
#include <deque>
#include <mutex>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/net/sockets/Resolver.h"

namespace hc {
namespace {

constexpr uint16_t kFirstFreePort = 40000;
constexpr size_t kWebPiece = 16384;

std::atomic<MemoryNetwork*> living = nullptr;

bool IsKnown(std::string_view host) {
    return !host.empty() && !host.ends_with(".invalid");
}

Endpoint Here(uint16_t port) {
    return *Endpoint::Parse("127.0.0.1", port);
}

struct WebAddress {
    WebQuery query;
    uint16_t port = 0;
};

// Consumes `url` from the front. After the scheme, `host:8080/x?k=v` gives the server `host:8080`
// and the path `/x`, and `?k=v` is left for the parameters. Without a port, https gives 443 and
// http 80.
WebAddress ReadWebAddress(std::string_view url) {
    const size_t schemeEnd = url.find("://");
    const std::string scheme = ToLower(url.substr(0, schemeEnd));
    if (schemeEnd == url.npos || (scheme != "http" && scheme != "https")) {
        throw Error(Format("{0} is no web address.", url));
    }
    const auto TakeUntil = [&](std::string_view ends) {
        const std::string_view part = url.substr(0, url.find_first_of(ends));
        url.remove_prefix(part.size());
        return part;
    };
    url.remove_prefix(schemeEnd + 3);
    const auto server = Split(TakeUntil("/?"), ':');
    WebAddress address{{std::string(server[0]), std::string(TakeUntil("?"))}};
    address.port = server.size() > 1 ? ParseOr<uint16_t>(server[1]) : scheme == "https" ? 443 : 80;
    if (url.empty()) return address;
    for (const std::string_view parameter : Split(url.substr(1), '&')) {
        const auto parts = Split(parameter, '=');
        address.query.parameters.emplace(parts[0], parts.size() > 1 ? parts[1] : "");
    }
    return address;
}

}  // namespace

// A stream connection, which both ends share. Index 0 is the client's end, 1 the server's.
struct MemoryNetwork::Line {
    uint16_t port = 0;
    Clock::Duration knownAt{};  // when the look-up of the server's name ends
    int address = 0;            // that of the client's device when the stream was opened
    bool isCut = false;
    // The index is the receiving side, so side 0 writes into toward[1].
    std::array<DelayQueue<std::string>, 2> toward{};
    std::array<bool, 2> hasHungUp{};
};

// The state that all sockets share. They keep it alive, in case a socket outlives the network.
struct MemoryNetwork::Hub {
    struct Way {
        Reach reach = Reach::open;
        NetworkConditions quality;
    };

    // Callers must hold the lock. A specific port throws if it is taken, and 0 takes the next free
    // number from the counter: if that stands at 40000 and 40000 is taken, the result is 40001.
    // Doors and mailboxes are separate sets, so a stream port and a datagram port may have the
    // same number.
    template <class Taken>
    uint16_t Claim(uint16_t port, const Taken& taken) {
        if (taken.contains(port)) throw Error(Format("Port {0} is taken.", port));
        while (port == 0 || taken.contains(port)) port = nextPort++;
        return port;
    }

    std::mutex lock;
    std::minstd_rand random;
    uint16_t nextPort = kFirstFreePort;
    int address = 1;
    int preferred = 1;
    std::map<uint16_t, Way> ways;
    // Weak, so that this list, which Cut() needs, doesn't keep closed connections alive.
    std::vector<std::weak_ptr<Line>> lines;
    std::map<uint16_t, std::deque<std::shared_ptr<Line>>> doors;  // by port, the connections that wait to be accepted
    std::map<uint16_t, DelayQueue<Datagram>> mailboxes;
    std::map<uint16_t, WebSite> sites;
    std::vector<std::string> webRequests;
};

class MemoryNetwork::End : public Stream {
public:
    End(std::shared_ptr<Hub> hub, std::shared_ptr<Line> line, size_t side, State state)
        : m_hub(std::move(hub)), m_line(std::move(line)), m_side(side), m_state(state) {}
    // Shutdown() takes the lock, so an End must not be destroyed while its thread holds it.
    ~End() override { End::Shutdown(); }

    State Advance() override {
        const std::lock_guard lock(m_hub->lock);
        // A silent server leaves the state at `connecting`, so each later call tries again.
        if (m_state == State::connecting && !isLookingUp() && way().reach != Reach::silent) Knock();
        return m_state;
    }

    void Send(std::string_view bytes) override {
        const std::lock_guard lock(m_hub->lock);
        if (m_state != State::open || m_line->isCut || bytes.empty()) return;
        // Silence isn't checked here: the bytes are queued anyway, and Receive() on the other side
        // withholds them.
        m_line->toward[1 - m_side].PutInOrder(std::string(bytes), way().quality, m_hub->random);
    }

    std::string Receive() override {
        const std::lock_guard lock(m_hub->lock);
        if (m_state != State::open) return {};
        DelayQueue<std::string>& incoming = m_line->toward[m_side];
        // A cut ends the stream at once and drops what is queued. A hang-up counts only when the
        // queue is empty, so the last bytes are still read.
        const bool isOver = m_line->isCut || (m_line->hasHungUp[1 - m_side] && incoming.empty());
        if (!isOver && incoming.empty()) return {};
        // Must come before the change to `ended`: through a silent line, or with another address,
        // even a hang-up goes unnoticed. Only a cut gets past this.
        if (!m_line->isCut && (way().reach == Reach::silent || m_line->address != m_hub->address)) return {};
        if (!isOver) return incoming.Take().value_or("");
        m_state = State::ended;
        return {};
    }

    void Shutdown() override {
        const std::lock_guard lock(m_hub->lock);
        m_line->hasHungUp[m_side] = true;
        m_state = State::ended;
    }

    // Takes no lock, because Advance() calls this while holding it, and std::mutex isn't
    // recursive. `knownAt` doesn't change once Connect() has created the line.
    bool isLookingUp() const override { return Clock::Now() < m_line->knownAt; }
    bool hasAddress() const override {
        const std::lock_guard lock(m_hub->lock);
        return m_line->address == m_hub->address;
    }
    // Uses the device's present address, not that of the line. From "1/1", set_preferred(2) leads
    // to "1/2", and set_address(2) to "2/1", although the stream then receives nothing.
    std::string route() const override {
        const std::lock_guard lock(m_hub->lock);
        if (m_state != State::open || m_hub->address == 0) return {};
        return Format("{0}/{1}", m_hub->address, m_hub->preferred);
    }
    size_t unsent() const override { return 0; }
    std::string error() const override {
        const std::lock_guard lock(m_hub->lock);
        return m_line->isCut ? "The line was cut." : "";
    }

private:
    // operator[] inserts an open way with default quality for an unknown port, so even this needs
    // the lock.
    const Hub::Way& way() const { return m_hub->ways[m_line->port]; }

    // Advance() calls this under the lock, with silence already ruled out. Without a Door, with a
    // refusing port or with address 0, the attempt ends as refused. So an open line never has
    // address 0, and set_address(0) silences all open streams.
    void Knock() {
        const auto door = m_hub->doors.find(m_line->port);
        const bool isLetIn = door != m_hub->doors.end() && way().reach == Reach::open && m_hub->address != 0;
        m_state = isLetIn ? State::open : State::refused;
        if (!isLetIn) return;
        m_line->address = m_hub->address;
        door->second.push_back(m_line);
        std::erase_if(m_hub->lines, [](const std::weak_ptr<Line>& line) { return line.expired(); });
        m_hub->lines.push_back(m_line);
    }

    const std::shared_ptr<Hub> m_hub;
    const std::shared_ptr<Line> m_line;
    const size_t m_side;
    State m_state;
};

class MemoryNetwork::Door : public StreamListener {
public:
    Door(std::shared_ptr<Hub> hub, uint16_t port) : m_hub(std::move(hub)) {
        const std::lock_guard lock(m_hub->lock);
        m_port = m_hub->Claim(port, m_hub->doors);
        // std::map doesn't move its elements, so this pointer stays valid until the destructor
        // erases the entry.
        m_waiting = &m_hub->doors[m_port];
    }
    ~Door() override {
        const std::lock_guard lock(m_hub->lock);
        // Clients that wait here already count as open, so they are cut to let them notice.
        // Accepted streams continue without the Door.
        for (const auto& line : *m_waiting) line->isCut = true;
        m_hub->doors.erase(m_port);
    }

    std::unique_ptr<Stream> Accept() override {
        const std::lock_guard lock(m_hub->lock);
        if (m_waiting->empty()) return nullptr;
        auto end = std::make_unique<End>(m_hub, m_waiting->front(), 1, Stream::State::open);
        m_waiting->pop_front();
        return end;
    }
    uint16_t port() const override { return m_port; }

private:
    const std::shared_ptr<Hub> m_hub;
    uint16_t m_port;
    std::deque<std::shared_ptr<Line>>* m_waiting;
};

class MemoryNetwork::Mailbox : public DatagramPort {
public:
    Mailbox(std::shared_ptr<Hub> hub, uint16_t port) : m_hub(std::move(hub)) {
        const std::lock_guard lock(m_hub->lock);
        m_port = m_hub->Claim(port, m_hub->mailboxes);
        m_incoming = &m_hub->mailboxes[m_port];
    }
    ~Mailbox() override {
        const std::lock_guard lock(m_hub->lock);
        m_hub->mailboxes.erase(m_port);
    }

    // The network conditions are those of the server's port, whichever side sends.
    void Send(const Endpoint& remote, std::string_view bytes) override {
        const std::lock_guard lock(m_hub->lock);
        // Take a server on port 5000 with conditions and a client on 40000 without. When the
        // client sends, the first search finds 5000. When the server sends, nothing is set for
        // 40000, so the second search finds the server's own port.
        auto known = m_hub->ways.find(remote.port());
        if (known == m_hub->ways.end()) known = m_hub->ways.find(m_port);
        const Hub::Way way = known == m_hub->ways.end() ? Hub::Way() : known->second;
        const auto target = m_hub->mailboxes.find(remote.port());
        // A datagram to a port without a mailbox is lost without an error. `refusing` doesn't stop
        // datagrams.
        if (target == m_hub->mailboxes.end() || way.reach == Reach::silent) return;
        target->second.PutDatagram({Here(m_port), std::string(bytes)}, way.quality, m_hub->random);
    }

    std::optional<Datagram> Receive() override {
        const std::lock_guard lock(m_hub->lock);
        return m_incoming->Take();
    }

    // There is nothing to wake, since waits return at once while a MemoryNetwork exists.
    void Shutdown() override {}
    uint16_t port() const override { return m_port; }

private:
    const std::shared_ptr<Hub> m_hub;
    uint16_t m_port;
    DelayQueue<Datagram>* m_incoming;
};

MemoryNetwork::MemoryNetwork(uint32_t seed) : m_hub(std::make_shared<Hub>()) {
    // If this throws, the destructor doesn't run, so `living` still points to the first network.
    if (living) throw Error("There is a network in memory already.");
    m_hub->random.seed(seed);
    living = this;
}

MemoryNetwork::~MemoryNetwork() {
    living = nullptr;
}

MemoryNetwork* MemoryNetwork::Existing() {
    return living;
}

void MemoryNetwork::set_reach(uint16_t port, Reach reach) {
    const std::lock_guard lock(m_hub->lock);
    m_hub->ways[port].reach = reach;
}

void MemoryNetwork::set_quality(uint16_t port, const NetworkConditions& quality) {
    const std::lock_guard lock(m_hub->lock);
    m_hub->ways[port].quality = quality;
}

void MemoryNetwork::set_address(int address) {
    const std::lock_guard lock(m_hub->lock);
    m_hub->address = address;
}

void MemoryNetwork::set_preferred(int network) {
    const std::lock_guard lock(m_hub->lock);
    m_hub->preferred = network;
}

void MemoryNetwork::Cut(uint16_t port) {
    const std::lock_guard lock(m_hub->lock);
    for (const std::weak_ptr<Line>& entry : m_hub->lines) {
        const std::shared_ptr<Line> line = entry.lock();
        if (line && line->port == port) line->isCut = true;
    }
}

std::unique_ptr<Stream> MemoryNetwork::Connect(const std::string& host, uint16_t port, int) {
    // An unknown host is refused from the start. For others, the server is looked for only when
    // Advance() knocks, so it may begin to listen after this call.
    const Stream::State state = IsKnown(host) ? Stream::State::connecting : Stream::State::refused;
    const Line line{.port = port, .knownAt = Clock::Now() + lookUpTime};
    return std::make_unique<End>(m_hub, std::make_shared<Line>(line), 0, state);
}

std::unique_ptr<StreamListener> MemoryNetwork::Listen(const std::string&, uint16_t port) {
    return std::make_unique<Door>(m_hub, port);
}

std::unique_ptr<DatagramPort> MemoryNetwork::Bind(const std::string&, uint16_t port) {
    return std::make_unique<Mailbox>(m_hub, port);
}

std::unique_ptr<HostLookup> MemoryNetwork::LookUp(const std::string& host, uint16_t port, int) {
    return std::make_unique<ReadyLookup>(IsKnown(host) ? std::vector{Here(port)} : std::vector<Endpoint>());
}

std::string MemoryNetwork::GetIPv6(const std::string& host) {
    return answerOfGetIPv6.empty() ? Network::GetIPv6(host) : answerOfGetIPv6;
}

// ---- The web

void MemoryNetwork::Serve(uint16_t port, WebSite site) {
    const std::lock_guard lock(m_hub->lock);
    m_hub->sites[port] = std::move(site);
}

std::vector<std::string> MemoryNetwork::webRequests() const {
    const std::lock_guard lock(m_hub->lock);
    return m_hub->webRequests;
}

void MemoryNetwork::Get(const WebRequest& request, std::stop_token stop) {
    const WebAddress address = ReadWebAddress(request.url);
    // The site is copied under the lock but called without it, so the site and the callbacks can
    // use this network themselves without a deadlock.
    WebSite site;
    {
        const std::lock_guard lock(m_hub->lock);
        m_hub->webRequests.push_back(request.from ? Format("{0} from {1}", request.url, *request.from) : request.url);
        if (IsKnown(address.query.host) && m_hub->ways[address.port].reach == Reach::open) {
            site = m_hub->sites[address.port];
        }
    }
    if (!site) throw Error(Format("No answer from {0}, port {1}.", address.query.host, address.port));

    WebPage page = site(address.query);
    if (!page.file.empty()) page.body = ReadFile(page.file).value_or("");
    // With a body of 10 bytes, a request from 4 gives status 206 and the last 6 bytes, and one
    // from 10 gives 416.
    const bool isRange = page.status == 200 && request.from && !ignoresRanges;
    const size_t first = isRange ? static_cast<size_t>(*request.from) : 0;
    if (isRange) page.status = first < page.body.size() ? 206 : 416;
    // Must come before substr(), which throws std::out_of_range if `first` is past the end.
    if (page.status >= 400) throw WebStatusError(page.status);

    const std::string_view body = std::string_view(page.body).substr(first);
    if (request.onHead) request.onHead({page.status, static_cast<int64_t>(body.size()), isRange});
    const std::string_view arriving = body.substr(0, breakWebAfter);
    // If breakWebAfter is 20000 and the body has 50000 bytes, onHead is told 50000, onBody gets
    // 16384 and then 3616 bytes, and the transfer fails.
    for (size_t at = 0; at < arriving.size(); at += kWebPiece) {
        if (stop.stop_requested()) throw Error("The transfer was broken off.");
        if (request.onBody) request.onBody(arriving.substr(at, kWebPiece));
    }
    if (arriving.size() < body.size()) throw Error("The transfer ended early.");
}

}  // namespace hc
