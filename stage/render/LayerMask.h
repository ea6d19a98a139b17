// A set of layers, as cameras and lights use it. XML templates write it as "GUI UI" for these two layers, "-GUI" for
// all layers except this one, "all", or an empty text for no layer.
#pragma once

#include "base/TypeText.h"
#include "stage/objects/LayerAndTag.h"

namespace hc {

struct LayerMask {
    uint32_t bits = ~0u;

    constexpr LayerMask() = default;
    explicit constexpr LayerMask(uint32_t mask) : bits(mask) {}
    LayerMask(Layer layer) : bits(layer.mask()) {}

    bool Contains(Layer layer) const { return bits & layer.mask(); }

    friend constexpr LayerMask operator|(LayerMask a, LayerMask b) { return LayerMask(a.bits | b.bits); }
    friend constexpr LayerMask operator~(LayerMask a) { return LayerMask(~a.bits); }
    friend constexpr bool operator==(LayerMask, LayerMask) = default;
};

template <>
struct TypeText<LayerMask> {
    static std::string Write(const LayerMask& mask);
    static LayerMask Read(std::string_view text);
};

}  // namespace hc
