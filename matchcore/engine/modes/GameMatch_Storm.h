// What the two storm modes share: ball after ball comes from a queue that waits off the court, and whoever stops several
// in a row earns more for each.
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

    // The ball that was fetched last. It may be gone from the court already.
    UBasketball* m_currBall() const { return currBall.get(); }

protected:
    // Makes a ball as the mode wants it, and places it where it waits.
    virtual UBasketball* CreateBall() = 0;
    // Who gets the balls.
    virtual Player* attacker() const = 0;
    // Hands him the next one.
    virtual void FetchBall(Player* player);

    void FillQueue();
    // What a score of `base` points earns as number `combo` in a row.
    int32_t ComboGain(uint32_t combo, int32_t base) const;
    // Asks once in every update, in the late update.
    void RunWhen(std::function<bool()> isReady, std::function<void()> action);

private:
    std::vector<std::shared_ptr<UBasketball>> ballQ;
    std::shared_ptr<UBasketball> currBall;
};

}  // namespace hc
