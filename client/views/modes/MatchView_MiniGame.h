// The base of views for modes without possession. It switches off the hints of a normal match, which would be wrong
// there.
#pragma once

#include "client/views/MatchView.h"

namespace hc {

class MatchView_MiniGame : public MatchView {
public:
    using MatchView::MatchView;

    bool EnablePlayerTips() const override { return false; }
    bool EnableAssistTips() const override { return false; }
    bool EnableScreenShotAnim() const override { return false; }
};

}  // namespace hc
