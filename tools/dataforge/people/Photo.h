// Takes pictures of figures without a screen or a driver, so that the package can be built anywhere. They look as the
// stage shows them: two tones and a dark line around.
#pragma once

#include <memory>
#include <vector>

#include "stage/draw/Mesh.h"
#include "stage/draw/Picture.h"

namespace hc {

// A rigid mesh with the picture that lies on it.
struct Subject {
    std::shared_ptr<const Mesh> mesh;
    Picture picture;
    bool isSkin = false;
};

struct Framing {
    int width = 0, height = 0;  // pixels
    Vector3 middle;             // what is looked at
    float metres = 1;           // seen from top to bottom
    float round = 0, up = 0;    // where the camera stands: degrees from the front
};

// So that all of them are seen.
Framing FramingAround(const std::vector<Subject>& subjects, int size, float round, float up);
// On a clear ground.
Picture TakePhoto(const std::vector<Subject>& subjects, const Framing& framing);

}  // namespace hc
