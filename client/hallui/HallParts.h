// Small helpers that many widgets of the hall share.
#pragma once

#include <string>
#include <string_view>

#include "client/ui/Screens.h"

namespace hc {

class Sprite;

// Plays a sound on the audio channel for effects. Logs a message if the sound can't be loaded.
void PlayHallSound(std::string_view path);
// These set the image of a sprite, and resize the sprite to the image's own size.
void ShowSprite(Sprite& sprite, const std::string& name);
void ShowSprite(Sprite& sprite, std::string_view atlas, const std::string& name);

// These create a copy of `original` as a child of `parent`, and return the copy or its component T. They throw
// MissingError if `original` is nullptr, or if the component is missing.
SceneObject& CopyBelow(const SceneObject* original, SceneObject& parent);
template <class T>
T& CopyBelow(const SceneObject* original, SceneObject& parent) {
    return PartOf<T>(CopyBelow(original, parent), ".");
}

}  // namespace hc
