/*
 * Passes a channel's volume and mute switch on to its sound sources, and removes those that have
 * stopped.
 */
#include "client/ui/audio/AudioChannel.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "client/ui/audio/AudioManager.h"
#include "stage/sound/AudioSource.h"

namespace hc {

// Also replaces the clip's own volume that AudioManager::PlaySound() may have given a source.
void AudioChannel::set_volume(float volume) {
    for (const Ref<AudioSource>& source : sources) source->set_volume(volume * _mgr.volume());
    _volume = volume;
}

void AudioChannel::set_mute(bool mute) {
    for (const Ref<AudioSource>& source : sources) source->set_mute(mute);
    _mute = mute;
}

// Removing sources shifts the later ones, so an index for GetAudioSource() may then mean another
// source.
void AudioChannel::CleanUnusedAudioSrc() {
    std::erase_if(sources, [](const Ref<AudioSource>& source) {
        if (source->isPlaying()) return false;
        source->Destroy();
        return true;
    });
}

AudioSource* AudioChannel::GetAudioSource(int index) const {
    if (index < 0 || index >= std::ssize(sources)) throw RangeError(Format("The channel has no source {0}.", index));
    return sources[static_cast<size_t>(index)].get();
}

}  // namespace hc
