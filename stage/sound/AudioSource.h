// Plays one sound at a time, from its beginning. The sound stops when this component or its object is switched off.
#pragma once

#include <memory>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

struct AudioClip;

class AudioSource : public Component {
public:
    // Setting another clip stops the current sound.
    const std::shared_ptr<const AudioClip>& clip() const { return m_clip; }
    void set_clip(const std::shared_ptr<const AudioClip>& clip);
    float volume() const { return m_volume; }  // 0 to 1
    void set_volume(float volume);
    float pitch() const { return m_pitch; }  // 2 is an octave higher, and twice as fast
    void set_pitch(float pitch);
    bool loop() const { return m_isLoop; }
    void set_loop(bool loop);
    bool mute() const { return m_isMute; }  // the sound goes on, but can't be heard
    void set_mute(bool mute);

    void Play();
    void Stop();
    bool isPlaying() const;

    // Returns a text such as "Match/Ball: Bounce, volume 0.8, loop".
    std::string ToText() const;

protected:
    void OnDisabled() override;

private:
    void Apply() const;

    std::shared_ptr<const AudioClip> m_clip;
    float m_volume = 1;
    float m_pitch = 1;
    bool m_isLoop = false;
    bool m_isMute = false;
    unsigned m_source = 0;  // id of the OpenAL source; 0 if there is none yet
};

}  // namespace hc
