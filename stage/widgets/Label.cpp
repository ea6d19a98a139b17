/*
 * Fits a label's text to its widget and turns the result into coloured quads for the panel.
 * WorkOutSize() makes the layout for the current overflow mode and stores it in m_layout, together
 * with the font size it really used in m_shownSize. The two belong together, so the code that
 * places or draws glyphs calls layout() before it reads m_shownSize. LineBegin() is the common
 * base of positions, and drawing, PlaceOf() and OffsetAt() all build on it.
 */
#include "stage/widgets/Label.h"

#include <cmath>

#include "stage/text/GlyphAtlas.h"
#include "stage/widgets/Panel.h"

namespace hc {

// --- measuring

const TextLayout& Label::layout() const {
    width();  // lays the text out, if anything has changed
    // Covers the case that width() has left m_layout empty. The cast is needed because
    // WorkOutSize() isn't const, while callers such as BuildQuads() are.
    if (!m_layout) const_cast<Label*>(this)->WorkOutSize();
    return *m_layout;
}

// Works on a copy of the style, so Shrink() can try other sizes while m_style.size stays the
// wanted one. A widthLimit of 0 means that lines aren't broken for their width.
TextLayout Label::LayOut(float size, int mostLines, float widthLimit) const {
    TextStyle style = m_style;
    if (!style.font) style.font = Fonts::Instance().standard();
    style.size = size;
    style.mostLines = mostLines;
    return TextLayout(m_text, style, widthLimit);
}

void Label::WorkOutSize() {
    const Vector2 room = {static_cast<float>(width()), static_cast<float>(height())};
    // Rounds up, but forgives tiny float errors: 120.005 becomes 120, while 120.2 becomes 121.
    const auto whole = [](float size) { return static_cast<int>(std::ceil(size - 0.01f)); };
    // Only Shrink() lowers this again. Without the reset, a label that had shrunk would keep the
    // small size in another mode.
    m_shownSize = m_style.size;
    switch (m_overflow) {
        case Overflow::Shrink:
            m_layout = Shrink(room);
            break;
        case Overflow::Clamp: {
            const Font* const font = m_style.font ? m_style.font : Fonts::Instance().standard();
            const float step = font ? font->lineHeight() * m_style.size + m_style.spacing.y : 1;
            // n lines have only n - 1 gaps, so one gap is added to the room before dividing. With
            // lines of 20, gaps of 4 and a room of 70, 74 / 24 gives 3 lines, which take 68; 70 /
            // 24 would give only 2. At least one line is kept, even in a widget lower than that.
            const int fitting = std::max(static_cast<int>((room.y + m_style.spacing.y) / std::max(step, 1.0f)), 1);
            m_layout =
                LayOut(m_style.size, m_style.mostLines > 0 ? std::min(m_style.mostLines, fitting) : fitting, room.x);
            break;
        }
        case Overflow::ResizeFreely:
            m_layout = LayOut(m_style.size, m_style.mostLines, 0);
            TakeSize(whole(m_layout->size().x), whole(m_layout->size().y));
            break;
        case Overflow::ResizeHeight:
            m_layout = LayOut(m_style.size, m_style.mostLines, room.x);
            TakeSize(width(), whole(m_layout->size().y));
            break;
    }
    // Comes last for all modes. As it changes neither the number of lines nor the size, the size
    // taken above stays right.
    m_layout->BreakAtPhrases();
}

// Lays the text out in the largest whole font size at which all of it fits.
TextLayout Label::Shrink(Vector2 room) {
    const bool isSingleLine = m_style.mostLines == 1;
    // A layout that was cut or had to split a word may be small enough, but it doesn't count as
    // fitting.
    const auto fits = [&](const TextLayout& layout) {
        return layout.size().x <= room.x + 0.5f && layout.size().y <= room.y + 0.5f && !layout.isCut() &&
               !layout.hasBrokenWord();
    };
    // A single line gets no width limit; fits() then compares its full width with the room.
    const float limit = isSingleLine ? 0 : room.x;
    TextLayout best = LayOut(m_style.size, m_style.mostLines, limit);
    if (fits(best)) return best;
    // Binary search: `high` is known not to fit, `low` fits or is 1. If 13 is the largest fitting
    // size below 20, the sizes tried are 10, 15, 12, 13 and 14. Size 1 itself isn't tested, so it
    // is used even if the text is still too large.
    int low = 1, high = fontSize();
    while (high - low > 1) {
        const int middle = (low + high) / 2;
        (fits(LayOut(static_cast<float>(middle), m_style.mostLines, limit)) ? low : high) = middle;
    }
    m_shownSize = static_cast<float>(low);
    return LayOut(m_shownSize, m_style.mostLines, limit);
}

void Label::MakePixelPerfect() {
    // Measures at the wanted size and not at m_shownSize, so a label that has shrunk gets room for
    // its full size again.
    const TextLayout natural = LayOut(m_style.size, m_style.mostLines, 0);
    SetSize(static_cast<int>(std::ceil(natural.size().x)), static_cast<int>(std::ceil(natural.size().y)));
}

float Label::shownFontSize() const {
    layout();
    return m_shownSize;
}

// --- positions of lines and characters

Vector2 Label::LineBegin(size_t line) const {
    const TextLayout& text = layout();
    const Rect room = rect();
    const Vector2 pivotPoint = PivotPoint(pivot());
    // The share of the free width that goes to the left of a line: 0 for Left, 0.5 for Centre, 1
    // for Right. The calculation depends on the order of the enum's values. A centred line of 120
    // in a room of 200 begins 40 from the left.
    const float side = m_alignment == TextAlignment::Automatic
                           ? pivotPoint.x
                           : static_cast<float>(static_cast<int>(m_alignment) - 1) / 2;
    const Font* const font = m_style.font ? m_style.font : Fonts::Instance().standard();
    // y grows upwards. A pivot y of 1 puts the text's top at the room's top, 0 puts its bottom at
    // the room's bottom.
    const float top = room.bottom + text.size().y + (room.height() - text.size().y) * pivotPoint.y;
    return {room.left + (room.width() - text.lines()[line].width) * side,
            top - font->ascent() * m_shownSize - text.lineStep() * static_cast<float>(line)};
}

Vector2 Label::PlaceOf(size_t offset) const {
    const TextLayout& text = layout();
    for (size_t line = 0; line < text.lines().size(); ++line) {
        const TextLayout::Line& here = text.lines()[line];
        for (size_t i = here.firstGlyph; i < here.firstGlyph + here.glyphCount; ++i) {
            // Takes the first glyph that isn't before `offset`, so an offset without a glyph of
            // its own leads to the next one.
            if (text.glyphs()[i].offset < offset) continue;
            return LineBegin(line) + Vector2{text.glyphs()[i].x, m_shownSize * 0.35f};
        }
    }
    return rect().centre();
}

size_t Label::OffsetAt(Vector2 point) const {
    const TextLayout& text = layout();
    size_t nearest = 0;
    float shortest = 1e9f;
    for (size_t line = 0; line < text.lines().size(); ++line) {
        const TextLayout::Line& here = text.lines()[line];
        const Vector2 begin = LineBegin(line);
        for (size_t i = here.firstGlyph; i < here.firstGlyph + here.glyphCount; ++i) {
            // Vertical distance weighs more, so that the nearest line wins.
            const float distance = std::abs(begin.x + text.glyphs()[i].x - point.x) +
                                   10 * std::abs(begin.y + m_shownSize * 0.35f - point.y);
            // Left edges are compared, at the same height as in PlaceOf(). On a tie the earlier
            // glyph stays, and without glyphs the result is 0.
            if (distance >= shortest) continue;
            shortest = distance;
            nearest = text.glyphs()[i].offset;
        }
    }
    return nearest;
}

// --- drawing

void Label::BuildQuads(std::vector<WidgetQuad>& filled) const {
    // AddGlyphs() needs the panel for its resolution.
    if (m_text.empty() || layout().glyphs().empty() || !panel()) return;
    // The effect's quads come first, as the panel keeps their order in the mesh and the text must
    // cover them.
    if (m_effect == TextEffect::Outline) AddGlyphs(filled, m_effectDistance, {}, &m_effectColour);
    if (m_effect == TextEffect::Shadow) {
        AddGlyphs(filled, 0, {m_effectDistance, -m_effectDistance}, &m_effectColour);
    }
    AddGlyphs(filled, 0, {}, nullptr);
}

// `colour` replaces the text's own colours, unless it is nullptr.
void Label::AddGlyphs(std::vector<WidgetQuad>& filled, float stroke, Vector2 shift, const Colour* colour) const {
    const TextLayout& text = layout();
    constexpr float kSharpest = 512;  // pixels; larger glyphs are drawn at this size and enlarged
    // Size of one atlas pixel in units. At 2 pixels per unit, a font size of 40 gives 0.5 and
    // glyphs of 80 pixels; a size of 600 gives about 1.17 and glyphs of 512.
    const float pixel = std::max(m_shownSize / kSharpest, 1 / panel()->pixelsPerUnit());
    const int pixelSize = std::max(static_cast<int>(std::lround(m_shownSize / pixel)), 1);
    // Stroke width in quarters of an atlas pixel, at most the font size: 2 units at 0.5 units per
    // pixel are 16.
    const int strokeQuarters = static_cast<int>(std::lround(std::min(stroke, m_shownSize) / pixel * 4));
    for (size_t line = 0; line < text.lines().size(); ++line) {
        const TextLayout::Line& here = text.lines()[line];
        const Vector2 begin = LineBegin(line) + shift;
        for (size_t i = here.firstGlyph; i < here.firstGlyph + here.glyphCount; ++i) {
            const TextLayout::Glyph& placed = text.glyphs()[i];
            if (placed.character == 0 || placed.character == ' ') continue;
            const Glyph& glyph = GlyphAtlas::Instance().Get(
                {placed.font, placed.character, m_style.fontStyle, pixelSize, strokeQuarters});
            // Panel::AddQuad() dereferences the texture, so a quad must have one.
            if (!glyph.page) continue;
            const float left = begin.x + placed.x + placed.shift + glyph.offset.x * pixel;
            const float top = begin.y + glyph.offset.y * pixel;
            const float right = left + glyph.size.x * pixel;
            const float bottom = top - glyph.size.y * pixel;
            const Colour32 own = colour ? Colour32(*colour) : placed.colour.value_or(tint());
            WidgetQuad& quad = filled.emplace_back();
            // Panel::AddQuad() relies on this order of corners, which runs around the quad from
            // the lower left.
            quad = {glyph.page,
                    {{{{left, bottom}, {glyph.uvMin.x, glyph.uvMax.y}, own},
                      {{left, top}, glyph.uvMin, own},
                      {{right, top}, {glyph.uvMax.x, glyph.uvMin.y}, own},
                      {{right, bottom}, glyph.uvMax, own}}},
                    true};
            if (m_hasGradient && !colour && !placed.colour) Shade(quad, begin.y);
        }
    }
}

void Label::Shade(WidgetQuad& quad, float baseline) const {
    for (WidgetQuad::Corner& corner : quad.corners) {
        // 0 at the baseline and 1 a font size above it, so the gradient runs alike through all
        // glyphs of a line, whatever their heights.
        const float height = (corner.position.y - baseline) / m_shownSize;
        corner.colour = Colour(corner.colour) * Lerp(m_gradientBottom, m_gradientTop, height);
    }
}

}  // namespace hc
