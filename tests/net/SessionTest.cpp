// Tests sessions, their manager, and MessageEngine, which is the second of a session's two reliable protocols. The
// network is simulated, and the test moves the clock.
#include <gtest/gtest.h>

#include <random>

#include "base/LittleEndian.h"
#include "client/net/datagram/DgramSocket.h"
#include "client/net/datagram/Session.h"
#include "client/net/datagram/SessionManager.h"
#include "client/net/sockets/MemoryNetwork.h"

namespace KcpLink {
namespace {

using namespace std::chrono_literals;
using Texts = std::vector<std::string>;

// One side of a session, with its socket, its manager and their thread. Only datagrams of MessageEngine, which end in a
// K, reach the session. Every fifth of them arrives twice, as may happen on a real network.
struct Peer : ISessionListener {
    void OnConnected(Session&) override { told += "connected "; }
    void OnDisconnected(Session&) override { told += "disconnected "; }
    void OnPacketReceived(Session& from, bool isRcp) override {
        // Takes one message for each call, on the thread that runs the manager.
        if (!isRcp) messages.push_back(from.Receive(false));
    }
    // Both sides must use the same session number, here 7. The port comes from the other Peer's
    // socket, which exists before either side is opened.
    void Open(uint16_t port) {
        session = manager.CreateSession(socket, *Endpoint::Parse("127.0.0.1", port), 7, *this);
        thread.Start("sessions", 5ms, [this] { manager.Update(static_cast<uint32_t>(hc::Clock::Milliseconds())); });
    }

    SessionManager manager;
    std::shared_ptr<Session> session;
    // The callback uses `session` without a check, so no datagram may arrive before Open has set
    // it.
    std::shared_ptr<DgramSocket> socket =
        std::make_shared<DgramSocket>([this](const Endpoint&, std::string_view bytes) {
            if (!bytes.ends_with('K')) return;
            for (int copies = ++datagrams % 5 == 0 ? 2 : 1; copies > 0; --copies)
                session->HandlePacket(Session::s_PacketTypeKcp, bytes);
        });
    int datagrams = 0;
    std::string told;
    Texts messages;
    // Declared last, so it is destroyed first, while the manager and the session that its step
    // uses still exist.
    hc::StepThread thread;
};

class SessionTest : public testing::Test {
protected:
    hc::ManualClock clock;
    hc::MemoryNetwork network;
};

TEST_F(SessionTest, MessagesArriveInOrderDespitePacketLossWithEveryPreset) {
    for (const SessionConfigure& preset :
         {SessionConfigure::Default, SessionConfigure::Normal, SessionConfigure::Fast}) {
        Peer one, other;
        network.set_quality(one.socket->port(), {.loss = 0.2, .delay = 40ms, .jitter = 30ms});
        one.Open(other.socket->port());
        other.Open(one.socket->port());
        one.session->set_Configure(preset);
        Texts texts;
        // The lengths lie just below, at and just above 1376, and at exactly twice that, where a
        // mistake in cutting or joining segments would show. The letter depends on the length, so
        // that mixed-up messages differ in content too.
        for (const size_t length : {1ul, 1375ul, 1376ul, 1377ul, 2752ul, MessageEngine::kLongestMessage, 2ul})
            texts.emplace_back(length, 'a' + length % 26);
        for (const std::string& text : texts) one.session->Send(text, 0);
        other.session->Send("and back", 0);

        for (int second = 0; second < 120 && other.messages.size() < texts.size(); ++second) clock.Advance(1s);
        // Leaves time for the answer to arrive, and for a message that is wrongly delivered twice
        // to show up.
        clock.Advance(3s);
        // Compared with == because EXPECT_EQ would print the long texts on failure. The time-out
        // tells which preset failed.
        EXPECT_TRUE(other.messages == texts) << preset.HeartbeatTimeout;
        EXPECT_EQ(one.messages, Texts{"and back"});
        EXPECT_EQ(other.told, "connected ");
    }
}

TEST_F(SessionTest, ManagerAddsAndRemovesSessionsOnlyInUpdate) {
    Peer side;
    const auto note = [&](const char* what) {
        // `what` is copied because the parameter is gone by the time the handler runs; `side`
        // outlives the handlers.
        return [&side, what](SessionManager&, Session& session) { side.told += what + std::to_string(session.Conv()); };
    };
    const hc::Subscription added = side.manager.EventSessionAdded.Add(note("+"));
    const hc::Subscription removed = side.manager.EventSessionRemoved.Add(note("-"));
    const auto session = side.manager.CreateSession(side.socket, *Endpoint::Parse("127.0.0.1", 9), 7, side);
    side.manager.Post([&] { side.told += " posted "; });
    // The session is already waiting to be added by CreateSession, so adding it again is refused.
    // In the same way, RemoveSession is refused after Destroy.
    EXPECT_FALSE(side.manager.AddSession(session));
    side.manager.Destroy(*session);
    EXPECT_FALSE(side.manager.RemoveSession(*session));
    EXPECT_EQ(side.told, "");
    side.manager.Update(1234);
    // Update carries out the waiting work in the order of the calls: add, posted function, remove.
    // There is no "connected", since no packet came.
    EXPECT_EQ(side.told, "+7 posted -7");
    EXPECT_EQ(side.manager.LastFrameTime(), 1234u);
    EXPECT_THROW(session->Send("late", Session::kByRcp), hc::Error);
}

TEST_F(SessionTest, ServerCannotTakeAnotherServersSessionId) {
    for (const char* address : {"127.0.0.1", "::1"}) {
        SCOPED_TRACE(address);
        Peer mine, theirs;
        const Endpoint honest = *Endpoint::Parse(address, 1), thief = *Endpoint::Parse(address, 2);
        // The lower half is zero. A session opened with such a number takes its final one from its
        // server's first datagram, as `other` does below, where 5 << 32 becomes (5 << 32) + 8.
        constexpr uint64_t kOpening = uint64_t{5} << 32;
        const auto victim = mine.manager.CreateSession(mine.socket, honest, kOpening + 9, mine);
        const auto other = mine.manager.CreateSession(mine.socket, thief, kOpening, theirs);
        // Eight bytes of session number and two more make ten, the length that ends a session.
        const auto goodbye = [](uint64_t id) {
            std::string bytes;
            hc::AppendLittleEndian(bytes, id);
            return bytes + "..";
        };
        // The number belongs to `victim`, but the datagram comes from the other server's address.
        // It must neither end `victim` nor give its number to `other`.
        mine.manager.HandleSessionPacket(thief, goodbye(kOpening + 9));
        mine.manager.Update(0);
        EXPECT_EQ(mine.manager.GetSession(kOpening + 9), victim);
        EXPECT_EQ(mine.told + theirs.told, "");

        mine.manager.HandleSessionPacket(thief, goodbye(kOpening + 8));
        mine.manager.Update(5);
        EXPECT_EQ(other->Conv(), kOpening + 8);
        // One datagram does both: its number completes the opening, and its length then ends the
        // session.
        EXPECT_EQ(theirs.told, "connected disconnected ");
        EXPECT_TRUE(victim->IsConnecting());
    }
}

// ---- The message engine alone

struct Engine {
    explicit Engine(const SessionConfigure& configure) { engine.Tune(configure); }
    Texts Update(uint32_t tick) {
        engine.Update(tick);
        return std::exchange(sent, {});
    }

