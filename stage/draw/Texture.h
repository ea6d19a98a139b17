// An image for materials and widgets, or a render target for cameras. Call MarkChanged() after changing its pixels.
// While there is no draw backend, a texture is decoded or packed only when its pixels are first read, since that may
// never happen.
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
    // Rows from the top. Empty for a texture that only cameras draw into.
    const Pixels& pixels() const {
        if (m_makePixels) m_pixels = std::exchange(m_makePixels, nullptr)();
        return m_pixels;
    }
    Pixels& EditPixels() {
        pixels();
        return m_pixels;
    }
    void SetLazyPixels(std::function<Pixels()> makePixels) { m_makePixels = std::move(makePixels); }
    bool isReady() const { return !m_makePixels; }

    bool repeats = false;     // for uvs outside 0 to 1: true repeats the texture, false extends its edges
    bool isSmooth = true;     // interpolates between pixels
    bool hasMipmaps = false;  // without mipmaps a texture flickers when it is drawn small
    int maxMipLevel = 1000;   // highest mipmap level; low for an atlas, or its sprites would blend into each other
    int samples = 4;          // samples per pixel (multisampling), when a camera draws into it

private:
    mutable Pixels m_pixels;
    mutable std::function<Pixels()> m_makePixels;
};

}  // namespace hc
