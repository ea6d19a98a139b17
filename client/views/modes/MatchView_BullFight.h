// The view of the one-on-one mode, which is played to a winning score. While both players walk back to their positions,
// a text replaces the shot clock. A long shot, which counts two points here, has its own tip.
#pragma once

#include "base/Event.h"
#include "client/views/MatchView.h"

namespace hc {

class GameMatch_BullFight;

class MatchView_BullFight : public MatchView {
public:
    explicit MatchView_BullFight(GameMatch_BullFight& match);

    bool EnablePlayerTips() const override;
    bool EnableAssistTips() const override { return false; }
    bool EnableShowChangeBallMsg() const override { return false; }

    // In a draw, returns the opponent's team, even if the opponent is a person. So each of the two sees his own player
    // among the losers.
    Team* GetWinTeam() const override;

    // Creates a hidden slot machine with four items. No screen uses it.
    void CreateSlotMachine();

    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnGoal(UBasket* basket, UBasketball* ball) override;

    Ref<SceneObject> slotMachine;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void CreateCustomGUI() override;

private:
    void ShowPositioning(bool isWalking);

    GameMatch_BullFight& m_fight;
    Subscription m_walkBegins, m_walkEnds;
    bool m_showShootFarTip = false;
};

}  // namespace hc
