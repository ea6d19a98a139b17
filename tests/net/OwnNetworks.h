// Separates this process from the machine's networks, and gives it three of its own. Over each of them, its sockets can
// reach the same servers. As on the Internet, packets get lost if they take one network with the address of another.
//
// Create this object before the process has other threads. The networks last until the process ends.
#pragma once

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <cstdlib>
#include <string>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "client/net/sockets/FileHandle.h"

namespace hc {

class OwnNetworks {
public:
    // The system prefers the last one of those that are connected.
    enum Network { wifi = 1, cable, vpn };
    static constexpr const char* kServer = "10.0.0.1";
    static constexpr const char* kServerV6 = "fd00::1";

    // Returns whether the machine lets this user create networks and change their settings. Many containers don't.
    static bool AreAllowed() {
        const char* const attempt =
            "ip link add type veth && ip addr add fd00::1 dev lo && echo 1 > /proc/sys/net/ipv4/conf/lo/rp_filter";
        return std::system(Format("unshare --map-root-user --net sh -c '{0}' 2> /dev/null", attempt).c_str()) == 0;
    }

    OwnNetworks() {
        const uid_t user = getuid();
        if (unshare(CLONE_NEWUSER) != 0) throw Error("This process can't create networks.");
        WriteUidMap(user);
        m_device = MakeSide();
        m_servers = MakeSide();
        Run("ip addr add {0} dev lo && ip addr add {1} dev lo", kServer, kServerV6);
        for (const Network network : {wifi, cable, vpn}) {
            Run("ip link add net{0} type veth peer name net{0} netns /proc/{1}/fd/{2} && ip link set net{0} up && "
                "ip addr add 10.0.{0}.2/24 dev net{0} && ip addr add fd00:{0}::2/64 dev net{0} nodad && "
                "echo 1 > /proc/sys/net/ipv4/conf/net{0}/rp_filter",  // loses packets with an address elsewhere
                static_cast<int>(network), getpid(), m_device.get());
        }
        Enter(m_device);
        // Otherwise the device could ask for a network's gateway with an address elsewhere, and get no answer.
        Run("ip link set net1 up && ip link set net2 up && ip link set net3 up && "
            "echo 2 > /proc/sys/net/ipv4/conf/all/arp_announce");
    }

    // `nodad` makes the IPv6 address usable at once. Otherwise, the system may still use another network's.
    void Connect(Network network) const {
        Run("ip addr add 10.0.{0}.1/24 dev net{0} && ip addr add fd00:{0}::1/64 dev net{0} nodad && "
            "ip route add default via 10.0.{0}.2 metric {1} && ip route add default via fd00:{0}::2 metric {1}",
            static_cast<int>(network), 9 - network);
    }
    void Disconnect(Network network) const {
        Run("ip -6 route del default dev net{0} && ip addr flush net{0} scope global", static_cast<int>(network));
    }
    // Adds an IPv6 address in the same network, which the system uses for new connections from now on.
    void AddAddress(Network network) const {
        Run("ip addr add fd00:{0}::3/128 dev net{0} nodad", static_cast<int>(network));
    }

    // Call this at the servers. From now on, packets also arrive if they take one network with the address of another,
    // for example because a cable and Wi-Fi lead to the same router.
    static void AcceptAnyAddress() { Run("echo 0 | tee /proc/sys/net/ipv4/conf/net*/rp_filter > /dev/null"); }

    // Runs `work`, whose new sockets and threads are on the servers' side.
    template <class Work>
    auto AtServers(const Work& work) const {
        Enter(m_servers);
        auto result = work();
        Enter(m_device);
        return result;
    }

private:
    template <class... Args>
    static void Run(std::string_view command, const Args&... args) {
        const std::string whole = Format(command, args...);
        if (std::system(whole.c_str()) != 0) throw Error("This has failed: " + whole);
    }
    // Allows this process to run commands as root in its own networks.
    static void WriteUidMap(uid_t user) {
        const FileHandle file(open("/proc/self/uid_map", O_WRONLY));
        const std::string map = Format("0 {0} 1", user);
        if (write(file.get(), map.data(), map.size()) < 0) throw Error("This process can't create networks.");
    }
    // Leaves this process's networks for new ones, and returns them.
    static FileHandle MakeSide() {
        if (unshare(CLONE_NEWNET) != 0) throw Error("This process can't create networks.");
        // Without the second command, each network's first IPv6 connection waits for a second.
        Run("ip link set lo up && echo 0 | tee /proc/sys/net/ipv6/conf/*/accept_dad > /dev/null");
        return FileHandle(open("/proc/self/ns/net", O_RDONLY));
    }
    static void Enter(const FileHandle& side) { setns(side.get(), CLONE_NEWNET); }

    FileHandle m_device, m_servers;
};

}  // namespace hc
