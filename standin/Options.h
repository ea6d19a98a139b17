// How the stand-ins are set up.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "client/net/sockets/DelayQueue.h"
#include "standin/wire/FaultInjector.h"

namespace hc::standin {

// Unless told otherwise, the four servers stand side by side.
inline constexpr uint16_t kWebPort = 8080;
inline constexpr uint16_t kLoginPort = kWebPort + 1;
inline constexpr uint16_t kPlatformPort = kWebPort + 2;
inline constexpr uint16_t kRelayPort = kWebPort + 3;  // for streams and for datagrams

// Among the game masters: whoever enters is one. No account has this id.
inline constexpr uint64_t kEveryAccount = 0;

// What a client is told before it logs in.
struct ServerState {
    bool isOpen = true;
    std::string closingWord{};  // shown while closed
    std::string notice{};
    bool showsNotice = false;  // without being asked
};

struct Options {
    std::filesystem::path home{};                  // of the accounts; empty: they are not kept
    std::filesystem::path updates{};               // see UpdateSite.h
    std::string address = "127.0.0.1";             // where the servers listen, and what they tell clients of each other
    uint16_t port = kWebPort;                      // of the web, and the others follow; 0: any free ones
    std::filesystem::path certificate{}, key{};    // PEM files; with them the web is https
    std::vector<std::string> areas = {"Harbour"};  // of the server list; their ids count from 1

    bool skipsIntroduction = false;      // a new account has a name and a squad at once
    int hashRounds = 100'000;            // for a new account's credential
    uint32_t seed = 0;                   // of prizes and matches; 0: another each time
    std::vector<uint64_t> gmAccounts{};  // the players whose GM commands are obeyed
    FaultOptions contrary{};             // of what login and platform say

    // Matches between persons
    bool relaysByDatagrams = true;
    NetworkConditions relayQuality{};
    uint32_t matchSeconds = 180;  // of three against three; the other modes have their rows
};

}  // namespace hc::standin
