// Flat meshes for the floor, seen from above.
#pragma once

#include <memory>

#include "stage/draw/Mesh.h"
#include "stage/objects/Component.h"

namespace hc {

namespace ExtendShape {

// From `start` along z, in sections of that length. The picture's rows begin anew with each section but the last.
std::shared_ptr<Mesh> Strip(int sections, float length, float width, const Vector3& start);

// A piece of a ring around the forward direction.
struct Arc {
    float angle = 40;  // degrees
    float radius_min = 4;
    float radius_max = 7;
    int quality = 15;  // segments

    std::shared_ptr<Mesh> Build() const;
};

}  // namespace ExtendShape

// Gives the MeshRenderer beside it an arc. Its picture's columns go round, and its rows inwards.
class ArcShape : public Component {
public:
    float angle = 40;
    Vector2 radii = {4, 7};

protected:
    void OnCreated() override;
};

}  // namespace hc
