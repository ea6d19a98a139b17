// One against one, to a winning score. While both walk back to their places the shot clock gives way to a word, and a
// long shot, which counts two here, has a tip of its own.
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

    // A draw is lost, whoever the rival is.
    Team* GetWinTeam() const override;

    // A hidden reel of four, for whoever wants to draw the first attack by lot.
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
