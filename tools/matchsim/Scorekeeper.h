// Counts what happens in one match, in any mode. It counts shots by itself, because the players' own statistics work
// with one ball only. It also counts what would look wrong to a spectator.
#pragma once

#include <deque>
#include <map>

#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"
#include "tools/matchsim/Totals.h"

namespace hc::matchsim {

class Scorekeeper : public IBasketListener {
public:
    Scorekeeper(GameMatch& match, Totals& totals);

    void AfterTurn();
    void AfterMatch();

private:
    struct Watch : IPlayerListener, IPlayerStateListener {
        Watch(Scorekeeper& keeper_, Player& player_);
        void OnDropBall(UBasketball* ball) override;
        void OnEnterState(PlayerState* lastState, PlayerState* state) override;

        Scorekeeper& keeper;
        Player& player;
        IM::Vector3 place;
        int32_t placeUpdate = 0;  // the match update since which he has idled at `place`
    };

    void OnGoal(UBasket* basket, UBasketball* ball) override;
    bool MayStandStill(const Player& player) const;

    GameMatch& m_match;
    Totals& m_totals;
    std::deque<Watch> m_watches;
    std::map<const UBasketball*, Stat> m_ifGoal;  // what to count if a ball in the air scores
};

}  // namespace hc::matchsim
