// Decisions that several AI states share: which attack suits this place, who goes for the ball, to whom to pass,
// whether a steal or a block is worth trying. None draws random numbers, except through the choice of a skill.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/AIStateType.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class UBasketball;

// Up to six players of a match, stored without a heap allocation.
class PlayerList {
public:
    void Add(Player* player) { m_players[m_count++] = player; }
    size_t size() const { return m_count; }
    bool empty() const { return m_count == 0; }
    operator std::span<Player* const>() const { return {m_players.data(), m_count}; }
    Player* const* begin() const { return m_players.data(); }
    Player* const* end() const { return m_players.data() + m_count; }

private:
    std::array<Player*, 6> m_players{};
    size_t m_count = 0;
};

// Whether a player without the ball can set a screen for its holder.
enum class ScreenChance : int32_t {
    None,
    InPosition,  // he already stands in the defender's way
    Near,        // he is close enough to step into the defender's way
};

struct AIUtils {
    static bool IsGuard(core::PositionType position);

    // ---- attacking
    // Proposes a layup, a dunk and a shot, but only those that he can do now. They share `totalWeight`.
    static void AttackByPosition(Player& player, IM::Number totalWeight);
    // Returns the area from which he shoots best: eFar, eMiddle or eNear.
    static core::Area GetBestShootArea(const Player& player);
    static bool InAttackableDistance(const Player& player);
    // Whether he is winding up, shooting, laying up or dunking.
    static bool IsAttacking(const Player& player);
    // If he is outside the area from which he shoots best, but near it, sends him there and proposes `positionState`.
    // Otherwise proposes `shootState`.
    static void PositionAndShoot(Player& player, AIStateType positionState, AIStateType shootState);

    // ---- passing; nullptr if there is nobody
    // Returns a team-mate: preferably one who calls for the ball, then one whom nobody guards, then the nearest.
    static Player* ChoosePassTarget(const Player& player);
    // Returns who should take the ball out beyond the three-point line; nullptr if the player should do it himself.
    static Player* ChoosePassTargetCheckBall(const Player& player);
    // Returns the player to whom a pass is worth most, by his position, free space, distance and strength. The passer
    // may be among `players`.
    static Player* GetMostPriorPassTarget(std::span<Player* const> players, const Player& passer);
    static PlayerList TeamMatesOf(const Player& player);
    // Returns the nearest opponent, and sets `dist` to his distance. Without opponents: nullptr, and Number::max.
    static Player* GetNearestRival(const Player& player, IM::Number& dist);

    // ---- defending
    // Whether a block that begins now is in time. Two fractions change the window in which the shot can be blocked:
    // `deviation` moves it earlier by that fraction of its length, and `timingRatio` cuts that fraction off its start.
    static bool CanBlock(const Player& player, const Player& target, IM::Number deviation, IM::Number timingRatio,
                         const UBasketball* ball);
    // Returns the probability with which a computer player should try to steal the ball.
    static IM::Number GetStealRate(const Player& stealer, const Player& target);
    // Returns whether an attacker without the ball can set a screen now.
    static ScreenChance CanPickAndRoll(const Player& player);

    // ---- loose balls
    // Whether this player should go for the ball, instead of leaving it to a team-mate.
    static bool ShouldTraceBall(const UBasketball* ball, const Player& player);
    // Returns his run speed with the ball if he has it, otherwise without it. At present both speeds are the same.
    static IM::Number CurrentRunSpeed(const Player& player);
    // Whether `player1` reaches the target before `player2` if both run there now.
    static bool CanArriveBefore(const Player& player1, const Player& player2, const IM::Vector3& target);

    struct BallDistance {
        UBasketball* ball;
        IM::Number dist;
    };
    // Fills `sorted` with the loose balls, the nearest first. Equally near ones are sorted by their ids.
    static void SortBallListByDistance(const std::vector<std::shared_ptr<UBasketball>>& ballList,
                                       const IM::Vector3& position, std::vector<BallDistance>& sorted);
    static bool IsSpecial(const BallDistance& entry);
    static bool NotSpecial(const BallDistance& entry) { return !IsSpecial(entry); }

    // Returns the seconds from the start of a rebound jump until the hand is at the ball.
    static IM::Number TimeOfReach(const Player& player);
    // Returns the height at which a computer player meets a rebound. A person who jumps at the right time can beat him.
    static IM::Number GetNPCReboundBallHeight(IM::Number npcMaxHeight, IM::Number playerMaxHeight,
                                              IM::Number ballMaxHeight, IM::Number npcHeightScale,
                                              IM::Number playerHeightScale, IM::Number ballHeightScale);
    static IM::Number GetNPCReboundBallHeight(IM::Number npcMaxHeight, IM::Number ballHeight, IM::Number npcHeightScale,
                                              IM::Number ballHeightScale);
};

}  // namespace hc
