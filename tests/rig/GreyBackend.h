// A draw backend that draws nothing, and returns a grey image for each screenshot. Clients without a window need it
// when the game itself takes a screenshot, as a match does at a cut.
#pragma once

#include "stage/draw/Picture.h"
#include "stage/objects/World.h"

namespace hc {

struct GreyBackend : IDrawBackend {
    void Show(const DrawList& list) override {}
    Picture Read(const Texture* target) override { return {4, 4, std::vector<uint8_t>(4 * 4 * 4, 128)}; }
};

}  // namespace hc
