// A picture for materials and widgets, or one that a camera draws into. Call MarkChanged() after changing its pixels. One
// that was loaded or joined while there was no draw backend is only painted once somebody reads it: nobody may ever
// look.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "stage/draw/GpuResource.h"

namespace hc {

class Texture : public GpuResource {
public:
    enum class Format {
        Colour,    // 4 bytes a pixel: red, green, blue, alpha
        Coverage,  // 1 byte: white with this alpha, as glyphs need it
    };

    Texture(std::string textureName, int textureWidth, int textureHeight, Format textureFormat = Format::Colour)
        : name(std::move(textureName)), width(textureWidth), height(textureHeight), format(textureFormat) {}

    const std::string name;
    const int width;
    const int height;
    const Format format;
    using Pixels = std::vector<uint8_t>;
    // Rows from the top; empty while only cameras draw into it.
    const Pixels& pixels() const {
        if (m_paint) m_pixels = std::exchange(m_paint, nullptr)();
        return m_pixels;
    }
    Pixels& EditPixels() {
        pixels();
        return m_pixels;
    }
    void PaintLater(std::function<Pixels()> paint) { m_paint = std::move(paint); }
    bool isPainted() const { return !m_paint; }

    bool repeats = false;     // outside 0 to 1: again and again, or its edge
    bool isSmooth = true;     // between its pixels
    bool hasMipmaps = false;  // for what is shown smaller than it is, and flickers without
    int maxMipLevel = 1000;   // each half as large as the one before; few where pictures stand close to each other
    int samples = 4;          // for each pixel that a camera draws into it

private:
    mutable Pixels m_pixels;
    mutable std::function<Pixels()> m_paint;
};

}  // namespace hc
