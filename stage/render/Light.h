// The light of the scene: it comes from afar and shines along its object's forward direction. The first one that is on
// lights everything; without one, things are seen as they are.
#pragma once

#include "base/EnumNames.h"
#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"
#include "stage/render/LayerMask.h"

namespace hc {

enum class LightShadows { None, Hard };
HC_ENUM_NAMES(LightShadows, None, Hard)

class Light : public Component {
public:
    Colour colour = {0.68f, 0.64f, 0.56f, 1};
    Colour ambient = {0.47f, 0.5f, 0.58f, 1};  // from everywhere

    // Shadows fall onto level ground at this height.
    LightShadows shadows = LightShadows::Hard;
    LayerMask shadowLayers;  // whose objects throw one
    Colour shadowColour = {0, 0, 0, 0.4f};
    float shadowFallOff = 0;  // how much of it fades with each metre from its object
    float ground = 0;

protected:
    void OnDraw(DrawList& list) override;
};

}  // namespace hc
