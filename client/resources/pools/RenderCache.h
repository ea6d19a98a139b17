// Textures that a screenshot or a snapshot is done with, kept by size for the next one: first in, first out. The cache
// never lets go of one by itself.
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
    // For a camera to draw into.
    std::shared_ptr<Texture> GetRenderTexture(int width, int height);
    void FreeRenderTexture(std::shared_ptr<Texture> rt);
    // With pixels of its own.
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
