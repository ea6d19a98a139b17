// Starts and ends a player's skill effects with his actions and buffs, and preloads the effects of his skills.
#pragma once

#include "client/views/ViewBase.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class PlayerView;
class SkillSystem;

class SkillView : public ViewBase, public Onlooker<IPlayerStateListener, IPlayerListener> {
public:
    SkillView(SkillSystem& skillSystem, PlayerView& playerView) : _skillSystem(skillSystem), _playerView(playerView) {}

    std::string name() const override;

    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnActionDone() override;
    void OnExitState(PlayerState* state) override { OnActionDone(); }
    void OnBuffStateChanged(SkillBuff* buff) override;

protected:
    void InitPreloadList(PreloadList& list) override;
    void RegisterListeners() override;
    void UnregisterListeners() override;

private:
    SkillSystem& _skillSystem;
    PlayerView& _playerView;
};

}  // namespace hc
