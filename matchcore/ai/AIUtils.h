// Questions that several states of mind ask: which attack suits this place, who goes for the ball, to whom to pass,
// whether a steal or a block is worth trying. They read the match and draw nothing of their own; only the choice of a
// skill, where one is made, draws.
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

// A few players of a match, without the heap.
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

// What a player without the ball can do for its holder.
enum class ScreenChance : int32_t {
    None,
    InPosition,  // he stands in the defender's way
    Near,        // he could go there
};

struct AIUtils {
    static bool IsGuard(core::PositionType position);

    // ---- attacking
    // Proposes to lay up, to dunk and to shoot, as far as the player can; together with the odds given.
    static void AttackByPosition(Player& player, IM::Number totalWeight);
    // Where his shots are best: eFar, eMiddle or eNear.
    static core::Area GetBestShootArea(const Player& player);
    static bool InAttackableDistance(const Player& player);
    // He is on his way to a shot, layup or dunk.
    static bool IsAttacking(const Player& player);
    // Sends him to the area of his best shots when it is near, and has him shoot when it isn't.
    static void PositionAndShoot(Player& player, AIStateType positionState, AIStateType shootState);

    // ---- passing; none when there is nobody
    // One who calls for the ball comes first, then one whom nobody guards, then the nearest.
    static Player* ChoosePassTarget(const Player& player);
    // Who should take the ball out beyond the three-point line.
    static Player* ChoosePassTargetCheckBall(const Player& player);
    // The one who can do most with the ball. The passer may be among them.
    static Player* GetMostPriorPassTarget(std::span<Player* const> players, const Player& passer);
    static PlayerList TeamMatesOf(const Player& player);
    // The nearest opponent and how far away he is; none, and the greatest distance, when there is nobody.
    static Player* GetNearestRival(const Player& player, IM::Number& dist);

    // ---- defending
    // Whether a block begun now comes in time. `deviation` shifts the moment by that share of the shot's window;
    // `timingRatio` cuts a share off its beginning.
    static bool CanBlock(const Player& player, const Player& target, IM::Number deviation, IM::Number timingRatio,
                         const UBasketball* ball);
    // Chance to try a steal.
    static IM::Number GetStealRate(const Player& stealer, const Player& target);
    static ScreenChance CanPickAndRoll(const Player& player);

    // ---- loose balls
    // Whether this player of his side goes for it.
    static bool ShouldTraceBall(const UBasketball* ball, const Player& player);
    // With the ball, or without it.
    static IM::Number CurrentRunSpeed(const Player& player);
    static bool CanArriveBefore(const Player& player1, const Player& player2, const IM::Vector3& target);

    struct BallDistance {
        UBasketball* ball;
        IM::Number dist;
    };
    // Fills the list with the loose balls that nobody holds, the nearest first, equally near ones by their ids.
    static void SortBallListByDistance(const std::vector<std::shared_ptr<UBasketball>>& ballList,
                                       const IM::Vector3& position, std::vector<BallDistance>& sorted);
    static bool IsSpecial(const BallDistance& entry);
    static bool NotSpecial(const BallDistance& entry) { return !IsSpecial(entry); }

    // From the start of a jump for a rebound to the moment at which the hand is at the ball.
    static IM::Number TimeOfReach(const Player& player);
    // How high a computer player jumps for a rebound, so that a person who jumps right can beat him.
    static IM::Number GetNPCReboundBallHeight(IM::Number npcMaxHeight, IM::Number playerMaxHeight,
                                              IM::Number ballMaxHeight, IM::Number npcHeightScale,
                                              IM::Number playerHeightScale, IM::Number ballHeightScale);
    static IM::Number GetNPCReboundBallHeight(IM::Number npcMaxHeight, IM::Number ballHeight, IM::Number npcHeightScale,
                                              IM::Number ballHeightScale);
};

}  // namespace hc
