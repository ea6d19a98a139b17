// What all previews of models share: the list of those that live, and the cameras that draw them into textures. Those
// stand far from the screens, and stay across scenes.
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
    // It sees `size` metres up and down of the layer "GUI".
    static Camera& MakeCamera(const std::string& textureName, int width, int height, float size);

    std::vector<Ref<ModelShowItem>> instances;
    std::vector<Ref<ModelShowItem>> hiddenInstances;
    Ref<Camera> renderCamera;  // for one model
    Ref<Camera> groupCamera;   // for several side by side
};

}  // namespace hc
