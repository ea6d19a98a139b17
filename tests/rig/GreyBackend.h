// A draw backend that draws nothing. Clients without a window need it where they take a picture of themselves, as a
// match does at a cut. The pictures are grey.
#pragma once

#include "stage/draw/Picture.h"
#include "stage/objects/World.h"

namespace hc {

struct GreyBackend : IDrawBackend {
    void Show(const DrawList& list) override {}
    Picture Read(const Texture* target) override { return {4, 4, std::vector<uint8_t>(4 * 4 * 4, 128)}; }
};

}  // namespace hc
