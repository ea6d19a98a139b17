#include "client/ui/audio/MatchSoundPlayer.h"

#include <algorithm>
#include <set>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/common/CosmeticRandom.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundConfig.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

constexpr int32_t kFirstSpeech = 201, kLastSpeech = 9999;
constexpr int kClipsPerFrame = 5;
// Clips that the match plays directly, without an event in the table.
constexpr std::string_view kBallClips[] = {"Misc/Bound_02", "Misc/Bound_03", "Misc/Bound_04",
                                           "Misc/Rim_01",   "Misc/Pass_01",  "Misc/3point_01"};

const MatchSound* SoundsOf(int32_t evt) {
    return ConfigManager::GetConfig<MatchSoundConfig>()->GetSounds(evt);
}

// Returns whether the event's clips are loaded in advance. All other clips are loaded when they are played.
bool IsPreloaded(MatchSoundEvent evt) {
    using enum MatchSoundEvent;
    return evt <= BuzzerBeater || (evt >= LeaveGround && evt <= OnGround);
}

std::vector<std::string> PathsToPreload() {
    std::vector<std::string> paths;
    for (const auto& entry : EnumTable(MatchSoundEvent{})) {
        const MatchSound* const row = IsPreloaded(entry.value) ? SoundsOf(static_cast<int32_t>(entry.value)) : nullptr;
        if (!row) continue;
        for (const MatchSound::Item& item : row->sounds) paths.push_back(item.path());
        for (const MatchSound::Item& item : row->narrator_sounds) paths.push_back(item.path());
    }
    paths.insert(paths.end(), std::begin(kBallClips), std::end(kBallClips));
    return paths;
}

}  // namespace

// --- playing

void MatchSoundPlayer::PlaySound(int32_t evt, bool bBGSound, bool loop) {
    // While the client catches up, minutes of the match pass in a few seconds, and all their sounds would play at once.
    // Only a background sound is played: it goes on when the player sees the match or, after its end, his result.
    if (AudioManager::Instance().mute() || (ClientStatus::Instance().isCatchingUp && !bBGSound)) return;
    onEvent(evt);
    const MatchSound* const row = SoundsOf(evt);
    if (!row) return Debug::LogFormat("No sounds for event:{0}", evt);
    const uint32_t channel = bBGSound                                    ? AudioManager::kMusic
                             : evt >= kFirstSpeech && evt <= kLastSpeech ? AudioManager::kNarrator
                                                                         : AudioManager::kMatchEffects;
    for (const std::vector<MatchSound::Item>* choices : {&row->sounds, &row->narrator_sounds}) {
        if (choices->empty()) continue;
        const int32_t drawn = CosmeticRandom::Instance().Range(0, static_cast<int32_t>(choices->size()));
        const MatchSound::Item& item = (*choices)[static_cast<size_t>(drawn)];
        m_soundsToPlay.push_back({item.soundId, channel, loop, static_cast<float>(item.fLag)});
    }
}

void MatchSoundPlayer::Update(float deltaTime) {
    std::set<std::pair<uint32_t, std::string>> begun;
    for (size_t i = m_soundsToPlay.size(); i-- > 0;) {
        Pending& sound = m_soundsToPlay[i];
        sound.waited += deltaTime;
        if (sound.waited <= sound.lag) continue;
        // A clip that starts twice at the same time would only sound twice as loud.
        if (begun.emplace(sound.channel, sound.soundId).second) Play(sound);
        m_soundsToPlay.erase(m_soundsToPlay.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void MatchSoundPlayer::Play(const Pending& sound) const {
    AudioManager& audio = AudioManager::Instance();
    const std::string path = "Misc/" + sound.soundId;
    ClipPtr clip;
    if (!TryGetClip(path, clip)) clip = audio.GetClip(path, ResourceTag::etSoundEffect);
    if (!clip) return Debug::LogWarningFormat("Sound file {0} not found", sound.soundId);
    // A new sentence of the narrator interrupts the previous one.
    audio.PlaySound(clip, sound.channel, sound.channel == AudioManager::kNarrator, 1, 1, sound.loop);
}

// --- preloaded clips

Routine MatchSoundPlayer::LoadSound() {
    if (!m_soundsClips.empty()) co_return;
    const std::vector<std::string> paths = PathsToPreload();
    int loaded = 0;
    for (const std::string& path : paths) {
        while (ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading) co_await NextFrame();
        if (m_soundsClips.Contains(path)) continue;
        Preload(path);
        if (++loaded % kClipsPerFrame == 0) co_await NextFrame();
    }
    Debug::LogFormat("sounds clip load over,totoal {0} clips loadded", m_soundsClips.size());
}

void MatchSoundPlayer::Preload(const std::string& path) {
    if (ClipPtr clip = AudioManager::Instance().GetClip(path, ResourceTag::etSoundEffect)) {
        ManageSoundClip(path, std::move(clip));
    }
}

void MatchSoundPlayer::UnLoadSound() {
    ResourceLoadManager::Instance().UnLoadResource(ResourceTag::etSoundEffect, false, false);
    m_soundsClips.Clear();
}

bool MatchSoundPlayer::TryGetClip(const std::string& vPath, ClipPtr& ac) const {
    const ClipPtr* const kept = m_soundsClips.Find(vPath);
    ac = kept ? *kept : nullptr;
    return ac != nullptr;
}

void MatchSoundPlayer::ManageSoundClip(const std::string& vPath, ClipPtr ac) {
    if (!vPath.empty()) m_soundsClips.InsertIfAbsent(vPath, std::move(ac));
}

}  // namespace hc
