/*
 * Builds a camera on a scene object of its own, which outlives scene changes, and gives it a new
 * texture as its target.
 */
#include "client/views/preview/PreviewStudio.h"

#include "stage/draw/Texture.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"

namespace hc {

Camera& PreviewStudio::MakeCamera(const std::string& textureName, int width, int height, float size) {
    SceneObject& place = SceneObject::Create("RenderCamera");
    place.staysAcrossScenes = true;
    place.transform.set_position({50, 50, 0});
    Camera& camera = place.AddComponent<Camera>();
    camera.target = std::make_shared<Texture>(textureName, width, height);
    camera.target->samples = 2;
    camera.isOrthographic = true;
    camera.size = size;
    camera.farZ = 10;
    camera.layers = Layer("GUI");
    // With zero alpha, the image stays transparent wherever no model is drawn.
    camera.background = {0, 0, 0, 0};
    return camera;
}

}  // namespace hc
