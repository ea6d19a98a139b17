// Merges meshes, so that a model made of many parts is drawn in few calls. ReSkinning() attaches a part with its own
// skeleton to another skeleton. All functions accept `nullptr`, and then do nothing.
#pragma once

namespace hc {

class SceneObject;

namespace GameUtils {

// Merges the skinned meshes of the model's direct children into two: "Skin" from those whose shader is a skin shader,
// and "Fashion" from all others. Each gets the material of its first part, and the textures of all parts. The parts are
// destroyed, and so are skinned meshes whose renderer is disabled.
SceneObject* CombineSkin(SceneObject* model);

// Moves the skinned meshes of `part` to `skeleton`, and binds them to its bones of the same names.
void ReSkinning(SceneObject* part, SceneObject* skeleton);

// Merges all rigid meshes of `root` and its descendants into one mesh on `root`, with the material of the first.
SceneObject* CombineStaticMesh(SceneObject* root);

// Gives renderers with equal materials the same material object, so that they can be drawn with instancing.
void CombineScene(SceneObject* root);

// Reduces the number of triangles in the object's mesh. The surface moves by at most `maxWeight` times the mesh's size.
void CompressMesh(SceneObject* object, float maxWeight);

}  // namespace GameUtils

}  // namespace hc
