// What is shown during one phase of a match. The match's view has one for each phase that needs it, and enters, updates
// and leaves them as the engine goes from phase to phase.
#pragma once

#include "matchcore/terms/MatchStateType.h"

namespace hc {

class MatchView;

// MatchView::IMatchStateView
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
