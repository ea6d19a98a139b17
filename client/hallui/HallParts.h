// Small steps that many widgets of the hall take.
#pragma once

#include <string>
#include <string_view>

#include "client/ui/Screens.h"

namespace hc {

class Sprite;

// On the channel of the screens. A clip that can't be loaded is logged, and nothing plays.
void PlayHallSound(std::string_view path);
// In the sprite's own size.
void ShowSprite(Sprite& sprite, const std::string& name);
void ShowSprite(Sprite& sprite, std::string_view atlas, const std::string& name);

// The component of a template's new copy. Both throw MissingError.
SceneObject& CopyBelow(const SceneObject* original, SceneObject& parent);
template <class T>
T& CopyBelow(const SceneObject* original, SceneObject& parent) {
    return PartOf<T>(CopyBelow(original, parent), ".");
}

}  // namespace hc
