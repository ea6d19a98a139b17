// The client's factory of matches. It builds what the match engine's does and the practices, names the computer players of a room after
// their positions, and knows which view shows which kind of match.
#pragma once

#include <memory>

#include "matchcore/engine/GameMatchFactory.h"

namespace hc {

class MatchView;

class GameMatchFactoryEx : public GameMatchFactory {
public:
    using GameMatchFactory::CreateMatch;

    // None while another factory is installed.
    static GameMatchFactoryEx* Instance();

    // None, with an error in the log, for a kind of match that has no view.
    std::unique_ptr<MatchView> CreateMatchView(GameMatch& match) const;

protected:
    std::unique_ptr<GameMatch> CreateMatch(std::unique_ptr<MatchConfig> config) override;
    void OnPlayersCreated(GameMatch& match) override;
};

}  // namespace hc
