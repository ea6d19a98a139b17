// Settings that trade the quality of the image for speed. A software renderer gets the low quality, a graphics card the
// high one. HALFCOURT_QUALITY=high or low in the environment overrides that choice. But a software renderer never uses
// trilinear and anisotropic filtering.
#pragma once

#include <cstdint>
#include <string_view>

namespace hc {

struct Quality {
    bool usesMultisampling = true;  // several samples for each pixel
    bool filtersFinely = true;      // trilinear and anisotropic filtering: sharpens textures seen at a shallow angle
    // The scene is drawn with at most this many rows and then enlarged, while widgets keep every pixel. 0: all rows.
    int sceneRows = 0;
    // After this many triangles, the threads of a software renderer begin to draw, while we prepare the next ones. 0:
    // the driver decides.
    uint32_t trianglesAtOnce = 0;
    // Cameras draw into images whose pixels begin with blue, like those of a window. A software renderer can then copy
    // the image into the window, and needn't convert it.
    bool beginsWithBlue = false;

    // `renderer` is the name that OpenGL reports. `wish` is "high" or "low"; any other text has no effect.
    static Quality For(std::string_view renderer, std::string_view wish);
};

}  // namespace hc
