/*
 * Runs the microphone and speaker buttons. A click calls a setter, which stores the state, swaps
 * the icons and then calls ToggleMic() or ToggleSpeaker(), where each kind of bar acts on its own
 * voice service. The YaYaYun bar appears once a room is joined, and takes its first state from the
 * manager. In the Hollin bar, the two switches also depend on each other.
 */
#include "client/platform/voice/VoiceToolBar.h"

#include "client/common/ClientStatus.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/platform/voice/YaYaYunVoiceManager.h"
#include "client/ui/Screens.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"

namespace hc {

void VoiceToolBar::OnCreated() {
    AddClick(PartOf(object(), "Mic"), [this](SceneObject&) { set_micEable(!micEnable); });
    AddClick(PartOf(object(), "Speaker"), [this](SceneObject&) { set_speakerEable(!speakerEnable); });
    m_tip = object().Find("SpeakerTip");
    if (m_tip) m_tip->SetActive(false);
}

void VoiceToolBar::set_micEable(bool isOn) {
    micEnable = isOn;
    // The state and icons are set before the toggle, because a toggle may call the other setter,
    // which must find this one finished.
    ShowIcons("Mic", isOn);
    ToggleMic(isOn);
}

void VoiceToolBar::set_speakerEable(bool isOn) {
    if (isOn && m_tip) m_tip->SetActive(false);
    speakerEnable = isOn;
    ShowIcons("Speaker", isOn);
    ToggleSpeaker(isOn);
}

void VoiceToolBar::ShowIcons(std::string_view button, bool isOn) const {
    const SceneObject& part = PartOf(object(), button);
    PartOf(part, "Icon").SetActive(isOn);
    PartOf(part, "Icon2").SetActive(!isOn);
}

void VoiceToolBar::FreshPassTime(float passTime) {
    // The tip is due once at most, as tipState doesn't return to NONE here. While the speaker is
    // on or the bar is hidden, the state stays as it is, so the tip can still come later.
    if (!object().activeInHierarchy() || tipState != TipState::TIP_STATE_NONE || speakerEnable) return;
    tipState = m_tip ? TipState::TIP_STATE_SHOW : TipState::TIP_STATE_FINISH;
    if (m_tip) ShowTip();
}

// --- YaYaYunVoiceToolBar, for the service that we have

void YaYaYunVoiceToolBar::OnCreated() {
    VoiceToolBar::OnCreated();
    YaYaYunVoiceManager& voice = YaYaYunVoiceManager::Instance();
    // The handlers capture this bar, so OnDestroyed() has to drop the subscriptions.
    m_subscriptions.push_back(voice.joinRoomCallBack.Add([this](const std::string& answer) { InitIcon(answer); }));
    m_subscriptions.push_back(World::Instance().paused.Add([this](bool pause) { OnApplicationPause(pause); }));
    // The player may have joined a voice room while the match was loading. Otherwise this hides the buttons until he
    // joins one.
    InitIcon(voice.isJoinedVoice ? "" : YaYaYunVoiceManager::kJoinFailed);
}

void YaYaYunVoiceToolBar::OnDestroyed() {
    m_subscriptions.clear();
    if (!ClientStatus::Instance().IsApplicationExit) YaYaYunVoiceManager::Instance().QuitRoom();
}

void YaYaYunVoiceToolBar::InitIcon(const std::string& msg) {
    // Any text except kJoinFailed counts as joined, also the empty one that OnCreated() passes.
    const bool hasJoined = msg != YaYaYunVoiceManager::kJoinFailed;
    object().SetActive(hasJoined);
    if (!hasJoined) return;
    const YaYaYunVoiceManager& voice = YaYaYunVoiceManager::Instance();
    set_micEable(voice.MicroEnable());
    set_speakerEable(voice.SpeakerEnable());
    // A player whose speaker is already on doesn't need the tip.
    if (speakerEable()) tipState = TipState::TIP_STATE_FINISH;
}

void YaYaYunVoiceToolBar::ToggleMic(bool isOn) {
    YaYaYunVoiceManager::Instance().set_MicroEnable(isOn);
}

void YaYaYunVoiceToolBar::ToggleSpeaker(bool isOn) {
    YaYaYunVoiceManager::Instance().set_SpeakerEnable(isOn);
}

void YaYaYunVoiceToolBar::ShowTip() {
    m_tip->SetActive(true);
    StartRoutine(HideTipLater());
}

Routine YaYaYunVoiceToolBar::HideTipLater() {
    const uint32_t seconds = ConfigManager::GetConfig<CommonConfig>()->GetUInt("talkingtipdelay");
    co_await WaitSeconds(seconds);
    tipState = TipState::TIP_STATE_FINISH;
    // Does no harm if the player has switched the speaker on meanwhile, which hides the tip early.
    // m_tip isn't null here, because FreshPassTime() checks it before ShowTip().
    m_tip->SetActive(false);
}

// Switches off microphone and speaker while the game is in the background.
void YaYaYunVoiceToolBar::OnApplicationPause(bool pause) const {
    YaYaYunVoiceManager& voice = YaYaYunVoiceManager::Instance();
    if (!voice.isJoinedVoice) return;
    // Only the manager is switched; the bar's own fields keep the player's choice for the return.
    // With the microphone off and the speaker on, a pause sets both to off, and the return sets
    // off and on again.
    voice.set_MicroEnable(!pause && micEable());
    voice.set_SpeakerEnable(!pause && speakerEable());
}

// --- HollinVoiceToolBar, for a service that we don't have

void HollinVoiceToolBar::OnEnabled() {
    set_micEable(false);
    // Comes after the microphone is reset, and writes the saved value back unchanged through
    // ToggleSpeaker().
    set_speakerEable(HollinVoiceManager::Instance().SpeakerEnable);
    if (speakerEable()) tipState = TipState::TIP_STATE_FINISH;
}

void HollinVoiceToolBar::ToggleMic(bool isOn) {
    // The microphone needs the speaker, and ToggleSpeaker() switches it off along with the
    // speaker. The calls can't go round in a circle: switching on leads only from microphone to
    // speaker, switching off only from speaker to microphone.
    if (isOn) set_speakerEable(true);
}

void HollinVoiceToolBar::ToggleSpeaker(bool isOn) {
    HollinVoiceManager::Instance().SpeakerEnable = isOn;
    if (!isOn) set_micEable(false);
}

}  // namespace hc
