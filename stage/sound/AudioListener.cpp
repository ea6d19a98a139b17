#include "stage/sound/AudioListener.h"

#include "stage/maths/Maths.h"
#include "stage/objects/World.h"
#include "stage/sound/SoundOutput.h"

namespace hc {

void AudioListener::set_volume(float volume) {
    s_volume = Clamp01(volume);
    Apply();
}

void AudioListener::Apply() {
    SoundOutput::Instance().SetVolume(s_all.empty() ? 0 : s_volume);
}

void AudioListener::OnEnabled() {
    s_all.push_back(this);
    Apply();
    // A phone that shows something else is quiet.
    m_paused = World::Instance().paused.Add([](bool isPaused) { SoundOutput::Instance().SetPaused(isPaused); });
}

void AudioListener::OnDisabled() {
    std::erase(s_all, this);
    Apply();
    m_paused = {};
}

void AudioListener::OnUpdate(const StageTime& time) {
    if (s_all.front() == this) SoundOutput::Instance().Pass(time.realDelta);
}

}  // namespace hc
