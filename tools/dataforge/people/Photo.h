// Renders images of figures in software, so that the package can be built on a machine without a graphics driver. The
// images look as if the 3D engine, `stage`, had rendered them, with two tones and a dark outline.
#pragma once

#include <memory>
#include <vector>

#include "stage/draw/Mesh.h"
#include "stage/draw/Picture.h"

namespace hc {

// A rigid mesh with its texture.
struct Subject {
    std::shared_ptr<const Mesh> mesh;
    Picture picture;
    bool isSkin = false;
};

struct Framing {
    int width = 0, height = 0;  // pixels
    Vector3 middle;             // the point at the image's centre
    float metres = 1;           // height of the visible area
    float round = 0, up = 0;    // degrees from the front to the camera: around the figure, and up
};

// Returns a framing in which all subjects are visible, in a square of `size` pixels.
Framing FramingAround(const std::vector<Subject>& subjects, int size, float round, float up);
// Renders the subjects on a transparent background.
Picture TakePhoto(const std::vector<Subject>& subjects, const Framing& framing);

}  // namespace hc
