/*
 * Measures and draws characters with FreeType. Measuring reads outlines in font units, divides by
 * the size of the em square and caches the result for each character; drawing scales the same face
 * to a pixel size and returns coverage. Both load into the face's one glyph slot, so each copies
 * what it needs before the next load. Fonts owns the library and the faces made from it, and picks
 * a substitute when a font lacks a character.
 */
#include "stage/text/Font.h"

#include <ft2build.h>

#include <cmath>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace hc {

namespace {

// How much thicker and wider a bold character is, in multiples of the font size.
constexpr float kBoldness = 1.0f / 28;
constexpr FT_Matrix kSlant = {0x10000, 0x3333, 0, 0x10000};  // for italics: moves x by a fifth of y

bool IsBold(FontStyle style) {
    return style == FontStyle::Bold || style == FontStyle::BoldItalic;
}
bool IsItalic(FontStyle style) {
    return style == FontStyle::Italic || style == FontStyle::BoldItalic;
}

struct GlyphCloser {
    void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};
using GlyphHolder = std::unique_ptr<FT_GlyphRec, GlyphCloser>;

// Widens the glyph's outline by `stroke` pixels on all sides.
void Spread(GlyphHolder& glyph, FT_Library library, float stroke) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(library, &stroker) != 0) return;
    FT_Stroker_Set(stroker, static_cast<FT_Fixed>(stroke * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph changed = glyph.get();
    // FreeType makes a new glyph here and leaves the old one to its holder, which frees it on
    // reset(). If that fails, the glyph stays as it was.
    if (FT_Glyph_StrokeBorder(&changed, stroker, false, false) == 0) glyph.reset(changed);
    FT_Stroker_Done(stroker);
}

}  // namespace

Font::Font(std::string name, FT_LibraryRec_* library, const std::filesystem::path& file)
    : m_name(std::move(name)), m_file(file), m_library(library) {
    if (FT_New_Face(library, file.c_str(), 0, &m_face) != 0 || !FT_IS_SCALABLE(m_face)) {
        // A face that loads but can't be scaled is closed by hand, as the destructor doesn't run
        // when a constructor throws.
        if (m_face) FT_Done_Face(m_face);
        throw FormatError(Format("\"{0}\" isn't a font that can be used.", file.string()));
    }
    const auto unit = static_cast<float>(m_face->units_per_EM);
    m_ascent = static_cast<float>(m_face->ascender) / unit;
    // FreeType's descender is usually negative, so this adds the depth: 800 and -200 in an em of
    // 1000 make 1.
    m_lineHeight = static_cast<float>(m_face->ascender - m_face->descender) / unit;
}

Font::~Font() {
    FT_Done_Face(m_face);
}

bool Font::Has(char32_t character) const {
    return FT_Get_Char_Index(m_face, character) != 0;
}

const Font::Widths& Font::WidthsOf(char32_t character) const {
    // A character that fails to load stays in the cache with zero widths and isn't tried again.
    // Returned references survive later insertions, as an unordered_map doesn't move its elements.
    const auto [known, isNew] = m_widths.try_emplace(character);
    if (isNew && FT_Load_Char(m_face, character, FT_LOAD_NO_SCALE) == 0) {
        const FT_Glyph_Metrics& metrics = m_face->glyph->metrics;
        const auto unit = static_cast<float>(m_face->units_per_EM);
        known->second.advance = static_cast<float>(metrics.horiAdvance) / unit;
        known->second.ink = Vector2{static_cast<float>(metrics.horiBearingX),
                                    static_cast<float>(metrics.horiBearingX + metrics.width)} /
                            unit;
    }
    return known->second;
}

float Font::Advance(char32_t character, FontStyle style) const {
    const float advance = WidthsOf(character).advance;
    // Characters that don't move the pen, such as combining accents, don't move it when bold
    // either.
    return advance + (IsBold(style) && advance > 0 ? kBoldness : 0);
}

Vector2 Font::Ink(char32_t character) const {
    return WidthsOf(character).ink;
}

GlyphImage Font::Draw(char32_t character, FontStyle style, int pixelSize, float stroke) const {
    GlyphImage image;
    FT_Set_Pixel_Sizes(m_face, 0, static_cast<FT_UInt>(pixelSize));
    // Light hinting moves the outlines only vertically, so characters keep the widths that the layout expects.
    if (FT_Load_Char(m_face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return image;
    FT_Outline& outline = m_face->glyph->outline;
    // FreeType counts in 64ths of a pixel: at 56 pixels, a bold outline grows by about 128, or 2
    // pixels.
    if (IsBold(style))
        FT_Outline_Embolden(&outline, static_cast<FT_Pos>(kBoldness * 64 * static_cast<float>(pixelSize)));
    if (IsItalic(style)) FT_Outline_Transform(&outline, &kSlant);

    FT_Glyph raw = nullptr;
    if (FT_Get_Glyph(m_face->glyph, &raw) != 0) return image;
    GlyphHolder glyph(raw);
    if (stroke > 0) Spread(glyph, m_library, stroke);
    raw = glyph.get();
    // Replaces `raw` but not the outline that `glyph` owns, so each holder frees its own.
    if (FT_Glyph_To_Bitmap(&raw, FT_RENDER_MODE_NORMAL, nullptr, false) != 0) return image;
    const GlyphHolder drawn(raw);

    const auto* const bitmap = reinterpret_cast<FT_BitmapGlyph>(raw);
    image.width = static_cast<int>(bitmap->bitmap.width);
    image.height = static_cast<int>(bitmap->bitmap.rows);
    image.left = bitmap->left;
    image.top = bitmap->top;
    for (int row = 0; row < image.height; ++row) {
        // Steps by the pitch but copies only the width, since bitmap rows may be padded.
        const uint8_t* const begin = bitmap->bitmap.buffer + row * bitmap->bitmap.pitch;
        image.cover.insert(image.cover.end(), begin, begin + image.width);
    }
    return image;
}

Fonts::Fonts() {
    if (FT_Init_FreeType(&m_library) != 0) throw Error("FreeType can't be initialised.");
}

Fonts::~Fonts() {
    // The faces have to go before the library, which would otherwise free them first and leave
    // ~Font() to free them again.
    m_fonts.clear();
    FT_Done_FreeType(m_library);
}

void Fonts::Add(std::string_view name, const std::filesystem::path& file) {
    for (const auto& font : m_fonts) {
        if (font->name() == name) return;
    }
    m_fonts.push_back(std::unique_ptr<Font>(new Font(std::string(name), m_library, file)));
}

void Fonts::AddFolder(const std::filesystem::path& folder) {
    Add("Text", folder / "Text.ttc");
    Add("Score", folder / "Score.otf");
}

const Font& Fonts::Find(std::string_view name) const {
    for (const auto& font : m_fonts) {
        if (font->name() == name) return *font;
    }
    throw MissingError(Format("There is no font \"{0}\".", name));
}

const Font& Fonts::For(char32_t character, const Font& wanted) const {
    if (wanted.Has(character)) return wanted;
    // standard() isn't nullptr here, since only Fonts can make a font, and `wanted` is one.
    return standard()->Has(character) ? *standard() : wanted;
}

}  // namespace hc
