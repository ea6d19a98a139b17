// The glyph atlas: textures, called pages, that fill up as texts need characters. A panel can use them together with
// the atlases of its sprites, so it can draw all its texts and sprites in one call.
//
// If a frame needs more than four pages, it gets them, but all pages are emptied before the next frame is drawn. Then
// generation() changes, and the panels draw their characters into the atlas again.
#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"
#include "stage/draw/Texture.h"
#include "stage/maths/Vector.h"
#include "stage/text/Font.h"

namespace hc {

struct GlyphKey {
    const Font* font;
    char32_t character;
    FontStyle style;
    int pixelSize;
    int stroke;  // in quarters of a pixel

    friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
};

struct Glyph {
    const Texture* page = nullptr;  // nullptr for invisible characters, such as a space
    Vector2 uvMin, uvMax;
    Vector2 offset;  // in pixels, from the pen to the glyph's upper left corner; y goes up
    Vector2 size;    // in pixels
};

class GlyphAtlas : public Singleton<GlyphAtlas> {
public:
    static constexpr int kPageSize = 1024;
    static constexpr size_t kMostPages = 4;

    const Glyph& Get(const GlyphKey& key);

    // Empties the pages if there are more than kMostPages and `frame` is a new frame. Returns a number that changes
    // each time the pages are emptied. Panels call this in each frame, before they draw.
    uint32_t generation(uint64_t frame);

private:
    struct KeyHash {
        size_t operator()(const GlyphKey& key) const noexcept;
    };
    struct Page {
        std::unique_ptr<Texture> texture;
        int x = 0;       // left edge of the free space in the last row of glyphs
        int y = 0;       // top of the last row
        int height = 0;  // height of the last row
    };

    Glyph Place(const GlyphImage& image);
    Page& PageFor(int width, int height);

    std::vector<Page> m_pages;
    std::unordered_map<GlyphKey, Glyph, KeyHash> m_glyphs;
    uint32_t m_generation = 0;
    uint64_t m_frame = 0;
};

}  // namespace hc
