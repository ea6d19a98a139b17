// The base class of the special modes. Each is a small game on the same court, with its own scoring. It ends when the
// match clock runs out, or by a rule of the mode. There is no overtime.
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

    Player* homePlayer = nullptr;  // first player of the home side
    Player* awayPlayer = nullptr;  // first player of the away side

protected:
    // Enters the opening show or, in a career match, the state that explains the rules.
    void EnterFirstState();
    void AddScore(const Team& team, int32_t points);

    static void Place(Player& player, const IM::Vector3& position, const IM::Vector3& facing);
    // Throws MissingError if there are fewer than `least` points. A mode's Init() calls this for each list of positions
    // that the mode needs.
    static void RequirePoints(const std::vector<IM::Transform>& points, size_t least);
};

// The base class of the modes without possession: the sides don't attack in turn, goals don't stop play, and there is
// no shot clock.
class GameMatch_MiniGame : public GameMatch_Special {
public:
    using GameMatch_Special::GameMatch_Special;

    void OnGameBegin(const core::GameBeginResp& resp) override;
    void OnReady() override;
    bool EnableGoalState() override { return false; }
    // Returns false: mini games have no goal shows (the scorer's celebration). After a goal with a goal show, the
    // attacking side gets the points, whoever has scored. In some mini games, both sides attack, so the wrong side
    // might get them.
    bool EnableSpecialGoal() override { return false; }
    bool EnableSwitchRole() override { return false; }
    bool EnableCheckBall() override { return false; }
    bool LetsPlayersBump() const override { return false; }
    bool KeepsBoxScore() const override { return false; }
    // Keeps all players at their start positions until play begins.
    void ConstrainMovementOnBegin(IM::Number fCurTime) override;
    bool IsCommandValid(Command command) override;

protected:
    // Whether players may use a command during play. By default they may sprint and shoot until the time is up.
    virtual bool IsPlayCommand(Command command) const;
    // Prepares all players for a mode in which nobody guards an opponent, and sets the role of each side.
    void SetUpSolo(MatchRole home, MatchRole away, bool forbiddenPickup);
};

}  // namespace hc
