// Many balls at once, some of which count more: the local player is told while he holds one of those.
#pragma once

#include "client/views/MatchView.h"

namespace hc {

class MatchView_MassBall : public MatchView {
public:
    using MatchView::MatchView;

    bool EnablePlayerTips() const override { return false; }
    bool EnableAssistTips() const override { return false; }
    bool EnableScreenShotAnim() const override { return false; }

    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnDropBall(UBasketball* ball) override;
};

}  // namespace hc
