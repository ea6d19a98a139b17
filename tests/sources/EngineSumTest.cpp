// Tests headless/engine-sum. If it counted comments, friends couldn't play together after one was reworded. If it
// missed a change of the code, they would begin a match and then compute it differently.
#include <gtest/gtest.h>

#include <cstdlib>

#include "base/Files.h"
#include "base/Text.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

std::string SumOf(const std::string& source) {
    const TemporaryFolder folder;
    WriteFile(folder / "Shot.cpp", source);
    const std::string command =
        "cd '" + folder.path().string() + "' && '" PROJECT_FOLDER "/headless/engine-sum' Shot.cpp >sum";
    EXPECT_EQ(std::system(command.c_str()), 0);
    return ReadFile(folder / "sum").value_or("");
}

TEST(EngineSum, CountsCodeButNoComments) {
    constexpr const char* kSource = R"(
// Where shots come from.
const char* site = "see http://here";
if (mark == '"') rate = 5;  // of "a hundred"
)";
    const struct {
        const char* before;
        const char* after;
        bool isSame;
    } cases[] = {
        {"Where shots come from.", "The origin of \"shots\", it's said.", true},
        {"// Where shots come from.\n", "", true},
        {"  // of \"a hundred\"", "", true},
        {"if (", "\n    \nif (", true},
        {"rate = 5", "rate = 6", false},
        {"http://here", "http://there", false},
        {"see http", "see  http", false},
        {"'\"'", "'/'", false},
    };
    const std::string sum = SumOf(kSource);
    EXPECT_GT(sum.size(), 1u);
    for (const auto& c : cases) EXPECT_EQ(SumOf(ReplaceAll(kSource, c.before, c.after)) == sum, c.isSame) << c.after;
}

}  // namespace
}  // namespace hc
