// Every refusal needs a text. Otherwise the player reads the bare name of its code.
#include <gtest/gtest.h>

#include <cctype>
#include <set>
#include <utility>

#include "base/Files.h"
#include "client/common/Texts.h"
#include "tests/rig/TestClient.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc {
namespace {

using enum msg::ErrorID;

// Cuts the source of each visible .cpp file under standin into words of letters, digits and
// underscores, and keeps those that name an error code. Nothing is parsed, so a name inside a
// comment counts as well.
std::set<msg::ErrorID> CodesInStandIns() {
    std::set<msg::ErrorID> codes;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/standin")) {
        if (entry.path().extension() != ".cpp" || IsHidden(entry)) continue;
        std::string word;
        const std::string source = ReadFile(entry.path()).value();
        // The letters are unsigned because std::isalnum is undefined for negative values, which a
        // plain char may have in text beyond ASCII.
        for (const unsigned char letter : source) {
            if (std::isalnum(letter) || letter == '_') {
                word += static_cast<char>(letter);
            } else if (const auto code = EnumValue<msg::ErrorID>(std::exchange(word, {}))) {
                codes.insert(*code);
            }
        }
    }
    return codes;
}

TEST(refusals, StandInErrorCodesHaveTextsInBothLanguages) {
    std::set<msg::ErrorID> codes = CodesInStandIns();
    // Proves that the search has found something. With an empty set, the loops below would pass
    // without looking at a single text.
    ASSERT_TRUE(codes.contains(LOGIN_WRONG_PASSWORD));
    // These codes are no refusals, or the session has its own texts for them.
    for (const auto code : {SUCCESS, MATCH_LOSE, GAME_NEXT_CONTINUE, LOGIN_GAME_OVER, INVITE_OUT_DUE,
                            MATCH_CHECK_DATA_INVALID, MATCH_CLIENT_VERSION_INVALID}) {
        codes.erase(code);
    }
    for (const char* language : {"en", "cn"}) {
        TestClient client({.language = language, .firstScene = "Startup"});
        client.RunUntilShown("FBLogin");
        for (const msg::ErrorID code : codes) {
            const std::string text = CommonFunction::GetErrorMessage(code);
            // An underscore gives away a bare name, such as LOGIN_WRONG_PASSWORD.
            EXPECT_EQ(text.find('_'), text.npos) << language << ": " << text;
        }
    }
}

}  // namespace
}  // namespace hc
