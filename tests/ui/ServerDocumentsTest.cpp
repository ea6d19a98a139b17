/*
 * Feeds JSON text to the readers of the server list and the server state and checks the objects
 * that come out. No client is needed, since the functions work on text alone. A list that breaks
 * the rules raises an exception, whereas an empty state document just yields no state.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "client/account/ServerManager.h"
#include "client/hallui/login/ServerDocuments.h"

namespace hc {
namespace {

// Returns a server list with one region. The region has an area for each element of `defaults`: 1 for a default area, 0
// for any other. The areas' ids count from 1.
Regions ListWith(const std::vector<int>& defaults) {
    std::string areas;
    for (size_t i = 0; i < defaults.size(); ++i) {
        // Doubled braces stand for literal ones in a format string. {2} puts a comma before each
        // area but the first.
        areas += Format(R"({2}{{"AreaID": "{0}", "Name": "n", "Open": 1, "DefaultArea": {1}, "Recommend": "0",
                        "DnsAddress": ""}})",
                        i + 1, defaults[i], i > 0 ? "," : "");
    }
    return ReadServerList(R"([{"BigAreaID": 1, "DnsAddress": "host:1", "BigAreaList": [)" + areas + "]}]");
}

TEST(ServerDocuments, OfferTheRememberedAreaElseTheLastDefaultElseTheFirst) {
    EXPECT_EQ(PreselectedArea(ListWith({0, 1, 1}), 1)->AreaID, 1u);
    // Area 9 does not exist, so the defaults 2 and 3 compete and the later one wins. Without a
    // default, the first area is taken, and without areas the result is null.
    EXPECT_EQ(PreselectedArea(ListWith({0, 1, 1, 0}), 9)->AreaID, 3u);
    EXPECT_EQ(PreselectedArea(ListWith({0, 0}), -1)->AreaID, 1u);
    EXPECT_EQ(PreselectedArea(ListWith({}), -1), nullptr);
}

TEST(ServerDocuments, ABrokenListIsRefusedWhole) {
    // In the last text, a single area without a name is enough to refuse the whole list.
    for (const char* text : {"", "[]", "{}", "[3]", R"([{"BigAreaID": "x", "DnsAddress": "", "BigAreaList": []}])",
                             R"([{"BigAreaID": 1, "DnsAddress": "", "BigAreaList": [{"AreaID": 1}]}])"}) {
        EXPECT_THROW(ReadServerList(text), std::exception) << text;
    }
}

TEST(ServerDocuments, WhatIsOptionalMayBeMissing) {
    const Regions regions = ReadServerList(R"([{"BigAreaID": 1, "BigAreaList": [{"AreaID": 1, "Name": "First"}]},
                                               {"BigAreaID": 2, "DnsAddress": "host:2", "BigAreaList": []}])");
    ASSERT_EQ(regions.size(), 2u);
    // Joining both addresses checks at once that each is empty.
    EXPECT_EQ(regions[0]->DnsAddress + regions[0]->AreaInfoList[0]->serverDns, "");
    EXPECT_FALSE(regions[0]->AreaInfoList[0]->IsOpen);
    EXPECT_EQ(regions[1]->DnsAddress, "host:2");
}

// Spaces around the address are ignored, but other words before or after it make the notice plain
// text.
TEST(ServerDocuments, NoticeIsAWebPageOnlyIfItIsJustAUrl) {
    const std::pair<const char*, bool> kCases[] = {{"http://news/today", true},
                                                   {" https://news ", true},
                                                   {"See http://news", false},
                                                   {"http://news is new", false}};
    for (const auto& [notice, isPage] : kCases) {
        const auto state =
            ReadServerState(Format(R"({{"Open": 0, "State": "1", "Word": "", "Notice": "{0}"}})", notice));
        EXPECT_EQ(state->hasNoticePage(), isPage) << notice;
    }
    EXPECT_FALSE(ReadServerState("{}"));
}

}  // namespace
}  // namespace hc
