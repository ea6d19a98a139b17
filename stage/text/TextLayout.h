// Breaks a text into lines and positions its characters. It only measures, so it needs no screen. Marks in the text set
// colours: "[FFAE00]gold[-] as before".
//
// Chinese text may break between any two characters. But no line begins with a closing mark, and a last line of one to
// three characters gets more from the line above. Other scripts break at spaces, hyphens and slashes.
//
// Fonts draw a Chinese mark in a whole square. Here a bracket or quotation mark takes only the width of its outline, so
// it also suits English words. Other marks lose the empty right half of theirs at the end of a line, and before a
// closing mark.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/text/Font.h"

namespace hc {

struct TextStyle {
    const Font* font = nullptr;
    float size = 24;
    FontStyle fontStyle = FontStyle::Normal;
    Vector2 spacing;       // added between characters, and between lines
    int mostLines = 0;     // 0: any number
    bool hasMarks = true;  // whether "[FFAE00]" sets a colour; false for text that players have typed

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

class TextLayout {
public:
    struct Glyph {
        const Font* font;
        char32_t character;  // 0 for a line break, and for the end of the text
        size_t offset;       // byte offset of the character in the text
        float x = 0;         // from the beginning of the line; a text field's caret stands here
        float advance = 0;   // from here to the next character's x
        float width = 0;     // replaces the advance at the end of a line
        float shift = 0;     // from x to the position of the pen
        bool canBeginLine = false;
        std::optional<Colour32> colour = {};  // set by a mark such as "[FFAE00]"
    };
    struct Line {
        size_t firstGlyph;
        size_t glyphCount;
        float width;  // without trailing spaces
    };

    // A `widthLimit` of 0 means no limit.
    TextLayout(std::string_view text, const TextStyle& style, float widthLimit);
    // Tries narrower lines, as long as there are no more of them and no word is broken. Avoids a last line that is a
    // single English word, or that follows a hyphen. Then prefers the lines of which the most end with a phrase, and
    // among these the widest.
    void BreakAtPhrases();

    const std::vector<Glyph>& glyphs() const { return m_glyphs; }
    const std::vector<Line>& lines() const { return m_lines; }
    Vector2 size() const { return m_size; }
    float lineStep() const { return m_lineStep; }  // from one baseline to the next
    bool isCut() const { return m_isCut; }         // the text was too long, so it ends with "..."
    bool hasBrokenWord() const { return m_hasBrokenWord; }

private:
    void ReadGlyphs(std::string_view text, const TextStyle& style);
    void BreakLines(float widthLimit);
    void AvoidOrphans(float widthLimit);
    float WidthOf(const Line& line) const;
    void MeasureLines();
    size_t CountPhraseEnds() const;
    bool EndsWithLoneWord() const;
    void Cut(const TextStyle& style, float widthLimit);

    std::vector<Glyph> m_glyphs;
    std::vector<Line> m_lines;
    Vector2 m_size;
    float m_widest = 0;  // what the widest line needs; with a lower limit, the text breaks elsewhere
    float m_lineStep = 0;
    bool m_isCut = false;
    bool m_hasBrokenWord = false;
};

}  // namespace hc
