/*
 * Offers this light to the draw list, which keeps the first one it gets.
 */
#include "stage/render/Light.h"

#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"

namespace hc {

void Light::OnDraw(DrawList& list) {
    if (list.hasLight()) return;
    SceneLight light;
    light.toLight = -transform().forward();
    light.colour = colour;
    light.ambient = ambient;
    // Without shadows, the set of casting layers is simply empty.
    light.shadowLayers = shadows == LightShadows::None ? 0 : shadowLayers.bits;
    light.shadow = {shadowColour, light.toLight, ground, shadowFallOff};
    list.SetLight(light);
}

}  // namespace hc
