/*
 * Tests how the client finds its texts, from reading a language file to error messages and
 * fallbacks, and how it masks words and converts small values. OneTable feeds a language table
 * through ConfigManager, which the lookups in CommonFunction then use. It has to stay alive during
 * these lookups, because its destructor destroys the singletons. The device's language must be set
 * before it is created, since that decides which file is requested.
 */
#include "client/common/Texts.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Errors.h"
#include "client/common/DirtyWordFilter.h"
#include "client/common/GameLanguageTextManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/ids/ErrorID.h"
#include "stage/device/Device.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

// Supplies the same text for every table file.
class OneTable : public ConfigManager::ICustomizer {
public:
    // Parses at once, so the texts can be looked up as soon as the object exists.
    explicit OneTable(std::string text) : m_text(std::move(text)) {
        ConfigManager::Instance().Initialize(*this);
        ConfigManager::Instance().ParseGroupSync(EnumConfigGroup::Pre);
    }
    ~OneTable() override { DestroySingletons(); }

    void StartCoroutine(Routine) override {}
    void RegisterConfigs(ConfigManager& manager) override {
        manager.RegisterConfig<LanguageConfig>(EnumConfigGroup::Pre);
    }
    void OnComplete() override {}
    // Notes the name before returning, so a test can see which file was requested last.
    ConfigContent LoadText(const std::string& name) override { return asked = name, ConfigContent{m_text, ""}; }
    ConfigContent LoadBytes(const std::string&) override { return {}; }
    void Clear() override {}

    std::string asked;

private:
    std::string m_text;
};

TEST(TextsTest, LanguageFileTextIsReadFromCorrectColumn) {
    // The first row of a key wins, unless "#" in the switch column turns it off. In the third case
    // the last column is the empty switch: the key is found there with an empty text, which
    // differs from the second case, where the key isn't found and is itself returned.
    const struct {
        const char* file;
        const char* last;
        const char* info;
    } cases[] = {
        {"name\tinfo\r\nK\tfirst\r\nK\tsecond\r\n", "first", "first"},
        {"name\tinfo\nK\ttext\n", "K", "K"},  // a line feed alone doesn't end a line
        {"name\tinfo\tswitch\r\nK\ttext\t\r\n", "", "text"},
        {"name\tswitch\tinfo\r\nK\t#\toff\r\n\r\nK\t\ton", "on", "on"},
        // An empty column title is dropped, so the titles after it move one column to the left.
        {"\tname\tinfo\r\nK\ttext\tbeyond\r\n", "text", "text"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(TextOrKey(ReadLanguageTexts(c.file, TextColumn::Last), "K"), c.last) << c.file;
        EXPECT_EQ(TextOrKey(ReadLanguageTexts(c.file, TextColumn::Info), "K"), c.info) << c.file;
    }
}

TEST(TextsTest, VersionCheckTextsOverrideTableUntilUnloaded) {
    Device::Instance().set_language("zh-TW");
    // The table holds a backslash followed by an n, which the lookup turns into a line feed.
    const OneTable table("name\tinfo\r\nHELLO\tfrom the\\ntable\r\n");
    EXPECT_EQ(table.asked, "conststring_cn");
    GameLanguageTextManager::Instance().load("name\tinfo\r\nHELLO\tearly\r\n");
    EXPECT_EQ(CommonFunction::GetLanguageTextString("HELLO"), "early");
    // GetConstString ignores the loaded texts and goes straight to the table.
    EXPECT_EQ(CommonFunction::GetConstString("HELLO"), "from the\ntable");
    GameLanguageTextManager::Instance().unload();
    EXPECT_EQ(CommonFunction::GetLanguageTextString("HELLO"), "from the\ntable");
}

TEST(TextsTest, ErrorMessageUsesFixedKeyNameOrNumber) {
    const OneTable table(
        "name\tinfo\r\nROOM_FULL2\tFull.\r\nROOM_FULL\twrong\r\nSUCCESS\tAll is well ({0}).\r\n"
        "LOGIN_EMPTY_CDKEY\tNo key.\r\nERROR_WITH_CODE\tNo luck ({0}).\r\n");
    // This code has a fixed key, ROOM_FULL2, which takes precedence over the row with its own
    // name.
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::ROOM_FULL), "Full.");
    // A text found by the code's name gets that name for {0}, while the general text
    // ERROR_WITH_CODE gets the number.
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::SUCCESS), "All is well (SUCCESS).");
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID{109}), "No key.");
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::FAILED), "No luck (1).");
    EXPECT_EQ(CommonFunction::GetErrorMessage(static_cast<msg::ErrorID>(77777)), "No luck (77777).");
}

