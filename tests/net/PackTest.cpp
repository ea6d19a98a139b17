/*
 * Checks the path of a message in both directions: from a message to the bytes for the socket, and
 * from received bytes to the callbacks. For sending, a Recorder stands at the end of NetworkConn's
 * path and keeps each assembled pack as hex. For receiving, DecodeBuffer() cuts a stream into
 * packs, AddRecvPacks() and Update() pass packs on, and a MsgHandler calls what is registered for
 * their ids. Many tests also compare the log, since it is the only sign of some errors.
 */
#include "client/net/Pack.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/Crc16.h"
#include "base/Errors.h"
#include "client/net/BodyCipher.h"
#include "client/net/MsgHandler.h"
#include "client/net/NetworkConn.h"
#include "client/net/datagram/SessionManager.h"
#include "schema/msg/Connection.h"
#include "tests/base/LogRecorder.h"
#include "tests/net/FakeClient.h"

namespace hc {
namespace {

using Texts = std::vector<std::string>;

std::string Hex(std::string_view bytes) {
    std::string text;
    // Without the cast, a byte above 7f could be negative, as char may be signed.
    for (const char byte : bytes) FormatTo(text, "{0:x2}", static_cast<uint8_t>(byte));
    return text;
}

// Records what would be sent to a socket.
class Recorder : public NetworkConn {
public:
    using NetworkConn::NetworkConn;
    using NetworkConn::SendPack;
    // This override would hide the other overloads of SendPack(), which the tests call, if the
    // using-declaration didn't bring them back. They end here, with the header filled in and the
    // body already encrypted.
    bool SendPack(const PackPtr& pack) override {
        sent.push_back(Hex(pack->Assembly()));
        return true;
    }
    Texts sent;
};

class PackTest : public testing::Test {
protected:
    FakeClient client;
    MsgHandler handler{"test"};
    const msg::SyncTime message{.serverTime = 0};  // nine bytes: 09 and eight zeros
};

TEST(Crc16, HasStandardCheckValue) {
    // This is the check value of CRC-16/ARC. Other 16-bit CRCs give different values for the same
    // digits.
    EXPECT_EQ(Crc16::Of("123456789"), 0xBB3D);
}

TEST_F(PackTest, TcpHeaderContainsSequenceNumberServerAndAccount) {
    Recorder conn(handler, "Plat", NetworkConnType::ePlatformServer);
    conn.cipher.setSecretKey(0xA1B2C3D4);
    // The packet's number begins at bit 4 of the type word, above the 5 given here. This packet
    // has number 0, so the word is 5. The next number, 1, appears as 0x10.
    conn.SendPack(0x00000005, message, msg::MsgID(0x0310), false);
    conn.SendPack(0, msg::Heartbeat{}, msg::MsgID::HeartbeatID, false);
    // Encryption sets the top bit of the type word, which becomes 0x80000010, and this header also
    // names the server, 0x11. The key is applied in little-endian order, d4 c3 b2 a1, so the
    // body's first byte is 09 ^ d4 = dd.
    conn.SendPack(0, message, msg::MsgID(0x0310), true);
    // Type word, server, message id, length, account. The heartbeat has the number of the next packet, but doesn't use
    // it up.
    EXPECT_EQ(conn.sent, (Texts{"05000000000000001003000009000000"
                                "0807060504030201"
                                "090000000000000000",
                                "10000000000000006000000009000000"
                                "0807060504030201"
                                "090000000000000000",
                                "10000080110000001003000009000000"
                                "0807060504030201"
                                "ddc3b2a1d4c3b2a1d4"}));
}

TEST_F(PackTest, UdpHeaderIsPackedInto64Bits) {
    KcpLink::SessionManager sessions;
    Recorder conn(handler, "Game", NetworkConnType::eGameServer, &sessions);
    conn.cipher.setSecretKey(0xFF);
    // The lowest bit tells whether the body is encrypted, and the length follows it: 9 * 2 = 0x12,
    // or 0x13 with encryption. The packet's number begins at bit 24 and the message id at bit 48.
    conn.SendPack(0, message, msg::MsgID(0x0310), false);
    conn.SendPack(0, message, msg::MsgID(0x0310), true);
    conn.SendPack(0, msg::Heartbeat{}, msg::MsgID::HeartbeatID, false);  // repeats the last number
    EXPECT_EQ(conn.sent, (Texts{"1200000000001003090000000000000000",    //
                                "1300000100001003f6000000ff000000ff",    //
                                "1200000100006000090000000000000000"}));
    // A length that the header can't hold would make the server misread everything that follows.
    EXPECT_FALSE(conn.SendMsgFromLua(msg::MsgID(0x0310), std::string(1 << 23, 'x')));
}

TEST(BodyCipher, EncryptsWholeWordsThenRemainingBytes) {
    struct Case {
        EncryptType type;
        size_t length;
        size_t words;
    };
    // `words` counts the four-byte words that get the whole key. HEAD_ENCRYPT stops this after 100
    // bytes, so 25 words, while WHOLE_ENCRYPT covers 148 of the 150 bytes with 37. A body of 7
    // bytes is below the limit, and TAIL_ENCRYPT treats it like WHOLE_ENCRYPT.
    for (const Case& c : {Case{EncryptType::WHOLE_ENCRYPT, 7, 1},
                          {EncryptType::WHOLE_ENCRYPT, 150, 37},
                          {EncryptType::HEAD_ENCRYPT, 150, 25},
                          {EncryptType::TAIL_ENCRYPT, 7, 1}}) {
        BodyCipher cipher;
        cipher.setEncrypt(c.type, 100, 0x04030201);
        std::string expected;
        for (size_t i = 0; i < c.words; ++i) expected += "\1\2\3\4";
        // The bytes after the last word are each combined with the key's lowest byte alone, even
        // the 50 that HEAD_ENCRYPT leaves.
        expected.resize(c.length, '\1');
        // Zeros turn into the key itself, so the result shows which key byte was used where.
        std::string body(c.length, '\0');
        EXPECT_TRUE(cipher.enDecrypt(body));
        EXPECT_EQ(body, expected) << c.length;
        // The cipher is its own inverse and keeps no position between calls, so a second run
        // restores the body.
        cipher.enDecrypt(body);
        EXPECT_EQ(body, std::string(c.length, '\0'));
    }
}

// ---- Cutting a stream into packets

class DecodeTest : public PackTest {
protected:
    static void ExpectOneLine(LogRecorder& log, std::string_view begin) {
        const Texts lines = log.Take();
        // ASSERT_EQ leaves only this function, but that is enough to keep lines[0] from being read
        // when nothing was logged.
        ASSERT_EQ(lines.size(), 1u);
        EXPECT_TRUE(lines[0].starts_with(begin)) << lines[0];
    }
    // Returns a packet as a server sends it, with its checksum.
    static std::string Packet(msg::MsgID id, const std::string& body) {
        // The pack has no body of its own, so Assembly() gives just the header. The checksum
        // covers header and body, and its low byte goes first.
        std::string bytes = PackTCP(0, id, static_cast<uint32_t>(body.size()), 0).Assembly() + body;
        const uint16_t crc = Crc16::Of(bytes);
        return bytes + static_cast<char>(crc & 0xFF) + static_cast<char>(crc >> 8);
    }
    // The connection keeps an incomplete rest for the next call, so consecutive calls act like
    // consecutive reads from one socket.
    Texts Decode(std::string_view bytes) {
        Texts bodies;
        for (const PackPtr& pack : conn.DecodeBuffer(bytes)) bodies.push_back(pack->BodyBuffer.GetByteBuffer());
        return bodies;
    }

