// A fan-shaped marker on the floor between an attacker and the basket. The local player sees it while he guards that
// attacker. The marker's colour shows how good the local player's position is: red, yellow or green.
#pragma once

#include "client/views/ViewBase.h"

namespace hc {

class AOD;
class PlayerView;
class Renderer;

class PlayerAODView : public ViewBase {
public:
    PlayerAODView(AOD& aod, PlayerView& playerView) : _aod(aod), _playerView(playerView) {}

    std::string name() const override;

protected:
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    // Runs in the late update. Otherwise the marker on the floor would rotate with the attacker's body for a frame.
    void OnLateUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    bool isGuardedByMe() const;

    AOD& _aod;
    PlayerView& _playerView;
    Ref<SceneObject> mIndicator;
    Ref<Renderer> m_fan;
};

}  // namespace hc
