// A widget that shows a text. Overflow says what happens if the text doesn't fit: it shrinks, it is cut off with "...",
// or the widget grows. The alignment places the lines horizontally, the pivot places the text vertically.
//
// If a text needs several lines, they end with its phrases where possible. This changes neither their number nor any
// size.
#pragma once

#include <optional>
#include <string>

#include "stage/text/TextLayout.h"
#include "stage/widgets/Widget.h"

namespace hc {

enum class Overflow { Shrink, Clamp, ResizeFreely, ResizeHeight };
HC_ENUM_NAMES(Overflow, Shrink, Clamp, ResizeFreely, ResizeHeight)
enum class TextAlignment { Automatic, Left, Centre, Right };  // Automatic: follows the pivot
HC_ENUM_NAMES(TextAlignment, Automatic, Left, Centre, Right)
enum class TextEffect { None, Shadow, Outline };
HC_ENUM_NAMES(TextEffect, None, Shadow, Outline)

class Label : public Widget {
public:
    // The text. If hasMarks is set, "[FFAE00]gold[-]" colours a part of it.
    const std::string& text() const { return m_text; }
    void set_text(const std::string& text) { Change(m_text, text); }
    bool hasMarks() const { return m_style.hasMarks; }
    void set_hasMarks(bool hasMarks) { Change(m_style.hasMarks, hasMarks); }

    const Font* font() const { return m_style.font; }  // nullptr: the standard font
    void set_font(const Font* const& font) { Change(m_style.font, font); }
    int fontSize() const { return static_cast<int>(m_style.size); }
    void set_fontSize(int size) { Change(m_style.size, static_cast<float>(std::max(size, 1))); }
    FontStyle fontStyle() const { return m_style.fontStyle; }
    void set_fontStyle(FontStyle style) { Change(m_style.fontStyle, style); }
    const Vector2& spacing() const { return m_style.spacing; }  // between characters, and between lines
    void set_spacing(const Vector2& spacing) { Change(m_style.spacing, spacing); }
    int mostLines() const { return m_style.mostLines; }  // 0: any number
    void set_mostLines(int lines) { Change(m_style.mostLines, lines); }
    Overflow overflow() const { return m_overflow; }
    void set_overflow(Overflow overflow) { Change(m_overflow, overflow); }
    TextAlignment alignment() const { return m_alignment; }
    void set_alignment(TextAlignment alignment) { Change(m_alignment, alignment); }

    TextEffect effect() const { return m_effect; }
    void set_effect(TextEffect effect) { Change(m_effect, effect); }
    const Colour& effectColour() const { return m_effectColour; }
    void set_effectColour(const Colour& colour) { Change(m_effectColour, colour); }
    float effectDistance() const { return m_effectDistance; }  // in units
    void set_effectDistance(float distance) { Change(m_effectDistance, distance); }
    // A vertical gradient. Its colours multiply the label's colour, but not those set by marks.
    bool hasGradient() const { return m_hasGradient; }
    void set_hasGradient(bool hasGradient) { Change(m_hasGradient, hasGradient); }
    const Colour& gradientTop() const { return m_gradientTop; }
    void set_gradientTop(const Colour& colour) { Change(m_gradientTop, colour); }
    const Colour& gradientBottom() const { return m_gradientBottom; }
    void set_gradientBottom(const Colour& colour) { Change(m_gradientBottom, colour); }

    const TextStyle& style() const { return m_style; }
    // Resizes the widget to its text at full size, without line breaks other than the text's own.
    void MakePixelPerfect() override;
    // The font size that is really used: smaller than fontSize() if the text had to shrink.
    float shownFontSize() const;

    // Returns the middle of a character's left edge, for text fields. `offset` is the character's byte offset.
    Vector2 PlaceOf(size_t offset) const;
    // Returns the byte offset of the character that is nearest to a point.
    size_t OffsetAt(Vector2 point) const;

    void BuildQuads(std::vector<WidgetQuad>& filled) const override;

protected:
    void WorkOutSize() override;
    void OnResized() override { MarkSizeDirty(); }

private:
    template <class T>
    void Change(T& member, const T& value) {
        if (member == value) return;
        member = value;
        MarkSizeDirty();
    }
    const TextLayout& layout() const;
    TextLayout LayOut(float size, int mostLines, float widthLimit) const;
    TextLayout Shrink(Vector2 room);
    Vector2 LineBegin(size_t line) const;  // left end of a line's baseline
    void AddGlyphs(std::vector<WidgetQuad>& filled, float stroke, Vector2 shift, const Colour* colour) const;
    void Shade(WidgetQuad& quad, float baseline) const;

    std::string m_text;
    TextStyle m_style;
    Overflow m_overflow = Overflow::Shrink;
    TextAlignment m_alignment = TextAlignment::Automatic;
    TextEffect m_effect = TextEffect::None;
    Colour m_effectColour = {0, 0, 0, 1};
    float m_effectDistance = 2;
    bool m_hasGradient = false;
    Colour m_gradientTop;
    Colour m_gradientBottom = {0.7f, 0.7f, 0.7f, 1};

    std::optional<TextLayout> m_layout;
    float m_shownSize = 0;
};

}  // namespace hc
