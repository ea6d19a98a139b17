// Where all sound is mixed. A program that wants to be heard calls UseSoundCard() before anything plays. All others,
// tests and machines without a card among them, mix just as much as time passes, and come to the same samples in each
// run: Record() keeps them.
#pragma once

#include <AL/alc.h>

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"

namespace hc {

class AudioSource;
struct AudioClip;

class SoundOutput : public Singleton<SoundOutput> {
public:
    SoundOutput();
    ~SoundOutput();

    // False when there is none; then it goes on without.
    bool UseSoundCard();
    // Everything that is mixed from now on is added to this clip; none ends it. A sound card keeps nothing.
    void Record(AudioClip* clip);

    // --- for listeners
    void Advance(double seconds);
    void SetVolume(float volume);
    void SetPaused(bool isPaused);

    // --- for sources
    // The library's numbers for a new source, 0 when there are too many, and for the sound of a clip.
    unsigned MakeSource();
    unsigned BufferOf(const std::shared_ptr<const AudioClip>& clip);

    // A line for each source that plays, in order of beginning.
    std::string ToText() const;

private:
    friend class AudioSource;

    struct Buffer {
        std::weak_ptr<const AudioClip> clip;
        unsigned id = 0;
    };

    void Open(ALCdevice* device, const int* wishes);
    void Close();

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    bool m_hasCard = false;
    float m_volume = 0;  // until somebody listens
    double m_due = 0;    // samples whose time has come, but not whole ones
    std::vector<float> m_mixed;
    AudioClip* m_recording = nullptr;
    std::unordered_map<const AudioClip*, Buffer> m_buffers;
    std::vector<const AudioSource*> m_started;
};

}  // namespace hc
