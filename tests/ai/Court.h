// A real match that stands still: a test puts its players in place, and asks a brain what it would do.
#pragma once

#include <functional>
#include <string>

#include "headless/DataFolder.h"
#include "headless/HeadlessMatch.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"

namespace hc {

class Court {
public:
    using Position = core::PositionType;

    // The home side attacks. Both sides have the same positions, and opponents of the same one guard each other.
    explicit Court(MatchSetup setup = ThreeAgainstThree());
    static MatchSetup ThreeAgainstThree();

    Player& attacker(Position position) { return Find(*match.m_homeTeam, position); }
    Player& defender(Position position) { return Find(*match.m_awayTeam, position); }
    // Metres, seen from the basket: to the right of it, and away from it into the court.
    void Place(Player& player, double right, double away);
    void GiveBall(Player& player, PlayerStateType state = PlayerStateType::eHold);
    // Players see each other as they stand now.
    void LookAround();

    // What a player's brain proposes meanwhile, in order: "eShoot 80, ePass 20".
    std::string Proposals(Player& player, const std::function<void()>& act);
    std::string TickOf(Player& player, AIStateType state);
    uint64_t Draws(const std::function<void()>& act);

private:
    static DataFolder& Tables();
    static Player& Find(Team& team, Position position);

    HeadlessMatch m_game;

public:
    GameMatch& match;
};

}  // namespace hc
