// Joining meshes, so that what was put together from many parts is drawn with few calls; and moving a part from its own
// skeleton onto a figure's. All of these take "none" and then do nothing.
#pragma once

namespace hc {

class SceneObject;

namespace GameUtils {

// The meshes with bones that hang directly on the model become two: "Skin", from all whose shader is a skin's, and
// "Fashion". Each has the material of its first part, with the pictures of all. Parts that are switched off are gone.
SceneObject* CombineSkin(SceneObject* model);

// The part's meshes with bones go over to the figure, and hold on to its bones of the same names.
void ReSkinning(SceneObject* part, SceneObject* skeleton);

// All rigid meshes below become one of the root's own, in the look of the first.
SceneObject* CombineStaticMesh(SceneObject* root);

// The stage draws at once what shares mesh and material. So children that look alike are given one material.
void CombineScene(SceneObject* root);

// Fewer triangles for its mesh; nothing moves by more than `maxWeight` of the mesh's size.
void CompressMesh(SceneObject* object, float maxWeight);

}  // namespace GameUtils

}  // namespace hc
