// A widget that shows a text. Overflow says what happens to one that doesn't fit: it shrinks, is cut off with "...", or
// the widget grows. Lines stand to the side that the alignment says, and up or down as the pivot does.
#pragma once

#include <optional>
#include <string>

#include "stage/text/TextLayout.h"
#include "stage/widgets/Widget.h"

namespace hc {

enum class Overflow { Shrink, Clamp, ResizeFreely, ResizeHeight };
HC_ENUM_NAMES(Overflow, Shrink, Clamp, ResizeFreely, ResizeHeight)
enum class TextAlignment { Automatic, Left, Centre, Right };  // automatic: as the pivot
HC_ENUM_NAMES(TextAlignment, Automatic, Left, Centre, Right)
enum class TextEffect { None, Shadow, Outline };
HC_ENUM_NAMES(TextEffect, None, Shadow, Outline)

class Label : public Widget {
public:
    // "[FFAE00]gold[-]" colours a part, if marks are on.
    const std::string& text() const { return m_text; }
    void set_text(const std::string& text) { Change(m_text, text); }
    bool hasMarks() const { return m_style.hasMarks; }
    void set_hasMarks(bool hasMarks) { Change(m_style.hasMarks, hasMarks); }

    const Font* font() const { return m_style.font; }  // none: the standard one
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
    // Both multiply the colour.
    bool hasGradient() const { return m_hasGradient; }
    void set_hasGradient(bool hasGradient) { Change(m_hasGradient, hasGradient); }
    const Colour& gradientTop() const { return m_gradientTop; }
    void set_gradientTop(const Colour& colour) { Change(m_gradientTop, colour); }
    const Colour& gradientBottom() const { return m_gradientBottom; }
    void set_gradientBottom(const Colour& colour) { Change(m_gradientBottom, colour); }

    const TextStyle& style() const { return m_style; }
    // Grows or shrinks to the text as it stands.
    void MakePixelPerfect() override;
    // The size in which it comes out, when it had to shrink.
    float shownFontSize() const;

    // For editing: where the character that begins at `offset` stands (left, middle), and the nearest one to a point.
    Vector2 PlaceOf(size_t offset) const;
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
    Vector2 LineBegin(size_t line) const;  // on its baseline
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