    Texts sent;
    // Declared after `sent`, which its callback fills. The number is written with its lowest byte
    // first, so datagrams begin with 01 02 03 04.
    MessageEngine engine{0x04030201, [this](std::string datagram) { sent.push_back(std::move(datagram)); }};
};

// One space may stand before each pair of digits, but none at the end: std::stoi would then get an
// empty string and throw.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t at = 0; at < hex.size(); at += 2) {
        if (hex[at] == ' ') ++at;
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(at, 2)), nullptr, 16));
    }
    return bytes;
}

// The datagrams are written out byte by byte, because other programs must understand them.
TEST(MessageEngine, DatagramFormatStaysCompatible) {
    Engine side(SessionConfigure::Fast);
    side.engine.Send("hello");
    // The fields are session number, command, segments still to follow, free window (0x80 = 128),
    // time, sequence number, next number expected, and length. That makes 24 bytes before the
    // payload.
    EXPECT_EQ(side.Update(0x1234), (Texts{Bytes("01020304 51 00 8000 34120000 00000000 00000000 05000000") + "hello"}));

    // Receives a message in two segments, the last one first, and a query for free space in the window.
    side.engine.Input(0x1240, Bytes("01020304 51 00 8000 11000000 01000000 01000000 02000000") + "ld" +
                                  Bytes("01020304 51 01 8000 22000000 00000000 01000000 03000000") + "wor" +
                                  Bytes("01020304 53 00 8000 33000000 00000000 01000000 00000000") + "K");
    // Segment 0 says that one more follows, and segment 1 says none, so "wor" and "ld" are joined
    // although they came in reverse.
    EXPECT_EQ(side.engine.Recv(), "world");
    side.engine.Send("!");
    // The receipts come first, in order of arrival and with the times 0x11 and 0x22 sent back.
    // Then 54 answers the query 53, and new data is last.
    EXPECT_EQ(side.Update(0x1240), (Texts{Bytes("01020304 52 00 8000 11000000 01000000 02000000 00000000") +
                                          Bytes("01020304 52 00 8000 22000000 00000000 02000000 00000000") +
                                          Bytes("01020304 54 00 8000 40120000 00000000 02000000 00000000") +
                                          Bytes("01020304 51 00 8000 40120000 01000000 02000000 01000000") + "!"}));
    // Every datagram from the other side also acknowledges what it has received.
    side.engine.Input(0x1241, Bytes("01020304 54 00 8000 00000000 00000000 02000000 00000000"));
    // The 2 in the next-expected field has confirmed "!", number 1. Otherwise it would be resent
    // by now.
    EXPECT_EQ(side.Update(0x9999), Texts{});
}

