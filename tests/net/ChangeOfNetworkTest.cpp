/*
 * Checks what a stream reports about itself while the device's networks come and go.
 * FollowTheNetworks() opens a stream to a server on networks of its own, makes one change after
 * another, and compares hasAddress() and route() with the fate expected after each change. The
 * test runs it for each of two server addresses in a child process, which hands its result back as
 * its exit code.
 */
#include <gtest/gtest.h>

#include <iostream>

#include "client/net/sockets/SystemNetwork.h"
#include "tests/net/Eventually.h"
#include "tests/net/OwnNetworks.h"

namespace hc {
namespace {

using enum OwnNetworks::Network;

enum Fate { works, mayBeDead, isDead };  // of a stream

// Returns a line for each change after which hasAddress() and route() don't show the stream's fate. Reconnects unless
// the stream surely works.
std::string FollowTheNetworks(const char* server) {
    struct Change {
        const char* what;
        std::function<void(const OwnNetworks& device)> make;
        Fate fate;
    };
    // The steps build on each other: the stream opened after the cable works again runs over the
    // cable, so losing the wifi doesn't touch it.
    const Change changes[] = {
        {"A cable is plugged in", [](auto& device) { device.Connect(cable); }, mayBeDead},
        {"Its network fails", [](auto& device) { device.Disconnect(cable); }, isDead},
        {"It works again", [](auto& device) { device.Connect(cable); }, mayBeDead},
        {"The worse network fails", [](auto& device) { device.Disconnect(wifi); }, works},
        {"There is no network", [](auto& device) { device.Disconnect(cable); }, works},
        {"The same network is back", [](auto& device) { device.Connect(cable); }, works},
        {"It gives one more address", [](auto& device) { device.AddAddress(cable); }, works},
        {"A VPN starts", [](auto& device) { device.Connect(vpn); }, mayBeDead},
        {"It ends", [](auto& device) { device.Disconnect(vpn); }, isDead},
    };
    const OwnNetworks device;
    device.Connect(wifi);
    SystemNetwork sockets;
    const auto door = device.AtServers([&] { return sockets.Listen(server, 0); });
    std::string faults;
    std::unique_ptr<Stream> stream;
    std::string first;  // route() when the stream was opened
    const auto connect = [&] {
        stream = sockets.Connect(server, door->port(), AF_UNSPEC);
        if (!Eventually([&] { return stream->Advance() == Stream::State::open; })) throw Error("Can't connect.");
        if (!stream->hasAddress()) faults += "A new stream has no address.\n";
        first = stream->route();
    };
    connect();
    for (const Change& change : changes) {
        change.make(device);
        const std::string route = stream->route();
        // Without any route there is nothing better to reconnect to, so the stream counts as
        // working even if its address is gone. The same stream must then go on when the network is
        // back.
        const Fate found = route.empty() ? works : !stream->hasAddress() ? isDead : route != first ? mayBeDead : works;
        // The number is the Fate that was found, such as 2 for isDead.
        if (found != change.fate) faults += Format("{0}: {1}\n", change.what, static_cast<int>(found));
        if (change.fate != works) connect();
    }
    return faults;
}

TEST(ChangeOfNetwork, StrandsAStreamIfTheSystemNowSendsAnotherWay) {
    if (!OwnNetworks::AreAllowed()) GTEST_SKIP() << "This user can't create networks.";
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a forked process may already have a thread of a sanitizer
    for (const char* const server : {OwnNetworks::kServer, OwnNetworks::kServerV6}) {
        const auto follow = [server] {
            const std::string faults = FollowTheNetworks(server);
            std::cerr << faults;
            // Ends the child at once, without destructors. The faults have already gone to
            // std::cerr, which doesn't buffer them.
            std::_Exit(faults.empty() ? 0 : 1);
        };
        EXPECT_EXIT(follow(), testing::ExitedWithCode(0), "") << server;  // runs in a process of its own
    }
}

}  // namespace
}  // namespace hc
