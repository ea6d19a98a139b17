// Creates a view for each phase of a match that has something to show. MatchView owns them, and enters and leaves them
// with the match's phases.
#pragma once

#include <memory>
#include <vector>

#include "client/views/IMatchStateView.h"

namespace hc {

// Returns the views in this order: rules, opening, tip-off, begin, over, overtime, goal, special goal.
std::vector<std::unique_ptr<IMatchStateView>> MakeMatchStateViews();

}  // namespace hc
