// An image for materials and widgets, or a render target for cameras. Call MarkChanged() after changing its pixels.
// While there is no draw backend, a texture is decoded or packed only when its pixels are first read, since that may
// never happen. A draw backend frees the pixels of textures that come from a file, because OpenGL has its own copy.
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
    static constexpr int kAllMipmaps = 1000;
    // Rows from the top. Empty for a texture that only cameras draw into.
    const Pixels& pixels() const {
        if (m_pixels.empty() && m_makePixels) {
            m_pixels = m_makePixels();
            m_isReady = true;
        }
        return m_pixels;
    }
    // Returns false if the pixels haven't been decoded or packed yet. Once they have been, this stays true.
    bool isReady() const { return m_isReady; }
    // Returns false for a texture that only cameras draw into.
    bool hasPixels() const { return m_makePixels || !m_pixels.empty(); }
    Pixels& EditPixels() {
        pixels();
        m_makePixels = nullptr;
        return m_pixels;
    }
    // Calls `makePixels` when the pixels are read, and again after FreePixels(). It must always return the same ones.
    // `pixels` are those pixels, if they are known already.
    void SetLazyPixels(std::function<Pixels()> makePixels, Pixels pixels = {}) {
        m_makePixels = std::move(makePixels);
        m_pixels = std::move(pixels);
        m_isReady = !m_pixels.empty();
    }
    // Whether the texture contains many sprites: only then are its mipmaps limited.
    bool isAtlas() const { return maxMipLevel < kAllMipmaps; }
    // Frees the pixels if they can be made again.
    void FreePixels() const {
        if (m_makePixels) m_pixels = Pixels();  // `{}` would keep the memory
    }

    bool repeats = false;     // for uvs outside 0 to 1: true repeats the texture, false extends its edges
    bool isSmooth = true;     // interpolates between pixels
    bool hasMipmaps = false;  // without mipmaps a texture flickers when it is drawn small
    // The highest mipmap level. An atlas needs a low one, or its sprites would blend into each other.
    int maxMipLevel = kAllMipmaps;
    int samples = 4;  // samples per pixel (multisampling), when a camera draws into it

private:
    mutable Pixels m_pixels;
    mutable bool m_isReady = true;
    std::function<Pixels()> m_makePixels;
};

}  // namespace hc
