#include "stage/text/GlyphAtlas.h"

#include <algorithm>

#include "base/Format.h"

namespace hc {

namespace {

constexpr int kGap = 1;  // pixels between glyphs, since filtering also reads the neighbours of a pixel

}  // namespace

size_t GlyphAtlas::KeyHash::operator()(const GlyphKey& key) const noexcept {
    const auto rest = static_cast<uint64_t>(key.pixelSize) << 32 | static_cast<uint64_t>(key.stroke) << 24 |
                      static_cast<uint64_t>(key.style) << 21 | key.character;
    return std::hash<uint64_t>()(rest * 0x9E3779B97F4A7C15u) ^ std::hash<const Font*>()(key.font);
}

const Glyph& GlyphAtlas::Get(const GlyphKey& key) {
    const auto known = m_glyphs.find(key);
    if (known != m_glyphs.end()) return known->second;
    const GlyphImage image =
        key.font->Draw(key.character, key.style, key.pixelSize, static_cast<float>(key.stroke) / 4);
    return m_glyphs.emplace(key, Place(image)).first->second;
}

uint32_t GlyphAtlas::generation(uint64_t frame) {
    if (frame != m_frame && m_pages.size() > kMostPages) {
        m_pages.clear();
        m_glyphs.clear();
        ++m_generation;
    }
    m_frame = frame;
    return m_generation;
}

Glyph GlyphAtlas::Place(const GlyphImage& image) {
    // Skips a glyph that is larger than a page: nobody could read such a text.
    if (image.width == 0 || image.height == 0 || std::max(image.width, image.height) + kGap > kPageSize) return {};
    Page& page = PageFor(image.width + kGap, image.height + kGap);
    Texture& texture = *page.texture;
    for (int row = 0; row < image.height; ++row) {
        std::copy_n(image.cover.begin() + row * image.width, image.width,
                    texture.EditPixels().begin() + (page.y + row) * kPageSize + page.x);
    }
    texture.MarkChanged();

    Glyph glyph;
    glyph.page = &texture;
    glyph.uvMin = Vector2{static_cast<float>(page.x), static_cast<float>(page.y)} / kPageSize;
    glyph.size = {static_cast<float>(image.width), static_cast<float>(image.height)};
    glyph.uvMax = glyph.uvMin + glyph.size / kPageSize;
    glyph.offset = {static_cast<float>(image.left), static_cast<float>(image.top)};
    page.x += image.width + kGap;
    return glyph;
}

// Returns the page that has space for a glyph of this size. Glyphs fill a page in rows from the top down, and a row is
// as high as its highest glyph.
GlyphAtlas::Page& GlyphAtlas::PageFor(int width, int height) {
    if (!m_pages.empty()) {
        Page& page = m_pages.back();
        if (page.x + width > kPageSize) {
            page.y += page.height;
            page.x = 0;
            page.height = 0;
        }
        if (page.y + std::max(height, page.height) <= kPageSize) {
            page.height = std::max(height, page.height);
            return page;
        }
    }
    Page& page = m_pages.emplace_back();
    page.texture = std::make_unique<Texture>(Format("Glyphs {0}", m_pages.size()), kPageSize, kPageSize,
                                             Texture::Format::Coverage);
    page.texture->EditPixels().resize(size_t(kPageSize) * kPageSize);
    page.height = height;
    return page;
}

}  // namespace hc
