// The view of one phase of a match. MatchView owns such a view for each phase that needs one, and calls it while the
// match is in that phase.
#pragma once

#include "matchcore/terms/MatchStateType.h"

namespace hc {

class MatchView;

class IMatchStateView {
public:
    virtual ~IMatchStateView() = default;

    virtual void set_matchView(MatchView* matchView) = 0;
    virtual MatchStateType state() const = 0;
    virtual void Enter() = 0;
    virtual void Update(float deltaTime) = 0;
    virtual void Exit() = 0;
};

}  // namespace hc
