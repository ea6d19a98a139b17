// Runs the stand-in servers without a game, so that people can play with each other.
#include <signal.h>

#include <iostream>
#include <optional>

#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/TerminalLog.h"
#include "client/net/sockets/Network.h"
#include "standin/StandIns.h"

namespace hc::standin {
namespace {

constexpr const char* kUsage = R"(standin [OPTION...]    runs the stand-in servers until it is interrupted

  --home FOLDER        keeps the accounts there; without it they end with the program
  --listen ADDRESS     of this machine, as the players reach it (127.0.0.1)
  --port N             of the web server, and the next three for the others (8080); 0 takes any free ones
  --notice TEXT        is shown to whoever logs in by hand, as after a logout
  --updates FOLDER     hands out the updates that `dataforge update` has put there
  --skip-introduction  a new account has a name and a squad at once
  --developer          tells the whole log

Matches between persons:
  --streams            are relayed by streams, and not by datagrams
  --match-seconds N    of three against three (180)
  --loss PERCENT       of what goes to and from the relay
  --delay MS           each way
  --jitter MS          the delay is up to this much longer or shorter
)";

struct Settings {
    Options servers;
    ServerState state;
    bool tellsAll = false;
};

Settings ReadSettings(CommandLine& line) {
    Settings settings;
    Options& options = settings.servers;
    while (line.HasMore()) {
        if (line.Take("--home")) {
            options.home = line.Text();
        } else if (line.Take("--listen")) {
            options.address = line.Text();
            if (options.address == "0.0.0.0" || options.address.find(':') != std::string::npos)
                throw ArgumentError("--listen wants the IPv4 address that players reach.");
        } else if (line.Take("--port")) {
            options.port = static_cast<uint16_t>(line.Number(0, 65532));
        } else if (line.Take("--notice")) {
            settings.state = {.notice = std::string(line.Text()), .showsNotice = true};
        } else if (line.Take("--updates")) {
            options.updates = line.Text();
        } else if (line.Take("--skip-introduction")) {
            options.skipsIntroduction = true;
        } else if (line.Take("--developer")) {
            settings.tellsAll = true;
        } else if (line.Take("--streams")) {
            options.relaysByDatagrams = false;
        } else if (line.Take("--match-seconds")) {
            options.matchSeconds = line.Number(1, 1200);
        } else if (line.Take("--loss")) {
            options.relayQuality.loss = line.Number(0, 100) / 100.0;
        } else if (line.Take("--delay")) {
            options.relayQuality.delay = std::chrono::milliseconds(line.Number(0, 10'000));
        } else if (line.Take("--jitter")) {
            options.relayQuality.jitter = std::chrono::milliseconds(line.Number(0, 10'000));
        } else {
            line.Refuse();
        }
    }
    return settings;
}

int Serve(CommandLine& line) {
    const Settings settings = ReadSettings(line);
    const TerminalLog log(settings.tellsAll);
    // Blocks these signals before there are other threads, which inherit that. So only sigwait() below receives them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    std::optional<StandIns> servers;
    try {
        servers.emplace(settings.servers);
    } catch (const PortError& error) {
        throw Error(Format("{0} Choose others with --port or --listen.", error.what()));
    }
    servers->set_state(settings.state);
    const std::string origin = servers->origin();
    std::cout << "Play here with: ./play --server " << origin.substr(origin.rfind('/') + 1) << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
}

}  // namespace
}  // namespace hc::standin

int main(int count, char** arguments) {
    return hc::RunProgram(count, arguments, hc::standin::kUsage, hc::standin::Serve);
}
