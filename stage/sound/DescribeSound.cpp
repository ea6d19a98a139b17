/*
 * Registers two components by name; only the source also exposes properties and functions.
 */
#include "stage/sound/DescribeSound.h"

#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"

namespace hc {

void DescribeSound() {
    static bool isDone = false;
    // Sets the flag while reading its old value, so a second call registers nothing again.
    if (std::exchange(isDone, true)) return;
    DescribeComponent<AudioListener>("AudioListener");
    DescribeComponent<AudioSource>("AudioSource")
        .HC_PROPERTIES(AudioSource, clip, volume, pitch, loop, mute)
        .Function<&AudioSource::Play>("Play")
        .Function<&AudioSource::Stop>("Stop");
}

}  // namespace hc
