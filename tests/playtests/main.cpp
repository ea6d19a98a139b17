// Playtests are tests of the whole client (tests/rig/TestClient.h). Each is a suite with a short name, and has one or
// several cases.
#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>

#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Run reads the options with its own chain of comparisons, so an option that is added or renamed
// there has to be changed here too.
constexpr const char* kUsage = R"(Usage: playtest NAME[.CASE] [OPTION...]
       playtest --list [NAME]
Plays the whole game as a test, without a window, and prints what happens.

  --list               lists all playtests, or the cases of one
  --seed N             uses other random numbers
  --faults N           makes the servers delay messages and change their order, at random with this seed
  --first-frames       also fails if something is drawn before it is ready
  --plain              uses content without what only this repository's content has (tests/plain)
  --flashes            also fails if something is shown for a few frames only
  --images             also fails if a window would still show an old image
  --pictures FOLDER    saves the playtest's pictures in this folder
  --log                also prints the whole log
)";

// Reads GoogleTest's own register, which the TEST macros fill before main starts. Names have the
// form SUITE.CASE, as in GoogleTest's filters, and the cases of a suite follow each other.
std::vector<std::string> CaseNames() {
    std::vector<std::string> names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            names.push_back(Format("{0}.{1}", suite.name(), suite.GetTestInfo(t)->name()));
        }
    }
    return names;
}

// Prints the suites, or the cases of `suite`.
void List(std::string_view suite) {
    // This points into the strings of `names`, which therefore has to stay alive during the whole
    // loop.
    std::string_view last;
    const std::vector<std::string> names = CaseNames();
    for (const std::string_view name : names) {
        const size_t dot = name.find('.');
        const std::string_view current = name.substr(0, dot);
        // Comparing with the previous name is enough, because a suite's cases are adjacent:
        // welcome.A, welcome.B, widgets.C gives welcome and widgets.
        if (suite.empty() && current != last) std::cout << current << '\n';
        if (current == suite) std::cout << name.substr(dot + 1) << '\n';
        last = current;
    }
}

// Looks the name up first, since a filter that matches nothing would by default count as a
// success. If several names are given, the last one replaces the others.
void Choose(std::string_view wanted) {
    for (const std::string& name : CaseNames()) {
        // The dot makes sure that only a whole suite name matches: "wel" doesn't select "welcome".
        if (name != wanted && !name.starts_with(Format("{0}.", wanted))) continue;
        // The colon separates two patterns. For "welcome" the filter is "welcome:welcome.*", where
        // the first part serves a full case name and the second a suite.
        GTEST_FLAG_SET(filter, Format("{0}:{0}.*", wanted));
        playtestSettings().printsTold = true;
        return;
    }
    throw ArgumentError(Format("There is no playtest '{0}'. --list shows all.", wanted));
}

int Run(CommandLine& line) {
    PlaytestSettings& settings = playtestSettings();
    while (line.HasMore()) {
        if (line.Take("--list")) {
            // Whatever follows the optional suite name isn't read, and no playtest runs.
            List(line.HasMore() ? line.Text() : "");
            return 0;
        } else if (line.Take("--seed")) {
            settings.seed = line.Number(1, 100'000'000);
        } else if (line.Take("--faults")) {
            settings.faultSeed = line.Number(1, 100'000'000);
        } else if (line.Take("--first-frames")) {
            settings.checksFirstFrames = true;
        } else if (line.Take("--plain")) {
            // The path starts from the program's folder, so the working directory doesn't matter.
            // A value that is already set is overwritten.
            setenv("HC_DATA", (ProgramFolder() / "../plain").c_str(), 1);
        } else if (line.Take("--flashes")) {
            settings.checksFlashes = true;
        } else if (line.Take("--images")) {
            settings.checksImages = true;
        } else if (line.Take("--pictures")) {
            settings.pictures = line.Text();
        } else if (line.Take("--log")) {
            settings.printsLog = true;
        } else {
            Choose(line.Text());
        }
    }
    // ctest passes --gtest_filter instead of a name, also when it lists the playtests.
    if (GTEST_FLAG_GET(filter) == "*") throw ArgumentError("Which playtest? --list shows all.");
    // The result is 0 only if no playtest failed.
    return RUN_ALL_TESTS();
}

}  // namespace
}  // namespace hc

int main(int count, char** arguments) {
    // GoogleTest would answer --help with its own page.
    if (count != 2 || std::string_view(arguments[1]) != "--help") testing::InitGoogleTest(&count, arguments);
    // InitGoogleTest has removed its own flags from the arguments and lowered the count, so Run
    // doesn't mistake them for a playtest's name.
    return hc::RunProgram(count, arguments, hc::kUsage, hc::Run);
}
