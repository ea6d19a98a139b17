// Tests the reliable protocol without a network. The test moves the clock, and carries the datagrams between two sides.
#include <gtest/gtest.h>

#include <array>
#include <random>

#include "base/Crc16.h"
#include "base/LittleEndian.h"
#include "client/net/datagram/RcpEx.h"
#include "tests/base/Seed.h"

namespace KcpLink {
namespace {

using Texts = std::vector<std::string>;

// The type of the argument decides how many bytes are written, so callers cast to the width of the
// field: a uint16_t gives two bytes, a uint64_t eight.
std::string Number(auto value) {
    std::string bytes;
    hc::AppendLittleEndian(bytes, value);
    return bytes;
}

// Eighteen bytes of header (session number, ts, una, wnd) come first, then the commands, then a
// two-byte checksum over everything before it. Frame and checksum thus cost 20 bytes.
std::string DatagramOf(uint32_t ts, uint32_t una, uint16_t wnd, const std::string& commands) {
    const std::string bytes = Number(uint64_t{0x500000007}) + Number(ts) + Number(una) + Number(wnd) + commands;
    return bytes + Number(hc::Crc16::Of(bytes));
}
// Costs seven bytes besides the payload, whose length must fit into 16 bits.
std::string Push(uint32_t sn, const std::string& payload) {
    return "\2" + Number(sn) + Number(static_cast<uint16_t>(payload.size())) + payload;
}
// `ts` repeats the time from the datagram being acknowledged, from which its sender can work out
// the round trip.
std::string Ack(uint32_t sn, uint32_t ts) {
    return "\3" + Number(sn) + Number(ts);
}

// The callback holds `this`, so a Side must stay where it was built. `sent` is declared before
// `rcp` and therefore outlives it.
class Side {
public:
    explicit Side(const ReliableDefines::Sizes& sizes = ReliableDefines::IPV4_SIZES)
        : rcp(0x500000007, sizes, [this](std::string_view datagram) { sent.emplace_back(datagram); }) {}

    // Empties `sent`, so each result holds just what was sent since the call before.
    Texts Update(uint32_t tick) {
        rcp.Update(tick);
        return std::exchange(sent, {});
    }
    Texts Received() {
        Texts pieces;
        while (auto piece = rcp.Recv()) pieces.push_back(*piece);
        return pieces;
    }

