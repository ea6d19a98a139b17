/*
 * Controls one OpenAL source, which Play() makes when needed and reuses once its sound has ended.
 * The settings live in members, and Apply() copies them to the source if there is one, so they can
 * be set at any time. A sound that is cut off takes its source with it: the mixer fades that out,
 * and the next Play() makes a new one.
 */
#include "stage/sound/AudioSource.h"

#include <AL/al.h>

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "stage/maths/Maths.h"
#include "stage/objects/SceneObject.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/SoundOutput.h"

namespace hc {

void AudioSource::set_clip(const std::shared_ptr<const AudioClip>& clip) {
    if (clip == m_clip) return;
    // Comes before the assignment, since Stop() hands the old clip to the mixer along with its
    // source.
    Stop();
    m_clip = clip;
}

void AudioSource::set_volume(float volume) {
    m_volume = Clamp01(volume);
    Apply();
}

void AudioSource::set_pitch(float pitch) {
    // With a pitch of 0, a sound would never end.
    m_pitch = std::clamp(pitch, 0.01f, 100.0f);
    Apply();
}

void AudioSource::set_loop(bool loop) {
    m_isLoop = loop;
    Apply();
}

void AudioSource::set_mute(bool mute) {
    m_isMute = mute;
    Apply();
}

void AudioSource::Apply() const {
    if (!m_source) return;
    alSourcef(m_source, AL_GAIN, m_isMute ? 0 : m_volume);
    alSourcef(m_source, AL_PITCH, m_pitch);
    alSourcei(m_source, AL_LOOPING, m_isLoop ? AL_TRUE : AL_FALSE);
}

void AudioSource::Play() {
    if (!m_clip || !isOn()) return;
    SoundOutput& output = SoundOutput::Instance();
    Stop();
    if (!m_source) m_source = output.MakeSource();
    if (!m_source) return;
    alSourcei(m_source, AL_BUFFER, static_cast<ALint>(output.BufferOf(m_clip)));
    Apply();
    alSourcePlay(m_source);
    output.m_started.push_back(this);
}

void AudioSource::Stop() {
    if (!m_source) return;
    SoundOutput& output = SoundOutput::Instance();
    std::erase(output.m_started, this);
    // With m_source at 0, later settings can't reach the fading source and make it audible again.
    if (isPlaying()) return output.Silence(std::exchange(m_source, 0), m_clip);
    alSourceStop(m_source);
    // Detaches the buffer, because OpenAL refuses to delete one that a source still uses.
    alSourcei(m_source, AL_BUFFER, 0);
}

bool AudioSource::isPlaying() const {
    if (!m_source) return false;
    ALint state = 0;
    alGetSourcei(m_source, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

void AudioSource::OnDisabled() {
    Stop();
    // An idle source survives Stop(), whereas one that was playing now belongs to the mixer.
    if (!m_source) return;
    alDeleteSources(1, &m_source);
    m_source = 0;
}

std::string AudioSource::ToText() const {
    std::string text = object().path() + ": " + (m_clip ? m_clip->name : "no clip");
    if (m_volume != 1) FormatTo(text, ", volume {0}", m_volume);
    if (m_pitch != 1) FormatTo(text, ", pitch {0}", m_pitch);
    if (m_isLoop) text += ", loop";
    if (m_isMute) text += ", mute";
    return text;
}

}  // namespace hc
