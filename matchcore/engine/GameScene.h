// The court of a match with its basket and its balls. Ids of balls are small and used again. A ball may be destroyed
// inside one of its own events, so balls are shared, and walked by index with the count read afresh.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class GameScene {
public:
    using IListener = IGameSceneListener;

    explicit GameScene(GameMatch& match);
    ~GameScene();

    // None when the match has its most balls already. The ball lies out of sight until somebody places it.
    UBasketball* CreateBall(bool isSpecial = false);
    // False when it is gone already.
    bool DestroyBall(UBasketball* ball);
    // In the late update: forgets the balls that were destroyed.
    void RemoveDestroyedBalls();
    // The first ball, which is the ball of every match with one.
    UBasketball* mBall() const { return balls.empty() ? nullptr : balls.front().get(); }

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }

    GameMatch& match;
    std::unique_ptr<PlayGround> mGround;
    std::unique_ptr<UBasket> mBasket;
    std::vector<std::shared_ptr<UBasketball>> balls;

private:
    ListenerList<IListener> m_listeners;
    std::vector<std::shared_ptr<UBasketball>> removeBalls;
    uint32_t m_ballIdCounter = 0;
    std::deque<uint32_t> recycledBallID;
};

}  // namespace hc
