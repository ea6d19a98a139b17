// The settings of the stand-in servers.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "client/net/sockets/DelayQueue.h"
#include "standin/wire/FaultInjector.h"

namespace hc::standin {

// The usual ports of the four servers.
inline constexpr uint16_t kWebPort = 8080;
inline constexpr uint16_t kLoginPort = kWebPort + 1;
inline constexpr uint16_t kPlatformPort = kWebPort + 2;
inline constexpr uint16_t kRelayPort = kWebPort + 3;  // for both TCP and UDP

// As an entry of Options::gmAccounts, this id makes every player a game master. No account has it.
inline constexpr uint64_t kEveryAccount = 0;

// The state of the servers, which a client reads before it logs in.
struct ServerState {
    bool isOpen = true;
    std::string closedMessage{};  // the message to players while the servers are closed
    std::string notice{};
    bool showsNotice = false;  // whether clients show the notice automatically
};

struct Options {
    // Returns the file of the accounts; empty if they aren't saved.
    std::filesystem::path AccountFile() const { return home.empty() ? home : home / "accounts.sqlite"; }

    std::filesystem::path home{};                // folder of the accounts; if empty, they aren't saved
    std::filesystem::path updates{};             // folder with updates, see UpdateSite.h
    std::string address = "127.0.0.1";           // the servers listen on it, and clients connect to it
    uint16_t port = kWebPort;                    // web server's port; the others use the next three. 0: any free ports
    std::filesystem::path certificate{}, key{};  // PEM files; with them the web server uses https
    std::vector<std::string> areas = {"Harbour"};  // names in the server list; their ids count from 1

    bool skipsIntroduction = false;      // new accounts already have a name and a squad
    bool skipsTutorial = false;          // new players only choose their captain and name
    int hashRounds = 100'000;            // iterations of PBKDF2, for the credential of a new account
    uint32_t seed = 0;                   // for prizes and matches; 0: a different one each time
    std::vector<uint64_t> gmAccounts{};  // the players whose GM commands are obeyed
    FaultOptions faults{};               // faults to simulate in the messages of login server and platform

    // Matches between people
    bool relaysByDatagrams = true;
    NetworkConditions relayQuality{};
    uint32_t matchSeconds = 180;  // length of a three-against-three match; other modes define their own
    // Limit of the overtime, after which a tie is the result. The first basket ends an overtime, so the limit is only for
    // players who never score.
    uint32_t overtimeSeconds = 600;
};

}  // namespace hc::standin
