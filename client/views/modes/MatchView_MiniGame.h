// What a game without possession leaves out: the hints of a normal match would be wrong in it.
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
