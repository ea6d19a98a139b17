/*
 * Checks that messages pass between the C++ codec and Lua without loss, and how they look to
 * scripts. Records filled in C++ are encoded, sent through decode and encode in Lua and compared
 * byte by byte; other scripts check defaults, unknown fields and the wording of errors.
 */
#include "schema/codec/Codec.h"
#include "schema/config/ConfigRecords.h"
#include "schema/msg/MsgRecords.h"
#include "tests/schema/RecordFiller.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

using WireTest = ScriptTest;

TEST_F(WireTest, EveryRecordSurvivesDecodingAndEncodingInLua) {
    RunScript("function Echo(name, body) return protobuf.encode(name, protobuf.decode(name, body)) end");
    const std::pair<const char*, std::span<const RecordInfo* const>> packages[] = {
        {"zarn.proto.msg", MsgRecords()}, {"zarn.proto.config", ConfigRecords()}};
    for (const auto& [package, records] : packages) {
        // Without this, an empty list of records would pass with nothing checked.
        ASSERT_FALSE(records.empty());
        for (const RecordInfo* info : records) {
            const AnyRecord record = info->Create();
            // A new filler for each record keeps its content independent of the records before it.
            RecordFiller(7).Fill(*info, record.get());
            std::string body;
            EncodeRecord(*info, record.get(), body);
            const std::string name = Format("{0}.{1}", package, info->name);
            // Comparing within EXPECT_TRUE keeps the binary bodies out of the failure message,
            // which shows the name instead.
            EXPECT_TRUE(FirstOf(CallScript("Echo", name, body)).ToString() == body) << name;
        }
    }
}

TEST_F(WireTest, LuaScriptsSeeMessagesAsPlainTables) {
    RunScript(
        "function Through(message) return protobuf.decode('ChatReq', protobuf.encode(MsgID.ChatReqID, message)) end");
    // The largest 64-bit number travels as text, because a double is exact only up to 2^53. An
    // unset number reads as 0 and an unset string as empty, so time .. content gives "0". An unset
    // message is nil, but an unset list is an empty table.
    ExpectResults({
        {"return Through{self_acc_id = '18446744073709551615'}.self_acc_id", "18446744073709551615"},
        {"return Through{info = {icon = 'a\\0b'}}.info.icon == 'a\\0b'", "true"},
        {"return Through{}.info", "nil"},
        {"return Through{}.time .. Through{}.content", "0"},
        {"return #zarn.proto.msg.ChatLatestInfoResp.New().info", "0"},
        // A field that only a newer server knows is kept as raw bytes.
        {"return Through(protobuf.decode('ChatReq', '\\8\\1\\160\\6\\5')).unknown_fields == '\\160\\6\\5'", "true"},
        {"return require 'pb' == require 'protobuf.c'", "true"},
    });
}

TEST_F(WireTest, EncodingAndDecodingErrorsNameTheMessage) {
    // Errors give the path to the field, with list positions counted from 1 as in Lua: the second
    // element is info[2]. 2 ^ 32 is the first number too large for 32 bits.
    ExpectErrors({
        {"protobuf.encode('ChatReq', {contnet = 'x'})", "ChatReq.contnet: there is no such field"},
        {"protobuf.encode('ChatReq', {time = 'noon'})", "ChatReq.time: a number is expected, not a string"},
        {"protobuf.encode('ChatReq', {time = 2 ^ 32})", "ChatReq.time: 4294967296 is out of range"},
        {"protobuf.encode('ChatLatestInfoResp', {info = {{}, {sex = true}}})",
         "ChatLatestInfoResp.info[2].sex: a number is expected, not a boolean"},
        {"protobuf.encode('ChatLatestInfoResp', {info = 1})",
         "ChatLatestInfoResp.info: a list is expected, not a number"},
        {"protobuf.encode('Gossip', {})", "There is no message Gossip."},
    });
    // Only the start is compared, so the codec may word the reason freely.
    const std::string broken = Outcome("protobuf.decode('ChatReq', '\\18\\9ab')");
    EXPECT_TRUE(broken.starts_with("error: LuaScriptMgr:1: ChatReq can't be decoded: ")) << broken;
}

}  // namespace
}  // namespace hc
