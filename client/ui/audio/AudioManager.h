// All that the client lets be heard. One object, which outlives scenes, carries the listener and every source; sources
// are grouped in numbered channels. Music fades from one clip into the next, and so does the master volume.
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

    std::shared_ptr<BGMPlayer> m_bgmPlayer;  // callers put their own here
    bool m_bInited = false;
    bool roleMute = false;  // previews of roles are silent

    void Init();
    void Update();
    void OnEnding();
    // Takes over the switches of the scripts' table "AudioSettings".
    void UpdateByAudioSettings();

    // --- sounds. Paths begin below "Audio/"; a clip that can't be loaded is none, and playing none does nothing.
    Clip GetClip(std::string_view path);
    Clip GetClip(std::string_view path, ResourceTag tag);
    // Minutes of music take longer to decode than a frame should. Hold the answer until the clip is asked for.
    std::shared_ptr<const void> ReadAhead(std::string_view path);
    // With `overlap` it ends whatever the channel plays. How loud it is says the Common table under the clip's name,
    // or else the channel: `volume` isn't heeded.
    void PlaySound(const Clip& clip, uint32_t channel = kEffects, bool overlap = false, float volume = 1,
                   float pitch = 1, bool loop = false);
    void StopSound(uint32_t channel);
    void StoppAllSound();

    // --- music
    void PlayBGM(const Clip& clip, uint32_t channel = kMusic);
    void StopMusic();                      // at once, also one that was about to begin
    bool IsMusic(const Clip& clip) const;  // that plays
    void StartFadeOut(uint32_t channel);
    void StartFadeIn(const Clip& clip, uint32_t channel, float volume);  // once the last music has faded out
    // The tracks that the music table has for this place: in order for type 0, else by chance.
    void PlaySpecifiedMusic(std::string_view playPosition, uint32_t type);
    void PlayerOverTimeBGM();
    // One track, again and again.
    void PlayTrack(std::string_view name, float volume = 1);

    // --- loudness
    bool mute() const { return _mute; }
    void set_mute(bool mute);
    float volume() const { return _currentVolume; }
    void set_volume(float volume);  // fades there

    // --- channels; none before Init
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
    float m_time = 0;  // since stopped sources were last cleared away
    bool _mute = false;

    float _currentVolume = 1;
    float _volumeTarget = 1;
    bool _volumeFading = false;
    float _volumeFadeTime = 0;
    bool _getvolumeFadeTimeConfig = false;

    bool isFadeOut = false;  // the old music has gone, and the new one may begin
    RoutineHandle m_fadeOut;
    RoutineHandle m_fadeIn;
};

}  // namespace hc
