// A directional light, which shines along its object's forward direction. It lights the whole scene. If several
// lights are on, only the one that was created first counts. Without a light, everything shows its own colours.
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
    Colour ambient = {0.47f, 0.5f, 0.58f, 1};  // light from all directions

    // The kind of shadows that objects cast onto level ground, whose height is `ground`.
    LightShadows shadows = LightShadows::Hard;
    LayerMask shadowLayers;  // layers whose objects cast shadows
    Colour shadowColour = {0, 0, 0, 0.4f};
    float shadowFallOff = 0;  // share of its strength that a shadow loses with each metre from its object
    float ground = 0;

protected:
    void OnDraw(DrawList& list) override;
};

}  // namespace hc
