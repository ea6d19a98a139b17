// A font. It measures characters, and draws them at a given size in pixels. Widths come from the outlines, not from the
// pixels, so a layout is the same on every screen.
//
// Fonts are found by name ("Text", "Score"), and stay loaded until the program ends. The font that is added first also
// draws characters that others lack.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"
#include "base/TypeText.h"
#include "stage/maths/Vector.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace hc {

enum class FontStyle { Normal, Bold, Italic, BoldItalic };
HC_ENUM_NAMES(FontStyle, Normal, Bold, Italic, BoldItalic)

struct GlyphImage {
    int width = 0;
    int height = 0;
    int left = 0;                // from the pen to the first column
    int top = 0;                 // from the baseline up to the first row
    std::vector<uint8_t> cover;  // alpha of each pixel, in rows from the top
};

class Font {
public:
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    const std::string& name() const { return m_name; }
    const std::filesystem::path& file() const { return m_file; }
    // The next four are in multiples of the font size.
    float ascent() const { return m_ascent; }
    float lineHeight() const { return m_lineHeight; }
    float Advance(char32_t character, FontStyle style) const;
    // Returns the left and right edge of the character's outline, from the pen, without the thickness of bold ones.
    Vector2 Ink(char32_t character) const;

    bool Has(char32_t character) const;
    // Draws a character, widened on all sides by `stroke` pixels for an outline.
    GlyphImage Draw(char32_t character, FontStyle style, int pixelSize, float stroke) const;

private:
    friend class Fonts;
    struct Widths {
        float advance = 0;
        Vector2 ink;
    };
    Font(std::string name, FT_LibraryRec_* library, const std::filesystem::path& file);
    const Widths& WidthsOf(char32_t character) const;

    std::string m_name;
    std::filesystem::path m_file;
    FT_LibraryRec_* m_library;
    FT_FaceRec_* m_face = nullptr;
    float m_ascent = 0;
    float m_lineHeight = 0;
    mutable std::unordered_map<char32_t, Widths> m_widths;
};

class Fonts : public Singleton<Fonts> {
public:
    Fonts();
    ~Fonts();

    // Throws FormatError if the file holds no font. If the name is taken, does nothing.
    void Add(std::string_view name, const std::filesystem::path& file);
    // Adds the game's fonts: "Text", and "Score" for large numbers and titles.
    void AddFolder(const std::filesystem::path& folder);
    const Font& Find(std::string_view name) const;  // throws MissingError
    const Font* standard() const { return m_fonts.empty() ? nullptr : m_fonts.front().get(); }
    // Returns a font that has the character: `wanted` if possible, or else the standard one. If neither has it, returns
    // `wanted`.
    const Font& For(char32_t character, const Font& wanted) const;

private:
    FT_LibraryRec_* m_library = nullptr;
    std::vector<std::unique_ptr<Font>> m_fonts;
};

// XML templates refer to a font by its name.
template <>
struct TypeText<const Font*> {
    static std::string Write(const Font* const& font) { return font ? font->name() : std::string(); }
    static const Font* Read(std::string_view text) { return text.empty() ? nullptr : &Fonts::Instance().Find(text); }
};

}  // namespace hc
