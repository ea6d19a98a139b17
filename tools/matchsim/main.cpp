// Plays matches between two computer teams, without a window. The program prints statistics and the engine's speed, or
// describes one match in words. It can also test the engine: then it plays each match twice, with random input, and
// reports errors and differences.
#include <poll.h>
#include <sys/wait.h>
#include <termios.h>
#include <unistd.h>

#include <cstdio>
#include <ctime>
#include <optional>

#include "base/Errors.h"
#include "headless/DataFolder.h"
#include "headless/MatchFuzzer.h"
#include "headless/PlayByPlay.h"
#include "headless/allocations/AllocationCounter.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "tools/matchsim/Options.h"
#include "tools/matchsim/Person.h"
#include "tools/matchsim/Scorekeeper.h"

namespace {

using namespace hc;
using namespace hc::matchsim;

// Time in which this process waits or sleeps isn't included. Each worker process has its own
// clock, so the sum over the workers can exceed the time that passes for the user.
double CpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// A match, with a simulated person if its mode needs one.
class Game : public HeadlessMatch {
public:
    explicit Game(const MatchSetup& setup) : HeadlessMatch(setup) {
        // Person takes references to the players of match(), which the base class has already
        // built at this point.
        if (setup.home.driver != MatchSetup::Side::Driver::Computer) m_person.emplace(match(), setup.seed);
    }

    void PlayNext() { PlayTurn(Inputs()); }
    void PlayAll(Scorekeeper* keeper = nullptr) {
        // The keeper looks at the match before the person decides about his next input.
        PlayToEnd([this, keeper] {
            if (keeper) keeper->AfterTurn();
            return Inputs();
        });
    }

private:
    // Advances the person by one turn, so it must be called once per turn. The span points to
    // m_input, which is a member because a local variable would be gone when the caller reads it.
    // Without a person, the span is empty.
    std::span<const TurnInput> Inputs() {
        if (!m_person) return {};
        m_input = m_person->Decide();
        return {&m_input, 1};
    }

