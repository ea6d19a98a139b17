// The base class of the two storm modes. Balls come one after the other from a queue off the court, and a player who
// blocks or rebounds several in a row earns more points for each.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class GameMatch_Storm : public GameMatch_MiniGame {
public:
    explicit GameMatch_Storm(std::unique_ptr<MatchConfig> config);

    void OnReady() override;

    // Returns the ball that was last taken from the queue. It may no longer be on the court.
    UBasketball* m_currBall() const { return currBall.get(); }

protected:
    // Creates a ball for the mode, and places it off the court. Returns nullptr if the match already has its maximum
    // number of balls.
    virtual UBasketball* CreateBall() = 0;
    // Returns the player who receives the balls from the queue.
    virtual Player* attacker() const = 0;
    // Gives a player the next ball of the queue.
    virtual void FetchBall(Player* player);

    void FillQueue();
    // Returns the points for a block or a rebound that is worth `base` points, if it is the `combo`th in a row.
    int32_t ComboGain(uint32_t combo, int32_t base) const;
    // Calls isReady() in every late update until it returns true, and then `action`.
    void RunWhen(std::function<bool()> isReady, std::function<void()> action);

private:
    std::vector<std::shared_ptr<UBasketball>> ballQ;
    std::shared_ptr<UBasketball> currBall;
};

}  // namespace hc
