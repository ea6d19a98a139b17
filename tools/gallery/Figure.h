// A simple player with bones, for pages that need people: the mesh once for each shirt, and the objects that bend it.
#pragma once

#include <memory>

#include "stage/maths/Colour.h"

namespace hc {

class Mesh;
class SceneObject;

struct FigureLook {
    Colour shirt = {0.9f, 0.2f, 0.15f, 1};
    Colour skin = {0.86f, 0.62f, 0.46f, 1};
    Colour hair = {0.16f, 0.1f, 0.08f, 1};
};

// Stands where the parent is and looks along its z; 1.9 m tall.
SceneObject& AddFigure(SceneObject& parent, const FigureLook& look);

// One who sits and watches: without bones, so that many are drawn at once.
std::shared_ptr<Mesh> MakeSpectator(const FigureLook& look);

// Turns a bone of it by name: "LeftArm", "LeftHand", "LeftLeg", "LeftShin" and the same on the right, "Hips", "Chest",
// "Head".
void Bend(SceneObject& figure, const char* bone, float x, float y = 0, float z = 0);

}  // namespace hc
