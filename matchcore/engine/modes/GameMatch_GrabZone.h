// Grab zone: the court around the basket is divided into eleven zones. A goal claims the zone from which it was shot.
// If the opponent owns that zone, the goal only frees it, and a second goal is needed to claim it. A ball that bounces
// in off the rim or the board counts as two goals. A player's score is the number of his zones.
//
// These are the zones as seen from above, with the baseline at the top. Zone 1 is below and around the basket.
//
//      11  10   1   2   3      beside the basket: 10 and 2 near it, 11 and 3 further away
//         8     6     4        in front of the basket, near it
//       9       7       5      in front of the basket, further away
#pragma once

#include <array>

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class GameMatch_GrabZone : public GameMatch_MiniGame {
public:
    static constexpr IM::Number BASKET_DIST = IM::Number::Parts(12, 800);
    static constexpr IM::Number HORI_NEAR = IM::Number::Parts(3, 700);
    static constexpr IM::Number HORI_MIDDLE = IM::Number::FromInt(6);
    static constexpr IM::Number HORI_FAR = IM::Number::Parts(8, 500);
    static constexpr IM::Number RADIAL_NEAR = BASKET_DIST - IM::Number::Parts(8, 750);
    static constexpr IM::Number RADIAL_MIDDLE = BASKET_DIST - IM::Number::Parts(6, 200);
    static constexpr IM::Number RADIAL_FAR = BASKET_DIST - IM::Number::Parts(3, 650);
    // Angle in degrees of each of the three sections in front of the basket.
    static constexpr IM::Number ANGLE_SEG = IM::Number::Parts(44, 630);
    // Angle in degrees of each of the two sections beside the basket.
    static constexpr IM::Number ANGLE_SEG_SIDE = IM::Number::Parts(23, 55);
    // On level Hard, a computer player goes to the nearest zone of his opponent. If the nearest free zone can be
    // reached at least this many seconds sooner, he goes there instead.
    static constexpr IM::Number ZONE_ARRIVE_TIME_DIFF_THRESHOLD = IM::Number::one;

    static constexpr int32_t ZONE_COUNT = 11;
    static constexpr uint32_t BALL_COUNT = 5;

    // An array indexed by zone, 1 to ZONE_COUNT. Zone 0 is the rest of the court.
    template <class T>
    using Zones = std::array<T, ZONE_COUNT + 1>;

    explicit GameMatch_GrabZone(std::unique_ptr<MatchConfig> config);

    void Init() override;
    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    void ConstrainMovementOnBegin(IM::Number fCurTime) override;
    void AssumeDefenseTarget() override {}
    void InitBallHolder() override {}

    int32_t DetectZone(const IM::Vector3& pos) const;

    static constexpr IM::Vector3 m_basketCenter = {IM::Number::zero, IM::Number::zero, BASKET_DIST};
    Zones<IM::Vector3> m_zonePosition{};        // centre of each zone
    Zones<int32_t> m_zoneOwnership{};           // 0: free, 1: home, 2: away
    Event<int32_t, int32_t> m_onTakeOwnership;  // arguments: zone, new owner (0: free)

private:
    void PlacePlayers();
    void CreateBalls();
    void OnShoot(const UBasketball& ball);
    void OnBallGoal(const UBasketball& ball);

    std::array<int32_t, BALL_COUNT> shootZones{};  // zone from which each ball was last shot, by ball id
};

}  // namespace hc
