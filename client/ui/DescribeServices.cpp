/*
 * Registers the functions, scene classes and audio classes that scripts call by name. A function
 * with a single form is passed as a pointer, while overloads that share a name are wrapped in
 * lambdas with explicit argument types. Where a list of strings follows, it names the parameters,
 * and an entry such as "loop=False" also carries a default. The three helpers share no variables,
 * and DescribeServices() runs them in turn.
 */
#include "client/resources/ResourceTag.h"
#include "client/script/LuaComponent.h"
#include "client/ui/DescribeUI.h"
#include "client/ui/Popups.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundConfig.h"
#include "stage/objects/Describe.h"
#include "stage/play/Scenes.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/Input.h"

namespace hc {

namespace {

// The using directive lets the pointers below name the functions without their namespace. The
// string beside each pointer is the name that scripts see.
void DescribeFunctions() {
    using namespace CommonFunction;
    // Only isUnique has a default in this list. The names stand for the parameters by position, so
    // a change to the C++ signature needs the same change here.
    ClassInfo::DescribeNamespace("CommonFunction")
        .Function<&ShowPopupMsg>("ShowPopupMsg", {"message", "parent", "onOKClick", "onCancelClick", "okLabel",
                                                  "cancelLabel", "isUnique=True"})
        .Function<&ShowPopupMsgWithClose>("ShowPopupMsgWithClose")
        .Function<&ShowTip>("ShowTip")
        .Function<&ShowErrorMsg>("ShowErrorMsg")
        .Function<&ShowRitchTip>("ShowRitchTip", {"message", "parent", "onOKClick", "onCancelClick", "okLabel",
                                                  "cancelLabel", "isAccountSwitch=False"})
        .Function<&ShowInviteMsg>("ShowInviteMsg")
        .Function<&ShowUpdateTip>("ShowUpdateTip")
        .Function<&PopPauseDlg>("PopPauseDlg")
        .Function<&ShowWaitUI>("ShowWaitUI")
        .Function<&StopWaitUI>("StopWaitUI")
        .Function<&ShowWait>("ShowWait")
        .Function<&ShowWaitWithParam>("ShowWaitWithParam")
        .Function<&StopWait>("StopWait")
        .Function<&ShowWaitMask>("ShowWaitMask")
        .Function<&HideWaitMask>("HideWaitMask")
        .Function("InstantiateObject",
                  [](const std::string& path, SceneObject* parent) { return InstantiateObject(path, parent); })
        .Function("InstantiateObject",
                  [](SceneObject* original, SceneObject* parent, std::optional<std::string> path) {
                      // The overloads differ in their first argument, a path or an object. In this
                      // one the path is optional, and value_or() supplies the text if the caller
                      // gives none.
                      return InstantiateObject(original, parent, path.value_or(""));
                  })
        .Function<&ClearGridChild>("ClearGridChild")
        .Function<&ClearTableChild>("ClearTableChild")
        .Function<&GetObjectID>("GetObjectID")
        .Function<&ClickInputer>("ClickInputer")
        .Function<&SetAnimatorShade>("SetAnimatorShade");
}

void DescribeScenes() {
    // Exposes progress and isDone, so that a script holding such an object can read how far the
    // operation is.
    ClassInfo::Describe<SceneManager::AsyncOp>("SceneManager.AsyncOp")
        .HC_MEMBERS(SceneManager::AsyncOp, progress, isDone);
    // The defaults of ChangeScene are part of its contract with scripts: a call with a scene name
    // alone passes True for unload and False for async_mode. onSceneLoaded has no default text in
    // the list.
    DescribeComponent<SceneManager>("SceneManager")
        .ForScripts()
        .HC_MEMBERS(SceneManager, NowSceneName, BeforeSceneName, OnSceneLoad)
        .Function<&SceneManager::ChangeScene>("ChangeScene",
                                              {"vSceneName", "unload=True", "async_mode=False", "onSceneLoaded"})
        .HC_FUNCTIONS(SceneManager, IsCanChangeScene, LoadSceneAsync, ChangeSceneSimple, ClearLastSceneRes,
                      FromMatchToUI, PlayerSceneMusic, IsHasInstance);
}

// The parts come before the whole: the channel and the music player are registered first, then the
// manager that exposes them.
void DescribeAudio() {
    ClassInfo::Describe<AudioChannel>("AudioChannel")
        .HC_MEMBERS(AudioChannel, id, sources)
        .HC_PROPERTIES(AudioChannel, volume, mute)
        .HC_FUNCTIONS(AudioChannel, CleanUnusedAudioSrc, GetAudioSource);
    ClassInfo::DescribeEnum<BGMPlayer::PlaySequence>("BGMPlayer.PlaySequence");
    ClassInfo::Describe<BGMPlayer>("BGMPlayer").HC_MEMBERS(BGMPlayer, m_playing).HC_FUNCTIONS(BGMPlayer, Play, Stop);
    // Two names differ from the C++ ones: StartFadeOut is "BGMFadeOut" to scripts, and StartFadeIn
    // is "BGMFadeIn". The channels are registered as getters, whereas m_bgmPlayer is a member.
    // GetClip has two forms, with and without a resource tag. PlaySound with a clip alone uses
    // channel 1, volume 1 and pitch 1, with neither overlap nor loop.
    ClassInfo::Describe<AudioManager>("AudioManager")
        .HC_MEMBERS(AudioManager, m_bgmPlayer, m_bInited, roleMute, AudioPath)
        .HC_PROPERTIES(AudioManager, mute, volume)
        .HC_GETTERS(AudioManager, m_BgmChannel, m_UIChannel, m_matchEffectChannel, m_narratorChannel,
                    m_outRoleSoundChannel)
        .Function("GetClip", [](AudioManager& audio, const std::string& path) { return audio.GetClip(path); })
        .Function("GetClip", [](AudioManager& audio, const std::string& path,
                                ResourceTag tag) { return audio.GetClip(path, tag); })
        .Function<&AudioManager::PlaySound>("PlaySound",
                                            {"clip", "channel=1", "overlap=False", "volume=1", "pitch=1", "loop=False"})
        .Function<&AudioManager::StartFadeOut>("BGMFadeOut")
        .Function<&AudioManager::StartFadeIn>("BGMFadeIn")
        .HC_FUNCTIONS(AudioManager, Destroy, Init, Update, StopSound, StoppAllSound, PlayBGM, UpdateByAudioSettings,
                      PlayerOverTimeBGM, PlaySpecifiedMusic);
    // fLag and soundId are plain members, but path is registered as a getter.
    ClassInfo::Describe<MatchSound::Item>("MatchSound.Item")
        .HC_MEMBERS(MatchSound::Item, fLag, soundId)
        .HC_GETTERS(MatchSound::Item, path);
    ClassInfo::Describe<MatchSound>("MatchSound").HC_MEMBERS(MatchSound, soundEvent, sounds, narrator_sounds);
    // The lambda fixes the event's type as int32_t, so a script passes the event as a number.
    ClassInfo::Describe<MatchSoundConfig, ConfigBase>("MatchSoundConfig")
        .Function("GetSounds", [](const MatchSoundConfig& table, int32_t evt) { return table.GetSounds(evt); },
                  {"evt"});
}

}  // namespace

void DescribeServices() {
    DescribeFunctions();
    DescribeScenes();
    DescribeAudio();
}

}  // namespace hc
