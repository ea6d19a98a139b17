/*
 * Creates a fresh set of phase views on each call and passes their ownership to the caller.
 */
#include "client/hud/states/MatchStateViews.h"

#include "client/hud/states/CutsceneViews.h"
#include "client/hud/states/MatchStateViewOver.h"
#include "client/hud/states/StartViews.h"
#include "client/hud/states/StoppageViews.h"

namespace hc {

std::vector<std::unique_ptr<IMatchStateView>> MakeMatchStateViews() {
    std::vector<std::unique_ptr<IMatchStateView>> views;
    // The constructors get no match. A view derived from `MatchStateView` begins with a null
    // `_matchView`, so set_matchView() must be called before Enter().
    views.push_back(std::make_unique<MatchStateViewShowRule>());
    views.push_back(std::make_unique<MatchStateViewOpening>());
    views.push_back(std::make_unique<MatchStateViewTipoff>());
    views.push_back(std::make_unique<MatchStateViewBegin>());
    views.push_back(std::make_unique<MatchStateViewOver>());
    views.push_back(std::make_unique<MatchStateViewOverTime>());
    views.push_back(std::make_unique<MatchStateViewGoal>());
    views.push_back(std::make_unique<MatchStateViewGoalSpecial>());
    return views;
}

}  // namespace hc
