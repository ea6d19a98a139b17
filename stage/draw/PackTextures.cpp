/*
 * Joins textures into one square, in two stages that can also be used apart. The first tries sizes
 * and scales until the rectangles fit, and turns them into fractions of the side. The second turns
 * such fractions back into pixels, checks them, and gives the new texture a function that resizes
 * each part into its rectangle. That function runs at once if the parts are ready, and otherwise
 * later.
 */
#include "stage/draw/PackTextures.h"

#include <stb/stb_image_resize.h>
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <cmath>

#include "base/Errors.h"

namespace hc {

namespace {

// Returns the textures' rectangles in a square of `size` pixels a side, or an empty list if they don't fit.
std::vector<stbrp_rect> Arrange(const std::vector<std::shared_ptr<const Texture>>& parts, float scale, int size) {
    std::vector<stbrp_rect> rects(parts.size());
    for (size_t i = 0; i < parts.size(); ++i) {
        // At least 1, because a thin texture would otherwise shrink to nothing: 10 pixels at a
        // scale of 0.05 give 0.
        const auto side = [&](int length) { return std::max(static_cast<int>(static_cast<float>(length) * scale), 1); };
        rects[i].id = static_cast<int>(i);
        rects[i].w = static_cast<stbrp_coord>(side(parts[i] ? parts[i]->width : 1));
        rects[i].h = static_cast<stbrp_coord>(side(parts[i] ? parts[i]->height : 1));
    }
    // With as many nodes as the square is wide, stb needn't round widths up.
    std::vector<stbrp_node> nodes(static_cast<size_t>(size));
    stbrp_context context;
    stbrp_init_target(&context, size, size, nodes.data(), size);
    // stb gives the rectangles back in their old order, so each still has the index of its
    // texture.
    if (!stbrp_pack_rects(&context, rects.data(), static_cast<int>(rects.size()))) rects.clear();
    return rects;
}

}  // namespace

PackedTextures PackTextures(const std::string& name, const std::vector<std::shared_ptr<const Texture>>& parts,
                            int mostSize) {
    // An empty list of rectangles means "doesn't fit" below, so without this return the loop would
    // never end.
    if (parts.empty()) return {std::make_shared<Texture>(name, 1, 1), {}};
    // Each part takes at least one pixel. The product is a double because it could overflow an
    // int.
    if (static_cast<double>(parts.size()) > static_cast<double>(mostSize) * mostSize)
        throw ArgumentError("There are too many textures to pack into one.");
    int size = 1;
    float scale = 1;
    std::vector<stbrp_rect> rects = Arrange(parts, scale, size);
    while (rects.empty()) {
        // Grows before it shrinks. Two textures of 100 x 100 get a side of 256. If mostSize is
        // 128, the side stays 128, and nine steps of 0.95 bring them to 63 pixels each.
        if (size * 2 <= mostSize) {
            size *= 2;
        } else {
            scale *= 0.95f;
        }
        rects = Arrange(parts, scale, size);
    }
    PackedTextures packed;
    const auto whole = static_cast<float>(size);
    for (const stbrp_rect& rect : rects) {
        packed.places.push_back({static_cast<float>(rect.x) / whole, static_cast<float>(rect.y) / whole,
                                 static_cast<float>(rect.w) / whole, static_cast<float>(rect.h) / whole});
    }
    packed.texture = PackTexturesAt(name, parts, packed.places, size);
    return packed;
}

std::shared_ptr<Texture> PackTexturesAt(const std::string& name,
                                        const std::vector<std::shared_ptr<const Texture>>& parts,
                                        const std::vector<Vector4>& places, int size) {
    struct Part {
        std::shared_ptr<const Texture> texture;
        int x, y, width, height;
    };
    std::vector<Part> placed;
    for (size_t i = 0; i < std::min(parts.size(), places.size()); ++i) {
        if (parts[i] && (parts[i]->format != Texture::Format::Colour || !parts[i]->hasPixels()))
            throw ArgumentError("The texture " + parts[i]->name + " has no readable colours.");
        // Rounds, so that a fraction computed from whole pixels gives the same pixels again: 64 of
        // 256 is 0.25, and back to 64.
        const auto pixel = [&](float share) { return static_cast<int>(std::lround(share * static_cast<float>(size))); };
        const Part part = {parts[i], pixel(places[i].x), pixel(places[i].y), pixel(places[i].z), pixel(places[i].w)};
        if (part.x < 0 || part.y < 0 || part.width < 1 || part.height < 1 || part.x + part.width > size ||
            part.y + part.height > size)
            throw ArgumentError("A rectangle lies outside the texture " + name + ".");
        placed.push_back(part);
    }

    auto packed = std::make_shared<Texture>(name, size, size);
    // Must come before the lambda, which moves `placed` away.
    const bool isLate =
        std::ranges::any_of(placed, [](const Part& part) { return part.texture && !part.texture->isReady(); });
    // The function shares ownership of the parts, so they live until it is released. Pixels
    // outside the rectangles stay 0, which is transparent.
    packed->SetLazyPixels([placed = std::move(placed), size] {
        std::vector<uint8_t> pixels(static_cast<size_t>(size) * size * 4);
        for (const auto& [texture, x, y, width, height] : placed) {
            uint8_t* const corner = pixels.data() + (static_cast<size_t>(y) * size + x) * 4;
            for (int row = 0; !texture && row < height; ++row) std::fill_n(corner + row * size * 4, width * 4, 255);
            if (texture) {
                stbir_resize_uint8(texture->pixels().data(), texture->width, texture->height, 0, corner, width, height,
                                   size * 4, 4);
                texture->FreePixels();
            }
        }
        return pixels;
    });
    // Packs now, or the first frame that shows the texture would take longer. EditPixels() also releases the parts.
    if (!isLate) packed->EditPixels();
    return packed;
}

}  // namespace hc
