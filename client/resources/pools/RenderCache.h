// Reuses the textures of screenshots. Free textures are kept by size: first in, first out. The cache never frees their
// memory.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <utility>

#include "base/Singleton.h"

namespace hc {

class Texture;

class RenderCache : public Singleton<RenderCache> {
public:
    // Returns a texture for a camera to draw into.
    std::shared_ptr<Texture> GetRenderTexture(int width, int height);
    void FreeRenderTexture(std::shared_ptr<Texture> rt);
    // Returns a texture whose pixels the caller can write.
    std::shared_ptr<Texture> GetTexture(int width, int height);
    void FreeTexture(std::shared_ptr<Texture> tt);

private:
    using BySize = std::map<std::pair<int, int>, std::deque<std::shared_ptr<Texture>>>;

    static std::shared_ptr<Texture> Take(BySize& cache, int width, int height);
    static void GiveBack(BySize& cache, std::shared_ptr<Texture> texture);

    BySize rtCache;
    BySize ttCache;
};

}  // namespace hc