    NetworkConn conn{handler, "Plat", NetworkConnType::ePlatformServer};
};

TEST_F(DecodeTest, DecodesPacketsSplitAcrossReads) {
    const std::string stream =
        Packet(msg::MsgID(1), "one") + Packet(msg::MsgID(2), "") + Packet(msg::MsgID(3), "three");
    // Both ends are included, so one of the reads is empty at times. A cut at 27 separates "one"
    // from its checksum. All rounds share a connection, so each must also leave no bytes behind.
    for (size_t cut = 0; cut <= stream.size(); ++cut) {
        Texts bodies = Decode(stream.substr(0, cut));
        for (std::string& body : Decode(stream.substr(cut))) bodies.push_back(std::move(body));
        EXPECT_EQ(bodies, (Texts{"one", "", "three"})) << cut;
    }
}

TEST_F(DecodeTest, AWrongCheckSumIsLoggedAndABrokenHeartbeatDropped) {
    std::string damaged = Packet(msg::MsgID(1), "one");
    // The header has 24 bytes, so this is the body's first letter. The packet is still delivered,
    // and only the log tells of the mismatch.
    damaged[24] = 'O';
    LogRecorder log;
    EXPECT_EQ(Decode(damaged), (Texts{"One"}));
    ExpectOneLine(log, "error: CRC验证失败 crcCode:");
    // Here the checksum is right, but the body can't be read as a heartbeat. The packet after it
    // must still be found.
    EXPECT_EQ(Decode(Packet(msg::MsgID::HeartbeatID, "rubbish") + Packet(msg::MsgID(2), "two")), (Texts{"two"}));
    ExpectOneLine(log, "error: Decode pack error.\n");
}

// The author of a server finds his mistake by these lines. They contain no bytes of a body, which may be a session.
TEST_F(DecodeTest, APacketThatNeverBecomesCompleteIsLogged) {
    const std::string right = Packet(msg::MsgID::VerifyCDKeyRespID, std::string(64, 'x'));
    std::string bigEndian = right, withHeader = right;
    // These are the offsets of the message id and of the length, both four bytes long.
    for (const size_t number : {8, 12}) std::reverse(&bigEndian[number], &bigEndian[number + 4]);
    // The length becomes 64 + 24 = 88, as if the server had counted the header. Only 64 + 2 = 66
    // bytes follow the header, so the decoder keeps waiting.
    withHeader[12] += PackTCP::HeaderLength;
    const std::pair<std::string, std::string> cases[] = {
        {right, ""},
        {right.substr(0, 23), "Only 23 of its header's 24 bytes have arrived."},
        {right.substr(0, right.size() - 2),
         "Its header announces VerifyCDKeyRespID with 64 bytes between header and checksum. 64 of them and 0 of the "
         "checksum have arrived."},
        {withHeader,
         "Its header announces VerifyCDKeyRespID with 88 bytes between header and checksum. 66 of them and 0 of the "
         "checksum have arrived."},
        {bigEndian,
         "Its header has a message id above 65535. Perhaps the packet's numbers aren't little-endian, or the packet "
         "before it has a wrong length or no checksum."},
    };
    for (const auto& [bytes, line] : cases) {
        NetworkConn login(handler, "Login", NetworkConnType::eLoginServer);
        login.DecodeBuffer(bytes);
        // Recording starts after decoding, so the expected lines are those of Close(), which
        // reports the bytes still waiting. A complete packet leaves none.
        LogRecorder log;
        login.Close();
        Texts expected = {"log: Close conn:Login"};
        if (!line.empty()) expected.push_back("warning: Login: a packet was incomplete. " + line);
        EXPECT_EQ(log.Take(), expected);
    }
}

// ---- Dispatch

PackPtr PackOf(msg::MsgID id) {
    return std::make_shared<PackTCP>(0, id, 0, 0);
}

TEST(MsgHandler, CallbacksRunInOrderUntilOneFails) {
    const auto id = msg::MsgID::SyncTimeID;
    LogRecorder log(false);
    MsgHandler handler("test");
    std::string calls;
    const auto Say = [&](char letter) { return [&calls, letter](const PackPtr&) { calls += letter; }; };

    // An id that never had a callback fails silently. One whose callbacks have all been removed,
    // as further down, is logged as an error.
    EXPECT_FALSE(handler.HandleMsg(PackOf(id)));
    EXPECT_EQ(log.Take(), Texts{});

    Subscription a = handler.RegisterHandler(id, Say('a'));
    Subscription b = handler.RegisterHandler(id, Say('b'));
    EXPECT_TRUE(handler.HandleMsg(PackOf(id)));
    {
        // The exception is caught and logged, and it keeps 'c' from running. Both subscriptions
        // end with this block, which removes their callbacks, so the later calls succeed again.
        const Subscription failing = handler.RegisterHandler(id, [](const PackPtr&) { throw Error("no"); });
        const Subscription last = handler.RegisterHandler(id, Say('c'));
        EXPECT_FALSE(handler.HandleMsg(PackOf(id)));
    }
    handler.UnregisterHandler(id, a);
    EXPECT_TRUE(handler.HandleMsg(PackOf(id)));
    // The two complete rounds up to the failure give "ab" each, and the one without `a` gives "b".
    EXPECT_EQ(calls, "ababb");

    handler.UnregisterHandler(id, b);
    EXPECT_FALSE(handler.HandleMsg(PackOf(id)));
    handler.UnregisterHandler(msg::MsgID::LogoutID, b);
    EXPECT_EQ(log.Take(), (Texts{"error: no", "error: Error -- find message handler = null with MessageID: SyncTimeID",
                                 "error: Unable to find handler : LogoutID"}));
}

TEST_F(PackTest, AServerWithoutIdIsLoggedBecauseItGetsNoHandshake) {
    LogRecorder log;
    for (const uint32_t id : {0u, 7u}) {
        ClientStatus::Instance().platformServerId = ClientStatus::Instance().gameServerId = id;
        NetworkConn plat(handler, "Plat", NetworkConnType::ePlatformServer);
        NetworkConn game(handler, "Game", NetworkConnType::eGameServer);
        // Drops what the constructors may have logged, so that only OnConnected() is judged.
        log.Take();
        plat.OnConnected();
        game.OnConnected();
        EXPECT_EQ(log.Take(),
                  id ? Texts{}
                     : (Texts{"warning: Plat: the server's id (plat_id) is 0, so the client sends no handshake.",
                              "warning: Game: the server's id (relay_id) is 0, so the client sends no handshake."}));
    }
}

// Platforms send many messages that this client doesn't need.
TEST_F(PackTest, AMessageWithoutHandlerIsLoggedOncePerConnection) {
    NetworkConn conn(handler, "Login", NetworkConnType::eLoginServer);
    // The subscription must be kept, because the callback is removed when it is destroyed.
    const Subscription answer = handler.RegisterHandler(msg::MsgID::VerifyCDKeyRespID, [](const PackPtr&) {});
    LogRecorder log;
    for (int i = 0; i < 200; ++i) {
        // 60000 has no name and is logged as a number. The third id is different in each round,
        // 65536, 131072 and so on, yet all of them share one line. Heartbeats are never reported.
        conn.AddRecvPacks({PackOf(msg::MsgID::VerifyCDKeyID), PackOf(msg::MsgID(60000)),
                           PackOf(msg::MsgID((i + 1) << 16)), PackOf(msg::MsgID::HeartbeatID)});
        conn.Update(0);
    }
    EXPECT_EQ(log.Take(),
              (Texts{"log: Login: VerifyCDKeyID, 0 bytes, has no handler", "log: Login: 60000, 0 bytes, has no handler",
                     "log: Login: a message id above 65535 has arrived. Perhaps the packet's numbers aren't "
                     "little-endian, or the packet before it has a wrong length or no checksum."}));
    // A message with a handler is logged under the handler's name, "test", not the connection's.
    conn.AddRecvPacks({PackOf(msg::MsgID::VerifyCDKeyRespID)});
    conn.Update(0);
    EXPECT_EQ(log.Take(), (Texts{"log: test: VerifyCDKeyRespID, 0 bytes"}));
}

}  // namespace
}  // namespace hc
