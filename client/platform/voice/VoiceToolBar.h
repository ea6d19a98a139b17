// The HUD's two buttons for team voice, "Mic" and "Speaker". Each shows its child "Icon" while it is on, and "Icon2"
// while it is off. Each voice service has its own derived class. The object "SpeakerTip", if there is one, says that
// the speaker is off. Only YaYaYunVoiceToolBar shows it, and only once.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class VoiceToolBar : public Component {
public:
    enum class TipState { TIP_STATE_NONE, TIP_STATE_SHOW, TIP_STATE_FINISH };

    bool micEable() const { return micEnable; }
    void set_micEable(bool isOn);
    bool speakerEable() const { return speakerEnable; }
    void set_speakerEable(bool isOn);

    // Calls ShowTip() once, if the speaker is off and "SpeakerTip" exists. Called with each tick of the match's clock.
    void FreshPassTime(float passTime);

protected:
    void OnCreated() override;
    // Switch the voice service's microphone and speaker. Called after the button and its icons have changed.
    virtual void ToggleMic(bool isOn) = 0;
    virtual void ToggleSpeaker(bool isOn) = 0;
    // Called to show "SpeakerTip" for a while; does nothing by default.
    virtual void ShowTip() {}

    TipState tipState = TipState::TIP_STATE_NONE;
    Ref<SceneObject> m_tip;

private:
    void ShowIcons(std::string_view button, bool isOn) const;

    bool micEnable = false;
    bool speakerEnable = false;
};

// The bar is hidden until the player joins a voice room. When the bar is destroyed, he leaves the room.
class YaYaYunVoiceToolBar : public VoiceToolBar {
public:
    void InitIcon(const std::string& msg);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void ToggleMic(bool isOn) override;
    void ToggleSpeaker(bool isOn) override;
    void ShowTip() override;

private:
    Routine HideTipLater();
    void OnApplicationPause(bool pause) const;

    std::vector<Subscription> m_subscriptions;
};

// The buttons for a voice service that we don't have (HollinVoice.h). The microphone is never on without the speaker.
class HollinVoiceToolBar : public VoiceToolBar {
protected:
    void OnEnabled() override;
    void ToggleMic(bool isOn) override;
    void ToggleSpeaker(bool isOn) override;
};

}  // namespace hc
