// Puts several textures into one, so that a mesh which was joined from many parts needs only one material.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/draw/Texture.h"
#include "stage/maths/Vector.h"

namespace hc {

struct PackedTextures {
    std::shared_ptr<Texture> texture;
    // Where each has come to lie: left, top, width, height, as parts of the whole.
    std::vector<Vector4> places;
};

// Without gaps, on a square of at most `mostSize` pixels a side; what is too large together is made smaller. A none in
// the list becomes a white point.
PackedTextures PackTextures(const std::string& name, const std::vector<std::shared_ptr<const Texture>>& parts,
                            int mostSize);

// Onto a square of that size, at places that are given: so a part finds its second texture where it finds its first.
std::shared_ptr<Texture> PackTexturesAt(const std::string& name,
                                        const std::vector<std::shared_ptr<const Texture>>& parts,
                                        const std::vector<Vector4>& places, int size);

}  // namespace hc