    std::optional<Person> m_person;
    TurnInput m_input;
};

void PrintLine(const std::string& line) {
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fputc('\n', stdout);
}

std::string PlayOne(const MatchSetup& setup, ErrorCounter& log, Totals& totals) {
    // The log and the totals run on from match to match, so the numbers of this match are
    // differences between before and after.
    const int errorsBefore = log.errors;
    const auto standstills = [&totals] { return totals.stats[static_cast<size_t>(Stat::standstills)]; };
    const auto standstillsBefore = standstills();
    const double begin = CpuSeconds();
    Game game(setup);
    PlayByPlay heard(game.match());
    Scorekeeper keeper(game.match(), totals);
    // Taken after the match and its listeners are set up, so only allocations during play count.
    // The processor time, in contrast, includes the setup.
    const uint64_t allocationsBefore = AllocationCount();
    game.PlayAll(&keeper);
    totals.allocations += AllocationCount() - allocationsBefore;
    totals.seconds += CpuSeconds() - begin;
    totals.turns += static_cast<uint64_t>(game.turns());
    keeper.AfterMatch();
    // PlayByPlay hears these two, and the Scorekeeper doesn't count them.
    totals.Count(Stat::passes, heard.passes);
    totals.Count(Stat::shot_clock_violations, heard.shotClockViolations);
    totals.errors += static_cast<uint64_t>(log.errors - errorsBefore);
    ++totals.matches;
    return Format(R"({{"seed":{0},"mode":"{1}","turns":{2},"state":"{3}","home":{4},"away":{5},"digest":"{6:x16}",)"
                  R"("errors":{7},"standstills":{8}}})",
                  setup.seed, EnumText(setup.type), game.turns(), EnumText(game.match().curState()),
                  game.match().m_homeScore(), game.match().m_awayScore(), game.digest(), log.errors - errorsBefore,
                  standstills() - standstillsBefore);
}

// The seed is all that the fuzzer gets: teams and mode of the command line have no influence here.
std::string PlayRandomly(uint32_t seed, ErrorCounter& log, Totals& totals) {
    const int errorsBefore = log.errors;
    const double begin = CpuSeconds();
    MatchFuzzer game(seed);
    game.Play();
    ++totals.matches;
    // Counts matches, not faults: a match with three faults adds one.
    if (!game.faults().empty()) ++totals.faulty;
    totals.seconds += CpuSeconds() - begin;
    totals.turns += static_cast<uint64_t>(game.turns());
    std::string faults;
    for (const std::string& fault : game.faults()) faults += (faults.empty() ? "" : " ") + fault;
    return Format(R"({{"seed":{0},"turns":{1},"digest":"{2:x16}","errors":{3},"faults":"{4}"}})", seed, game.turns(),
                  game.digest(), log.errors - errorsBefore, faults);
}

// Runs a worker process, which plays every `jobs`-th match. Writes a line for each match to `lines`. At the end, writes
// the totals of these matches to `result`, as bytes.
[[noreturn]] void Work(const Options& options, uint32_t worker, ErrorCounter& log, int lines, int result) {
    Totals totals;
    FILE* out = fdopen(lines, "w");
    MatchSetup setup = options.setup;
    // With 3 jobs and 8 matches, worker 1 plays the matches 1, 4 and 7; if the first seed is 1,
    // these have the seeds 2, 5 and 8. A worker with a number beyond the last match plays none,
    // but still sends its empty totals.
    for (uint32_t i = worker; i < options.count; i += options.jobs) {
        setup.seed = options.setup.seed + i;
        const std::string line = options.fuzz ? PlayRandomly(setup.seed, log, totals) : PlayOne(setup, log, totals);
        std::fprintf(out, "%s\n", line.c_str());
        // A stream to a pipe keeps its text until the buffer is full. Flushing lets the parent
        // print each match as soon as it is over.
        std::fflush(out);
    }
    std::fclose(out);
    // The parent reads this only after all lines. That doesn't block the worker, because the few
    // hundred bytes fit into the pipe.
    const bool isWritten = write(result, &totals, sizeof totals) == static_cast<ssize_t>(sizeof totals);
    // Unlike exit(), this doesn't flush the output buffers that were copied from the parent by
    // fork(), whose text would otherwise appear twice.
    _exit(isWritten ? 0 : 1);
}

// Distributes the matches to worker processes, but prints them in the order of their seeds.
Totals PlayInWorkers(const Options& options, ErrorCounter& log) {
    struct Worker {
        pid_t process;
        FILE* lines;
        int result;
    };
    std::vector<Worker> workers;
    for (uint32_t i = 0; i < options.jobs; ++i) {
        int lines[2];
        int result[2];
        if (pipe(lines) != 0 || pipe(result) != 0) throw Error("Can't create pipes for the worker processes.");
        // The worker starts with a copy of everything loaded so far, including the tables and the
        // error counter. Its errors come back only through its lines and its totals.
        const pid_t process = fork();
        if (process < 0) throw Error("Can't start a worker process.");
        if (process == 0) Work(options, i, log, lines[1], result[1]);
        // The parent has to close its writing ends before the next fork. Otherwise the pipe would
        // stay open after the worker's end, and reading from a crashed worker would wait forever.
        close(lines[1]);
        close(result[1]);
        workers.push_back({process, fdopen(lines[0], "r"), result[0]});
    }
    char line[1024];
    // Each worker writes its lines in the order of its matches, so taking one line from each in
    // turn restores the overall order: with 3 jobs, from the workers 0, 1, 2, 0 and so on. If a
    // worker has died, its missing lines are skipped, and the loop below reports it.
    for (uint32_t i = 0; i < options.count; ++i) {
        if (std::fgets(line, sizeof line, workers[i % options.jobs].lines)) std::fputs(line, stdout);
    }
    Totals totals;
    for (Worker& worker : workers) {
        Totals part;
        // Waits until the worker has written its totals or has ended. In the second case, fewer
        // bytes arrive and the part isn't used.
        const bool isRead = read(worker.result, &part, sizeof part) == static_cast<ssize_t>(sizeof part);
        int status = 0;
        waitpid(worker.process, &status, 0);
        std::fclose(worker.lines);
        close(worker.result);
        if (!isRead || status != 0) throw Error("A worker process has crashed.");
        totals.Add(part);
    }
    return totals;
}

void TellOne(const MatchSetup& setup) {
    Game game(setup);
    PlayByPlay teller(game.match(), PrintLine);
    game.PlayAll();
}

// Reads single keys. While a KeyReader exists, the terminal passes on each key without waiting for Enter, and doesn't
// show it.
class KeyReader {
public:
    // If the input is a file or a pipe, tcgetattr() fails and no setting is touched, neither here
    // nor in the destructor.
    KeyReader() : m_isTerminal(tcgetattr(STDIN_FILENO, &m_usual) == 0) {
        if (!m_isTerminal) return;
        termios direct = m_usual;
        direct.c_lflag &= ~static_cast<tcflag_t>(ICANON | ECHO);
        tcsetattr(STDIN_FILENO, TCSANOW, &direct);
    }
    ~KeyReader() {
        if (m_isTerminal) tcsetattr(STDIN_FILENO, TCSANOW, &m_usual);
    }

