// Describes a match in words, as a commentator would, with one line for each event. Also counts passes and shot-clock
// violations, which nothing else counts.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class PlayByPlay : public IGameMatchListener,
                   public IMatchStateListener,
                   public IBasketListener,
                   public IActionEventListener,
                   public IPlayerStateListener {
public:
    using Sink = std::function<void(const std::string& line)>;

    // Without a sink, events aren't described, but passes and violations are still counted.
    explicit PlayByPlay(GameMatch& match, Sink sink = {});
    ~PlayByPlay() override;

    uint32_t passes = 0;
    uint32_t shotClockViolations = 0;

private:
    void OnScoreChanged(bool isHome, int32_t delta) override;
    void OnSwitchRole() override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnNoGoal(UBasket* basket, UBasketball* ball) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

    template <class... Args>
    void Say(std::string_view pattern, const Args&... args);
    std::string Describe(const Player& player) const;

    GameMatch& m_match;
    Sink m_sink;
};

}  // namespace hc
