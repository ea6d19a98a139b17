// Flat meshes for the floor, seen from above.
#pragma once

#include <memory>

#include "stage/draw/Mesh.h"
#include "stage/objects/Component.h"

namespace hc {

namespace ExtendShape {

// Returns a strip along z that begins at `start`. It has sections of `length` metres. Only the last section shows the
// texture: v rises from 0 to 1 there, and is 0 everywhere before it.
std::shared_ptr<Mesh> Strip(int sections, float length, float width, const Vector3& start);

// A part of a ring, centred on the forward direction.
struct Arc {
    float angle = 40;  // degrees
    float radius_min = 4;
    float radius_max = 7;
    int quality = 15;  // segments

    std::shared_ptr<Mesh> Build() const;
};

}  // namespace ExtendShape

// Creates the mesh of an arc for the MeshRenderer on the same object. The texture coordinate u increases along the arc,
// and v from its outer edge to the inner one.
class ArcShape : public Component {
public:
    float angle = 40;
    Vector2 radii = {4, 7};

protected:
    void OnCreated() override;
};

}  // namespace hc
