// Tests connections with the stand-ins' listening sockets, with real threads and over this machine's own network.
#include <gtest/gtest.h>

#include <chrono>
#include <random>
#include <thread>

#include "client/net/Links.h"
#include "client/net/MsgHandler.h"
#include "client/net/NetworkConn.h"
#include "client/net/SocketTCP.h"
#include "client/net/datagram/DgramSocket.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "matchcore/config/MsgCouplingConfig.h"
#include "schema/msg/Connection.h"
#include "tests/config/FakeLoader.h"
#include "tests/net/Eventually.h"
#include "tests/net/FakeClient.h"
#include "tests/net/LineServer.h"
#include "tests/net/ToyServer.h"

namespace hc {
namespace {

using enum NetworkEvent;
using Events = std::vector<NetworkEvent>;
using Texts = std::vector<std::string>;
using std::chrono::milliseconds;

constexpr auto REQUEST = msg::MsgID::NoticeToClientID;  // any message with a text will do
constexpr auto ANSWER = msg::MsgID::ServerDataTransferID;

// Echoes the text of each request, and leaves other messages such as heartbeats unanswered. So the
// tests can tell from `answers` which requests came through, and in which order.
void AnswerRequests(standin::Line& line, const Pack& pack) {
    if (pack.MessageID != REQUEST) return;
    line.Send(ANSWER, msg::ServerDataTransfer{.content = *pack.Deserialize<msg::NoticeToClient>().content});
}

// Keeps one client connection, and records its events and the answers' texts in the order of their
// arrival. A test calls Open() and Connect(), then runs frames with Until() or Hears(), since
// received messages and connection events reach the handlers and listeners in Update().
class ConnectionTest : public testing::Test, protected NetworkConn::Listener {
protected:
    ConnectionTest() {
        received = handler.RegisterHandler(ANSWER, [this](const PackPtr& pack) {
            answers.push_back(pack->Deserialize<msg::ServerDataTransfer>().content);
        });
        handshake = handler.RegisterHandler(msg::MsgID::GatewayHandshakeRespID,
                                            [this](const PackPtr&) { conn->SetEventState(connected, "Handshake"); });
    }

    // Replaces the connection but keeps `events` and `answers`, so a test can follow a client over
    // several connections. A test that still needs the old connection must hold a pointer of its
    // own. The type alone doesn't decide between TCP and UDP: eLoginServer is used both ways
    // below, and with `datagrams` it uses UDP.
    void Open(NetworkConnType type, KcpLink::SessionManager* datagrams = nullptr) {
        conn = std::make_shared<NetworkConn>(handler, "Test", type, datagrams);
        conn->cipher.setSecretKey(StreamServer::kKey);
        conn->AddEventListener(*this);
    }
    void Ask(const std::string& text) { conn->SendPack(0, msg::NoticeToClient{.content = text}, REQUEST, true); }

    // Runs frames until the condition is true. The frames have a duration of 0, so that no connection attempt times out
    // on a busy machine.
    bool Until(const std::function<bool()>& condition) {
        return Eventually([&] {
            conn->Update(0);
            return condition();
        });
    }
    // Takes the event out, so a second call needs a new one. Events that come before the awaited
    // one are dropped, and if a frame raises several, only the last can be heard. So a
    // sendWaitForResponse left over from Ask() doesn't disturb a wait for `disconnected`.
    bool Hears(NetworkEvent event) {
        return Until([&] { return std::exchange(lastEvent, none) == event; });
    }

