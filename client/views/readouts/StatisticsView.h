// Updates the local player's statistics on the HUD, in the leagues that show them.
#pragma once

#include "client/hud/IMatchUI.h"
#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class GameMatch;
class MatchView;

// The view is its own listener. OnEvent and OnGoal override functions that it inherits, so no
// separate object has to pass these events on.
class StatisticsView : public ViewBase, public Onlooker<IActionEventListener, IBasketListener> {
public:
    explicit StatisticsView(MatchView& matchView);

    std::string name() const override { return "StatisticsView"; }

    bool EnableStatisticsData() const;
    void InitAllStatisticsData();
    void UpdateStatistics(bool init);
    static AchieveMent GetPlayerAchieveMent(const Player& player);

    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void OnGoal(UBasket* basket, UBasketball* ball) override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;

private:
    // A reference can't be pointed at another object later, so the match and its MatchView must
    // both outlive this view.
    GameMatch& _match;
    MatchView& _matchView;
};

}  // namespace hc
