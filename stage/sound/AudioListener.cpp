/*
 * Keeps one master volume and one list of enabled listeners for the whole program, and passes the
 * result to the mixer. A change of either recomputes that volume, which is 0 while the list is
 * empty. The first listener in the list also drives the mixer's clock.
 */
#include "stage/sound/AudioListener.h"

#include <vector>

#include "base/Singleton.h"
#include "stage/maths/Maths.h"
#include "stage/objects/World.h"
#include "stage/sound/SoundOutput.h"

namespace hc {

namespace {

struct Hearing : Singleton<Hearing> {
    float volume = 1;
    std::vector<const AudioListener*> listeners;
};

void Apply() {
    const Hearing& hearing = Hearing::Instance();
    SoundOutput::Instance().SetVolume(hearing.listeners.empty() ? 0 : hearing.volume);
}

}  // namespace

float AudioListener::volume() {
    return Hearing::Instance().volume;
}

void AudioListener::set_volume(float volume) {
    Hearing::Instance().volume = Clamp01(volume);
    Apply();
}

void AudioListener::OnEnabled() {
    Hearing::Instance().listeners.push_back(this);
    Apply();
    // Pauses the sound while a phone shows another app.
    m_paused = World::Instance().paused.Add([](bool isPaused) { SoundOutput::Instance().SetPaused(isPaused); });
}

void AudioListener::OnDisabled() {
    std::erase(Hearing::Instance().listeners, this);
    Apply();
    m_paused = {};
}

void AudioListener::OnUpdate(const StageTime& time) {
    // If two listeners advanced the mixer, it would render two frames' worth of sound in one.
    if (Hearing::Instance().listeners.front() == this) SoundOutput::Instance().Advance(time.realDelta);
}

}  // namespace hc
