// Creates a match from its match data: random number generator, trace, configuration, the match object of the mode,
// opponents if the data has none, and all players with their attributes. Random choices use the match's generator in a
// fixed order, so the same data creates the same match on every machine.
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
    // Returns the factory in use. The client installs its own, which supports more match types.
    static GameMatchFactory& Instance();
    static void Install(std::unique_ptr<GameMatchFactory> factory);  // nullptr restores the default

    virtual ~GameMatchFactory() = default;

    // Returns nullptr, and logs the reason, if no match can be created from the data.
    std::unique_ptr<GameMatch> CreateMatch(const core::MatchDetailData& matchData);

protected:
    // Creates an object of the class for the match type. Returns nullptr for an unknown type.
    virtual std::unique_ptr<GameMatch> CreateMatch(std::unique_ptr<MatchConfig> config);
    // Called before a player is created. An override may set the member's AI profile.
    virtual void PrepareMember(TeamMember& member) {}
    // Called when the match is complete. An override may change what is only displayed, such as names, but nothing that
    // affects play.
    virtual void OnPlayersCreated(GameMatch& match) {}

private:
    struct PlayerToBuild {
        core::PlayerData data;
        bool isPlayer;  // false for a computer player
    };

    void CheckMatchData(const core::MatchDetailData& matchData) const;
    std::vector<PlayerToBuild> AssemblePlayerData(GameMatch& match) const;
    void CreateAllPlayers(std::vector<PlayerToBuild> rolePlayers, GameMatch& match);
    void CreateAccountPlayers(const PlayerToBuild& account, GameMatch& match);
    Player* CreatePlayer(const TeamMember& member, GameMatch& match);
};

}  // namespace hc
