// Tools for figures made of parts that share a skeleton: a body, a head, clothes. Parts can change at run time.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"

namespace hc {

class Mesh;
class SceneObject;

// Moves all skinned meshes of `part` to `figure`, and binds them to the figure's bones of the same names. The rest of
// the part is destroyed, unless the object `part` itself has a skinned mesh. Returns the names of bones that the figure
// doesn't have.
std::vector<std::string> Wear(SceneObject& part, SceneObject& figure);

// Joins several meshes into one, so that a whole figure is a single draw call. Bones that they share are included once.
// If the meshes' textures were packed into one (PackTextures.h), `pictures` has the rectangle of each texture in the
// packed one: left, top, width and height, from 0 to 1.
std::shared_ptr<Mesh> JoinMeshes(const std::vector<std::shared_ptr<const Mesh>>& meshes,
                                 const std::vector<Vector4>& pictures = {});

// Returns a copy with fewer triangles. The surface moves by at most `tolerance` times the mesh's own size, and seams of
// the texture are kept.
std::shared_ptr<Mesh> SimplifyMesh(const Mesh& mesh, float tolerance);

// Sets Mesh::simpler: adds a version for each of `errors`, which are in metres and in ascending order. All versions
// bend at the joints as the mesh does.
void AddSimplerVersions(Mesh& mesh, std::initializer_list<float> errors);

}  // namespace hc
