/*
 * Plays effect sounds, shows images in sprites and copies templates for the hall's widgets.
 */
#include "client/hallui/HallParts.h"

#include "base/Errors.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/audio/AudioManager.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void PlayHallSound(std::string_view path) {
    AudioManager& audio = AudioManager::Instance();
    if (const auto clip = audio.GetClip(path, ResourceTag::etSoundEffect)) audio.PlaySound(clip);
}

void ShowSprite(Sprite& sprite, const std::string& name) {
    sprite.set_spriteName(name);
    // The size comes from the current image, so the name must be set first.
    sprite.MakePixelPerfect();
}

void ShowSprite(Sprite& sprite, std::string_view atlas, const std::string& name) {
    // The atlas must be set before the name, because the other overload then sizes the sprite by
    // the image found there.
    sprite.set_atlas(ResourceLoadManager::Instance().GetAtlas(atlas));
    ShowSprite(sprite, name);
}

SceneObject& CopyBelow(const SceneObject* original, SceneObject& parent) {
    SceneObject* const copy = CommonFunction::InstantiateObject(original, &parent);
    if (!copy) throw MissingError("A widget lacks the template of its parts.");
    return *copy;
}

}  // namespace hc