TEST(MessageEngine, ConfigurationLimitsDatagramsSentAtOnce) {
    const auto atOnce = [](const SessionConfigure& configure) {
        Engine side(configure);
        // Two messages of 1000 bytes don't fit into one datagram, so the number of datagrams
        // equals the number of messages sent.
        for (int i = 0; i < 20; ++i) side.engine.Send(std::string(1000, 'x'));
        return side.Update(0).size();
    };
    EXPECT_EQ(atOnce(SessionConfigure::Normal), 20u);
    EXPECT_EQ(atOnce(SessionConfigure::Default), 2u);
    EXPECT_EQ(atOnce({.NC = 1, .SndWindow = 5}), 5u);
}

TEST(MessageEngine, FastPresetResendsSkippedSegmentBeforeTimeout) {
    for (const auto& [preset, resent] : {std::pair(SessionConfigure::Fast, 1u), {SessionConfigure::Normal, 0u}}) {
        Engine sender(preset), receiver(preset);
        for (const char letter : {'a', 'b', 'c'}) sender.engine.Send(std::string(1000, letter));
        const Texts segments = sender.Update(0);
        // Starts at 1, so the segment with 'a' is lost. The receipts for 'b' and 'c' then show the
        // sender twice that it was skipped.
        for (size_t i = 1; i < segments.size(); ++i) receiver.engine.Input(1, segments[i]);
        EXPECT_FALSE(receiver.engine.Recv());
        for (const std::string& receipts : receiver.Update(1)) sender.engine.Input(2, receipts);
        EXPECT_EQ(sender.Update(9).size(), 0u);  // the interval of 10 ms isn't over yet
        EXPECT_EQ(sender.Update(10).size(), resent);
    }
}

TEST(MessageEngine, FullReceiverIsProbedEverLessOftenAndReportsFreeSpace) {
    Engine sender(SessionConfigure::Fast), reader({.NC = 1, .RcvWindow = 2});
    uint32_t tick = 0;
    // `tick` lives outside, so each call goes on where the last one stopped. Both directions are
    // delivered within the same step of 100 ms.
    const auto talkUntil = [&](uint32_t end) {
        std::vector<uint32_t> seconds;  // seconds in which the sender sent a datagram
        for (; tick < end; tick += 100) {
            for (const std::string& datagram : sender.Update(tick)) {
                reader.engine.Input(tick, datagram);
                seconds.push_back(tick / 1000);
            }
            for (const std::string& datagram : reader.Update(tick)) sender.engine.Input(tick, datagram);
        }
        return seconds;
    };
    for (const char* text : {"one", "two"}) sender.engine.Send(text);
    // Two unread messages fill the reader's window of 2, and its answers tell the sender so before
    // "three" is queued.
    talkUntil(1'000);
    sender.engine.Send("three");
    // "three" is held back, and only probes are sent. The gaps between them grow, from about 10 s
    // to about 16 s.
    EXPECT_EQ(talkUntil(40'000), (std::vector<uint32_t>{7, 17, 33}));
    EXPECT_EQ(reader.engine.Recv(), "one");
    // The next probe would come later than this, so the reader must report the free space by
    // itself for "three" to arrive.
    talkUntil(41'000);
    EXPECT_EQ(reader.engine.Recv(), "two");
    EXPECT_EQ(reader.engine.Recv(), "three");
}

TEST(MessageEngine, ToleratesRandomInput) {
    Engine side(SessionConfigure::Fast);
    std::minstd_rand random(1);
    side.engine.Send(std::string(5000, 'x'));
    for (uint32_t tick = 0; tick < 20'000; ++tick) {
        std::string datagram(random() % 80, '\0');
        // About 13 of 16 bytes are zero, which keeps lengths and sequence numbers small enough to
        // be plausible.
        for (char& byte : datagram) byte = static_cast<char>(random() % 4 == 0 ? random() % 4 : 0);
        // Puts the right session number and a command from 0x51 to 0x54 at every place where a
        // header of 24 bytes could start. The condition makes sure that these five bytes fit.
        for (size_t at = 0; at + 5 < datagram.size(); at += 24) {
            datagram.replace(at, 4, "\x01\x02\x03\x04");
            datagram[at + 4] = static_cast<char>(81 + random() % 4);
        }
        side.engine.Input(tick, datagram);
        side.Update(tick);
        if (const auto message = side.engine.Recv()) {
            EXPECT_FALSE(message->empty());
        }
    }
}

}  // namespace
}  // namespace KcpLink
