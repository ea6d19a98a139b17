// A special camera for one skill. It replaces the match's camera while its animator plays a clip. Events of the clip
// may slow the match down, and call OnFinish at the end. A block, an interception or a rebound ends the special camera
// early.
#pragma once

#include <optional>
#include <string>

#include "base/Event.h"
#include "matchcore/terms/PlayerListeners.h"
#include "stage/objects/Component.h"

namespace hc {

class UCamCtrl_MatchNew;

class UCamCtrl_SkillAction : public Component, public Onlooker<IActionEventListener> {
public:
    // Starts the camera from the XML template "Prefab/Camera/" + `animName`. All players share one camera for each
    // `animName`. If it is already running, this function does nothing.
    static void Play(Player& player, const std::string& animName, UCamCtrl_MatchNew& mainCamera);

    // Called by events of the camera's clip.
    void PlaySpeed(float speed);
    void OnFinish();

    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

protected:
    void OnDisabled() override;

private:
    void Begin(Player& player, UCamCtrl_MatchNew& mainCamera);

    Ref<UCamCtrl_MatchNew> _mainCam;  // the match's camera, which this one replaces while it is active
    std::optional<float> timeScaleBackup;
    Subscription m_onRebound;
};

}  // namespace hc
