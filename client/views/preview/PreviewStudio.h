// The data that all previews of models share: a list of the previews, and the cameras that render them into textures.
// The cameras are far from the UI, and survive a change of scene.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "stage/objects/Ref.h"

namespace hc {

class Camera;
class ModelShowItem;

struct PreviewStudio : Singleton<PreviewStudio> {
    // Creates a camera for the layer "GUI". It sees `size` metres above and below its centre.
    static Camera& MakeCamera(const std::string& textureName, int width, int height, float size);

    std::vector<Ref<ModelShowItem>> instances;
    std::vector<Ref<ModelShowItem>> hiddenInstances;
    Ref<Camera> renderCamera;  // renders a single model
    Ref<Camera> groupCamera;   // renders several models side by side
};

}  // namespace hc
