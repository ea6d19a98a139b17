// Breaks a text into lines and places its characters: pure measuring, without a screen. Colours are marked within the
// text: "[FFAE00]gold[-] as before". Chinese breaks between any two characters, though no line begins with a closing
// mark, and the last one is no lone character; other scripts break at spaces.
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
    bool hasMarks = true;  // off for what players have typed

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

class TextLayout {
public:
    struct Glyph {
        const Font* font;
        char32_t character;  // 0 for the line break or the end that stands here
        size_t offset;       // of its first byte in the text
        float x;             // of the pen, from the line's beginning
        float advance;
        std::optional<Colour32> colour;  // as marked
    };
    struct Line {
        size_t firstGlyph;
        size_t glyphCount;
        float width;  // without spaces at its end
    };

    // 0 for a width without limit.
    TextLayout(std::string_view text, const TextStyle& style, float widthLimit);

    const std::vector<Glyph>& glyphs() const { return m_glyphs; }
    const std::vector<Line>& lines() const { return m_lines; }
    Vector2 size() const { return m_size; }
    float lineStep() const { return m_lineStep; }  // from one baseline to the next
    bool isCut() const { return m_isCut; }         // there was more than its lines can hold: it ends with "..."
    bool hasBrokenWord() const { return m_hasBrokenWord; }

private:
    void ReadGlyphs(std::string_view text, const TextStyle& style);
    void BreakLines(const TextStyle& style, float widthLimit);
    void AddLine(size_t first, size_t end);
    void AvoidOrphans(float widthLimit);
    void Cut(const TextStyle& style, float widthLimit);

    std::vector<Glyph> m_glyphs;
    std::vector<Line> m_lines;
    Vector2 m_size;
    float m_lineStep = 0;
    bool m_isCut = false;
    bool m_hasBrokenWord = false;
};

}  // namespace hc
