// A camera of its own for one skill: it stands in for the match's camera while its animator plays, whose clip may slow
// the match down and ends it with OnFinish. A block, an interception or a rebound ends it, too.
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
    // From the template "Prefab/Camera/" and that name, of which one copy serves all players. Nothing happens while
    // that is running.
    static void Play(Player& player, const std::string& animName, UCamCtrl_MatchNew& mainCamera);

    // Events of its clip.
    void PlaySpeed(float speed);
    void OnFinish();

    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

protected:
    void OnDisabled() override;

private:
    void Begin(Player& player, UCamCtrl_MatchNew& mainCamera);

    Ref<UCamCtrl_MatchNew> _mainCam;  // while it stands in for it
    std::optional<float> timeScaleBackup;
    Subscription m_onRebound;
};

}  // namespace hc
