// Sound sources that share a volume and a mute switch. A stopped source is reused before a new one is created.
#pragma once

#include <cstdint>
#include <vector>

#include "stage/objects/Ref.h"

namespace hc {

class AudioManager;
class AudioSource;

class AudioChannel {
public:
    explicit AudioChannel(const AudioManager& mgr) : _mgr(mgr) {}

    uint32_t id = 0;
    std::vector<Ref<AudioSource>> sources;  // in order of creation

    float volume() const { return _volume; }
    void set_volume(float volume);
    bool mute() const { return _mute; }
    void set_mute(bool mute);

    void CleanUnusedAudioSrc();
    // Throws RangeError for an index outside the list.
    AudioSource* GetAudioSource(int index) const;

private:
    const AudioManager& _mgr;
    float _volume = 1;
    bool _mute = false;
};

}  // namespace hc
