// Grab point: two players race for a marker on the court, and then for the next one. A marker scores one point, and a
// player's third marker also brings him a ball. A goal with that ball scores four points, or eight if the ball bounces
// in off the rim or the board.
#pragma once

#include <optional>

#include "matchcore/engine/modes/GameMatch_Special.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

enum class GrabPointRole : int32_t { HOME_ROLE, AWAY_ROLE, NONE_ROlE };

class IGrabPointListener : public Listener {
public:
    virtual void OnCreatePoint(const IM::Vector3& position) {}
    virtual void OnGrabPoint(GrabPointRole role) {}
    // Called when a player loses or shoots his ball, which sets his number of markers back to 0.
    virtual void OnResetPoint(GrabPointRole role) {}
};

class GameMatch_GrabPoint : public GameMatch_MiniGame, public IPlayerListener {
public:
    using IListener = IGrabPointListener;
    using ROLE_TYPE = GrabPointRole;

    struct Point {
        uint32_t number;  // sequence number of the marker in the match, from 1
        IM::Vector3 position;
    };

    // Seconds that a computer player needs to notice a new marker.
    static constexpr IM::Number TRACE_POINT_DELAY = IM::Number::Parts(0, 700);
    // Probability that a new marker lies on the home player's side.
    static constexpr IM::Number POINT_CLOSE_TO_ME_RATE = IM::Number::half;

    explicit GameMatch_GrabPoint(std::unique_ptr<MatchConfig> config);

    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    void InitBallHolder() override {}
    int32_t GetScore(int32_t pointType) override { return 4; }
    void OnGoal(UBasket* basket, UBasketball* ball) override;
    void GameUpdate(IM::Number deltaTime) override;

    void OnDropBall(UBasketball* ball) override;

    using GameMatch::AddListener;
    using GameMatch::RemoveListener;
    void AddListener(IListener* listener, int priority) { _listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { _listeners.RemoveListener(listener); }

    std::optional<Point> curPoint;  // the marker on the court
    uint32_t homeNum = 0;           // markers taken by the home player since he last let go of a ball, 0 to 3
    uint32_t awayNum = 0;

private:
    void CreatePoint();
    IM::Vector3 GeneratePointPosition();
    bool IsAtPoint(const Player& player) const;
    void OnGrabPoint(ROLE_TYPE role);
    bool GainBall(Player& player);

    ListenerList<IListener> _listeners;
    uint32_t totalPointNum = 0;
};

}  // namespace hc
