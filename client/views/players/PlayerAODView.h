// The fan between an attacker and the basket, shown to the local player while he guards that man. Its colour tells how
// well he does: red, yellow, green.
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
    // Late, or it would turn with the body for a frame.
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
