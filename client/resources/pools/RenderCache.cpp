/*
 * Keeps two separate caches, one for textures that cameras draw into and one for textures with
 * writable pixels. Both use Take(), which creates a texture if none of exactly that size is free,
 * and GiveBack(), which files it under its own size.
 */
#include "client/resources/pools/RenderCache.h"

#include <algorithm>

#include "stage/draw/Texture.h"

namespace hc {

std::shared_ptr<Texture> RenderCache::Take(BySize& cache, int width, int height) {
    auto& free = cache[{width, height}];
    if (free.empty()) return std::make_shared<Texture>("RenderCache", width, height);
    std::shared_ptr<Texture> texture = std::move(free.front());
    free.pop_front();
    return texture;
}

// Ignores a texture that is already in the list. Otherwise two callers would get it.
void RenderCache::GiveBack(BySize& cache, std::shared_ptr<Texture> texture) {
    if (!texture) return;
    auto& free = cache[{texture->width, texture->height}];
    if (std::ranges::find(free, texture) == free.end()) free.push_back(std::move(texture));
}

std::shared_ptr<Texture> RenderCache::GetRenderTexture(int width, int height) {
    return Take(rtCache, width, height);
}

void RenderCache::FreeRenderTexture(std::shared_ptr<Texture> rt) {
    GiveBack(rtCache, std::move(rt));
}

std::shared_ptr<Texture> RenderCache::GetTexture(int width, int height) {
    constexpr size_t kBytesPerPixel = 4;
    std::shared_ptr<Texture> texture = Take(ttCache, width, height);
    // The constant is a size_t, so the whole product is computed in that type: 64 by 32 pixels
    // give 4 * 64 * 32 = 8192 bytes.
    texture->EditPixels().resize(kBytesPerPixel * width * height);
    return texture;
}

void RenderCache::FreeTexture(std::shared_ptr<Texture> tt) {
    GiveBack(ttCache, std::move(tt));
}

}  // namespace hc
