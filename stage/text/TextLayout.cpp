#include "stage/text/TextLayout.h"

#include <algorithm>

#include "stage/text/Utf8.h"

namespace hc {

namespace {

constexpr float kTolerance = 0.01f;  // a line may be wider than its limit by this

// Returns whether a character is Chinese, Japanese or Korean, including punctuation and wide forms.
bool IsCjk(char32_t c) {
    return (c >= 0x2E80 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFE30 && c < 0xFE50) ||
           (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x30000);
}
bool IsClosingPunctuation(char32_t c) {
    static constexpr std::u32string_view marks = U",.!?:;)]}%，。、！？：；）】》」』”’…％";
    return marks.find(c) != marks.npos;
}
bool IsOpeningPunctuation(char32_t c) {
    static constexpr std::u32string_view marks = U"([{（【《「『“‘";
    return marks.find(c) != marks.npos;
}
bool IsPunctuation(char32_t c) {
    return IsOpeningPunctuation(c) || IsClosingPunctuation(c);
}
// Marks after which a reader pauses.
bool IsPause(char32_t c) {
    static constexpr std::u32string_view marks = U",.!?:;，。、！？：；…";
    return marks.find(c) != marks.npos;
}
bool CanBreakBetween(char32_t before, char32_t after) {
    if (after == ' ') return false;
    if (before == ' ' || before == '-') return true;
    if (before == '/') return after < '0' || after > '9';  // paths break, "3/10" doesn't
    return (IsCjk(before) || IsCjk(after)) && !IsClosingPunctuation(after) && !IsOpeningPunctuation(before);
}

// Removes the empty room from a mark that the font draws in a whole square. Ellipses and percent signs fill theirs.
void FitMark(TextLayout::Glyph& glyph, float size) {
    constexpr float kSquare = 0.9f;  // this and the next are in multiples of the font size
    constexpr float kMargin = 0.08f;
    const char32_t c = glyph.character;
    if (c < U'‘' || c == U'…' || c == U'％' || !IsPunctuation(c)) return;
    if (glyph.font->Advance(c, FontStyle::Normal) < kSquare) return;
    const auto [left, right] = glyph.font->Ink(c);
    if (IsPause(c)) {
        // Some marks stand in the middle of the square, and belong in the middle of its left half.
        if (right > 0.5f) glyph.shift = (0.25f - (left + right) / 2) * size;
        glyph.width -= size / 2;
    } else {
        const float surplus = (1 - (right - left) - 2 * kMargin) * size;
        glyph.shift = (kMargin - left) * size;
        glyph.width -= surplus;
        glyph.advance -= surplus;
    }
}

// A colour mark at the beginning of a text: its length (0 if there is none), and its colour (nullopt for "[-]").
struct Mark {
    size_t length = 0;
    std::optional<Colour32> colour;
};
Mark ReadMark(std::string_view text) {
    if (text.substr(0, 3) == "[-]") return {3, std::nullopt};
    const size_t end = text.substr(0, 10).find(']');
    if (text.empty() || text[0] != '[' || (end != 7 && end != 9)) return {};
    uint32_t value = 0;
    for (const char c : text.substr(1, end - 1)) {
        const char lower = static_cast<char>(c | 0x20);
        const bool isDigit = c >= '0' && c <= '9';
        if (!isDigit && (lower < 'a' || lower > 'f')) return {};
        value = value << 4 | static_cast<uint32_t>(isDigit ? c - '0' : lower - 'a' + 10);
    }
    if (end == 7) value = value << 8 | 0xFF;
    const auto part = [value](int shift) { return static_cast<uint8_t>(value >> shift); };
    return {end + 1, Colour32(part(24), part(16), part(8), part(0))};
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, float widthLimit) {
    if (!style.font) return;
    ReadGlyphs(text, style);
    m_lineStep = style.font->lineHeight() * style.size + style.spacing.y;
    const float limit = widthLimit > 0 ? widthLimit + kTolerance : 1e9f;
    BreakLines(limit);
    if (style.mostLines > 0 && m_lines.size() > static_cast<size_t>(style.mostLines)) Cut(style, limit);
    MeasureLines();
    m_size.y = m_lines.empty() ? 0 : m_lineStep * static_cast<float>(m_lines.size()) - style.spacing.y;
}

void TextLayout::ReadGlyphs(std::string_view text, const TextStyle& style) {
    std::vector<Colour32> colours;
    m_glyphs.reserve(text.size() + 1);
    for (size_t offset = 0; offset < text.size();) {
        if (style.hasMarks && text[offset] == '[') {
            const Mark mark = ReadMark(text.substr(offset));
            offset += mark.length;
            if (mark.colour) {
                colours.push_back(*mark.colour);
            } else if (mark.length > 0 && !colours.empty()) {
                colours.pop_back();
            }
            if (mark.length > 0) continue;
        }
        const size_t begin = offset;
        const char32_t character = ReadCharacter(text, offset);
        if (character == '\r') continue;
        if (character == '\n') {
            m_glyphs.push_back({style.font, 0, begin});
            continue;
        }
        const Font& font = Fonts::Instance().For(character, *style.font);
        Glyph glyph = {&font, character, begin};
        glyph.width = font.Advance(character, style.fontStyle) * style.size;
        glyph.advance = glyph.width + style.spacing.x;
        if (!colours.empty()) glyph.colour = colours.back();
        FitMark(glyph, style.size);
        if (!m_glyphs.empty()) {
            Glyph& before = m_glyphs.back();
            glyph.canBeginLine = CanBreakBetween(before.character, character);
            if (IsClosingPunctuation(character)) before.advance = before.width + style.spacing.x;
        }
        m_glyphs.push_back(glyph);
    }
    m_glyphs.push_back({style.font, 0, text.size()});
}

void TextLayout::BreakLines(float widthLimit) {
    m_lines.clear();
    m_widest = 0;
    m_hasBrokenWord = false;
    const auto addLine = [this](size_t begin, size_t end) {
        m_lines.push_back({begin, end - begin, 0});
        m_widest = std::max(m_widest, WidthOf(m_lines.back()));
    };
    size_t first = 0;  // first glyph of this line
    size_t lastBreak = 0;
    float x = 0;
    for (size_t i = 0; i < m_glyphs.size(); ++i) {
        Glyph& glyph = m_glyphs[i];
        if (i > first && glyph.canBeginLine) lastBreak = i;
        if (glyph.character != 0 && glyph.character != ' ' && i > first && x + glyph.width > widthLimit) {
            const bool hasBreak = lastBreak > first;
            m_hasBrokenWord |= !hasBreak;  // a word that is too long breaks anywhere
            const size_t end = hasBreak ? lastBreak : i;
            addLine(first, end);
            first = i = end;
            x = 0;
        }
        m_glyphs[i].x = x;
        x += m_glyphs[i].advance;
        if (m_glyphs[i].character == 0) {
            addLine(first, i + 1);
            AvoidOrphans(widthLimit);
            first = i + 1;
            x = 0;
        }
    }
}

float TextLayout::WidthOf(const Line& line) const {
    for (size_t i = line.firstGlyph + line.glyphCount; i-- > line.firstGlyph;) {
        if (m_glyphs[i].character != 0 && m_glyphs[i].character != ' ') return m_glyphs[i].x + m_glyphs[i].width;
    }
    return 0;
}

void TextLayout::MeasureLines() {
    m_size.x = 0;
    for (Line& line : m_lines) {
        line.width = WidthOf(line);
        m_size.x = std::max(m_size.x, line.width);
    }
}

// Lengthens a last line of at most three Chinese characters or marks, which would look lost. Moves the rest of their
// phrase down to that line. If the phrase is too long, moves only two more characters.
void TextLayout::AvoidOrphans(float widthLimit) {
    constexpr size_t kLost = 4;  // most glyphs in such a line: three characters or marks, and the line's end
    const size_t first = m_lines.back().firstGlyph;
    if (m_lines.back().glyphCount > kLost || !IsCjk(m_glyphs[first].character)) return;
    if (first == 0 || m_glyphs[first - 1].character == 0) return;

    Line& before = m_lines[m_lines.size() - 2];
    Line& last = m_lines.back();
    size_t begin = first;
    float width = 0;
    for (size_t i = first + last.glyphCount; --i > before.firstGlyph;) {
        width += m_glyphs[i].advance;
        if (width > widthLimit / 2) break;
        if (i >= first || !m_glyphs[i].canBeginLine) continue;
        const bool beginsPhrase = IsClosingPunctuation(m_glyphs[i - 1].character);
        if (beginsPhrase || (begin == first && first - i >= 2)) begin = i;
        if (beginsPhrase) break;
    }
    before.glyphCount -= first - begin;
    last = {begin, last.glyphCount + first - begin, 0};
    float x = 0;
    for (size_t i = begin; i < begin + last.glyphCount; x += m_glyphs[i++].advance) m_glyphs[i].x = x;
}

void TextLayout::Cut(const TextStyle& style, float widthLimit) {
    m_isCut = true;
    m_lines.resize(static_cast<size_t>(style.mostLines));
    Line& last = m_lines.back();
    Glyph end = {style.font, '.', 0};
    end.width = end.advance = style.font->Advance('.', style.fontStyle) * style.size;
    // Removes characters from the end until "..." fits.
    for (; last.glyphCount > 0; --last.glyphCount) {
        const Glyph& before = m_glyphs[last.firstGlyph + last.glyphCount - 1];
        end.x = before.x + before.width + style.spacing.x;
        end.offset = before.offset;
        end.colour = before.colour;
        if (before.character != 0 && before.character != ' ' && end.x + 3 * end.advance <= widthLimit) break;
    }
    m_glyphs.resize(last.firstGlyph + last.glyphCount);
    for (int dot = 0; dot < 3; ++dot, end.x += end.advance) m_glyphs.push_back(end);
    last.glyphCount += 3;
}

// --- phrases

void TextLayout::BreakAtPhrases() {
    if (m_lines.size() < 2 || m_isCut || m_hasBrokenWord) return;
    const auto rank = [](const TextLayout& layout) {
        return std::pair(!layout.EndsWithLoneWord(), layout.CountPhraseEnds());
    };
    auto best = rank(*this);
    float bestLimit = 0;
    TextLayout narrower = *this;
    for (float widest = m_widest; widest > 0; widest = narrower.m_widest) {
        const float limit = widest - kTolerance;
        narrower.BreakLines(limit);
        const bool isNarrower = narrower.m_widest < widest;  // false if the widest line is a single character
        if (!isNarrower || narrower.m_hasBrokenWord || narrower.m_lines.size() > m_lines.size()) break;
        if (const auto found = rank(narrower); found > best) {
            best = found;
            bestLimit = limit;
        }
    }
    if (bestLimit == 0) return;
    BreakLines(bestLimit);
    MeasureLines();
}

// Counts the lines that end with a pause. Brackets and quotation marks may follow it.
size_t TextLayout::CountPhraseEnds() const {
    size_t count = 0;
    for (const Line& line : m_lines) {
        for (size_t i = line.firstGlyph + line.glyphCount; i-- > line.firstGlyph;) {
            const char32_t c = m_glyphs[i].character;
            if (c == 0 || c == ' ' || c == '"' || (!IsPause(c) && IsClosingPunctuation(c))) continue;
            if (IsPause(c)) ++count;
            break;
        }
    }
    return count;
}

// Returns whether the last line is a single English word, or begins in the middle of a word with a hyphen. A text with
// Chinese characters has no such line, because narrower lines would only tear other Chinese words apart.
bool TextLayout::EndsWithLoneWord() const {
    const Line& last = m_lines.back();
    const bool isTorn = last.firstGlyph > 0 && m_glyphs[last.firstGlyph - 1].character == '-';
    bool hasWord = false;
    for (size_t i = last.firstGlyph + last.glyphCount; i-- > last.firstGlyph;) {
        const bool isLetter = m_glyphs[i].character != 0 && m_glyphs[i].character != ' ';
        if (hasWord && !isLetter && !isTorn) return false;
        hasWord |= isLetter;
    }
    const auto isCjk = [](const Glyph& glyph) { return IsCjk(glyph.character); };
    return hasWord && std::none_of(m_glyphs.begin(), m_glyphs.end(), isCjk);
}

}  // namespace hc
