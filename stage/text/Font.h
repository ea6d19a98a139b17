// One font: how wide its characters run, and what they look like at a given size in pixels. Widths come from the
// outlines and not from the pixels, so that a layout is the same on every screen.
//
// Fonts are known by name ("Text", "Score"), and stay until the program ends. The first one that is added stands in
// for characters that others lack.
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
    std::vector<uint8_t> cover;  // rows from the top
};

class Font {
public:
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    const std::string& name() const { return m_name; }
    const std::filesystem::path& file() const { return m_file; }
    // These count in sizes of the font.
    float ascent() const { return m_ascent; }
    float lineHeight() const { return m_lineHeight; }
    float Advance(char32_t character, FontStyle style) const;

    bool Has(char32_t character) const;
    // Spread on all sides by `stroke` pixels, as outlines need it.
    GlyphImage Draw(char32_t character, FontStyle style, int pixelSize, float stroke) const;

private:
    friend class Fonts;
    Font(std::string name, FT_LibraryRec_* library, const std::filesystem::path& file);

    std::string m_name;
    std::filesystem::path m_file;
    FT_LibraryRec_* m_library;
    FT_FaceRec_* m_face = nullptr;
    float m_ascent = 0;
    float m_lineHeight = 0;
    mutable std::unordered_map<char32_t, float> m_advances;
};

class Fonts : public Singleton<Fonts> {
public:
    Fonts();
    ~Fonts();

    // Throws FormatError when the file holds no font. A name that is known already keeps its font.
    void Add(std::string_view name, const std::filesystem::path& file);
    // Those of the game: "Text", and "Score" for large numbers and titles.
    void AddFolder(const std::filesystem::path& folder);
    const Font& Find(std::string_view name) const;  // throws MissingError
    const Font* standard() const { return m_fonts.empty() ? nullptr : m_fonts.front().get(); }
    // Whoever has that character: `wanted` if it can.
    const Font& For(char32_t character, const Font& wanted) const;

private:
    FT_LibraryRec_* m_library = nullptr;
    std::vector<std::unique_ptr<Font>> m_fonts;
};

// A member of a widget: the font's name.
template <>
struct TypeText<const Font*> {
    static std::string Write(const Font* const& font) { return font ? font->name() : std::string(); }
    static const Font* Read(std::string_view text) { return text.empty() ? nullptr : &Fonts::Instance().Find(text); }
};

}  // namespace hc
