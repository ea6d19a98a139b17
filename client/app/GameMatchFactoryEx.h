// The client's match factory. In addition to the match engine's own matches it creates the practice matches, and the
// view for each type of match. In matches that were started from a room, it names computer players after their
// positions.
#pragma once

#include <memory>

#include "matchcore/engine/GameMatchFactory.h"

namespace hc {

class MatchView;

class GameMatchFactoryEx : public GameMatchFactory {
public:
    using GameMatchFactory::CreateMatch;

    // Returns the installed match factory, or nullptr if it is of another class.
    static GameMatchFactoryEx* Instance();

    // Returns nullptr, and logs an error, for a type of match that has no view.
    std::unique_ptr<MatchView> CreateMatchView(GameMatch& match) const;

protected:
    std::unique_ptr<GameMatch> CreateMatch(std::unique_ptr<MatchConfig> config) override;
    void OnPlayersCreated(GameMatch& match) override;
};

}  // namespace hc
