// Runs the stand-in servers as a program of their own. Several people can connect to them, and play with each other.
#include <fcntl.h>
#include <signal.h>
#include <unistd.h>

#include <cerrno>
#include <iostream>
#include <optional>

#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/TerminalLog.h"
#include "client/net/sockets/FileHandle.h"
#include "client/net/sockets/Network.h"
#include "standin/StandIns.h"

namespace hc::standin {
namespace {

constexpr const char* kUsage = R"(Usage: standin [OPTION...]
Runs the servers of the game without the game itself, until it is interrupted.

  --home FOLDER        saves the accounts in this folder; without it, they are lost at the end
  --listen ADDRESS     the IPv4 address at which players reach this machine (127.0.0.1)
  --port N             port of the web server; the other servers use the next three (8080). 0: any free ports
  --notice TEXT        a notice on the login screen, which players see only if they log in by hand
  --updates FOLDER     offers the updates in this folder, to which `dataforge update` writes them. Games with
                       --server don't load updates
  --skip-introduction  new players only choose a captain and a name, without the tutorial
  --developer          prints the whole log

Matches between people:
  --match-seconds N    length of a match of three against three (180)
  --overtime-seconds N length of an overtime in which nobody scores (600)
  --streams            sends the players' inputs over TCP instead of UDP
  --loss PERCENT       simulates packet loss, in each direction
  --delay MS           simulates a delay, in each direction
  --jitter MS          varies the delay by up to this much
)";

struct Settings {
    Options servers;
    ServerState state;
    bool isVerbose = false;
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
                throw ArgumentError("--listen needs the IPv4 address at which players reach this machine.");
        } else if (line.Take("--port")) {
            options.port = static_cast<uint16_t>(line.Number(0, 65532));
        } else if (line.Take("--notice")) {
            settings.state = {.notice = std::string(line.Text()), .showsNotice = true};
        } else if (line.Take("--updates")) {
            options.updates = line.Text();
        } else if (line.Take("--skip-introduction")) {
            options.skipsTutorial = true;
        } else if (line.Take("--developer")) {
            settings.isVerbose = true;
        } else if (line.Take("--streams")) {
            options.relaysByDatagrams = false;
        } else if (line.Take("--match-seconds")) {
            options.matchSeconds = line.Number(1, 1200);
        } else if (line.Take("--overtime-seconds")) {
            options.overtimeSeconds = line.Number(1, 1200);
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

// Returns the error number that explains why this user can't write and lock files in the folder, or 0. Creates the
// folder if necessary.
int FindObstacle(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) return error.value();
    const std::filesystem::path trial = folder / "accounts.sqlite.trial";
    const FileHandle file(open(trial.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR));
    const int obstacle = file && lockf(file.get(), F_TLOCK, 0) == 0 ? 0 : errno;
    std::filesystem::remove(trial, error);
    return obstacle;
}

// Throws Error if the accounts couldn't be saved. Ignores a full disk, because they are saved once it has space again.
void CheckFolder(const Options& options) {
    if (options.home.empty()) return;
    int obstacle = FindObstacle(options.home);
    if (obstacle == 0 && access(options.AccountFile().c_str(), W_OK) != 0 && errno != ENOENT) obstacle = errno;
    if (obstacle == 0 || obstacle == ENOSPC || obstacle == EDQUOT) return;
    throw Error(Format("Can't save accounts in {0}: {1}", std::filesystem::absolute(options.home).string(),
                       std::generic_category().message(obstacle)));
}

// Returns what a host should know before his friends play: whether they can connect, and what happens to their accounts.
std::string Hints(const Options& options, bool hasAccounts) {
    std::string hints;
    if (options.address.starts_with("127."))
        hints =
            "Only this machine can reach them. For friends on others, use --listen with an address that `hostname -I` "
            "prints.\n";
    if (options.home.empty()) {
        return hints +
               "Saved accounts aren't loaded, and new ones are lost when the servers end. To change that, use --home "
               "FOLDER.\n";
    }
    return hints + Format(hasAccounts ? "The accounts are in {0}\n" : "There are no accounts yet in {0}\n",
                          std::filesystem::weakly_canonical(options.home).string());
}

int Serve(CommandLine& line) {
    const Settings settings = ReadSettings(line);
    CheckFolder(settings.servers);
    const TerminalLog log(settings.isVerbose);
    // Blocks these signals before other threads are created, because new threads inherit the blocked signals. So only
    // sigwait() below receives them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    std::optional<StandIns> servers;
    try {
        servers.emplace(settings.servers);
    } catch (const PortError& error) {
        throw Error(
            Format("{0} Choose another port with --port, or with --listen an address that `hostname -I` prints.",
                   error.what()));
    }
    servers->set_state(settings.state);
    const std::string origin = servers->origin();
    // Programs wait for the first line, and may then close the pipe. So all lines are written at once.
    std::cout << "To play on these servers, start the game with --server " << origin.substr(origin.rfind('/') + 1)
              << '\n'
              << Hints(settings.servers, servers->hasAccounts()) << std::flush;
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
}

}  // namespace
}  // namespace hc::standin

int main(int count, char** arguments) {
    return hc::RunProgram(count, arguments, hc::standin::kUsage, hc::standin::Serve);
}
