#include "stage/sound/DescribeSound.h"

#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"

namespace hc {

void DescribeSound() {
    static bool isDone = false;
    if (std::exchange(isDone, true)) return;
    DescribeComponent<AudioListener>("AudioListener");
    DescribeComponent<AudioSource>("AudioSource")
        .Property<&AudioSource::clip, &AudioSource::set_clip>("clip")
        .Property<&AudioSource::volume, &AudioSource::set_volume>("volume")
        .Property<&AudioSource::pitch, &AudioSource::set_pitch>("pitch")
        .Property<&AudioSource::loop, &AudioSource::set_loop>("loop")
        .Property<&AudioSource::mute, &AudioSource::set_mute>("mute")
        .Function<&AudioSource::Play>("Play")
        .Function<&AudioSource::Stop>("Stop");
}

}  // namespace hc
