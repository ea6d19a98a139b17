/*
 * Plays clips on sources that _GetSource() picks from a channel or adds to it. Init() has to come
 * first, since PlaySound() and PlayBGM() do nothing without the audio object. Update() drives the
 * removal of stopped sources, the track player and the fade of the master volume. A change of
 * music runs in two routines instead: one fades the old music out and sets isFadeOut, and the
 * other waits for that flag before it starts the new clip. The script's mute and the player's
 * settings both write to the same switches of the channels, so the last call wins.
 */
#include "client/ui/audio/AudioManager.h"

#include <cmath>

#include "base/ParseNumber.h"
#include "client/common/ClientStatus.h"
#include "client/common/Scheduler.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/CatchAndLog.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"

namespace hc {

namespace {

constexpr uint32_t kChannels = 10;
constexpr float kCleanSeconds = 3;
constexpr float kUsualFadeSeconds = 3;
constexpr float kSameVolume = 0.01f;
// Music fades are counted in frames, not seconds. At 60 frames per second, a full fade-in takes
// about 0.67 seconds.
constexpr int kMusicFadeFrames = 40;
constexpr float kMusicStep = 1.0f / kMusicFadeFrames;

// Returns the clip's own volume from the Common table, or 0. Doesn't log a missing volume, since most clips have none.
float OwnVolumeOf(const AudioClip& clip) {
    const CommonConfig* const settings = ConfigManager::Instance().TryGetConfig<CommonConfig>();
    // Takes the part after the last slash, so "UI/Click" gives "Click". Without a slash, rfind()
    // returns npos, and adding 1 wraps around to 0, which keeps the whole name.
    const std::string name = clip.name.substr(clip.name.rfind('/') + 1);
    const std::string* const volume = settings ? settings->configs.Find(name) : nullptr;
    return volume ? ParseOr<float>(*volume) : 0;
}

}  // namespace

void AudioManager::Init() {
    if (!m_goAudioAndListener) {
        m_goAudioAndListener = SceneObject::Create("AudioManager", &World::Instance().systemRoot());
        m_goAudioAndListener->AddComponent<AudioListener>();
        // Channels left from an earlier audio object refer to its sources, so they are dropped
        // before new ones are made.
        m_sources.clear();
        for (uint32_t channel = 0; channel < kChannels; ++channel) m_sources.try_emplace(channel, *this);
        for (const uint32_t channel : {kMusic, kMatchEffects, kNarrator, kRoles, kInterface}) _GetSource(channel);
    }
    if (LuaScriptMgr::Instance()) UpdateByAudioSettings();
    m_bInited = true;
}

void AudioManager::OnEnding() {
    // The fades must end before the channels are cleared, because after each frame they use the
    // music channel without checking that it exists.
    EndMusicFades();
    m_sources.clear();
    if (m_goAudioAndListener) m_goAudioAndListener->DestroyNow();
}

void AudioManager::Update() {
    const float seconds = World::Instance().time().realSeconds();
    m_time += seconds;
    // While a scene loads, tracks and the master volume stand still and no source is removed. The
    // time for the next cleaning has already been counted, though.
    if (ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading) return;

    if (m_time > kCleanSeconds) {
        m_time = 0;
        for (auto& [number, channel] : m_sources) {
            if (number != kInterface) channel.CleanUnusedAudioSrc();
        }
    }
    if (m_bgmPlayer) m_bgmPlayer->Update(seconds);
    if (_volumeFading) FadeMasterVolume(seconds);
}

void AudioManager::UpdateByAudioSettings() {
    const LuaTable settings = ScriptTable("AudioSettings");
    const auto isOn = [&settings](const char* name) {
        // Without the table, nothing is muted. With it, each of the three switches must be a
        // boolean. They are all read before a channel is touched, so an error leaves the channels
        // as they were.
        if (!settings) return false;
        const LuaValue value = settings[name];
        if (!value.boolean()) throw ScriptError(Format("AudioSettings.{0} is neither true nor false.", name));
        return *value.boolean();
    };
    const bool musicMute = isOn("musicMute");
    const bool soundMute = isOn("soundMute");
    roleMute = isOn("roleSoundMute");
    for (auto& [number, channel] : m_sources) channel.set_mute(number == kMusic ? musicMute : soundMute);
}

// --- sounds

AudioManager::Clip AudioManager::GetClip(std::string_view path) {
    return GetClip(path, ResourceTag::etUISoundLua);
}

AudioManager::Clip AudioManager::GetClip(std::string_view path, ResourceTag tag) {
    return CatchAndLog([&] {
        return Loader::CLoaderHelper::Instance().LoadAsset<AudioClip>(std::string(AudioPath).append(path), tag, true);
    });
}

std::shared_ptr<const void> AudioManager::ReadAhead(std::string_view path) {
    if (_mute) return nullptr;  // while muted, no music is loaded
    return Assets::Instance().ReadSoundAhead(std::string(AudioPath).append(path));
}

void AudioManager::PlaySound(const Clip& clip, uint32_t channel, bool overlap, float volume, float pitch, bool loop) {
    if (!m_goAudioAndListener || !clip) return;
    AudioSource& source = _GetSource(channel);
    // The source is chosen before the others are stopped. It is idle or new at this point, so
    // stopping the channel doesn't affect it.
    if (overlap) StopSound(channel);
    source.set_pitch(pitch);
    source.set_loop(loop);
    source.set_clip(clip);
    const float own = OwnVolumeOf(*clip);
    // The clip's own volume replaces that of the channel and isn't multiplied by it: with 0.4 in
    // the table, the source gets 0.4 whatever the channel has. The channel exists here, because
    // _GetSource() creates a missing one.
    source.set_volume(own > 0 ? own : FindChannel(channel)->volume());
    source.Play();
}

void AudioManager::StopSound(uint32_t channel) {
    const AudioChannel* const found = FindChannel(channel);
    if (!found) return;
    for (const Ref<AudioSource>& source : found->sources) source->Stop();
}

// Doesn't end the music fades, so new music that waits for its fade-in still starts. StopMusic()
// cancels that too.
void AudioManager::StoppAllSound() {
    for (const auto& [number, channel] : m_sources) StopSound(number);
}

AudioChannel* AudioManager::FindChannel(uint32_t channel) {
    const auto found = m_sources.find(channel);
    return found == m_sources.end() ? nullptr : &found->second;
}

AudioSource& AudioManager::_GetSource(uint32_t number) {
    AudioChannel& channel = m_sources.try_emplace(number, *this).first->second;
    // A source counts as idle until it plays. Two calls in a row without Play() in between
    // therefore return the same source.
    const auto idle = std::ranges::find_if(channel.sources, [](const auto& source) { return !source->isPlaying(); });
    AudioSource& source = idle != channel.sources.end()
                              ? **idle
                              : *channel.sources.emplace_back(m_goAudioAndListener->AddComponent<AudioSource>());
    source.set_mute(channel.mute());
    return source;
}

// --- music

void AudioManager::PlayBGM(const Clip& clip, uint32_t channel) {
    if (!m_goAudioAndListener) return;
    // Also clears isFadeOut. If it were still set from an earlier fade-out, the new music would
    // start before the old one has faded.
    EndMusicFades();
    StartFadeOut(channel);
    StartFadeIn(clip, channel, m_bgmPlayer ? m_bgmPlayer->volume : 1);
}

void AudioManager::StartFadeOut(uint32_t channel) {
    m_fadeOut.Stop();
    m_fadeOut = Scheduler::Instance().StartRoutine(BGMFadeOut(channel));
}

void AudioManager::StartFadeIn(const Clip& clip, uint32_t channel, float volume) {
    m_fadeIn.Stop();
    m_fadeIn = Scheduler::Instance().StartRoutine(BGMFadeIn(clip, channel, volume));
}

void AudioManager::StopMusic() {
    EndMusicFades();
    StopSound(kMusic);
}

bool AudioManager::IsMusic(const Clip& clip) const {
    // FindChannel() isn't const, so the channel is looked up directly.
    const auto music = m_sources.find(kMusic);
    return clip && music != m_sources.end() && std::ranges::any_of(music->second.sources, [&](const auto& source) {
               return source->isPlaying() && source->clip() == clip;
           });
}

void AudioManager::EndMusicFades() {
    m_fadeOut.Stop();
    m_fadeIn.Stop();
    isFadeOut = false;
}

Routine AudioManager::BGMFadeOut(uint32_t channel) {
    // Lowers the volume by 1/40 per frame, which takes about 39 frames from full volume. Stopping
    // the sound then frees its source for the new music.
    while (m_BgmChannel() && m_BgmChannel()->volume() > kMusicStep) {
        co_await EndOfFrame();
        m_BgmChannel()->set_volume(m_BgmChannel()->volume() - kMusicStep);
    }
    StopSound(kMusic);
    isFadeOut = true;
}

// The clip is passed by value, because the routine outlives the call and must keep the clip alive
// while it waits.
Routine AudioManager::BGMFadeIn(Clip clip, uint32_t channel, float volume) {
    do {
        co_await EndOfFrame();
    } while (!isFadeOut);
    isFadeOut = false;
    AudioSource& source = _GetSource(channel);
    source.set_loop(true);
    source.set_clip(clip);
    // Set after _GetSource(), so that a newly added source is silenced too, and before Play(), so
    // that the music doesn't start with a loud frame.
    m_BgmChannel()->set_volume(0);
    source.Play();
    // The number of steps sets the final volume: 0.5 gives 20 steps of 1/40, which end at 0.5.
    for (int step = 0; static_cast<float>(step) < volume * kMusicFadeFrames; ++step) {
        co_await EndOfFrame();
        m_BgmChannel()->set_volume(m_BgmChannel()->volume() + kMusicStep);
    }
}

void AudioManager::PlaySpecifiedMusic(std::string_view playPosition, uint32_t type) {
    const BGMConfig* const table = ConfigManager::GetConfig<BGMConfig>();
    // The table may be registered, but not read yet. Then the current music continues.
    const bool isRead = table && !table->m_bgmDict.empty();
    const std::vector<BGMData>* const rows = isRead ? table->GetBGMData(playPosition) : nullptr;
    // Returns before the player is replaced, so an unknown position leaves the current music
    // alone.
    if (!rows) return;
    m_bgmPlayer = std::make_shared<BGMPlayer>();
    for (const BGMData& row : *rows) m_bgmPlayer->m_tracks.push_back({row.Path});
    m_bgmPlayer->Play(type == 0 ? BGMPlayer::PlaySequence::eNormal : BGMPlayer::PlaySequence::eRandom);
}

void AudioManager::PlayerOverTimeBGM() {
    PlayTrack("UIBgm/BgmOverTime", m_bgmPlayer ? m_bgmPlayer->volume : 1);
}

void AudioManager::PlayTrack(std::string_view name, float volume) {
    m_bgmPlayer = std::make_shared<BGMPlayer>();
    m_bgmPlayer->m_tracks.push_back({std::string(name)});
    m_bgmPlayer->volume = volume;
    m_bgmPlayer->Play(BGMPlayer::PlaySequence::eNormal);
}

// --- volume and mute

void AudioManager::set_mute(bool mute) {
    _mute = mute;
    // Sets all channels alike, and so replaces the separate switches for music and sounds until
    // UpdateByAudioSettings() runs again.
    for (auto& [number, channel] : m_sources) channel.set_mute(mute);
}

void AudioManager::set_volume(float volume) {
    const float previous = std::exchange(_volumeTarget, volume);
    // If the target hardly changes, a running fade simply continues to the new value. If the
    // volume is already close to a new target, the fade ends there: during a fade from 1 to 0.5, a
    // request for 0.8 at 0.8 stops it.
    if (std::abs(previous - volume) < kSameVolume) {
        if (!_volumeFading) _currentVolume = volume;
    } else if (std::abs(volume - _currentVolume) < kSameVolume) {
        _volumeFading = false;
        AudioListener::set_volume(_currentVolume = volume);
    } else {
        ReadFadeTime();
        _volumeFading = true;
    }
}

void AudioManager::ReadFadeTime() {
    const CommonConfig* const settings = ConfigManager::Instance().TryGetConfig<CommonConfig>();
    if (_getvolumeFadeTimeConfig || !settings) return;
    // GetFloat() reports whether the entry exists. If it doesn't, the usual time applies, and the
    // next change of volume looks again.
    _getvolumeFadeTimeConfig = settings->GetFloat("AudioVolumeFadeTime", _volumeFadeTime);
    if (!_getvolumeFadeTimeConfig) _volumeFadeTime = kUsualFadeSeconds;
}

// _volumeFadeTime is the time from silence to full volume, so a smaller change takes less time.
void AudioManager::FadeMasterVolume(float seconds) {
    const float left = _volumeTarget - _currentVolume;
    // Jumps to the target once the rest would take no longer than this frame, so the volume can't
    // overshoot. With a fade time of 3, going from 1 to 0.5 needs 1.5 seconds, and a frame of 0.1
    // seconds lowers the volume to about 0.967. A fade time of 0, as before the table is
    // available, leads straight to the target without a division by 0.
    _volumeFading = std::abs(left) * _volumeFadeTime > seconds;
    _currentVolume = _volumeFading ? _currentVolume + std::copysign(seconds / _volumeFadeTime, left) : _volumeTarget;
    AudioListener::set_volume(_currentVolume);
}

}  // namespace hc
