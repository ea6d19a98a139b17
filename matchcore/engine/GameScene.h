// The court of a match with its basket and its balls. Ball ids are small numbers, and are reused. A ball may be
// destroyed inside one of its own events. So balls are held by shared_ptr. A loop that may destroy balls uses an index,
// and reads the size again each time.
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

    // Returns nullptr if the match already has GameMatch::m_maxBallCount balls. A new ball lies below the floor until
    // its position is set.
    UBasketball* CreateBall(bool isSpecial = false);
    // Removes a ball from the court. Returns false if the ball was already destroyed.
    bool DestroyBall(UBasketball* ball);
    // Frees the balls destroyed since the last call. Called in the late update.
    void RemoveDestroyedBalls();
    // Returns the first ball, the only one in a normal match; nullptr if there is none.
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