    Texts sent;
    RcpEx rcp;
};

TEST(ReliableDatagrams, SmallPiecesAreJoinedAndLongOnesCut) {
    Side side;
    side.rcp.Send("hello ");
    side.rcp.Send("world");
    // Nothing leaves before Update, which is why both pieces fit into one push.
    EXPECT_EQ(side.Update(1000), (Texts{DatagramOf(1000, 0, 16, Push(0, "hello world"))}));

    Side longer;
    longer.rcp.Send(std::string(600, 'x'));
    // 521 bytes of payload, 7 of push header and 20 of frame make 548, the limit that the last
    // transfer test checks. 600 bytes are therefore cut into 521 and 79.
    EXPECT_EQ(longer.Update(1000), (Texts{DatagramOf(1000, 0, 16, Push(0, std::string(521, 'x'))),
                                          DatagramOf(1000, 0, 16, Push(1, std::string(79, 'x')))}));
}

TEST(ReliableDatagrams, PacketIsResentUntilAcknowledged) {
    Side side;
    side.rcp.Send("a");
    side.Update(1000);
    EXPECT_EQ(side.Update(1199), Texts{});
    EXPECT_EQ(side.Update(1200), (Texts{DatagramOf(1200, 0, 16, Push(0, "a"))}));
    EXPECT_EQ(side.Update(1499), Texts{});  // the second time-out is 300 ms, the first was 200 ms
    EXPECT_EQ(side.Update(1500), (Texts{DatagramOf(1500, 0, 16, Push(0, "a"))}));
    // New data is sent together with what isn't acknowledged yet.
    side.rcp.Send("b");
    // Only 10 ms have passed since "a" was resent, so it isn't due. It fills room left in the
    // datagram, after the new data.
    EXPECT_EQ(side.Update(1510), (Texts{DatagramOf(1510, 0, 16, Push(1, "b") + Push(0, "a"))}));
    // A `una` of 2 confirms every number below 2, without any Ack command.
    side.rcp.Input(DatagramOf(0, 2, 16, ""));
    EXPECT_EQ(side.Update(9000), Texts{});
}

TEST(ReliableDatagrams, TimeoutFollowsTheRoundTrip) {
    Side side;
    side.rcp.Send("a");
    side.Update(1000);
    // Input gets no time, so the clock must be moved to 1010 first for the round trip to be 1010 -
    // 1000 = 10 ms.
    side.Update(1010);
    side.rcp.Input(DatagramOf(0, 1, 16, Ack(0, 1000)));
    side.rcp.Send("b");
    EXPECT_EQ(side.Update(1010).size(), 1u);
    EXPECT_EQ(side.Update(1029).size(), 0u);
    EXPECT_EQ(side.Update(1030).size(), 1u) << "The round trip takes 10 ms, so a lost packet must be resent after 20.";
}

TEST(ReliableDatagrams, ArrivalsAreDeliveredInOrderAndOnce) {
    Side side;
    side.Update(50);
    side.rcp.Input(DatagramOf(700, 0, 16, Push(1, "b")));
    EXPECT_EQ(side.Received(), Texts{});
    side.rcp.Input(DatagramOf(710, 0, 16, Push(0, "a") + Push(0, "a") + Push(1, "b")));
    // Each number is acknowledged once, with the latest time. `una` is still 0, because it
    // advances only when the pieces are taken by Recv; below it is 2.
    EXPECT_EQ(side.Update(60), (Texts{DatagramOf(60, 0, 16, Ack(0, 710) + Ack(1, 710))}));
    EXPECT_EQ(side.Received(), (Texts{"a", "b"}));
    side.rcp.Input(DatagramOf(720, 0, 16, Push(0, "a")));  // a repetition, because the acknowledgement was lost
    // The repetition isn't delivered, but it must be acknowledged again, or the other side would
    // go on resending it.
    EXPECT_EQ(side.Update(70), (Texts{DatagramOf(70, 2, 16, Ack(0, 720))}));
    EXPECT_EQ(side.Received(), Texts{});
}

TEST(ReliableDatagrams, BytesWaitForRoomInTheWindow) {
    Side side;
    side.rcp.Send(std::string(521 * 20, 'x'));
    EXPECT_EQ(side.Update(1000).size(), 16u);
    EXPECT_EQ(side.Update(1010), Texts{});
    // Confirms packets 0 to 3. Twelve stay under way, so the four remaining ones fill the window
    // of 16 again; `una` alone doesn't enlarge it.
    side.rcp.Input(DatagramOf(0, 4, 16, ""));
    side.Update(1020);  // moves the rest into the window
    EXPECT_EQ(side.Update(1030).size(), 4u);
    side.rcp.Send(std::string(521 * 40, 'x'));
    side.rcp.Input(DatagramOf(0, 20, 16, Ack(19, 1030)));
    EXPECT_EQ(side.Update(1040).size(), 32u) << "An acknowledgement must double the window.";
}

TEST(ReliableDatagrams, ToleratesRandomInput) {
    Side side;
    std::minstd_rand random(1);
    for (uint32_t round = 0; round < 5000; ++round) {
        // "whatever" takes the place of the eight-byte session number, so the datagrams are 8 to
        // 67 bytes long.
        std::string rubbish(random() % 60, '\0');
        for (char& byte : rubbish) byte = static_cast<char>(random() % 4);  // many look like commands
        side.rcp.Send("a");
        side.rcp.Input("whatever" + rubbish);
        side.Update(round);
        side.Received();
    }
    // Only a datagram of exactly ten bytes ends the session.
    EXPECT_TRUE(side.rcp.Input("123456789"));
    EXPECT_TRUE(side.rcp.Input("123456789012345"));
    EXPECT_FALSE(side.rcp.Input("1234567890"));
}

TEST(ReliableDatagrams, DataArrivesDespiteLossDuplicatesAndReordering) {
    std::mt19937 random(hc::FirstSeed());
    std::string text(200000, ' ');
    for (char& letter : text) letter = static_cast<char>(random());

    Side near;
    Side far;
    std::vector<std::pair<uint32_t, std::string>> underWay[2];  // [0]: to near, [1]: to far; arrival time, content
    const auto Carry = [&](const Texts& datagrams, int to, uint32_t now) {
        for (const std::string& datagram : datagrams) {
            EXPECT_LE(datagram.size(), 548u);
            // One datagram in five is lost and one in five doubled, on average. Each copy gets its
            // own delay of 20 to 79 ms, which changes the order.
            const int copies = std::array{0, 2, 1, 1, 1}[random() % 5];
            for (int i = 0; i < copies; ++i) underWay[to].emplace_back(now + 20 + random() % 60, datagram);
        }
    };
    std::string received;
    std::string echoed;
    uint32_t now = 0xFFFFFC00;  // so that the clock overflows during the test
    const uint32_t start = now;
    near.rcp.Send(text);
    while (echoed.size() < text.size() && now - start < 120000) {
        now += 5;
        for (int to : {0, 1}) {
            RcpEx& side = to == 0 ? near.rcp : far.rcp;
            // Input can only add to a Side's `sent`, never to `underWay`, so the vector doesn't
            // change while it is being filtered.
            std::erase_if(underWay[to], [&](const auto& entry) {
                // The signed difference stays right across the overflow: at 0xFFFFFFFC, an arrival
                // time of 0x10 gives -20, so the datagram waits.
                if (static_cast<int32_t>(now - entry.first) < 0) return false;
                side.Input(entry.second);
                return true;
            });
        }
        for (const std::string& piece : far.Received()) {
            received += piece;
            far.rcp.Send(piece);
        }
        for (const std::string& piece : near.Received()) echoed += piece;
        Carry(near.Update(now), 1, now);
        Carry(far.Update(now), 0, now);
    }
    EXPECT_EQ(received, text);
    EXPECT_EQ(echoed, text);
    EXPECT_LT(now - start, 30000u);
}

TEST(ReliableDatagrams, SequenceNumbersWrapAroundBeforeTheMaximum) {
    using namespace ReliableDefines;
    EXPECT_EQ(CalcNextSequenceNo(0xFFFFFFFE), 0u);
    // 0xFFFFFFFF is skipped, so the steps lead to 0, 1 and 2. Plain subtraction would give 4.
    EXPECT_EQ(CalcDiffSequenceNo(0xFFFFFFFE, 2), 3u);
    EXPECT_TRUE(IsBehind(0xFFFFFFFE, 2));
    EXPECT_FALSE(IsBehind(2, 0xFFFFFFFE));
}

}  // namespace
}  // namespace KcpLink