    // Returns the key that is pressed within this time, or 0.
    char Wait(int milliseconds) const {
        pollfd input{STDIN_FILENO, POLLIN, 0};
        char key = 0;
        // Without a terminal, poll() gets no descriptor and simply sleeps for the whole time, so
        // the match keeps its pace. With one, a key ends the wait early.
        if (poll(&input, m_isTerminal ? 1 : 0, milliseconds) > 0 && read(STDIN_FILENO, &key, 1) != 1) key = 0;
        return key;
    }

private:
    // Must be declared before m_isTerminal, whose initializer fills it. In the other order, the
    // saved settings would be cleared again.
    termios m_usual{};
    bool m_isTerminal;
};

void WatchOne(const MatchSetup& setup) {
    PrintLine("Press Space to change the speed, or q to quit.");
    Game game(setup);
    PlayByPlay teller(game.match(), [](const std::string& line) {
        PrintLine(line);
        // Shows each line at once even if the output goes to a pipe, where it would otherwise be
        // held back.
        std::fflush(stdout);
    });
    const KeyReader keys;
    // The length of a turn serves as the wait in milliseconds after it. Fast mode divides it by
    // ten: 50 becomes 5.
    const int pace = static_cast<int>(setup.turnLength);
    bool isFast = false;
    while (!game.isOver()) {
        game.PlayNext();
        const char key = keys.Wait(isFast ? pace / 10 : pace);
        // Leaving the function destroys the KeyReader, which gives the terminal its usual settings
        // back.
        if (key == 'q') return;
        if (key == ' ') isFast = !isFast;
    }
}

// 0 is accepted without a look at the table. The check needs the loaded tables, so it can't take
// place while the options are read.
void RequireProfile(uint32_t id) {
    if (id != 0 && !ConfigManager::GetConfig<AIConfig>()->configs.Contains(id))
        throw ArgumentError(Format("The table AI has no row {0}.", id));
}

int Run(Options options) {
    DataFolder data;
    data.LoadAll();
    RequireProfile(options.setup.home.AIID);
    RequireProfile(options.setup.away.AIID);
    options.setup.ChooseGameMode(options.level);
    // If both options are given, --log wins. Neither of them collects statistics, so the error
    // counter is set up only afterwards.
    if (options.log || options.watch) {
        (options.log ? TellOne : WatchOne)(options.setup);
        return 0;
    }
    ErrorCounter log;
    // Has to happen before the workers are forked, so that each of them counts errors in its own
    // copy.
    Debug::set_logger(&log);
    Totals totals;
    if (options.jobs > 1) {
        totals = PlayInWorkers(options, log);
    } else {
        MatchSetup setup = options.setup;
        // The seed grows with the match number, as in Work(), so a match has the same seed for any
        // number of jobs.
        for (uint32_t i = 0; i < options.count; ++i, ++setup.seed) {
            PrintLine(options.fuzz ? PlayRandomly(setup.seed, log, totals) : PlayOne(setup, log, totals));
        }
    }
    if (options.fuzz) {
        PrintLine(Format(R"({{"matches":{0},"turns":{1},"faulty":{2}}})", totals.matches, totals.turns, totals.faulty));
        // The exit code lets a script notice that a match was faulty.
        return totals.faulty == 0 ? 0 : 1;
    }
    PrintLine(totals.ToJson());
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    // The options are read inside the function, so an ArgumentError is thrown within RunProgram().
    return RunProgram(argc, argv, Options::USAGE, [](CommandLine& line) { return Run(Options(line)); });
}
