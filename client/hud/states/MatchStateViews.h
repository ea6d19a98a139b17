// One view for each phase of a match that has something to show. MatchView keeps them, and enters and leaves them as
// the match does.
#pragma once

#include <memory>
#include <vector>

#include "client/views/IMatchStateView.h"

namespace hc {

// Rules, opening, tip-off, begin, over, overtime, goal, special goal.
std::vector<std::unique_ptr<IMatchStateView>> MakeMatchStateViews();

}  // namespace hc
