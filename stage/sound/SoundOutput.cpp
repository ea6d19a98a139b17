/*
 * Mixes sound through OpenAL on one of two devices. It starts with a loopback device, which
 * renders into memory just as many samples as Advance() asks for; UseSoundCard() can replace that
 * with a real card, which plays by itself. A source belongs to its AudioSource until Silence()
 * takes it over, while a clip's buffer is shared by all sources that play it. Advance() also frees
 * sources and buffers, so it matters with either device.
 */
#include "stage/sound/SoundOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
// alext.h must follow al.h and alc.h.
#include <AL/alext.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "base/Errors.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioSource.h"

namespace hc {

namespace {

constexpr int kRate = 44100;

// Opens the sound card without output on stderr. If that fails, the system's libraries would print many lines.
ALCdevice* OpenCardQuietly() {
    const int errors = dup(STDERR_FILENO);
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    dup2(nowhere, STDERR_FILENO);
    ALCdevice* const card = alcOpenDevice(nullptr);
    dup2(errors, STDERR_FILENO);
    close(nowhere);
    close(errors);
    return card;
}

}  // namespace

SoundOutput::SoundOutput() {
    // Overrides the machine's own settings, so that the samples are the same everywhere.
    static constexpr ALCint wishes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                        ALC_STEREO_SOFT,
                                        ALC_FORMAT_TYPE_SOFT,
                                        ALC_FLOAT_SOFT,
                                        ALC_FREQUENCY,
                                        kRate,
                                        ALC_HRTF_SOFT,
                                        ALC_FALSE,
                                        ALC_OUTPUT_LIMITER_SOFT,  // lowers the volume where the sound would be clipped
                                        ALC_TRUE,
                                        0};
    ALCdevice* const device = alcLoopbackOpenDeviceSOFT(nullptr);
    ALCcontext* const context = device ? alcCreateContext(device, wishes) : nullptr;
    if (!context) throw Error("OpenAL can't create a context.");
    Open(device, context);
}

SoundOutput::~SoundOutput() {
    Close();
}

void SoundOutput::Open(ALCdevice* device, ALCcontext* context) {
    m_device = device;
    m_context = context;
    alcMakeContextCurrent(context);
    // The gain belongs to the context, and a new one starts at 1, so the current volume has to be
    // set again.
    SetVolume(m_volume);
}

void SoundOutput::Close() {
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(m_context);
    alcCloseDevice(m_device);
    m_buffers.clear();
    m_silenced.clear();
}

bool SoundOutput::UseSoundCard(bool printsReason) {
    if (m_hasCard) return true;
    ALCdevice* const card = printsReason ? alcOpenDevice(nullptr) : OpenCardQuietly();
    if (!card) return false;
    // OpenAL offers a dummy device that discards all sound.
    const bool isDummy = std::string_view(alcGetString(card, ALC_ALL_DEVICES_SPECIFIER)) == "No Output";
    ALCcontext* const context = isDummy ? nullptr : alcCreateContext(card, nullptr);
    if (!context) {
        alcCloseDevice(card);
        return false;
    }
    // Gives up the old device only after the card has a context, so the failures above leave the
    // mixer as it was.
    Close();
    Open(card, context);
    m_hasCard = true;
    return true;
}

void SoundOutput::Record(AudioClip* clip) {
    m_recording = clip;
    if (!clip) return;
    clip->channels = 2;
    clip->rate = kRate;
}

void SoundOutput::Advance(double seconds) {
    // Goes first: a faded source holds its clip, and once that is released, the step below can
    // delete the buffer in the same call.
    DeleteSilenced(seconds);
    std::erase_if(m_buffers, [](const auto& entry) {
        if (!entry.second.clip.expired()) return false;
        alDeleteBuffers(1, &entry.second.id);
        return true;
    });
    if (m_hasCard) return;
    // Carries the fraction over, so no time is lost. A frame of 1/16 s is 2756.25 samples for each
    // channel: three calls mix 2756, and the fourth mixes 2757.
    m_due += seconds * kRate;
    const double whole = std::floor(m_due);
    m_due -= whole;
    // Mixes in small steps, so that a long pause needs no large buffer.
    constexpr size_t kMost = 4096;
    for (auto left = static_cast<size_t>(whole); left > 0;) {
        const size_t count = std::min(left, kMost);
        left -= count;
        m_mixed.resize(count * 2);
        alcRenderSamplesSOFT(m_device, m_mixed.data(), static_cast<ALCsizei>(count));
        // Rendering happens even without a recording, because it is what moves sounds on to their
        // end.
        if (!m_recording) continue;
        for (const float sample : m_mixed)
            m_recording->samples.push_back(static_cast<int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)));
    }
}

void SoundOutput::SetVolume(float volume) {
    m_volume = volume;
    alListenerf(AL_GAIN, volume);
}

void SoundOutput::SetPaused(bool isPaused) {
    if (m_hasCard) isPaused ? alcDevicePauseSOFT(m_device) : alcDeviceResumeSOFT(m_device);
}

unsigned SoundOutput::MakeSource() {
    ALuint id = 0;
    // Clears any older error, so that the check below sees only that of alGenSources().
    alGetError();
    alGenSources(1, &id);
    if (alGetError() != AL_NO_ERROR) {
        Debug::LogWarning("Too many sounds play at once.");
        return 0;
    }
    // All sources are equally loud, wherever their objects are.
    alSourcei(id, AL_SOURCE_RELATIVE, AL_TRUE);
    return id;
}

void SoundOutput::Silence(unsigned source, std::shared_ptr<const AudioClip> clip) {
    alSourcef(source, AL_GAIN, 0);  // OpenAL changes the volume gradually
    m_silenced.push_back({source, std::move(clip)});
}

// A source is deleted by the first call that finds at least 0.1 s on its clock. With frames of
// 0.04 s, the calls read 0, 0.04, 0.08 and 0.12, and the fourth deletes it. The first call reads 0
// however long the frame is, so the fade gets mixed.
void SoundOutput::DeleteSilenced(double seconds) {
    constexpr double kSecondsToFade = 0.1;  // a sound card may work in large steps
    std::erase_if(m_silenced, [seconds](Silenced& old) {
        // Compares the time before this frame, which hasn't been mixed yet.
        if (std::exchange(old.seconds, old.seconds + seconds) < kSecondsToFade) return false;
        alDeleteSources(1, &old.source);
        return true;
    });
}

// Looks a clip up by its address, which a new clip may get after an old one is gone. The weak
// pointer tells the two apart: if it doesn't lead to this clip, the entry's old buffer is
// replaced. The samples are copied once, so later changes to them aren't heard while the entry
// lasts.
unsigned SoundOutput::BufferOf(const std::shared_ptr<const AudioClip>& clip) {
    Buffer& known = m_buffers[clip.get()];
    if (known.clip.lock() == clip) return known.id;
    known.clip = clip;
    if (known.id) alDeleteBuffers(1, &known.id);
    alGenBuffers(1, &known.id);
    alBufferData(known.id, clip->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, clip->samples.data(),
                 static_cast<ALsizei>(clip->samples.size() * sizeof(int16_t)), clip->rate);
    return known.id;
}

std::string SoundOutput::ToText() const {
    std::string text;
    for (const AudioSource* source : m_started) {
        // A sound that ended by itself stays in the list until its AudioSource is stopped or
        // played again.
        if (source->isPlaying()) text += source->ToText() + '\n';
    }
    return text;
}

}  // namespace hc
