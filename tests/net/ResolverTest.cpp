#include "client/net/sockets/Resolver.h"

#include <gtest/gtest.h>

namespace hc {
namespace {

using Addresses = std::vector<Endpoint>;

// Looks up names with scripted name servers, which answer when the test says so.
class ResolverTest : public testing::Test {
protected:
    std::unique_ptr<HostLookup> LookUp(const std::string& host) { return resolver.LookUp(host, 80, AF_INET); }

    // Ends the look-up that was started as this one, beginning with 0. `address` is nullptr if there is no such host.
    void Answer(size_t number, const char* address) {
        answers.at(number)(address ? Addresses{*Endpoint::Parse(address, 80)} : Addresses());
    }
    // Returns the first address, "unknown" if there is no such host, or "" while the look-up continues.
    static std::string Taken(HostLookup& lookup) {
        const auto addresses = lookup.Take();
        if (!addresses) return "";
        return addresses->empty() ? "unknown" : addresses->front().ToString();
    }

    std::vector<Resolver::OnEnd> answers;
    Resolver resolver{
        [this](const std::string&, uint16_t, int, Resolver::OnEnd onEnd) { answers.push_back(std::move(onEnd)); }};
};

TEST_F(ResolverTest, OnlyNamesAreLookedUp) {
    EXPECT_EQ(Taken(*LookUp("10.0.0.1")), "10.0.0.1");
    EXPECT_TRUE(answers.empty());
    const auto lookup = LookUp("known.example");
    EXPECT_EQ(Taken(*lookup), "");
    Answer(0, "10.0.0.2");
    EXPECT_EQ(Taken(*lookup), "10.0.0.2");
    const auto other = LookUp("unknown.example");
    Answer(1, nullptr);
    EXPECT_EQ(Taken(*other), "unknown");
}

TEST_F(ResolverTest, LateResultHelpsNextAttemptForSameNameOnce) {
    LookUp("slow.example");
    const auto other = LookUp("other.example");
    const auto second = LookUp("slow.example");
    EXPECT_EQ(Taken(*second), "");
    Answer(0, "10.0.0.1");
    EXPECT_EQ(Taken(*other), "");
    EXPECT_EQ(Taken(*second), "10.0.0.1");

    const auto third = LookUp("slow.example");
    Answer(2, "10.0.0.2");  // the second attempt's own look-up
    EXPECT_EQ(Taken(*third), "") << "The second attempt had an address, so nothing is left of it.";
    Answer(3, "10.0.0.3");
    EXPECT_EQ(Taken(*third), "10.0.0.3");
}

TEST_F(ResolverTest, LateResultMayArriveBetweenTwoAttempts) {
    LookUp("slow.example");
    Answer(0, "10.0.0.1");
    EXPECT_EQ(Taken(*LookUp("slow.example")), "10.0.0.1");
    EXPECT_EQ(Taken(*LookUp("slow.example")), "");
}

// The device may have left the network whose name server should answer the first look-up.
TEST_F(ResolverTest, EachAttemptAlsoStartsItsOwnLookup) {
    LookUp("host.example");
    const auto second = LookUp("host.example");
    Answer(1, "10.0.0.2");
    EXPECT_EQ(Taken(*second), "10.0.0.2");
}

TEST_F(ResolverTest, LateFailureIsIgnored) {
    LookUp("host.example");
    Answer(0, nullptr);
    const auto second = LookUp("host.example");
    EXPECT_EQ(Taken(*second), "");
    Answer(1, "10.0.0.2");
    EXPECT_EQ(Taken(*second), "10.0.0.2");
}

TEST_F(ResolverTest, LookupMayOutliveResolverAndItsOwnAttempt) {
    std::vector<Resolver::OnEnd> started;
    std::unique_ptr<HostLookup> last;
    {
        Resolver brief([&](const std::string&, uint16_t, int, Resolver::OnEnd onEnd) { started.push_back(onEnd); });
        brief.LookUp("host.example", 80, AF_INET);
        last = brief.LookUp("host.example", 80, AF_INET);
    }
    last.reset();
    for (const Resolver::OnEnd& onEnd : started) onEnd({});
}

}  // namespace
}  // namespace hc
