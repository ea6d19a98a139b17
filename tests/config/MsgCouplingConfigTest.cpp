/*
 * Checks how MsgCouplingConfig turns rows of request and response names into a map keyed by
 * request. FakeLoader supplies the XML and collects the errors. One test covers rows that add up
 * to a single entry, the other a bad name that ends the reading partway.
 */
#include "matchcore/config/MsgCouplingConfig.h"

#include <gtest/gtest.h>

#include "schema/ids/MsgID.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using enum msg::MsgID;

TEST(MsgCouplingConfig, RowsOfSameRequestAreMerged) {
    FakeLoader files = {{"MsgCoupling", R"(<?xml version="1.0"?><Data>
        <Line><RequestId> AccountQueryID </RequestId><ResponseId>AccountQueryRespID|257</ResponseId></Line>
        <Line><switch>#</switch><RequestId>HeartbeatID</RequestId><ResponseId>HeartbeatID</ResponseId></Line>
        <Line><RequestId>AccountQueryID</RequestId><ResponseId>NameQueryRespID</ResponseId><Resend>true</Resend></Line>
        <Line><RequestId>PlayerQueryID</RequestId><ResponseId>PlayerQueryRespID</ResponseId></Line></Data>)"}};
    const auto coupling = files.Read<MsgCouplingConfig>();
    // The heartbeat row has # in its switch cell and is skipped, which leaves two distinct
    // requests.
    ASSERT_EQ(coupling->mapMsgs.size(), 2u);
    const auto& query = *coupling->mapMsgs.Find(AccountQueryID);
    // The first row gives the same response by name and by number 257, and both stay. The later
    // row appends NameQueryRespID.
    EXPECT_EQ(query.responses, (std::vector{AccountQueryRespID, AccountQueryRespID, NameQueryRespID}));
    // Only the second AccountQueryID row sets Resend, and that is enough for the merged entry.
    EXPECT_TRUE(query.resendOnReconn);
    EXPECT_FALSE(coupling->mapMsgs.Find(PlayerQueryID)->resendOnReconn);
    EXPECT_TRUE(files.errors().empty());
}

TEST(MsgCouplingConfig, UnknownMessageStopsParsingAndIsLoggedWithLine) {
    FakeLoader files = {{"MsgCoupling", R"(<Data>
        <Line><RequestId>PlayerQueryID</RequestId><ResponseId>PlayerQueryRespID</ResponseId></Line>
        <Line><RequestId>HeartbeatID</RequestId><ResponseId>Heartbeet</ResponseId></Line>
        <Line><RequestId>NameQueryID</RequestId><ResponseId>NameQueryRespID</ResponseId></Line></Data>)"}};
    const auto coupling = files.Read<MsgCouplingConfig>();
    // The row before the bad name is kept and the row after it is lost.
    EXPECT_TRUE(coupling->mapMsgs.Contains(PlayerQueryID));
    EXPECT_FALSE(coupling->mapMsgs.Contains(NameQueryID));
    EXPECT_EQ(files.TakeErrors(), std::vector<std::string>{"MsgCoupling, line 3, column ResponseId: No message has the "
                                                           "name \"Heartbeet\"."});
}

}  // namespace
}  // namespace hc
