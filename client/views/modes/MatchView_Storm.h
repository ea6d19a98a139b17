// The views of the two storm modes, in which a computer player gets one ball after another. Each has its own HUD, with
// a conveyor that shows the next balls. On the court a ball is hidden until the computer player takes it.
#pragma once

#include "base/Event.h"
#include "client/views/modes/MatchView_MiniGame.h"

namespace hc {

class ConveyorBelt;
class GameMatch_BlockStorm;
class GameMatch_ReboundStorm;
class UIMatchBlockStorm;

class MatchView_Storm : public MatchView_MiniGame, public Onlooker<IGameSceneListener> {
public:
    ~MatchView_Storm() override;

    bool EnableNPCGoalSound() const override { return false; }

    void OnBallCreated(UBasketball* ball) override;
    void OnDropBall(UBasketball* ball) override {}

protected:
    MatchView_Storm(GameMatch& match, std::string hudPath);

    void RegisterListeners() override;
    void UnregisterListeners() override;
    void InitPreloadList(PreloadList& list) override;
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;

    // Creates the HUD, with `time` on its clock, and the conveyor. Returns false if the HUD's XML template is missing.
    bool CreateStormHud(IM::Number time);
    // Removes the first ball from the conveyor and shows it on the court, because the computer player has taken it.
    void TakeFromConveyor(const UBasketball& ball);
    void ShowCombo(uint32_t combo);
    void HideCombo();

private:
    std::string m_hudPath;
    Ref<SceneObject> ballConveyor;
    std::unique_ptr<ConveyorBelt> m_belt;
};

class MatchView_BlockStorm : public MatchView_Storm {
public:
    explicit MatchView_BlockStorm(GameMatch_BlockStorm& match);

    void OnScoreChanged(bool isHome, int32_t delta) override;
    void OnGoal(UBasket* basket, UBasketball* ball) override { HideCombo(); }
    bool IsLeaving(const Player& player) const override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;

protected:
    void CreateCustomGUI() override;

private:
    Routine ShowOpportunityWhileHeld();

    GameMatch_BlockStorm& m_storm;
    Ref<UIMatchBlockStorm> uiMatch;
};

class MatchView_ReboundStorm : public MatchView_Storm {
public:
    explicit MatchView_ReboundStorm(GameMatch_ReboundStorm& match);

    bool EnableAODView() const override { return false; }
    bool IsLeaving(const Player& player) const override;

    void OnScoreChanged(bool isHome, int32_t delta) override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnDropBall(UBasketball* ball) override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void CreateCustomGUI() override;

private:
    void GameTimeUp();
    Routine ShowComboWhileItLasts();

    GameMatch_ReboundStorm& m_storm;
    Subscription m_timeUp;
};

}  // namespace hc
