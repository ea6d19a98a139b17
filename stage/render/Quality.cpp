#include "stage/render/Quality.h"

#include <algorithm>

namespace hc {

Quality Quality::For(std::string_view renderer, std::string_view wish) {
    constexpr std::string_view kSoftware[] = {"llvmpipe", "softpipe", "SwiftShader", "Software"};
    const bool isSoftware =
        std::ranges::any_of(kSoftware, [&](std::string_view name) { return renderer.find(name) != renderer.npos; });
    if (wish == "low" || (isSoftware && wish != "high")) {
        return {.usesMultisampling = false,
                .filtersFinely = false,
                .sceneRows = 720,
                .trianglesAtOnce = 40'000,
                .beginsWithBlue = isSoftware};
    }
    // Without a graphics card, trilinear and anisotropic filtering would take longer than all other drawing, most of
    // all on surfaces that are seen at a shallow angle.
    return {.filtersFinely = !isSoftware};
}

}  // namespace hc
