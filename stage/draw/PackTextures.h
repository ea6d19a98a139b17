// Packs several textures into one, so that a mesh that was joined from many parts needs only one material.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/draw/Texture.h"
#include "stage/maths/Vector.h"

namespace hc {

struct PackedTextures {
    std::shared_ptr<Texture> texture;
    // The rectangle of each original texture in the packed one: left, top, width and height, from 0 to 1.
    std::vector<Vector4> places;
};

// Packs textures into a square of at most `mostSize` pixels a side, without margins between them. Shrinks them if they
// don't fit. A nullptr in the list becomes a white pixel.
PackedTextures PackTextures(const std::string& name, const std::vector<std::shared_ptr<const Texture>>& parts,
                            int mostSize);

// Packs textures into a square of `size` pixels a side, each into its rectangle in `places`. Use this if meshes have
// further textures, such as normal maps. Pack their main textures with PackTextures() first, and pass the places that
// it returned: the same uvs then fit all packed textures.
std::shared_ptr<Texture> PackTexturesAt(const std::string& name,
                                        const std::vector<std::shared_ptr<const Texture>>& parts,
                                        const std::vector<Vector4>& places, int size);

}  // namespace hc
