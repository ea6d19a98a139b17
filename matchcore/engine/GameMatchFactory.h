// Makes a match from its match data: the generator and the trace, the configuration, the match of the right mode, the
// opponents when the data brings none, and every player with his attributes. All choices are drawn from the match's
// generator in a fixed order, so the same data makes the same match everywhere.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "matchcore/engine/MatchConfig.h"

namespace hc {

class GameMatch;
class Player;

class GameMatchFactory {
public:
    // The factory in use. The client installs its own, which knows more kinds of matches.
    static GameMatchFactory& Instance();
    static void Install(std::unique_ptr<GameMatchFactory> factory);  // none brings the plain one back

    virtual ~GameMatchFactory() = default;

    // None, with the reason in the log, for data that no match can be built from.
    std::unique_ptr<GameMatch> CreateMatch(const core::MatchDetailData& matchData);

protected:
    // The mode's class, or none for an unknown type.
    virtual std::unique_ptr<GameMatch> CreateMatch(std::unique_ptr<MatchConfig> config);
    // Before a player is made: a caller may set the member's AI profile.
    virtual void PrepareMember(TeamMember& member) {}
    // The match is complete. For what only shows, such as names: nothing here may change its course.
    virtual void OnPlayersCreated(GameMatch& match) {}

private:
    struct PlayerToBuild {
        core::PlayerData data;
        bool isPlayer;  // of an account, not a computer player
    };

    void CheckMatchData(const core::MatchDetailData& matchData) const;
    std::vector<PlayerToBuild> AssemblePlayerData(GameMatch& match) const;
    void CreateAllPlayers(std::vector<PlayerToBuild> rolePlayers, GameMatch& match);
    void CreateAccountPlayers(const PlayerToBuild& account, GameMatch& match);
    Player* GeneratePlayerData(const TeamMember& member, GameMatch& match);
};

}  // namespace hc
