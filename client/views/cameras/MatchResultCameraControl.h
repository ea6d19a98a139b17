// The camera at the end of a match: from the moment that it is made it flies past the winners or the losers, and then
// hands back to the follow camera.
#pragma once

#include "client/views/cameras/UCamCtrl_FollowPath.h"

namespace hc {

class MatchView;
struct SceneEnding;

class MatchResultCameraControl : public UCamCtrl_FollowPath::Listener {
public:
    MatchResultCameraControl(MatchView& matchView, const SceneEnding& ending, bool win);

    // Also when there was nothing to fly with, or along.
    bool m_finished() const { return m_isFinished; }
    void OnComplete(UCamCtrl_FollowPath::PathType type) override;

private:
    MatchView& m_matchView;
    bool m_isFinished = false;
};

}  // namespace hc
