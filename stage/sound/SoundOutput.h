// The mixer. A program that wants to be heard calls UseSoundCard() before anything plays. Otherwise, as in tests and on
// machines without a sound card, the sound is only mixed in memory: Advance() mixes as many seconds as have passed, and
// each run gives the same samples. Record() stores them.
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

    // Returns false if no sound card can be used. The mixer then works on without one. With `printsReason`, the sound
    // library prints on stderr what went wrong.
    bool UseSoundCard(bool printsReason = false);
    // Starts to append all mixed sound to the clip; nullptr stops that. With a sound card, nothing is recorded.
    void Record(AudioClip* clip);

    // --- for AudioListener
    void Advance(double seconds);
    void SetVolume(float volume);
    void SetPaused(bool isPaused);

    // --- for AudioSource
    // Returns the OpenAL id of a new source, or 0 if there are too many.
    unsigned MakeSource();
    // Fades a playing source out within milliseconds, and then deletes it. Stopping it at once would cause a click.
    void Silence(unsigned source, std::shared_ptr<const AudioClip> clip);
    // Returns the OpenAL id of a buffer with the clip's samples.
    unsigned BufferOf(const std::shared_ptr<const AudioClip>& clip);

    // Returns a line for each source that is playing, in the order in which they started.
    std::string ToText() const;

private:
    friend class AudioSource;

    struct Buffer {
        std::weak_ptr<const AudioClip> clip;
        unsigned id = 0;
    };

    struct Silenced {
        unsigned source = 0;
        std::shared_ptr<const AudioClip> clip;  // keeps the source's buffer
        double seconds = 0;                     // since Silence()
    };

    void DeleteSilenced(double seconds);
    void Open(ALCdevice* device, ALCcontext* context);
    void Close();

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    bool m_hasCard = false;
    float m_volume = 0;  // 0 until there is a listener
    double m_due = 0;    // fraction of a sample that the last Advance() left over
    std::vector<float> m_mixed;
    AudioClip* m_recording = nullptr;
    std::unordered_map<const AudioClip*, Buffer> m_buffers;
    std::vector<const AudioSource*> m_started;
    std::vector<Silenced> m_silenced;
};

}  // namespace hc
