// Measures one relay, which runs on one thread, with a hundred matches of six players over the loopback network. The
// lateness of a turn is measured when a client receives it. So it includes the network, and the wait for the one thread
// that runs all six hundred clients.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <algorithm>
#include <atomic>

#include "client/net/datagram/RcpEx.h"
#include "schema/msg/Connection.h"
#include "schema/msg/MatchEntry.h"
#include "standin/relay/Relay.h"
#include "standin/wire/DatagramDoor.h"
#include "standin/wire/ServerThread.h"
#include "standin/wire/StreamDoor.h"

namespace hc::standin {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

// Six hundred clients in total.
constexpr size_t kMatches = 100, kSeats = 6;
// Each match gets about 200 turns (10 s / 50 ms).
constexpr Clock::Duration kTurnLength = 50ms, kPlayTime = 10s;

// A simulated client. It enters its match, then sends an input with every fourth turn, and a digest with every
// twentieth.
class Person : public Line, private Service {
public:
    using Line::Line;

    // For waiting only. The bytes are taken by Read, which passes on everything that has arrived.
    virtual const Socket* socket() const = 0;
    virtual void Read() = 0;

    // The order matters: the handshake goes out in plain form and names the match, and only then
    // is the key set. Everything sent after that is enciphered.
    void Enter(const Ticket& ticket, uint32_t match) {
        player = ticket.player;
        Send(GatewayHandshakeReqID, msg::GatewayHandshakeReq{.acc_id = std::to_string(player), .dest_srv_id = match});
        cipher.setSecretKey(ticket.key);
        enciphers = true;
        Send(EnterGameSrvID, msg::EnterGameSrv{.session = ticket.session});
        Send(NextPlayFrameID, msg::NextPlayFrame{1});
    }

    // Set by the relay's answer to EnterGameSrv. AddMatch waits for it.
    bool isIn = false;
    // When the match was started. Must be set before the first turn arrives, since the lateness is
    // computed from it.
    Clock::Duration firstTurn{};
    std::vector<double> lateness;  // milliseconds

protected:
    // The bytes may complete several packs or none, hence the loop.
    void Hear(std::string_view bytes) {
        Take(bytes);
        while (hasUnread()) ServeNext(*this);
    }

private:
    void OnPack(Line&, const Pack& pack) override {
        isIn |= pack.MessageID == EnterGameSrvRespID;
        if (pack.MessageID != PlayFrameID) return;
        const uint32_t turn = pack.Deserialize<msg::PlayFrame>().frames.at(0).frame_num;
        // Turn 1 is due at firstTurn, and each later turn 50 ms after the one before. Turn 21 is
        // due after 1000 ms, so if it arrives after 1003 ms, it is 3 ms late.
        lateness.push_back((Clock::Now() - firstTurn - (turn - 1) * kTurnLength) / 1.0ms);
        // Adding the player's number spreads the inputs over the turns: player 1 sends with turns
        // 3, 7 and 11, player 2 with turns 2, 6 and 10.
        if ((turn + player) % 4 == 0) Send(ClientInputID, msg::ClientInput{turn % 24});
        // There is no real match to compute a digest from. The turn's number stands in for it, so
        // all clients of a match report the same.
        if (turn % 20 == 0) Send(CheckFrameSyncID, msg::CheckFrameSync{turn, turn});
    }
};

class StreamClient : public Person {
public:
    using Door = StreamDoor;

    // Returns once the stream is no longer connecting, so that Enter can send at once. The match
    // is needed only by DatagramClient; both constructors take the same arguments because Crowd
    // calls either.
    StreamClient(uint16_t port, uint32_t)
        : Person(Kind::stream), m_stream(Network::Current().Connect("127.0.0.1", port, AF_INET)) {
        while (m_stream->Advance() == Stream::State::connecting) m_stream->Wait(10ms);
    }
    const Socket* socket() const override { return m_stream.get(); }
    void SendBytes(std::string_view bytes) override { m_stream->Send(bytes); }
    void Read() override { Hear(m_stream->Receive()); }

private:
    const std::unique_ptr<Stream> m_stream;
};

class DatagramClient : public Person {
public:
    using Door = DatagramDoor;

