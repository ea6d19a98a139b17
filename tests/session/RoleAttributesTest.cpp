/*
 * Checks that role attributes are collected, and traced, for a match between two persons, but not
 * once the computer drives a side.
 */
#include "client/session/match/RoleAttributes.h"

#include <gtest/gtest.h>

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "schema/msg/MatchEntry.h"
#include "tests/session/Peer.h"

namespace hc {

TEST(RoleAttributes, AreComparedWhenOnlyPersonsPlay) {
    MatchSetup setup = OneOnOne();
    setup.trace = true;
    HeadlessMatch persons(setup);
    const std::vector<msg::RoleAttrs> roles = CollectRoleAttributes(persons.match());
    ASSERT_EQ(roles.size(), 2u);
    EXPECT_EQ(roles[1].index, 1u);
    EXPECT_FALSE(roles[1].attrs.empty());
    EXPECT_EQ(persons.match().tracer->traceData().attr_data.size(), 2u);

    // Nothing else in the setup changes, so the empty result below is due to the computer's side.
    setup.away.driver = MatchSetup::Side::Driver::Computer;
    HeadlessMatch mixed(setup);
    EXPECT_TRUE(CollectRoleAttributes(mixed.match()).empty());
}

}  // namespace hc
