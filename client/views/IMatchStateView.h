// Shows what belongs to one phase of a match. MatchView owns one for each phase that needs it, and enters, updates and
// leaves them as the match changes its phase.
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
