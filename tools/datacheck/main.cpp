// Checks the game's content. It reads every table as the game does, then checks what a match relies on, and whether
// everything exists that tables and templates name. It prints each problem with its file, line and column, and fails if
// there are any.
#include <cstdio>
#include <string_view>

#include "base/CommandLine.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"
#include "tools/datacheck/checks/RoleSheet.h"
#include "tools/datacheck/package/CheckPackage.h"

namespace {

using namespace hc;
using namespace hc::datacheck;

constexpr std::string_view kUsage = R"(Usage: datacheck [FOLDER]
       datacheck role ID [FOLDER]
Checks the game's data package, and prints each problem with its source file, line and column. Checks the texts in the
desktop's language; for the others, set LANG, such as LANG=zh_CN.UTF-8.

  role ID    prints a player's attributes instead, as the game computes them from all tables
  FOLDER     checks the data package in this folder, instead of the one that the build has made
)";

// Writes by length, since a string_view need not end with a null character.
void Print(std::string_view line) {
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fputc('\n', stdout);
}

// Prints a line for each file and then the totals. The total of errors is the size of the whole
// report, not the sum of the counts above it.
void PrintFiles(const std::vector<LoadedFile>& files, const Report& report) {
    size_t rows = 0;
    double milliseconds = 0;
    for (const LoadedFile& file : files) {
        Print(Format("{0,-7} {1,-26} {2,6} rows {3,4} errors {4,8:f2} ms", file.group, file.name, file.rows,
                     report.CountIn(file.name), file.milliseconds));
        rows += file.rows;
        milliseconds += file.milliseconds;
    }
    Print(Format("{0,-7} {1,-26} {2,6} rows {3,4} errors {4,8:f2} ms", "Total", Format("{0} files", files.size()), rows,
                 report.problems.size(), milliseconds));
}

// Prints the counts after loading but before CheckEverything, so they leave out what the later
// checks find. Returns a copy of the report, because the Content ends with this function.
Report CheckTables(const std::filesystem::path& folder) {
    Content content(folder);
    const std::vector<LoadedFile> files = content.Load();
    PrintFiles(files, content.report);
    CheckEverything(content);
    return content.report;
}

// Lets CheckPackage continue the report of the tables, so a single list holds the problems of
// both. CheckPackage also removes repeated problems, so the number printed at the end can be lower
// than the total in the table of files. The result is the exit code: 0 without problems, 1
// otherwise.
int CheckFolder(const std::filesystem::path& folder) {
    Report report = CheckTables(folder);
    CheckPackage(folder, report);
    if (report.problems.empty()) {
        Print("There are no problems.");
        return 0;
    }
    Print("");
    for (const Problem& problem : report.problems) Print(problem.ToString());
    Print(Format("Problems: {0}", report.problems.size()));
    return 1;
}

// RoleSheet gets only the id, so the tables must be loaded before the call. An empty sheet means
// that the player doesn't exist, and makes the program fail.
int ShowRole(uint32_t id, const std::filesystem::path& folder) {
    Content content(folder);
    content.Load();
    const std::string sheet = RoleSheet(id);
    Print(sheet.empty() ? Format("There is no player {0}.", id) : sheet);
    return sheet.empty() ? 1 : 0;
}

int Run(CommandLine& line) {
    // The arguments are taken from left to right, so this must come before the folder. "role 7
    // data" gives role 7 and the folder "data". The ids begin at 1, which leaves 0 to mean that no
    // role was asked for.
    const uint32_t role = line.Take("role") ? line.Number(1, UINT32_MAX) : 0;
    const std::filesystem::path folder = line.HasMore() ? line.Text() : DataFolder::DefaultFolder();
    line.End();
    return role != 0 ? ShowRole(role, folder) : CheckFolder(folder);
}

}  // namespace

int main(int count, char** arguments) {
    return RunProgram(count, arguments, kUsage, Run);
}