    FakeClient client;
    MsgHandler handler{"test"};
    KcpLink::SessionManager& sessions = Links::Instance().sessions();
    std::shared_ptr<NetworkConn> conn;
    Subscription received;
    Texts answers;
    Events events;
    NetworkEvent lastEvent = none;

private:
    void OnEvent(NetworkEvent event, NetworkConn&) override {
        events.push_back(event);
        lastEvent = event;
    }
    Subscription handshake;
};

// ---- Streams

TEST_F(ConnectionTest, TcpConnectionSendsAndReceivesMessages) {
    StreamServer server(AnswerRequests);
    Open(NetworkConnType::ePlatformServer);
    conn->Connect("localhost", server.port);
    ASSERT_TRUE(Hears(connected));
    const std::string longText(100000, 'x');  // needs many reads
    for (const std::string& text : {std::string("one"), std::string("two"), longText}) Ask(text);
    EXPECT_TRUE(Until([&] { return answers.size() == 3; }));
    EXPECT_EQ(answers, (Texts{"one", "two", longText}));

    server.WithClient([](standin::Line& line) { line.Send(ANSWER, msg::ServerDataTransfer{.content = "farewell"}); });
    server.HangUp();
    EXPECT_TRUE(Hears(disconnected));
    EXPECT_EQ(answers.back(), "farewell");
    EXPECT_EQ(events, (Events{connected, disconnected}));

    conn->Close();
    EXPECT_FALSE(conn->SendPack(0, msg::Heartbeat{}, msg::MsgID::HeartbeatID, true));
}

// With a ManualClock, the socket's thread does nothing while the clock stands still, as if it waited for data.
TEST(TcpConnection, SendsQueuedBytesWhileItsThreadWaits) {
    constexpr size_t kLength = 8'000'000;  // more than the system accepts at once
    ManualClock clock;
    const Listener4 listener;
    MsgHandler handler{"test"};
    NetworkConn conn(handler, "Test", NetworkConnType::eLoginServer, nullptr);
    conn.Connect("127.0.0.1", listener.port());
    // The clock moves only in this loop. The later loop leaves it alone, which is what keeps the
    // socket's thread waiting while the message goes out.
    ASSERT_TRUE(Eventually([&] {
        clock.Advance(0.01);
        return conn.CanSend();
    }));
    const FileHandle server = listener.Accept();
    conn.SendPack(0, msg::NoticeToClient{.content = std::string(kLength, 'x')}, REQUEST, false);
    std::string buffer(1 << 20, 0);
    size_t received = 0;
    EXPECT_TRUE(Eventually([&] {
        conn.Update(0);
        ssize_t count = 0;
        // Empties the receive buffer without blocking, which makes room for the client to send
        // more in the next frame.
        while ((count = recv(server.get(), buffer.data(), buffer.size(), MSG_DONTWAIT)) > 0) {
            received += static_cast<size_t>(count);
        }
        return received > kLength;
    }));
}

TEST_F(ConnectionTest, TcpConnectFailsAtOnceIfRefusedOrAfterTwoSecondTimeOut) {
    // Holds the port without listening, so the system refuses the first attempt. Listen(0) below
    // then turns the refusal into silence.
    const Listener4 listener(Listener4::kDeaf);
    Open(NetworkConnType::eLoginServer);
    conn->Connect("127.0.0.1", listener.port());
    EXPECT_TRUE(Hears(connectFail));

    // Nobody accepts connections here, and `first` fills the queue. So the system doesn't answer the client at all.
    listener.Listen(0);
    const auto local = *KcpLink::Endpoint::Parse("127.0.0.1", listener.port());
    const FileHandle first(socket(AF_INET, SOCK_STREAM, 0));
    ASSERT_EQ(connect(first.get(), local.address(), local.size()), 0);

    events.clear();
    conn->Connect("127.0.0.1", listener.port());
    // The time-out begins only when the address is known, so the socket's thread gets a moment to
    // find it. Otherwise the next frame might not count.
    std::this_thread::sleep_for(milliseconds(50));
    // The time-out adds up the frames' durations instead of real time: 1.9 s is still below the
    // limit of 2 s, and 1.9 + 0.2 = 2.1 s is past it.
    conn->Update(1.9f);
    EXPECT_EQ(events, Events{});
    EXPECT_TRUE(conn->IsConnecting());
    conn->Update(0.2f);
    EXPECT_EQ(events, (Events{connectFail}));
    EXPECT_FALSE(conn->IsConnecting());
}

TEST(SocketTCP, ConnectTimeOutBeginsWhenServersAddressIsKnown) {
    ManualClock clock;
    MemoryNetwork network;
    StreamServer server;
    FakeClient client;
    MsgHandler handler("test");
    network.lookUpTime = std::chrono::seconds(5);
    const auto connect = [&] {
        const auto conn = std::make_shared<NetworkConn>(handler, "Test", NetworkConnType::eLoginServer);
        conn->Connect("login.example", server.port);
        double seconds = 0;
        for (; conn->IsConnecting(); seconds += 0.1) {
            // Both kinds of time must advance together: the clock drives the look-up, and the
            // frame's duration drives the time-out.
            clock.Advance(0.1);
            conn->Update(0.1f);
        }
        return Format("{0} after {1:F0} s", conn->CanSend() ? "connected" : "failed", seconds);
    };
    // The look-up's 5 s exceed the limit of 2 s, but don't count against it. With a silent server,
    // the client gives up after 5 + 2 = 7 s.
    EXPECT_EQ(connect(), "connected after 5 s");
    network.set_reach(server.port, MemoryNetwork::Reach::silent);
    EXPECT_EQ(connect(), "failed after 7 s");
}

TEST_F(ConnectionTest, TcpResetByServerDisconnects) {
    const Listener4 listener;
    Open(NetworkConnType::eLoginServer);
    conn->Connect("127.0.0.1", listener.port());
    ASSERT_TRUE(Hears(connected));
    {
        const FileHandle line = listener.Accept();
        // With a linger time of 0, closing the socket resets the connection (RST) instead of
        // ending it in order (FIN). The end of this block closes `line`, so the option must be set
        // before.
        const linger atOnce = {1, 0};
        setsockopt(line.get(), SOL_SOCKET, SO_LINGER, &atOnce, sizeof(atOnce));
    }
    EXPECT_TRUE(Hears(disconnected));
    EXPECT_FALSE(conn->CanSend());
}

TEST_F(ConnectionTest, UnansweredRequestsAreResentAfterReconnect) {
    FakeLoader files = {{"MsgCoupling",
                         "<Data>"
                         "<Line><RequestId>NoticeToClientID</RequestId><ResponseId>ServerDataTransferID</ResponseId>"
                         "<Resend>True</Resend></Line>"
                         "<Line><RequestId>LogoutID</RequestId><ResponseId>LogoutRespID</ResponseId></Line>"
                         // Messages from other threads are never looked up in this table, because it belongs to the
                         // main thread.
                         "<Line><RequestId>GatewayHandshakeReqID</RequestId><ResponseId>LogoutID</ResponseId></Line>"
                         "<Line><RequestId>HeartbeatID</RequestId><ResponseId>LogoutID</ResponseId></Line>"
                         "</Data>"}};
    files.Register<MsgCouplingConfig>();
    std::atomic<bool> isDeaf = true;
    StreamServer server([&](standin::Line& line, const Pack& pack) {
        if (!isDeaf) AnswerRequests(line, pack);
    });

    Open(NetworkConnType::ePlatformServer);
    conn->Connect("127.0.0.1", server.port);
    ASSERT_TRUE(Hears(connected));
    conn->SendHeartbeat();
    Ask("first");
    Ask("second");  // isn't kept for resending, because "first" is already kept
    conn->SendPack(0, msg::Logout{.acc_id = "player"}, msg::MsgID::LogoutID, true);
    // Four messages went out, but only two are noted as waiting for a response: "first" and the
    // logout. These events come from SendPack() itself, because no frame has run since the
    // connection was made.
    EXPECT_EQ(events, (Events{connected, sendWaitForResponse, sendWaitForResponse}));
    const ResendPack last = conn->TryGetUnhandledMsg().value();
    EXPECT_EQ(last.msgID, msg::MsgID::LogoutID);
    // Switches the server's behaviour only after the disconnect, so the old line can't answer what
    // it was sent earlier. The new connection is another object, so the waiting requests must be
    // kept outside of it.
    const auto comeBack = [&](bool toDeafServer) {
        server.HangUp();
        ASSERT_TRUE(Hears(disconnected));
        isDeaf = toDeafServer;
        Open(NetworkConnType::ePlatformServer);
        conn->Connect("127.0.0.1", server.port);
        ASSERT_TRUE(Hears(connected));
    };
    comeBack(true);
    // Connecting alone doesn't send the kept packs. FlushResent() does, and takes them out.
    EXPECT_TRUE(SocketTCP::ContainsPack(last));
    conn->FlushResent();
    EXPECT_FALSE(SocketTCP::ContainsPack(last)) << "It must not be sent twice.";
    Ask("third");  // kept instead of "first", which may have been answered on the old connection

    comeBack(false);
    conn->FlushResent();
    EXPECT_TRUE(Hears(sendResponsed));
    EXPECT_EQ(answers, (Texts{"third"}));
    EXPECT_FALSE(conn->TryGetUnhandledMsg());
}

TEST_F(ConnectionTest, ResponseCountsAsReceivedEvenIfHandlerFails) {
    FakeLoader files = {{"MsgCoupling",
                         "<Data><Line><RequestId>NoticeToClientID</RequestId>"
                         "<ResponseId>ServerDataTransferID</ResponseId></Line></Data>"}};
    files.Register<MsgCouplingConfig>();
    StreamServer server(AnswerRequests);
    Open(NetworkConnType::ePlatformServer);
    conn->Connect("127.0.0.1", server.port);
    ASSERT_TRUE(Hears(connected));

    // Runs after the fixture's handler, which has already stored the answer. It sends from inside
    // a handler and then throws: the exception must neither keep the response from being counted
    // nor leave Update().
    Subscription asksOn = handler.RegisterHandler(ANSWER, [&](const PackPtr&) {
        if (answers == Texts{"first"}) Ask("second");
        throw Error("clumsy");
    });
    Ask("first");
    EXPECT_TRUE(Until([&] { return answers.size() == 2; }));
    // The first sendResponsed comes before the second sendWaitForResponse, so a response is ticked
    // off before its handlers run. Otherwise "second" would find "first" still waiting and
    // wouldn't be kept.
    EXPECT_EQ(events, (Events{connected, sendWaitForResponse, sendResponsed, sendWaitForResponse, sendResponsed}));

    received.Remove();
    asksOn.Remove();
    Ask("third");
    EXPECT_TRUE(Hears(sendResponsed));
    EXPECT_FALSE(conn->TryGetUnhandledMsg());
}

TEST_F(ConnectionTest, ClientCanReconnectAfterInvalidDataFromServer) {
    StreamServer server(AnswerRequests);
    std::minstd_rand random(3);
    for (int round = 0; round < 20; ++round) {
        Open(NetworkConnType::ePlatformServer);
        conn->Connect("127.0.0.1", server.port);
        ASSERT_TRUE(Hears(connected));
        std::string rubbish(5000, '\0');
        for (char& byte : rubbish) byte = static_cast<char>(random());
        // First comes a proper packet whose content is rubbish, then rubbish that isn't in a
        // packet at all. So both the deserializing and the splitting of the stream meet invalid
        // data.
        server.WithClient([&](standin::Line& line) { line.SendBytes(line.PacketBytes(ANSWER, rubbish) + rubbish); });
        // Runs five frames and expects no particular event. What counts is that the next round can
        // connect.
        Until([&, frames = 0]() mutable { return ++frames == 5; });
    }
    EXPECT_EQ(answers, Texts{});
}

// The socket's thread may receive the last message and the disconnect while the main thread is busy with an earlier
// message. The client must still handle the last message before the disconnect.
TEST_F(ConnectionTest, LastTcpMessageIsHandledBeforeDisconnect) {
    StreamServer server(AnswerRequests);
    Open(NetworkConnType::ePlatformServer);
    conn->Connect("127.0.0.1", server.port);
    ASSERT_TRUE(Hears(connected));
    const Subscription slow = handler.RegisterHandler(ANSWER, [&](const PackPtr&) {
        // The farewell comes to this handler too. By then `answers` holds two texts, and the
        // server must not hang up again.
        if (answers.size() > 1) return;
        server.WithClient([](standin::Line& line) {
            line.Send(ANSWER, msg::ServerDataTransfer{.content = "farewell"});
            line.HangUp();
        });
        // Stays in the handler until the socket's thread has noted the disconnect. So the farewell
        // and the disconnect are both waiting when the frame goes on.
        EXPECT_TRUE(Eventually([&] { return conn->networkEventState() == disconnected; }));
    });
    Ask("busy");
    EXPECT_TRUE(Hears(disconnected));
    EXPECT_EQ(answers, (Texts{"busy", "farewell"}));
}

TEST_F(ConnectionTest, ListenersGetOnlyLastConnectionEventOfFrame) {
    Open(NetworkConnType::ePlatformServer);
    conn->SetEventState(connected, "test");
    conn->SetEventState(disconnected, "test");
    conn->Update(0);
    // The second frame shows that an event is told only once.
    conn->Update(0);
    EXPECT_EQ(events, (Events{disconnected}));

    conn->RemoveEventListener(*this);
    conn->SetEventState(connected, "test");
    conn->Update(0);
    EXPECT_EQ(events, (Events{disconnected}));
}

// ---- Datagrams

TEST_F(ConnectionTest, UdpConnectionDeliversMessagesDespitePacketLoss) {
    // About a fifth of the datagrams get lost, and the jitter lets later ones overtake earlier
    // ones. Still, the texts must all arrive once and in order.
    DatagramServer server(AnswerRequests,
                          {.quality = {.loss = 0.2, .delay = milliseconds(5), .jitter = milliseconds(5)}});
    Open(NetworkConnType::eGameServer, &sessions);
    // The conversation's ID has only bits above the lower 32 set (9 * 2^32 = 38654705664), so it
    // would become 0 if it were cut to 32 bits on its way.
    conn->Connect("localhost", server.port, uint64_t{9} << 32);
    ASSERT_TRUE(Hears(connected));
    Texts texts;
    // The lengths run from 1 ("0") to 992 (990 times x and "99"). The number at the end tells the
    // texts apart, so a wrong order shows.
    for (int i = 0; i < 100; ++i) texts.push_back(std::string(i * 10, 'x') + std::to_string(i));
    for (const std::string& text : texts) {
        Ask(text);
        conn->Update(0);
        std::this_thread::sleep_for(milliseconds(1));
    }
    EXPECT_TRUE(Until([&] { return answers.size() == texts.size(); }));
    EXPECT_TRUE(answers == texts);
}

TEST_F(ConnectionTest, LastUdpMessageIsHandledBeforeDisconnect) {
    DatagramServer server;
    Open(NetworkConnType::eGameServer, &sessions);
    conn->Connect("127.0.0.1", server.port);
    ASSERT_TRUE(Hears(connected));
    server.WithClient([](standin::Line& line) {
        line.Send(ANSWER, msg::ServerDataTransfer{.content = "farewell"});
        line.HangUp();
    });
    EXPECT_TRUE(Hears(disconnected));
    EXPECT_EQ(answers, Texts{"farewell"});
    EXPECT_FALSE(conn->CanSend());
}

TEST_F(ConnectionTest, UdpSessionIgnoresDatagramsFromOtherAddresses) {
    KcpLink::Endpoint caller;
    std::atomic<bool> isKnown = false;
    // Runs in the socket's thread. `caller` is written before the flag and not after it, so the
    // test may read it once it has seen the flag.
    const auto Note = [&](const KcpLink::Endpoint& remote, std::string_view) {
        if (!isKnown) caller = remote;
        isKnown = true;
    };
    KcpLink::DgramSocket server(Note);
    KcpLink::DgramSocket stranger([](const KcpLink::Endpoint&, std::string_view) {});

    Open(NetworkConnType::eGameServer, &sessions);
    conn->Connect("127.0.0.1", server.port());
    ASSERT_TRUE(Until([&] { return isKnown.load(); }));
    // Both sockets send these same bytes, so only the sender's address can make the difference
    // between being ignored and connecting.
    const std::string datagram(20, '\0');
    stranger.Send(caller, datagram);
    stranger.Send(caller, "short");
    std::this_thread::sleep_for(milliseconds(50));
    EXPECT_TRUE(conn->IsConnecting());
    server.Send(caller, datagram);
    EXPECT_TRUE(Until([&] { return conn->CanSend(); }));
}

TEST_F(ConnectionTest, UdpConnectFailsIfConversationIdIsInUse) {
    Open(NetworkConnType::eGameServer, &sessions);
    // Keeps the first connection, and with it its conversation, while Open() replaces `conn`.
    const auto first = conn;
    first->Connect("127.0.0.1", 9, 77);
    Open(NetworkConnType::eGameServer, &sessions);
    conn->Connect("127.0.0.1", 9, 77);
    EXPECT_TRUE(Hears(connectFail));
    // Closing the failed connection must not end the session that owns the ID.
    conn->Close();
    EXPECT_TRUE(first->IsConnecting());
}

TEST_F(ConnectionTest, MessageSentRightAfterUdpConnectArrives) {
    const auto answerAll = [](standin::Line& line, const Pack& pack) {
        AnswerRequests(line, pack);
        return true;
    };
    DatagramServer server({}, {}, answerAll);
    // Ends the sessions' thread. When it starts again, it must find both the connect and the request.
    Links::Instance().EndSessions();
    Open(NetworkConnType::eLoginServer, &sessions);
    conn->Connect("127.0.0.1", server.port);
    // Sent while the connection is still being made, so it must be queued instead of refused.
    Ask("hasty");
    Links::Instance().sessions();
    EXPECT_TRUE(Until([&] { return answers == Texts{"hasty"}; }));
}

}  // namespace
}  // namespace hc
