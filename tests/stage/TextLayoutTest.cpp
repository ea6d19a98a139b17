// Tests the layout of texts: line breaks, colours, and the characters in the glyph atlas.
#include <gtest/gtest.h>

#include "stage/text/GlyphAtlas.h"
#include "stage/text/TextLayout.h"
#include "stage/text/Utf8.h"

namespace hc {
namespace {

class TextTest : public testing::Test {
protected:
    TextTest() {
        Fonts::Instance().AddFolder(TEST_FONTS);
        style.font = &Fonts::Instance().Find("Text");
        style.size = 20;
    }

    // Returns the characters in their order, with "|" between lines.
    std::string Lines(std::string_view text, float width, bool isAtPhrases = false) const {
        TextLayout layout(text, style, width);
        if (isAtPhrases) layout.BreakAtPhrases();
        std::string lines;
        for (const TextLayout::Line& line : layout.lines()) {
            if (!lines.empty()) lines += '|';
            for (size_t i = 0; i < line.glyphCount; ++i) {
                const char32_t character = layout.glyphs()[line.firstGlyph + i].character;
                if (character != 0) AppendCharacter(lines, character);
            }
        }
        return lines;
    }

    TextStyle style;
};

TEST_F(TextTest, LinesBreakByEnglishAndChineseRules) {
    struct Case {
        const char* text;
        float width;
        const char* lines;
    };
    const Case cases[] = {
        {"pass the ball", 0, "pass the ball"},
        {"pass the ball", 90, "pass the |ball"},
        {"pass\n\nthe ball", 90, "pass||the ball"},
        {"incomprehensible", 90, "incompre|hensible"},
        {"/home/ana/pictures", 120, "/home/ana/|pictures"},
        {"won 12/30", 70, "won |12/30"},
        // Each character is 20 wide. No line may begin with the comma, or end with the opening bracket.
        {"三分球命中", 61, "三分球|命中"},
        {"三分球，命中", 61, "三分|球，命|中"},
        {"三分（命中", 61, "三分|（命中"},
        // A last line of at most three characters or marks is lengthened if possible: by the rest of the phrase or, if
        // that is too long, by two more characters.
        {"抢到球以后先卡位，再起跳吧。", 241, "抢到球以后先卡位，|再起跳吧。"},
        {"别人还在喘气他已经起飞。", 201, "别人还在喘气他已|经起飞。"},
        {"[FF0000]red[-] [12] [nothing]", 0, "red [12] [nothing]"},
    };
    for (const Case& one : cases) EXPECT_EQ(Lines(one.text, one.width), one.lines);

    style.mostLines = 1;
    EXPECT_EQ(Lines("pass the ball now", 100), "pass the...");
}

TEST_F(TextTest, LinesEndWithPhrasesIfTheirNumberStays) {
    struct Case {
        const char* text;
        float width;
        const char* lines;
    };
    const Case cases[] = {
        {"Your session has expired. Please log in again.", 380, "Your session has expired. |Please log in again."},
        {"He often says \"No.\" Ask again.", 260, "He often says \"No.\" |Ask again."},
        // Nothing but the last line could end with a phrase. So only a single word gets company.
        {"Three in a crowd are easy to guard.", 300, "Three in a crowd are easy |to guard."},
        {"Three in a crowd are easy to guard.", 260, "Three in a crowd are easy |to guard."},
        {"It counts two from behind the three-point line.", 400, "It counts two from behind the |three-point line."},
        {"有她在，谁的投篮都悬。守在对手和篮筐之间。", 350, "有她在，谁的投篮都悬。|守在对手和篮筐之间。"},
        // Narrower lines would only tear other words apart.
        {"抢到球以后先卡位再起跳就能拿到篮板", 241, "抢到球以后先卡位再起跳就|能拿到篮板"},
        // Here they would need a third line, or a broken word.
        {"Wait. Incomprehensible things happen.", 250, "Wait. Incomprehensible |things happen."},
        {"a\nb", 100, "a|b"},
    };
    for (const Case& one : cases) EXPECT_EQ(Lines(one.text, one.width, true), one.lines);
}

// A Chinese character is as wide as the font is high.
TEST_F(TextTest, MarksTakeOnlyTheRoomTheyNeed) {
    const std::pair<const char*, double> widths[] = {
        {"好，", 1.5}, {"好，好", 3},   {"好！”", 2},    {"（好）", 2},   {"“好”", 2},    {"好……", 3},
        {"好——", 3},   {"好：“好”", 4}, {"Don’t", 2.45}, {"Don't", 2.45}, {"100％", 2.7},
    };
    for (const auto& [text, width] : widths) {
        EXPECT_NEAR(TextLayout(text, style, 0).size().x, width * style.size, 0.1 * style.size) << text;
    }
}

TEST_F(TextTest, ColourCodesApplyToEnclosedText) {
    const TextLayout layout("a[FF0000]b[00FF0080]c[-]d[-]e[-]f", style, 0);
    const std::optional<Colour32> red = Colour32(255, 0, 0, 255);
    const std::optional<Colour32> green = Colour32(0, 255, 0, 128);
    const std::optional<Colour32> expected[] = {{}, red, green, red, {}, {}};
    for (size_t i = 0; i < std::size(expected); ++i) EXPECT_EQ(layout.glyphs()[i].colour, expected[i]) << i;
}

TEST_F(TextTest, InvalidUtf8BecomesReplacementCharacters) {
    const std::string_view broken = "a\xE4\xB8 \xFF\xF0\x9F\x8F\x80\xE4";
    std::u32string read;
    for (size_t offset = 0; offset < broken.size();) read += ReadCharacter(broken, offset);
    EXPECT_EQ(read, U"a\uFFFD\uFFFD \uFFFD\U0001F3C0\uFFFD");

    // Forms that are longer than necessary, a surrogate, and a number above U+10FFFF.
    for (const std::string_view wrong :
         {"\xC0\xAF", "\xE0\x80\xAF", "\xF0\x80\x80\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80"}) {
        for (size_t offset = 0; offset < wrong.size();) EXPECT_EQ(ReadCharacter(wrong, offset), 0xFFFD) << offset;
    }
}

TEST_F(TextTest, FullGlyphAtlasIsClearedBetweenFrames) {
    GlyphAtlas& pages = GlyphAtlas::Instance();
    const uint32_t before = pages.generation(1);
    const Texture* const first = pages.Get({style.font, U'球', FontStyle::Normal, 40, 0}).page;
    ASSERT_NE(first, nullptr);
    EXPECT_EQ(pages.Get({style.font, U'球', FontStyle::Normal, 40, 0}).page, first);
    for (char32_t c = 0x4E00; c < 0x4E00 + 400; ++c) pages.Get({style.font, c, FontStyle::Normal, 120, 0});
    EXPECT_EQ(pages.generation(1), before);  // the pages are full, but this frame still needs them
    EXPECT_EQ(pages.generation(2), before + 1);
    EXPECT_NE(pages.Get({style.font, U'球', FontStyle::Normal, 40, 0}).page, nullptr);
    GlyphAtlas::Destroy();
}

}  // namespace
}  // namespace hc