// Some scripts look up a text in every frame.
TEST(TextsTest, ErrorCodeIsLoggedWheneverAPlayerReadsItAnew) {
    const OneTable table("name\tinfo\r\n");
    // Time passes only through Advance, so 100 frames are exactly 3 seconds, however fast the test
    // runs.
    ManualClock clock;
    LogRecorder log;
    const auto lookUp = [&](int code, int frames) {
        for (int i = 0; i < frames; ++i) {
            CommonFunction::GetErrorMessage(msg::ErrorID{code});
            clock.Advance(0.03);
        }
        return log.Take();
    };
    using Texts = std::vector<std::string>;
    const Texts notFound = {"log: The text for result 200 is looked up: NOT_FIND_PLAYER (0 is SUCCESS)."};
    EXPECT_EQ(lookUp(200, 100), notFound);
    EXPECT_EQ(lookUp(77777, 1), Texts{"log: The text for result 77777 is looked up: unknown here (0 is SUCCESS)."});
    // The code for success is never logged here, though it is looked up as often as the first one.
    EXPECT_EQ(lookUp(0, 100), Texts{});
    // The last lookup of 200 was 3.06 seconds ago, so this counts as a new reading and is logged
    // again.
    EXPECT_EQ(lookUp(200, 1), notFound);
}

TEST(TextsTest, ErrorMessageRequestedBeforeTextsLoadIsFoundLater) {
    // Without a table the name of the code is returned. That answer must not be kept, or the
    // table's text below would never show.
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::NOT_ENOUGH_DIAMOND), "NOT_ENOUGH_DIAMOND");
    const OneTable table("name\tinfo\r\nNOT_ENOUGH_DIAMOND\tToo few diamonds.\r\n");
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::NOT_ENOUGH_DIAMOND), "Too few diamonds.");
    // This table has neither a text for FAILED, nor the general text for errors.
    EXPECT_EQ(CommonFunction::GetErrorMessage(msg::ErrorID::FAILED),
              "That didn't work (code 1). Please try again later.");
}

// A server's table of texts may lack what only this client shows.
TEST(TextsTest, OnlyTextsOfThisClientHaveAFallback) {
    const OneTable table("name\tinfo\r\nLOGIN_GUEST\tVisitor\r\n");
    EXPECT_EQ(CommonFunction::GetConstString("LOGIN_GUEST"), "Visitor");
    EXPECT_EQ(CommonFunction::GetConstString("LOGIN_AS_GUEST"), "Continue as guest");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_COMMAND_Shoot"), "Shoot");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_NOT_PLAYABLE"),
              "This match can't be played here.\nThe game may need an update.");
    // Neither the table nor the client has a text for this key, so the key itself is returned.
    EXPECT_EQ(CommonFunction::GetConstString("BUTTON_OK"), "BUTTON_OK");
}

TEST(TextsTest, ForbiddenWordsAreMasked) {
    const struct {
        std::vector<std::string> words;
        const char* text;
        const char* masked;
    } cases[] = {
        {{"ab", "abc"}, "abcd", "**cd"}, {{"abc", "ab"}, "abcd", "***d"}, {{"a.b"}, "a.b axb", "*** axb"},
        {{"bad"}, "BAD bad", "BAD ***"}, {{"aa"}, "aaa", "**a"},          {{"混蛋", "x😀"}, "你混蛋 x😀", "你** ***"},
        {{}, "anything", "anything"},
    };
    for (const auto& c : cases) {
        DirtyWordFilter filter;
        filter.load(c.words);
        // Where two words start at the same place, the one earlier in the list wins: "ab" before
        // "abc" masks only two letters. The dot is an ordinary character, case matters, and there
        // is one asterisk per character, not per byte.
        EXPECT_EQ(filter.DirtyWordErases(c.text), c.masked);
        EXPECT_TRUE(filter.ContainDirtyWord(c.text));
        // With no words loaded, ContainDirtyWord returns true even for "fine", although
        // DirtyWordErases then masks nothing.
        EXPECT_EQ(filter.ContainDirtyWord("fine"), c.words.empty());
    }
}

TEST(TextsTest, SmallConversions) {
    using namespace CommonFunction;
    // The lowest digit comes first, and the second argument is the least number of digits, filled
    // up with zeros.
    EXPECT_EQ(GetDigits(7, 3), (std::vector<uint32_t>{7, 0, 0}));
    EXPECT_EQ(GetDigits(120, 0), (std::vector<uint32_t>{0, 2, 1}));
    // Carriage return and line feed each end a line, which leaves an empty one between them.
    EXPECT_EQ(SplitLines("a\r\nb"), (std::vector<std::string>{"a", "", "b"}));
    EXPECT_EQ(GetQualityString("blue_Plus") + GetQualitySymbolString("blue_Plus"), "BLUEplus");
    EXPECT_THROW(GetQualityString("red"), RangeError);
    for (const char* good : {"a.b-c@mail.example.org", "a@[10.0.0.1]", "ann+ball@example.org", "ann@example.online",
                             "o'neil@example.org"}) {
        EXPECT_TRUE(isEmail(good)) << good;
    }
    // The length matters: a matcher that recurses for each character could exhaust the stack on a
    // million letters.
    EXPECT_FALSE(isEmail("a@b") || isEmail(std::string(1'000'000, 'a')));
    EXPECT_EQ(GameUtils::String2Vector3("1.5,2,3", ','), (Vector3{1.5f, 2, 3}));
    // A wrong number of parts gives the zero vector, whereas a part that isn't a number throws.
    EXPECT_EQ(GameUtils::String2Vector3("1.5,2", ','), Vector3::zero);
    EXPECT_THROW(GameUtils::String2IntList("1,x", ','), FormatError);
    EXPECT_EQ(GameUtils::Vector22String({1, 2.5f}, ','), "1.000,2.500");
}

}  // namespace
}  // namespace hc
