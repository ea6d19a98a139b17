// The base class of views for modes without possession. It disables those hints of a normal match that would be wrong
// in these modes.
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
