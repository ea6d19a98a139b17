// Shows several previews in one picture. It moves the models away from the screens, and a camera there draws them for a
// widget.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class ModelShowItem;
class TextureWidget;

class ModelsShow : public Component {
public:
    // Moves the models aside, and sets up the camera and the widget. OnStarted() calls it, too.
    void RefreshCamera();
    void ChangeModePos(Transform& moved) const;

    std::vector<Ref<ModelShowItem>> models;
    Ref<TextureWidget> widgetTexture;
    Vector3 targetPos = {500, 0, -5};  // offset by which the models are moved

protected:
    void OnStarted() override { RefreshCamera(); }
    void OnEnabled() override { SwitchCamera(true); }
    void OnDisabled() override { SwitchCamera(false); }

private:
    static void SwitchCamera(bool isOn);
};

}  // namespace hc
