// Plays the client's music and sounds, except for the voices of roles in previews. One object, which outlives scenes,
// has the audio listener and the sound sources. The sources are grouped in numbered channels. Music fades from one clip
// to the next, and the master volume changes gradually, too.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>

#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/ui/audio/AudioChannel.h"
#include "client/ui/audio/BGMPlayer.h"

namespace hc {

class SceneObject;
struct AudioClip;
enum class ResourceTag : int16_t;

class AudioManager : public Singleton<AudioManager> {
public:
    using Clip = std::shared_ptr<const AudioClip>;

    static constexpr std::string_view AudioPath = "Audio/";
    static constexpr uint32_t kMusic = 0, kEffects = 1, kInterface = 2, kMatchEffects = 3, kNarrator = 4, kRoles = 5;

    std::shared_ptr<BGMPlayer> m_bgmPlayer;  // plays lists of tracks; callers may replace it
    bool m_bInited = false;
    bool roleMute = false;  // mutes the voices of roles, in previews and messages

    void Init();
    void Update();
    void OnEnding();
    // Applies the mute switches of the scripts' table "AudioSettings".
    void UpdateByAudioSettings();

    // --- sounds. Paths are relative to "Audio/". GetClip() returns nullptr if a clip can't be loaded.
    // PlaySound() ignores nullptr.
    Clip GetClip(std::string_view path);
    Clip GetClip(std::string_view path, ResourceTag tag);
    // Starts to decode a long piece of music in the background, because that takes longer than a frame should. Keep the
    // returned pointer until the clip is requested.
    std::shared_ptr<const void> ReadAhead(std::string_view path);
    // Despite its name, `overlap` stops the channel's other sounds first. The volume is that of the clip in the Common
    // table, or else that of the channel; `volume` has no effect.
    void PlaySound(const Clip& clip, uint32_t channel = kEffects, bool overlap = false, float volume = 1,
                   float pitch = 1, bool loop = false);
    void StopSound(uint32_t channel);
    void StoppAllSound();

    // --- music
    void PlayBGM(const Clip& clip, uint32_t channel = kMusic);
    void StopMusic();                      // without a fade; also cancels music that is about to start
    bool IsMusic(const Clip& clip) const;  // whether the clip is playing as music
    void StartFadeOut(uint32_t channel);
    void StartFadeIn(const Clip& clip, uint32_t channel, float volume);  // starts once the last music has faded out
    // Plays the tracks that the music table lists for `playPosition`: in order if `type` is 0, otherwise at random.
    void PlaySpecifiedMusic(std::string_view playPosition, uint32_t type);
    void PlayerOverTimeBGM();
    // Plays one track in an endless loop.
    void PlayTrack(std::string_view name, float volume = 1);

    // --- volume and mute. This mute is for scripts. The player's own settings are in the script AudioSettings.
    bool mute() const { return _mute; }
    void set_mute(bool mute);
    float volume() const { return _currentVolume; }
    void set_volume(float volume);  // the volume changes gradually

    // --- channels. These return nullptr before Init().
    AudioChannel* FindChannel(uint32_t channel);
    AudioChannel* m_BgmChannel() { return FindChannel(kMusic); }
    AudioChannel* m_UIChannel() { return FindChannel(kInterface); }
    AudioChannel* m_matchEffectChannel() { return FindChannel(kMatchEffects); }
    AudioChannel* m_narratorChannel() { return FindChannel(kNarrator); }
    AudioChannel* m_outRoleSoundChannel() { return FindChannel(kRoles); }

private:
    AudioSource& _GetSource(uint32_t channel);
    Routine BGMFadeOut(uint32_t channel);
    Routine BGMFadeIn(Clip clip, uint32_t channel, float volume);
    void EndMusicFades();
    void FadeMasterVolume(float seconds);
    void ReadFadeTime();

    std::map<uint32_t, AudioChannel> m_sources;
    Ref<SceneObject> m_goAudioAndListener;
    float m_time = 0;  // seconds since stopped sources were last removed
    bool _mute = false;

    float _currentVolume = 1;
    float _volumeTarget = 1;
    bool _volumeFading = false;
    float _volumeFadeTime = 0;
    bool _getvolumeFadeTimeConfig = false;

    bool isFadeOut = false;  // the old music has faded out, so the new one may start
    RoutineHandle m_fadeOut;
    RoutineHandle m_fadeIn;
};

}  // namespace hc
