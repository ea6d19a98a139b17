/*
 * Fixes the behaviour of Encode() and Decode() down to single bytes, in the wire format of
 * Protocol Buffers: a key of field number * 8 + wire type, followed by the value. Hex() and
 * Bytes() let the tests write bodies as readable numbers. The tests go from what is written,
 * through missing, unknown and repeated fields, to bodies that must be refused; one more checks
 * what Print() leaves out.
 */
#include <gtest/gtest.h>

#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/codec/Print.h"
#include "schema/config/Career.h"
#include "schema/msg/Account.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Items.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/MatchTrace.h"
#include "schema/msg/MatchTurns.h"
#include "schema/msg/Platform.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Rooms.h"
#include "schema/msg/Standings.h"

namespace hc {
namespace {

std::string Hex(const std::string& bytes) {
    std::string text;
    // Without the cast, bytes from 0x80 on would be negative where char is signed.
    for (const char c : bytes) text += Format(text.empty() ? "{0:X2}" : " {0:X2}", static_cast<unsigned char>(c));
    return text;
}

std::string Bytes(std::initializer_list<int> values) {
    return {values.begin(), values.end()};
}

template <class T>
std::string HexOf(const T& record) {
    return Hex(Encode(record));
}

TEST(Codec, WritesTheBytesThatPeersExpect) {
    // Key 09 is field 1 with eight fixed bytes. These are written even though the value is 0.
    EXPECT_EQ(HexOf(msg::Heartbeat{}), "09 00 00 00 00 00 00 00 00");
    EXPECT_EQ(HexOf(msg::DestroyRoom{}), "08 00");
    // 2D is 5 * 8 + 5, field 5 with four fixed bytes. 0.5f is 0x3F000000, lowest byte first.
    EXPECT_EQ(HexOf(msg::QualifyingStatsInfo{.win_rate = 0.5f}), "08 00 2D 00 00 00 3F");
    // Each element gets its own key 10. 300 is 2 * 128 + 44, so it becomes 44 + 0x80 = AC, then
    // 02.
    EXPECT_EQ(HexOf(msg::FrameInfo{.inputs = {5, 300}}), "10 05 10 AC 02");
    // A negative number is extended to 64 bits. At 7 bits per byte, that takes ten bytes.
    EXPECT_EQ(HexOf(msg::MatchTraceEntry{.frame_and_type = -1}), "08 FF FF FF FF FF FF FF FF FF 01");
    EXPECT_EQ(HexOf(msg::ClientInput{.input = 0x0705}), "08 85 0E");
}

TEST(Codec, LeavesOutOptionalFieldsAtTheirDefault) {
    // Compares with the body of a default record, so that other fields that are always written
    // don't matter.
    const auto mentions_exit_type = [](msg::ExitMatchType type) {
        const std::string without = Encode(msg::ExitGameReq{});
        return Encode(msg::ExitGameReq{.exit_type = type}) != without;
    };
    EXPECT_FALSE(mentions_exit_type(msg::ExitMatchType::EMT_END));
    EXPECT_TRUE(mentions_exit_type(msg::ExitMatchType::EMT_VOID));
}

TEST(Codec, DistinguishesMissingTextFromEmptyText) {
    EXPECT_EQ(HexOf(msg::Logout{}).find("0A"), std::string::npos);
    EXPECT_EQ(HexOf(msg::Logout{.acc_id = ""}).substr(0, 5), "0A 00");
    EXPECT_FALSE(Decode<msg::Logout>("").acc_id.has_value());
}

TEST(Codec, KeepsAPresentButEmptyRecord) {
    const std::string body = Encode(msg::PlayerData{.badge_info = msg::BadgeInfo{}});
    // 5A is 11 * 8 + 2, field 11 with a length, and the length is 0. Leaving it out would turn the
    // empty record into a missing one.
    EXPECT_EQ(Hex(body), "5A 00");
    EXPECT_TRUE(Decode<msg::PlayerData>(body).badge_info.has_value());
}

TEST(Codec, WritesUnknownFieldsLast) {
    // The unknown field 90 in three wire types, before and after the known field 1.
    const std::string number = Bytes({0xD0, 0x05, 0x96, 0x01});
    // The key D2 05 is 0x52 + 5 * 128 = 722 = 90 * 8 + 2. The other two keys end in wire types 0
    // and 5.
    const std::string text = Bytes({0xD2, 0x05, 0x02, 'h', 'i'});
    const std::string fixed = Bytes({0xD5, 0x05, 1, 2, 3, 4});
    const std::string known = Bytes({0x08, 0x07});
    const auto pair = Decode<msg::KeyValueData>(number + known + text + fixed);
    EXPECT_EQ(pair.id, 7u);
    // The known field moves to the front, while the unknown ones keep their order among
    // themselves.
    EXPECT_EQ(Hex(Encode(pair)), Hex(known + number + text + fixed));
}

TEST(Codec, MergesDuplicateRecordsAndKeepsLastNumber) {
    // Field 11 comes twice, each time with one empty badge_book entry, and the two add up. Field
    // 3, the level, comes as 1 and then 2, and the last one counts.
    const std::string twice = Bytes({0x5A, 2, 0x0A, 0, 0x5A, 2, 0x0A, 0, 0x18, 1, 0x18, 2});
    const auto player = Decode<msg::PlayerData>(twice);
    ASSERT_TRUE(player.badge_info);
    EXPECT_EQ(player.badge_info->badge_book.size(), 2u);
    EXPECT_EQ(player.level, 2u);
}

TEST(Codec, AcceptsPackedNumbers) {
    // Here one key 12 covers 3 bytes with both numbers, unlike the separate keys that Encode()
    // writes.
    EXPECT_EQ(Decode<msg::FrameInfo>(Bytes({0x12, 3, 5, 0xAC, 2})).inputs, (std::vector<uint32_t>{5, 300}));
}

TEST(Codec, RefusesBrokenBodies) {
    // Each body breaks one rule. For instance, 1A is the key of the level with the wire type of a
    // text, and 80 announces another byte that never comes.
    const struct {
        const char* what;
        std::string body;
    } cases[] = {
        {"text runs past the end", Bytes({0x0A, 5, 'a'})},
        {"number as text", Bytes({0x1A, 1, 5})},
        {"text as number", Bytes({0x08, 5})},
        {"key cut off", Bytes({0x80})},
        {"endless number", std::string(1, 0x18) + std::string(12, '\xFF')},
        {"field number 0", Bytes({0x00, 0x00})},
    };
    for (const auto& [what, body] : cases) {
        EXPECT_THROW(Decode<msg::PlayerData>(body), FormatError) << what;
    }
}

TEST(Codec, RefusesNumbersThatAnEnumerationDoesNotList) {
    // The same bad value is a FormatError in a received body, but an ArgumentError when the caller
    // tries to encode it.
    EXPECT_THROW(Decode<msg::GoodsProto>(Bytes({0x18, 15})), FormatError);
    EXPECT_EQ(Decode<msg::GoodsProto>(Bytes({0x18, 12})).category, msg::GoodsCategory::GC_GOAL_SHOW);
    EXPECT_THROW(Encode(msg::GoodsProto{.category = static_cast<msg::GoodsCategory>(15)}), ArgumentError);
    // The field was never set, so it is 0, and its enumeration has no enumerator with this value.
    EXPECT_THROW(Encode(msg::GoalShowOperation{}), ArgumentError);
}

TEST(Codec, ConfigurationRecordsKeepUnknownEnumerationValues) {
    const std::string body =
        Encode(cfg::CareerAwardLibConfig{.multiple_type = static_cast<cfg::AwardMultipleType>(77)});
    // 4D is 77. Unlike in messages, an unlisted value passes both ways unchanged.
    EXPECT_EQ(Hex(body), "18 4D");
    EXPECT_EQ(static_cast<int>(Decode<cfg::CareerAwardLibConfig>(body).multiple_type), 77);
}

TEST(Print, HidesSecrets) {
    const std::string text = Print(msg::RefundCurrency{.openid = "me", .openkey = "hush", .pay_token = "hush"});
    EXPECT_NE(text.find("openid: \"me\""), std::string::npos) << text;
    EXPECT_EQ(text.find("hush"), std::string::npos) << text;
}

TEST(Codec, ASmallBodyCannotAskForHugeMemory) {
    const std::string oneRole = Encode(msg::ExtraInfo{.roles = {{}}});
    // Keeps the one-byte key and adds length 0, which makes two bytes per role.
    const std::string emptyRole = oneRole.substr(0, 1) + '\0';
    const auto withRoles = [&](size_t count) {
        std::string body;
        for (size_t i = 0; i < count; ++i) body += emptyRole;
        return body;
    };
    EXPECT_EQ(Decode<msg::ExtraInfo>(withRoles(5000)).roles.size(), 5000u);
    // 500,000 well-formed bytes are refused because of the number of records they would create,
    // while 5000 roles are still accepted.
    EXPECT_THROW(Decode<msg::ExtraInfo>(withRoles(250'000)), FormatError);
}

}  // namespace
}  // namespace hc
