// Shows several previews side by side in one image. It moves their models away from the UI, and a camera there renders
// them into a texture for a widget.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class ModelShowItem;
class TextureWidget;

class ModelsShow : public Component {
public:
    // Moves the models away from the UI, and sets up the camera and the widget. OnStarted() calls this function, too.
    void RefreshCamera();
    void ChangeModePos(Transform& moved) const;  // moves an object by `targetPos`

    std::vector<Ref<ModelShowItem>> models;
    Ref<TextureWidget> widgetTexture;
    Vector3 targetPos = {500, 0, -5};  // offset by which the models are moved

protected:
    void OnStarted() override { RefreshCamera(); }
    void OnEnabled() override { EnableCamera(true); }
    void OnDisabled() override { EnableCamera(false); }

private:
    static void EnableCamera(bool isOn);
};

}  // namespace hc
