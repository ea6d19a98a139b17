/*
 * Checks which literal addresses Endpoint::isRoutable() accepts and which it refuses.
 */
#include "client/net/sockets/Endpoint.h"

#include <gtest/gtest.h>

namespace KcpLink {
namespace {

TEST(Endpoint, KnowsFromWhichAddressesOtherNetworksCanBeReached) {
    for (const char* address : {"192.168.1.7", "10.0.0.1", "169.253.0.1", "fd00::1", "2001:db8::1", "fec0::1"}) {
        EXPECT_TRUE(Endpoint::Parse(address, 1)->isRoutable()) << address;
    }
    for (const char* address : {"0.0.0.0", "169.254.3.4", "::", "fe80::1"}) {
        EXPECT_FALSE(Endpoint::Parse(address, 1)->isRoutable()) << address;
    }
}

}  // namespace
}  // namespace KcpLink