    // The upper 32 bits of the link's number hold the match, the lower ones are zero: match 5
    // gives 21474836480. The callback sends through m_port, which is declared before m_rcp and so
    // exists for as long as the link does.
    DatagramClient(uint16_t port, uint32_t match)
        : Person(Kind::datagrams)
        , m_rcp(uint64_t{match} << 32, KcpLink::ReliableDefines::IPV4_SIZES,
                [this, relay = *Endpoint::Parse("127.0.0.1", port)](auto datagram) { m_port->Send(relay, datagram); }) {
        m_rcp.Send("connect");
    }
    const Socket* socket() const override { return m_port.get(); }
    void SendBytes(std::string_view bytes) override { m_rcp.Send(bytes); }
    // First feeds all waiting datagrams to the link, then takes out the pieces that they complete,
    // and finally lets the link do its timed work.
    void Read() override {
        while (const std::optional<Datagram> datagram = m_port->Receive()) m_rcp.Input(datagram->bytes);
        while (const std::optional<std::string> piece = m_rcp.Recv()) {
            // std::exchange returns the old value, so the first piece is dropped and each later
            // one is heard. The first piece comes before any pack.
            if (std::exchange(m_isWelcome, true)) Hear(*piece);
        }
        m_rcp.Update(static_cast<uint32_t>(Clock::Milliseconds()));
    }

private:
    // Port 0 lets the system choose a free port, so each client has its own.
    const std::unique_ptr<DatagramPort> m_port = Network::Current().Bind("127.0.0.1", 0);
    KcpLink::RcpEx m_rcp;
    bool m_isWelcome = false;
};

// With streams, both ends of each connection are in this process, which makes 1200 sockets. That
// is more than the soft limit of 1024 files that is common on Linux. A process may raise its soft
// limit up to the hard one without special rights.
void AllowManySockets() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// Counts the processor time of the calling thread only, so the relay's time must be read on the
// relay's thread.
double ThreadSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Runs the relay on its own thread, and all clients on the thread that creates the Crowd. The
// constructor returns when every client is in its match, so Play measures no entering.
template <class Way>
class Crowd {
public:
    Crowd() : m_port(m_thread.Open<typename Way::Door>(m_relay, {.mostLines = 1000, .mostLinesPerAddress = 1000})) {
        m_thread.Start("relay", [this] {
            // Updated in each round of the relay's thread, and atomic because HundredMatches reads
            // it from another thread.
            relaySeconds = ThreadSeconds();
            return m_relay.Update();
        });
        while (m_matches.size() < kMatches) AddMatch();
    }

    // Starts the matches one after the other within a turn's length, so that their turns aren't all due at once.
    void Play() {
        const Clock::Duration begin = Clock::Now();
        for (size_t i = 0; i < kMatches; ++i) {
            // Match 40 starts 20 ms after the first (50 ms * 40 / 100). Listening in the meantime
            // keeps the matches that already run from looking late.
            ListenUntil(begin + kTurnLength * static_cast<int64_t>(i) / int64_t{kMatches});
            for (size_t seat = 0; seat < kSeats; ++seat) persons[i * kSeats + seat]->firstTurn = Clock::Now();
            m_relay.Start(m_matches[i]);
        }
        ListenUntil(begin + kPlayTime);
    }

    // In the order of the matches: those of match i are at i * kSeats and the five places after
    // it.
    std::vector<std::unique_ptr<Person>> persons;
    std::atomic<double> relaySeconds = 0;

private:
    void AddMatch() {
        std::vector<Ticket> tickets;
        // Numbers the players from 1 across all matches, so the second match has players 7 to 12.
        for (size_t seat = 1; seat <= kSeats; ++seat) tickets.push_back({persons.size() + seat, "session", 0x1234});
        m_matches.push_back(m_relay.Open(tickets, kTurnLength));
        for (const Ticket& ticket : tickets) {
            Person& person = *persons.emplace_back(std::make_unique<Way>(m_port, m_matches.back()));
            m_sockets.push_back(person.socket());
            // Reads at least about once a millisecond even if nothing arrives, since a
            // DatagramClient's link is only updated in Read.
            for (person.Enter(ticket, m_matches.back()); !person.isIn; person.socket()->Wait(1ms)) person.Read();
        }
    }

    void ListenUntil(Clock::Duration end) {
        while (Clock::Now() < end) {
            // m_sockets and persons have the same order, so isReady[i] belongs to persons[i].
            const std::vector<bool> isReady = Socket::WaitForAny(m_sockets, end - Clock::Now());
            for (size_t i = 0; i < persons.size(); ++i) {
                if (isReady[i]) persons[i]->Read();
            }
        }
    }

    // Declared before m_thread, so it is destroyed after it. It also gets its reference before the
    // thread object is constructed.
    Relay m_relay{m_thread};
    ServerThread m_thread;
    const uint16_t m_port;
    std::vector<uint32_t> m_matches;
    std::vector<const Socket*> m_sockets;
};

template <class Way>
void HundredMatches(benchmark::State& state) {
    // Must come before the Crowd, which opens the sockets.
    AllowManySockets();
    Crowd<Way> crowd;
    // Leaves out the time that the relay spent on letting the clients in.
    const double before = crowd.relaySeconds;
    for ([[maybe_unused]] auto once : state) crowd.Play();

    std::vector<double> lateness;
    for (const auto& person : crowd.persons)
        lateness.insert(lateness.end(), person->lateness.begin(), person->lateness.end());
    if (lateness.empty()) return state.SkipWithError("No turn has arrived.");
    std::ranges::sort(lateness);
    state.counters["turns"] = static_cast<double>(lateness.size());
    state.counters["median_ms"] = lateness[lateness.size() / 2];
    // Multiplies before it divides, to keep the precision: of 120,000 values, it takes the one at
    // index 118,800.
    state.counters["p99_ms"] = lateness[lateness.size() * 99 / 100];
    state.counters["worst_ms"] = lateness.back();
    // If the relay used 2 s of processor time during the 10 s, the share is 0.2.
    state.counters["share_of_a_core"] = (crowd.relaySeconds - before) / (kPlayTime / 1.0s);
}
// The play time is fixed, so the counters are the result, not the time. There must be one
// iteration only, since share_of_a_core divides by a single kPlayTime.
BENCHMARK(HundredMatches<StreamClient>)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK(HundredMatches<DatagramClient>)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

}  // namespace
}  // namespace hc::standin
