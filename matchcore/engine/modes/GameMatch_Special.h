// What the special modes share. Each is a small game of its own on the same court, with its own idea of what scores;
// only the match clock, or a rule of the mode, ends it, and there is no overtime.
#pragma once

#include <vector>

#include "matchcore/engine/GameMatch.h"
#include "matchcore/fixmath/Transform.h"

namespace hc {

class GameMatch_Special : public GameMatch {
public:
    using GameMatch::GameMatch;

    void CheckLineUp() const override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void SetCloseupPos() override { ResetPlayerPos(); }
    void MatchTimeUp() override { GameOver(); }

    Player* homePlayer = nullptr;  // the first of each side
    Player* awayPlayer = nullptr;

protected:
    // A career explains the rules first.
    void EnterFirstState();
    void AddScore(const Team& team, int32_t points);

    static void Place(Player& player, const IM::Vector3& position, const IM::Vector3& facing);
    // A mode that lacks its points can't be played at all, so it says so before anybody is on the court.
    static void RequirePoints(const std::vector<IM::Transform>& points, size_t least);
};

// The modes without possession: nobody attacks in turn, baskets don't stop play, and there is no shot clock.
class GameMatch_MiniGame : public GameMatch_Special {
public:
    using GameMatch_Special::GameMatch_Special;

    void OnGameBegin(const core::GameBeginResp& resp) override;
    void OnReady() override;
    bool EnableGoalState() override { return false; }
    // A show gives the basket's points to the side that attacks, and here that is no side, or both.
    bool EnableSpecialGoal() override { return false; }
    bool EnableSwitchRole() override { return false; }
    bool EnableCheckBall() override { return false; }
    bool LetsPlayersBump() const override { return false; }
    bool KeepsBoxScore() const override { return false; }
    // Everybody stays on his place until play begins.
    void ConstrainMovementOnBegin(IM::Number fCurTime) override;
    bool IsCommandValid(Command command) override;

protected:
    // What a player may do during play: here, run and shoot until the time is up.
    virtual bool IsPlayCommand(Command command) const;
    // Prepares players who have no opponent to guard, and gives each side its role.
    void SetUpSolo(MatchRole home, MatchRole away, bool forbiddenPickup);
};

}  // namespace hc
