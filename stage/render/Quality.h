// How much a picture may cost. A software renderer gets the low quality. HALFCOURT_QUALITY=high or low in the
// environment overrides that, except that only a graphics card uses anisotropic filtering.
#pragma once

#include <cstdint>
#include <string_view>

namespace hc {

struct Quality {
    bool usesMultisampling = true;  // several samples for each pixel
    bool filtersFinely = true;      // textures that are seen from the side stay sharp
    // A scene is drawn with no more rows than this and then enlarged, while screens keep every pixel. 0: all rows.
    int sceneRows = 0;
    // The threads that paint begin after so many triangles, while we prepare the next. 0: as the driver thinks best.
    uint32_t trianglesAtOnce = 0;

    // `renderer` as it calls itself; `wish` is "high", "low" or anything else for none.
    static Quality For(std::string_view renderer, std::string_view wish);
};

}  // namespace hc
