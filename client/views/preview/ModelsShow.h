// Shows several previews in one picture: it moves them aside, out of the screens' sight, and a camera there draws them
// for its widget.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class ModelShowItem;
class TextureWidget;

class ModelsShow : public Component {
public:
    // Also when it starts.
    void RefreshCamera();
    void ChangeModePos(Transform& moved) const;

    std::vector<Ref<ModelShowItem>> models;
    Ref<TextureWidget> widgetTexture;
    Vector3 targetPos = {500, 0, -5};  // how far aside

protected:
    void OnStarted() override { RefreshCamera(); }
    void OnEnabled() override { SwitchCamera(true); }
    void OnDisabled() override { SwitchCamera(false); }

private:
    static void SwitchCamera(bool isOn);
};

}  // namespace hc
