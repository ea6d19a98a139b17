// Checks the game's content: reads every table as the game does, then looks at what play relies on. Says what is
// wrong by file, line and column, and fails when anything is.
#include <cstdio>
#include <exception>
#include <string_view>

#include "base/ParseNumber.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"
#include "tools/datacheck/checks/RoleSheet.h"

namespace {

using namespace hc;
using namespace hc::datacheck;

void Print(std::string_view line) {
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fputc('\n', stdout);
}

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

int CheckFolder(const std::filesystem::path& folder) {
    Content content(folder);
    const std::vector<LoadedFile> files = content.Load();
    PrintFiles(files, content.report);
    CheckEverything(content);
    if (content.report.problems.empty()) {
        Print("All is well.");
        return 0;
    }
    Print("");
    for (const Problem& problem : content.report.problems) Print(problem.ToString());
    Print(Format("{0} problems.", content.report.problems.size()));
    return 1;
}

int ShowRole(std::string_view id, const std::filesystem::path& folder) {
    const auto number = ParseNumber<uint32_t>(id);
    Content content(folder);
    content.Load();
    const std::string sheet = number ? RoleSheet(*number) : "";
    Print(sheet.empty() ? Format("There is no player {0}.", id) : sheet);
    return sheet.empty() ? 1 : 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc >= 3 && std::string_view(argv[1]) == "role") {
            return ShowRole(argv[2], argc > 3 ? argv[3] : DataFolder::DefaultFolder());
        }
        return CheckFolder(argc > 1 ? argv[1] : DataFolder::DefaultFolder());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "datacheck: %s\n", error.what());
        return 2;
    }
}
