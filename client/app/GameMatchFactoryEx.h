// The client's match factory. Besides the match engine's own matches it creates the practice matches. It names the
// computer players of a room after their positions, and chooses the view for each kind of match.
#pragma once

#include <memory>

#include "matchcore/engine/GameMatchFactory.h"

namespace hc {

class MatchView;

class GameMatchFactoryEx : public GameMatchFactory {
public:
    using GameMatchFactory::CreateMatch;

    // Returns nullptr while another factory is installed.
    static GameMatchFactoryEx* Instance();

    // Returns nullptr, and logs an error, for a kind of match that has no view.
    std::unique_ptr<MatchView> CreateMatchView(GameMatch& match) const;

protected:
    std::unique_ptr<GameMatch> CreateMatch(std::unique_ptr<MatchConfig> config) override;
    void OnPlayersCreated(GameMatch& match) override;
};

}  // namespace hc
