// Figures are made of parts that share one skeleton: a body, a head, clothes. Parts come and go at run time.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"

namespace hc {

class Mesh;
class SceneObject;

// Hangs every object below `part` that has a mesh with bones onto `figure`, bound to the bones of the same names there.
// What is left of the part is destroyed. Returns the names of bones that the figure doesn't have.
std::vector<std::string> Wear(SceneObject& part, SceneObject& figure);

// Several meshes as one, so that a whole figure is a single call. Bones that they share stand in it once. With
// `pictures`, one for each mesh, their textures lie together in one: left, top, width and height of each within it.
std::shared_ptr<Mesh> JoinMeshes(const std::vector<std::shared_ptr<const Mesh>>& meshes,
                                 const std::vector<Vector4>& pictures = {});

// The same with fewer triangles. Nothing moves further than that part of the mesh's own size; where its texture is cut,
// it stays cut.
std::shared_ptr<Mesh> SimplifyMesh(const Mesh& mesh, float tolerance);

}  // namespace hc
